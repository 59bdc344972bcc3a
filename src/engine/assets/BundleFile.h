#pragma once

#include <filesystem>
#include <string>
#include <string_view>

// A bundle travels as one file: a line of JSON, its list, and then its files one after the other. The list has the size
// and hash of each file and the index's entries of its assets; the bundle's hash is that of the list.
namespace engine::BundleFile {

// Where an unpacked bundle keeps its list. Written last: a folder without it is what an interrupted install has left.
inline constexpr const char* ListName = "bundle.json";

// Whether it stays below any folder that it is appended to.
bool IsPlainPath(std::string_view path);
// Writes nothing unless every byte is as the hash says. Throws BadData or Unavailable. Any thread.
void Unpack(const std::string& name, const std::string& hash, std::string_view bytes,
            const std::filesystem::path& folder);
// Whether an unpacked one still is what was written: its list as the hash says, and each file as the list says.
bool IsIntact(const std::filesystem::path& folder, const std::string& hash);

}  // namespace engine::BundleFile
