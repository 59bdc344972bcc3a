#pragma once

#include <algorithm>
#include <string_view>

namespace support {

// Each field of a save that holds a moment is called so. By its size alone a number may only look like one.
inline bool SpeaksOfTime(std::string_view field) {
    constexpr std::string_view words[] = {"Time", "Date", "CreatedAt"};
    return std::ranges::any_of(words, [&](std::string_view word) { return field.find(word) != field.npos; });
}

}  // namespace support
