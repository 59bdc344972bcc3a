#pragma once

#include <filesystem>
#include <string>
#include <string_view>

namespace content {

// Throws if it cannot.
std::string ReadFile(const std::filesystem::path& file);

std::string Hash(std::string_view bytes);
// Counts from 1.
int LineAt(std::string_view text, size_t position);

}  // namespace content
