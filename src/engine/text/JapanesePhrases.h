#pragma once

#include <string_view>
#include <vector>

namespace engine {

// Japanese has no spaces, and rules for line breaks allow one nearly everywhere, also within a word. A reader expects
// it between phrases: after a mark, or where the particle or ending that closes a phrase meets the next word. Else
// between two words of a compound, which mostly change from one script to another there.
enum class BreakPlace { WithinWord, BetweenWords, BetweenPhrases };

// What a break after each character would fall into. Empty for a text that is not Japanese.
std::vector<BreakPlace> FindJapaneseBreaks(std::u32string_view text);

}  // namespace engine
