#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace Zelk {

// The files of a folder, by their paths in it.
using Disk = std::map<std::filesystem::path, std::string>;

// What a process that dies in this moment leaves behind, even while other threads are writing.
Disk ReadDisk(const std::filesystem::path& folder);

// The folder then holds these files and no others.
void WriteDisk(const std::filesystem::path& folder, const Disk& disk);

}  // namespace Zelk
