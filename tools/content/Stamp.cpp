/*
 * Sums up what a run reads and what it has written as one hash. The constructor records the
 * content folder, the package lock and the versions of the steps once, while Now lists the data
 * folder afresh on each call. IsCurrent and Save thus share the same view of the input but see the
 * output as it is at that moment, so the object has to be made before the run that it stamps.
 */
#include "content/Stamp.h"

#include "base/File.h"
#include "content/Files.h"
#include "content/Versions.h"

#include <algorithm>
#include <chrono>
#include <vector>

namespace content {

using Date = std::filesystem::file_time_type;

// One line a file. `newest` becomes the latest date among them.
static std::string List(const std::filesystem::path& folder, Date& newest) {
    std::vector<std::string> lines;
    // With an error code, a folder that does not exist gives an empty list instead of an
    // exception.
    std::error_code gone;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, gone)) {
        if (!entry.is_regular_file(gone)) continue;
        const Date date = entry.last_write_time(gone);
        newest = std::max(newest, date);
        lines.push_back(entry.path().string() + ' ' + std::to_string(date.time_since_epoch().count()) + ' ' +
                        std::to_string(entry.file_size(gone)) + '\n');
    }
    // Directories are listed in no fixed order, so without sorting the same files could give
    // another hash.
    std::ranges::sort(lines);
    std::string all;
    for (const std::string& line : lines) all += line;
    return all;
}

Stamp::Stamp(const Folders& folders, std::filesystem::path file) : _folders(folders), _file(std::move(file)) {
    Date newest = Date::min();
    _read = List(folders.content, newest);
    std::error_code none;
    const Date packages = std::filesystem::last_write_time(folders.packages / ".package-lock.json", none);
    _read += std::to_string(packages.time_since_epoch().count()) + '\n';
    for (const auto& step : Steps()) _read += VersionOf(step->Name()) + '\n';
    // Written this very moment, so it may be written again under the same date.
    _isFresh = Date::clock::now() - newest < std::chrono::seconds(1);
}

bool Stamp::IsCurrent() const { return base::ReadFile(_file) == Now(); }

void Stamp::Save() const { base::WriteFile(_file, _isFresh ? "" : Now()); }

std::string Stamp::Now() const {
    Date ignored = Date::min();
    return Hash(_read + List(_folders.data, ignored));
}

}  // namespace content
