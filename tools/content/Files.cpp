/*
 * Small helpers for reading a file whole, hashing bytes and finding the line of a position.
 */
#include "content/Files.h"

#include "base/Error.h"
#include "base/File.h"
#include "base/Hash.h"

#include <algorithm>
#include <utility>

namespace content {

std::string ReadFile(const std::filesystem::path& file) {
    auto bytes = base::ReadFile(file);
    if (!bytes) throw base::Unavailable("cannot read " + file.string());
    return std::move(*bytes);
}

std::string Hash(std::string_view bytes) { return base::Hash(bytes); }

int LineAt(std::string_view text, size_t position) {
    return 1 + static_cast<int>(std::ranges::count(text.substr(0, position), '\n'));
}

}  // namespace content
