#pragma once

#include "base/Trimmed.h"
#include "base/Utf8.h"

namespace Zelk::server {

// What a player has typed, made fit for others: so many letters at most, and no control characters. The game's fields
// hold one line each, so a new line is a blank; hundreds of them would push all else out of sight.
inline std::string PlayersText(std::string_view typed, size_t mostLetters) {
    std::u32string letters = base::FromUtf8(typed);
    std::ranges::replace(letters, U'\n', U' ');
    std::erase_if(letters, [](char32_t letter) { return letter < ' ' || letter == 0x7f; });
    return base::ToUtf8(letters.substr(0, mostLetters));
}

// The same for a name, which has no blanks at its ends.
inline std::string PlayersName(std::string_view typed, size_t mostLetters) {
    return std::string(base::Trimmed(PlayersText(typed, mostLetters)));
}

}  // namespace Zelk::server
