#pragma once

#include "engine/text/TextBlock.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// How a stretch of text looks after its tags.
struct TextAttributes {
    // Type size: `points`, or else a share of the block's own size, plus some points.
    float points = 0, share = 1, more = 0;
    std::optional<Color> color;  // else the block's
    float alpha = 1;
    bool bold = false, italic = false, underline = false, strike = false, together = false;
    std::optional<TextAlign> align;
    int link = -1;

    float Size(float own) const { return std::max(0.001f, (points > 0 ? points : own * share) + more); }
    bool operator==(const TextAttributes&) const = default;
};

// A text taken apart: its characters, and the attributes and the inline picture of each.
struct TextMarkup {
    static constexpr char32_t PictureMark = 0xfffc;

    std::u32string characters;
    std::vector<int> attributeOf;  // an index for each character
    std::vector<TextAttributes> attributes;
    std::vector<std::pair<int, std::shared_ptr<const Sprite>>> pictures;  // by character, ascending
    std::vector<std::string> links;

    static TextMarkup Parse(std::string_view text, const TextStyle& style);
};

}  // namespace engine
