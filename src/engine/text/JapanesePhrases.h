#pragma once

#include <string_view>
#include <vector>

namespace engine {

// Japanese has no spaces, and rules for line breaks allow one nearly everywhere, also within a word. A reader expects
// it between phrases: after a mark, or where the particle or ending that closes a phrase meets the next word.
//
// True for each character after which a phrase ends. Empty for a text that is not Japanese.
std::vector<bool> FindJapanesePhrases(std::u32string_view text);

}  // namespace engine
