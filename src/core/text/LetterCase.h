#pragma once

#include <string>

// For ids and names in tables: only the letters A to Z change.
namespace Zelk {

inline std::string ToUpperInvariant(std::string text) {
    for (char& letter : text) letter = letter >= 'a' && letter <= 'z' ? char(letter - 'a' + 'A') : letter;
    return text;
}

inline std::string ToLowerInvariant(std::string text) {
    for (char& letter : text) letter = letter >= 'A' && letter <= 'Z' ? char(letter - 'A' + 'a') : letter;
    return text;
}

}  // namespace Zelk
