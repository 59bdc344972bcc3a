/*
 * Finds direction levels with FriBidi and turns them into an order from the left. FindDirections()
 * needs whole paragraphs, while OrderFromLeft() takes the levels of a single line, so it comes
 * after the lines are broken. RunsLeft() spares other texts the work.
 */
#include "engine/text/TextDirection.h"

#include "base/Utf8.h"

#include <fribidi.h>

#include <algorithm>
#include <numeric>

namespace engine {

namespace {

bool RunsLeft(char32_t c) {
    return (c >= 0x590 && c < 0x900) || (c >= 0xfb1d && c < 0xfe00) || (c >= 0xfe70 && c < 0xff00) ||
           (c >= 0x10800 && c < 0x11000) || (c >= 0x1e800 && c < 0x1f000);
}

}  // namespace

std::vector<std::uint8_t> FindDirections(std::u32string_view text) {
    if (std::ranges::none_of(text, RunsLeft)) return {};
    std::vector<std::uint8_t> levels(text.size());
    for (std::size_t from = 0; from < text.size();) {
        // The line feed belongs to the paragraph it ends, and the minimum covers a last one
        // without any: "ab\ncd" gives 0 to 3 and 3 to 5.
        const std::size_t end = std::min(text.find(U'\n', from), text.size() - 1) + 1;  // of the paragraph
        const auto count = FriBidiStrIndex(end - from);
        const std::u32string_view paragraph = text.substr(from, end - from);
        const std::vector<FriBidiChar> letters(paragraph.begin(), paragraph.end());
        std::vector<FriBidiCharType> types(letters.size());
        std::vector<FriBidiBracketType> brackets(letters.size());
        std::vector<FriBidiLevel> found(letters.size());
        FriBidiParType direction = FRIBIDI_PAR_ON;  // that of its first letter
        fribidi_get_bidi_types(letters.data(), count, types.data());
        fribidi_get_bracket_types(letters.data(), count, types.data(), brackets.data());
        // Zero means failure; the levels then stay 0, from left to right.
        if (fribidi_get_par_embedding_levels_ex(types.data(), brackets.data(), count, &direction, found.data()) > 0)
            std::ranges::copy(found, levels.begin() + long(from));
        from = end;
    }
    return levels;
}

// What runs from right to left is turned round, the innermost first.
std::vector<int> OrderFromLeft(const std::vector<std::uint8_t>& levels) {
    // Levels 0 1 1 2 2 first become 0 1 2 4 3 and then 0 3 4 2 1: the number at 3 and 4 is turned
    // twice and reads normally.
    std::vector<int> order(levels.size());
    std::iota(order.begin(), order.end(), 0);
    for (int level = levels.empty() ? 0 : *std::ranges::max_element(levels); level > 0; --level) {
        const auto isWithin = [&](int place) { return levels[std::size_t(place)] >= level; };
        for (auto at = order.begin(); at != order.end();) {
            const auto first = std::find_if(at, order.end(), isWithin);
            at = std::find_if_not(first, order.end(), isWithin);
            std::reverse(first, at);
        }
    }
    return order;
}

std::string KeepDirection(std::string text) {
    if (std::ranges::none_of(base::FromUtf8(text), RunsLeft)) return text;
    // An isolate that takes its direction from its first strong letter, and the mark that ends it.
    return "\u2068" + text + "\u2069";
}

}  // namespace engine
