/*
 * Judges each gap between characters by the scripts on either side of it, without a dictionary.
 * FindJapaneseBreaks() asks IsPhraseEnd() first and IsWordEnd() where that says no, so the end of
 * a phrase outranks a mere change of script. What neither of them claims stays WithinWord, the
 * value that the list starts with.
 */
#include "engine/text/JapanesePhrases.h"

#include <algorithm>

namespace engine {

namespace {

enum class Script { Hiragana, Katakana, Kanji, Opening, Closing, Space, Other };

bool IsIn(std::u32string_view set, char32_t c) { return set.find(c) != set.npos; }

Script ScriptOf(char32_t c) {
    if (c >= 0x3041 && c <= 0x309f) return Script::Hiragana;
    // The middle dot lies within the katakana range but closes what stands before it, so it is
    // left for the marks below.
    if ((c >= 0x30a1 && c <= 0x30ff && c != U'・') || (c >= 0xff66 && c <= 0xff9f)) return Script::Katakana;
    if ((c >= 0x3400 && c <= 0x9fff) || c == U'々') return Script::Kanji;
    if (IsIn(U"「『（【〈《“‘([", c)) return Script::Opening;
    if (IsIn(U"、。！？」』）】〉》…・!?,.)", c)) return Script::Closing;
    return c == ' ' || c == 0x3000 || c == 0x200b ? Script::Space : Script::Other;
}

// Which a single letter between two kanji can be. Any other is the ending of a compound such as 受け取る.
constexpr std::u32string_view particles = U"はがをにでとものへや";

bool IsPhraseEnd(std::u32string_view text, std::size_t last) {
    const auto scriptAt = [&](std::size_t i) { return i < text.size() ? ScriptOf(text[i]) : Script::Other; };
    const Script script = scriptAt(last), next = scriptAt(last + 1),
                 before = last > 0 ? scriptAt(last - 1) : Script::Other;
    if (next == Script::Closing || script == Script::Opening) return false;
    if (IsIn(U"」』）", text[last]) && next == Script::Hiragana) return false;  // a particle
    if (script == Script::Closing || script == Script::Space || next == Script::Opening) return true;
    if (script != Script::Hiragana) return false;
    if (text[last] == U'を') return true;
    // The polite お of お金 belongs to what follows.
    const auto isPolite = [&](std::size_t i) { return IsIn(U"おご", text[i]) && scriptAt(i + 1) == Script::Kanji; };
    // From here the character is hiragana. Between hiragana a phrase ends just before a polite
    // prefix: in はお金 after は. Before a kanji, る in 食べる人 ends one since べ precedes it, は in 私は行く
    // does as a particle, and け in 受け取る does not.
    if (next == Script::Hiragana) return isPolite(last + 1);
    if (isPolite(last) && (before != Script::Kanji)) return false;
    return before != Script::Kanji || next != Script::Kanji || IsIn(particles, text[last]);
}

// 無料ルーレット, VIPコイン; but not 20コイン.
bool IsWordEnd(char32_t last, char32_t next) {
    const auto isWord = [](char32_t c) {
        const Script script = ScriptOf(c);
        return script == Script::Katakana || script == Script::Kanji ||
               (script == Script::Other && !IsIn(U"0123456789", c));
    };
    return isWord(last) && isWord(next) && ScriptOf(last) != ScriptOf(next);
}

}  // namespace

std::vector<BreakPlace> FindJapaneseBreaks(std::u32string_view text) {
    const auto isJapanese = [](char32_t c) {
        return ScriptOf(c) == Script::Hiragana || ScriptOf(c) == Script::Katakana;
    };
    // Kana decide, not kanji, since Chinese is written with those too.
    if (std::ranges::none_of(text, isJapanese)) return {};
    std::vector<BreakPlace> places(text.size());
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (IsPhraseEnd(text, i)) {
            places[i] = BreakPlace::BetweenPhrases;
        } else if (i + 1 < text.size() && IsWordEnd(text[i], text[i + 1])) {
            places[i] = BreakPlace::BetweenWords;
        }
    }
    return places;
}

}  // namespace engine
