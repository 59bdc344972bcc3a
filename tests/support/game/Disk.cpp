/*
 * Copies a folder into memory and back, so that a test can return to the files of a chosen moment.
 */
#include "support/game/Disk.h"

#include "base/File.h"

#include <fstream>

namespace Zelk {

static Disk ReadOnce(const std::filesystem::path& folder) {
    Disk disk;
    std::error_code gone;
    // Other threads may remove files meanwhile, so errors are taken as codes: a failed step ends
    // the walk, and a file that cannot be read is left out.
    for (std::filesystem::recursive_directory_iterator at(folder, gone), end; !gone && at != end; at.increment(gone)) {
        if (std::error_code none; !at->is_regular_file(none)) continue;
        if (auto bytes = base::ReadFile(at->path())) disk[at->path().lexically_relative(folder)] = std::move(*bytes);
    }
    return disk;
}

// What was read before and after a step of another thread never lay on the disk together.
Disk ReadDisk(const std::filesystem::path& folder) {
    Disk disk = ReadOnce(folder);
    // Reads until two passes in a row agree, so it returns only once the folder rests.
    for (Disk again; (again = ReadOnce(folder)) != disk;) disk = std::move(again);
    return disk;
}

void WriteDisk(const std::filesystem::path& folder, const Disk& disk) {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    for (const auto& [file, bytes] : disk) {
        std::filesystem::create_directories((folder / file).parent_path());
        std::ofstream(folder / file, std::ios::binary) << bytes;
    }
}

}  // namespace Zelk
