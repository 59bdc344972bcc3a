#pragma once

#include "engine/text/TextBlock.h"
#include "engine/ui/CanvasPart.h"

namespace engine {

// A named way to write, from the settings "textStyles": "title", "button", "body".
struct LabelStyle {
    DESCRIBED;
    Asset<Font> font;
    float size = 36;
    Color color;
    float outline = 0, drop = 0;  // in points at that size: around the letters, and straight down behind them
    Color outlineColor{0, 0, 0, 1}, dropColor{0, 0, 0, 0};  // a clear drop takes the outline's colour
    float lineSpacing = 1, letterSpacing = 0;

    // One for all labels with that outline.
    const Material* GetMaterial(const std::optional<Color>& otherOutline) const;

private:
    mutable std::vector<std::pair<uint32_t, Material>> _materials;
};

// Text on a canvas, with the tags that TextBlock knows.
class Label : public Graphic {
public:
    DESCRIBED;

    std::string text;
    Asset<LabelStyle> style;
    std::optional<Color> outlineColor;  // instead of the style's: that of what it stands on
    Asset<Font> font;                   // none: the style's
    float size = 0;                     // 0: the style's
    bool bold = false, italic = false;
    TextAlign align = TextAlign::Centre;
    TextPlace place = TextPlace::Middle;
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Show;
    bool bestFit = false;  // the largest size up to its own that fits, down to minSize
    float minSize = 18;
    float lineSpacing = 0, letterSpacing = 0;  // 0: the style's
    bool tags = true;
    int shown = -1;  // only the first signs

    // Other people's text (names, chat) is shown as it was typed, never as markup: alone in a label, or as a part of a
    // text with tags.
    void SetLiteral(std::string typed);
    static std::string Literal(std::string_view typed);

    // What is shown, laid out for the present rectangle: lines, letters that can be moved, links.
    TextBlock& Block();
    // Takes the size that fits now and keeps it, whatever is written later.
    void FitOnce();

    Vec2 PreferredSize(float width) const override;

protected:
    void Draw(CanvasPass& pass, const DrawStyle& style) override;

private:
    bool Update() const;

    Asset<Font> _usualFont{"text"};
    mutable TextBlock _block;
    mutable Vec2 _preferred;
    mutable float _preferredWidth = -1;
};

}  // namespace engine

ASSET_KIND(engine::LabelStyle);
