/*
 * Keeps one open file for the whole program, which Create opens and Log appends to.
 */
#include "core/log/FileLogger.h"

#include "base/Error.h"
#include "core/time/TimeText.h"

#include <fmt/core.h>

#include <fstream>

namespace Zelk {

namespace {

std::ofstream file;

}  // namespace

void FileLogger::Create(const std::filesystem::path& folder, std::string_view name) {
    const auto path = folder / "Logs" / fmt::format("{}-{}.log", ToUnixTimeSeconds(base::Clock::Now()), name);
    std::error_code ignored;
    // A failure here shows when the file below can't be opened.
    std::filesystem::create_directories(path.parent_path(), ignored);
    file = std::ofstream(path, std::ios::app);
    if (!file) throw base::Unavailable("cannot write " + path.string());
}

void FileLogger::Log(std::string_view message) {
    // std::endl also flushes, so a later crash doesn't lose the line.
    if (file.is_open()) file << message << std::endl;
}

}  // namespace Zelk
