/*
 * Folds text in a fixed order: small letters first, then separate marks dropped, then marked
 * letters replaced from a table and katakana turned into hiragana.
 */
#include "core/text/PlainLetters.h"

#include "base/Utf8.h"

namespace Zelk {

namespace {

// The letters from `first` on, each without its marks.
struct Marked {
    char32_t first;
    std::u32string_view plain;
};
// Each row is indexed by the distance from its first letter, so one character added or lost shifts
// all after it. For é, U+00E9, that is 41 places after À, where the row has "e".
constexpr Marked marked[] = {
    {U'À', U"aaaaaaaceeeeiiiidnooooo*ouuuuypsaaaaaaaceeeeiiiidnooooo/ouuuuypy"
           U"aaaaaaccccccccddddeeeeeeeeeegggggggghhhhiiiiiiiiiiiijjkkkllllllllllnnnnnnnnnoooooooo"
           U"rrrrrrssssssssttttttuuuuuuuuuuuuwwyyyzzzzzzs"},
    {U'ά', U"αεηιυαβγδεζηθικλμνξοπρσστυφχψωιυουω"},
    {U'ё', U"е"},
    {U'Ḁ', U"aabbbbbbccddddddddddeeeeeeeeeeffgghhhhhhhhhhiiiikkkkkkllllllllmmmmmmnnnnnnnnoooooooopppprrrrrrrr"
           U"ssssssssssttttttttuuuuuuuuuuvvvvwwwwwwwwwwxxxxyyzzzzzzhtwyassssd"
           U"aaaaaaaaaaaaaaaaaaaaaaaaeeeeeeeeeeeeeeeeiiiioooooooooooooooooooooooouuuuuuuuuuuuuuyyyyyyyyllvvyy"},
};

}  // namespace

std::string ToPlainLetters(std::string_view text) {
    std::u32string letters = base::FromUtf8(base::InSmallLetters(text));
    // Here e followed by U+0301 becomes a bare e, which the table alone would not do.
    std::erase_if(letters, [](char32_t letter) { return letter >= U'\u0300' && letter <= U'\u036f'; });  // marks
    for (char32_t& letter : letters) {
        for (const auto& [first, plain] : marked) {
            if (letter < first || letter >= first + plain.size()) continue;
            letter = plain[letter - first];
            break;
        }
        // The two kana blocks run in parallel 0x60 apart: ア, U+30A2, becomes あ, U+3042.
        if (letter >= U'ァ' && letter <= U'ヶ') letter -= U'ァ' - U'ぁ';
    }
    return base::ToUtf8(letters);
}

}  // namespace Zelk
