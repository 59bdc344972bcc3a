#pragma once

#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"

#include <string>
#include <unordered_map>

struct FT_FaceRec_;
struct hb_font_t;

namespace engine {

// What the text layout reads of a font file. Lengths are fractions of the type size.
struct Font::Face {
    static constexpr int FieldSize = 64;    // pixels of type size in the atlas
    static constexpr int FieldSpread = 12;  // pixels around a shape that know how far it is

    struct Glyph {
        GlyphAtlas::Place place;  // no texture: nothing to see
        Rect box;                 // around the pen's place on the baseline, with the spread
        bool coloured = false;    // a picture of its own, no distance field
        unsigned window = 0;
    };

    Face(const std::string& file, int index);
    ~Face();
    Face(const Face&) = delete;
    Face& operator=(const Face&) = delete;

    unsigned GlyphOf(char32_t character) const;  // 0: has none
    const Glyph& Get(unsigned glyph);
    bool IsColoured() const;  // emoji

    FT_FaceRec_* file = nullptr;
    hb_font_t* shaper = nullptr;
    float ascent = 0, descent = 0, lineGap = 0, capHeight = 0;  // descent is positive
    float unit = 0;                                             // the shaper's steps to one type size

private:
    void Draw(Glyph& glyph) const;
    void DrawColoured(Glyph& glyph) const;

    std::unordered_map<unsigned, Glyph> _glyphs;
};

}  // namespace engine
