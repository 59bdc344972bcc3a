#pragma once

#include "base/Trimmed.h"
#include "base/Utf8.h"

namespace Zelk::server {

// What a player has typed, made fit for others: so many letters at most, and no control characters but new lines.
inline std::string PlayersText(std::string_view typed, size_t mostLetters) {
    std::u32string letters = base::FromUtf8(typed);
    std::erase_if(letters, [](char32_t letter) { return (letter < ' ' && letter != '\n') || letter == 0x7f; });
    return base::ToUtf8(letters.substr(0, mostLetters));
}

// The same for a name, which is one line.
inline std::string PlayersLine(std::string_view typed, size_t mostLetters) {
    std::string line = PlayersText(typed, mostLetters);
    std::erase(line, '\n');
    return std::string(base::Trimmed(line));
}

}  // namespace Zelk::server
