#pragma once

#include "base/Enum.h"
#include "engine/draw/Renderer.h"
#include "engine/text/Font.h"

#include <functional>
#include <string>
#include <vector>

namespace engine {

ENUM(TextAlign, Left, Centre, Right, Justified)
ENUM(TextPlace, Top, Middle, Bottom)
ENUM(TextOverflow, Show, Ellipsis, Cut)

struct TextStyle {
    std::shared_ptr<Font> font;
    float size = 36;  // height of a line's type in points
    Color color = White;
    bool bold = false, italic = false;
    TextAlign align = TextAlign::Centre;
    TextPlace place = TextPlace::Middle;
    bool wrap = true;
    TextOverflow overflow = TextOverflow::Show;
    bool bestFit = false;  // takes the largest size from minSize to maxSize that fits the area
    float minSize = 18, maxSize = 72;
    float lineSpacing = 1;    // times the font's own
    float letterSpacing = 0;  // in points
    bool tags = true;         // false shows tags as they are written

    bool operator==(const TextStyle&) const = default;
};

// One sign as it is drawn. Corners can be moved and coloured; TextBlock::Refresh() brings the plain layout back.
struct TextGlyph {
    Vec3 corners[4];  // lower left, upper left, upper right, lower right, in points from the area's lower left
    Vec2 uv[4];
    Color colors[4];
    std::shared_ptr<Texture> texture;
    int character = 0;          // index in TextBlock::Characters(); -1 for the lines under and through text
    float size = 0;             // type size in points
    float baseline = 0;         // in points
    float end = 0;              // where the next sign starts, in points
    float bottom = 0, top = 0;  // of the corners above the baseline, as shares of the size
    float bold = 0;             // how much thicker than the font draws it, as a share of the size
    bool ownColor = false;      // a tag has coloured it, so the text's colour gives only its opacity
    bool picture = false;       // an inline picture
    bool visible = true;        // false: a space, or hidden by whoever animates the text
};

struct TextLine {
    int firstGlyph = 0, glyphCount = 0;
    float baseline = 0, ascent = 0, descent = 0;  // descent is positive
    float left = 0, width = 0;
};

// <link=id>…</link>
struct TextLink {
    std::string id;
    int firstGlyph = 0, glyphCount = 0;
};

class TextLayout;

// A text on the screen, laid out when something has changed and somebody asks.
//
// Tags: <b> <i> <u> <s> <color=#ff8800> <#ff8800> <alpha=#80> <size=40> <size=120%> <size=+4> <sprite name=coin> <br>
// <align=left> <link=id> <nobr> <noparse>, each closed by </…> where it makes sense. What is no known tag is shown as
// text.
class TextBlock {
public:
    // Finds the pictures for <sprite name=…>; set once by whoever loads assets. An unknown one takes no room.
    static std::function<std::shared_ptr<const Sprite>(std::string_view name)> FindSprite;

    TextBlock();
    ~TextBlock();
    TextBlock(TextBlock&&) noexcept;
    TextBlock& operator=(TextBlock&&) noexcept;

    void SetText(std::string text);
    const std::string& GetText() const { return _text; }
    void SetStyle(const TextStyle& style);
    const TextStyle& Style() const { return _style; }
    // The area that the text is aligned in, wrapped to and fitted into.
    void SetArea(Vec2 size);
    Vec2 Area() const { return _area; }
    // Shows only the first signs, for texts that appear letter by letter; below 0 all.
    void SetShown(int characters) { _shown = characters; }

    // The room that the text takes when it may be at most `width` wide (0: as wide as it likes).
    Vec2 PreferredSize(float width = 0);

    std::vector<TextGlyph>& Glyphs();
    const std::vector<TextLine>& Lines();
    const std::vector<TextLink>& Links();
    // The text without its tags.
    const std::u32string& Characters();
    // What the signs cover, in points from the area's lower left.
    Rect Bounds();
    // The type size in use, after best fit.
    float FittedSize();
    // The link under a point, or none.
    const TextLink* LinkAt(Vec2 point);
    // Lays the text out anew at the next use, whatever has changed.
    void Refresh() { _valid = false; }

    // `toWorld` starts at the area's lower left corner. A material with the look "Text" gives outline, shadow and
    // gradient; its values are read at every call.
    void Draw(Renderer& renderer, const Matrix& toWorld, const DrawStyle& style = {});

private:
    friend class TextLayout;
    struct Layer;

    void ReadText();
    void Update();
    void DrawLayer(Renderer& renderer, const Matrix& toWorld, const DrawStyle& style, const Layer& layer) const;
    void DrawPictures(Renderer& renderer, const Matrix& toWorld, const DrawStyle& style) const;

    std::string _text;
    TextStyle _style;
    Vec2 _area;
    int _shown = -1;
    std::unique_ptr<TextLayout> _layout;  // the text taken apart, for all that is asked about it
    unsigned _fonts = 0, _window = 0;     // what the layout was made for
    bool _valid = false;
    float _fittedSize = 0;
    Rect _bounds;
    std::vector<TextGlyph> _glyphs;
    std::vector<TextLine> _lines;
    std::vector<TextLink> _links;
};

}  // namespace engine
