/*
 * Strips blanks from both ends of a UTF-8 text, a whole letter at a time, and returns a view into
 * the caller's characters, which must outlive it.
 */
#pragma once

#include "base/Utf8.h"

#include <algorithm>

namespace base {

// White space, and what shows as little: marks of direction, joiners, fillers.
inline bool IsBlank(char32_t letter) {
    constexpr std::u32string_view others = U" \t\r\n\u00a0\u00ad\u115f\u1160\u2800\u3000\u3164\ufeff";
    return others.find(letter) != others.npos || (letter >= 0x2000 && letter <= 0x200f) ||
           (letter >= 0x2028 && letter <= 0x202f) || (letter >= 0x205f && letter <= 0x206f);
}

// Without the blanks at both of its ends.
inline std::string_view Trimmed(std::string_view text) {
    const auto isWithinLetter = [](char byte) { return (byte & 0xc0) == 0x80; };
    const auto isBlank = [](std::string_view letter) {
        const std::u32string read = FromUtf8(letter);
        // Bytes that do not decode to exactly one letter count as not blank and end the trimming.
        return read.size() == 1 && IsBlank(read[0]);
    };
    while (!text.empty()) {
        const auto next = std::find_if_not(text.begin() + 1, text.end(), isWithinLetter);
        const size_t first = size_t(next - text.begin());
        if (!isBlank(text.substr(0, first))) break;
        text.remove_prefix(first);
    }
    while (!text.empty()) {
        // The first byte is left out of the search, so start never falls below 0. For "a" and
        // U+3000, 4 bytes, start is 1 and three bytes go.
        const auto last = std::find_if_not(text.rbegin(), text.rend() - 1, isWithinLetter);
        const size_t start = size_t(text.rend() - last) - 1;
        if (!isBlank(text.substr(start))) break;
        text.remove_suffix(text.size() - start);
    }
    return text;
}

}  // namespace base
