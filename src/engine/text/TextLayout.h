#pragma once

#include "engine/text/FontFace.h"
#include "engine/text/JapanesePhrases.h"
#include "engine/text/TextMarkup.h"

namespace engine {

// A text taken apart into the signs of its fonts, which can then be measured and set in any size and width.
class TextLayout {
public:
    TextLayout(std::string_view text, const TextStyle& style);

    const TextMarkup& Markup() const { return _markup; }
    Vec2 Measure(const TextStyle& style, float size, float width) const;
    // Fills in the block's glyphs and all that is told about them.
    void Set(TextBlock& block) const;

private:
    // Lengths as shares of the type size.
    struct Sign {
        Font::Face* face = nullptr;
        unsigned glyph = 0;
        int character = 0;
        float advance = 0;
        Vec2 offset;
        float bold = 0;
        const Sprite* picture = nullptr;
        std::uint8_t level = 0;                                   // odd: runs from right to left
        bool space = false, mayBreak = false, mustBreak = false;  // after it
        BreakPlace place = BreakPlace::BetweenPhrases;            // the lowest only where no better one is near
    };

    struct Line {
        int first = 0, end = 0;  // signs, with the spaces at the end
        float width = 0;         // without them
        float ascent = 0, descent = 0, gap = 0;
        bool last = false;     // of a paragraph
        bool cutWord = false;  // had to break where one may not
        BreakPlace endsAt = BreakPlace::BetweenPhrases;
        bool shortened = false;
    };

    Font::Face* FaceAt(int character) const;
    void Shape();
    void ShapeRun(int from, int to, Font::Face* face, bool bold, std::uint8_t level);
    void FindBreaks();

    const TextAttributes& Attributes(const Sign& sign) const;
    float Advance(const Sign& sign, const TextStyle& style, float size) const;
    std::vector<Line> Break(const TextStyle& style, float size, float width) const;
    std::vector<Line> BreakEvenly(const TextStyle& style, float size, float width) const;
    bool EndsInWord(const Line& line) const;  // at a soft hyphen
    void Finish(Line& line, const TextStyle& style, float size) const;
    static float Height(const std::vector<Line>& lines, const TextStyle& style);
    float Fit(const TextStyle& style, Vec2 area) const;
    void Shorten(std::vector<Line>& lines, const TextStyle& style, float size, Vec2 area) const;
    void SetLine(TextBlock& block, const Line& line, float baseline, float size) const;
    void SetLines(TextBlock& block, float size) const;
    TextGlyph Glyph(const Sign& sign, const TextStyle& style, Vec2 pen, float size) const;

    std::shared_ptr<Font> _font;
    TextMarkup _markup;
    std::vector<Sign> _signs;  // in the order of reading
    Sign _ellipsis, _hyphen;
};

}  // namespace engine
