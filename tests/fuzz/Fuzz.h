#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

// A fuzz target is one file that defines these two.
namespace fuzz {

// Good inputs to start from. The program runs in the folder of the project.
std::vector<std::string> Seeds();
// May refuse the bytes by throwing BadData. Any other exception is a finding, like a crash, a leak or a hang.
void Feed(std::string_view bytes);

// What must hold for any input that was accepted.
void Expect(bool holds, const char* what);
// An empty folder of this run's own.
const std::filesystem::path& Folder();

}  // namespace fuzz
