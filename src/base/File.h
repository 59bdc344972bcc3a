#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace base {

// The whole file; nothing if it cannot be read. What that means is for the caller to say.
std::optional<std::string> ReadFile(const std::filesystem::path& file);

// Writes beside the file, flushes and renames: the file holds the old bytes or the new ones, never half of them.
// Makes the folder if need be. Throws Unavailable when the disk does not play along.
void WriteFile(const std::filesystem::path& file, std::string_view bytes);
// What it leaves below a folder when its process is killed. Only while nobody else writes there.
void ClearUnfinishedWrites(const std::filesystem::path& folder);

// Puts a damaged file out of the way for whoever wants to look into it, a database with its logs. Returns where it lies
// now: NAME.damaged, or NAME.damaged-2 and so on if there have been others.
std::filesystem::path SetAside(const std::filesystem::path& file);

}  // namespace base
