#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Arabic, Hebrew and their like run from right to left, but the numbers and foreign words in them from left to right.
// The level of each character tells how deep it lies in such a nest: an odd one runs from right to left. Empty for a
// text that runs from left to right throughout.
std::vector<std::uint8_t> FindDirections(std::u32string_view text);

// The order in which characters of these levels stand on a line, from the left.
std::vector<int> OrderFromLeft(const std::vector<std::uint8_t>& levels);

// For a text that is put into another: its direction stays its own, and the sentence around it keeps its order.
std::string KeepDirection(std::string text);

}  // namespace engine
