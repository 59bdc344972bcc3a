/*
 * Opens font files with FreeType, sets up HarfBuzz for shaping them, and makes pictures of glyphs
 * when they are first asked for. Outlines are drawn large, turned into distance fields and put
 * into the shared atlas, while emoji become textures of their own. Each face keeps its finished
 * glyphs until the atlas reports another window. Shaping and drawing share one FreeType face, so
 * its size must be put back after drawing.
 */
#include "engine/text/Font.h"

#include "base/Error.h"
#include "engine/text/FontFace.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_TRUETYPE_TABLES_H
#include <hb-ft.h>

#include <algorithm>

namespace engine {

namespace {

// Measured at twice the size: large titles show every wobble of an outline.
constexpr int Detail = 2;

// Made at the first call and kept from then on. If it throws, the static is not yet set, and the
// next call tries again.
FT_Library Library() {
    static const FT_Library library = [] {
        FT_Library made = nullptr;
        if (FT_Init_FreeType(&made) != 0) throw base::Unavailable("fonts cannot be read");
        return made;
    }();
    return library;
}

}  // namespace

Font::Face::Face(const std::string& path, int index) {
    if (FT_New_Face(Library(), path.c_str(), index, &file) != 0) throw base::BadData(path + ": not a readable font");
    // Emoji are pictures of one size.
    const bool isSized = FT_IS_SCALABLE(file) ? FT_Set_Pixel_Sizes(file, 0, FieldSize) == 0
                                              : IsColoured() && FT_Select_Size(file, 0) == 0;
    // Fonts with outlines are set to FieldSize; others pass only if they are coloured, with their
    // first fixed size. The face is released by hand, as a constructor that throws gets no
    // destructor call.
    if (!isSized) {
        FT_Done_Face(file);
        throw base::BadData(path + ": a font without outlines");
    }
    // HarfBuzz takes over FreeType's 64 steps to a pixel, so 64 pixels of type size make 4096.
    unit = 64.0f * file->size->metrics.y_ppem;
    // Takes a reference of its own to the face, which is why the destructor releases both.
    shaper = hb_ft_font_create_referenced(file);
    hb_ft_font_set_load_flags(shaper, FT_LOAD_NO_HINTING | (IsColoured() ? FT_LOAD_COLOR : 0));
    // At least 1, as a font without outlines may state 0 and would be divided by it.
    const float em = std::max<float>(file->units_per_EM, 1);
    ascent = float(file->ascender) / em;
    descent = float(-file->descender) / em;
    // FreeType's descender is negative, hence the plus. A height of 1250, ascender 950 and
    // descender -250 leave 50, or 0.05 of an em of 1000.
    lineGap = float(file->height - file->ascender + file->descender) / em;
    const auto* table = static_cast<const TT_OS2*>(FT_Get_Sfnt_Table(file, FT_SFNT_OS2));
    // The table has this field from version 2 on. Without it an ascent of 0.95 gives 0.665.
    capHeight = table && table->version >= 2 && table->sCapHeight > 0 ? float(table->sCapHeight) / em : ascent * 0.7f;
}

Font::Face::~Face() {
    hb_font_destroy(shaper);
    FT_Done_Face(file);
}

unsigned Font::Face::GlyphOf(char32_t character) const { return FT_Get_Char_Index(file, character); }

// A colour font without fixed sizes doesn't count and goes the way of outlines.
bool Font::Face::IsColoured() const { return FT_HAS_COLOR(file) && FT_HAS_FIXED_SIZES(file); }

const Font::Face::Glyph& Font::Face::Get(unsigned index) {
    Glyph& glyph = _glyphs[index];
    const unsigned window = GlyphAtlas::Instance().Window();
    // A new entry holds window 0, so the atlas's must differ from 0 for the glyph to be drawn.
    if (glyph.window == window) return glyph;
    // Marked before drawing, so that a blank or unreadable glyph is not tried again in the same
    // window.
    glyph = {.window = window};
    if (IsColoured()) {
        if (FT_Load_Glyph(file, index, FT_LOAD_COLOR | FT_LOAD_RENDER) == 0) DrawColoured(glyph);
        return glyph;
    }
    FT_Set_Pixel_Sizes(file, 0, FieldSize * Detail);
    if (FT_Load_Glyph(file, index, FT_LOAD_NO_HINTING | FT_LOAD_RENDER) == 0) Draw(glyph);
    // The shaper measures with this same face, and `unit` was taken at this size.
    FT_Set_Pixel_Sizes(file, 0, FieldSize);
    return glyph;
}

void Font::Face::Draw(Glyph& glyph) const {
    const FT_Bitmap& bitmap = file->glyph->bitmap;
    if (bitmap.width == 0 || bitmap.pixel_mode != FT_PIXEL_MODE_GRAY) return;
    const DistanceField field =
        DistanceField::Of(bitmap.buffer, int(bitmap.width), int(bitmap.rows), bitmap.pitch, Detail, FieldSpread);
    const float left = float(file->glyph->bitmap_left) / Detail - FieldSpread;
    // The cast keeps the subtraction signed, as `rows` is unsigned and a glyph may reach below the
    // baseline. The spread is taken off because the field is larger than the shape: at detail 2 a
    // bitmap_left of 8 gives 4 - 12 = -8, a box from -0.125.
    const float bottom = float(file->glyph->bitmap_top - int(bitmap.rows)) / Detail - FieldSpread;
    glyph.place = GlyphAtlas::Instance().Add(field);
    glyph.box = {left / FieldSize, bottom / FieldSize, float(field.width) / FieldSize, float(field.height) / FieldSize};
}

void Font::Face::DrawColoured(Glyph& glyph) const {
    const FT_Bitmap& bitmap = file->glyph->bitmap;
    if (bitmap.width == 0 || bitmap.pixel_mode != FT_PIXEL_MODE_BGRA) return;
    Bitmap picture(int(bitmap.width), int(bitmap.rows));
    std::uint8_t* to = picture.pixels.data();
    // The lowest row goes first, and blue and red change places, since FreeType delivers BGRA.
    for (int row = picture.height - 1; row >= 0; --row) {
        const std::uint8_t* from = bitmap.buffer + row * bitmap.pitch;
        for (int x = 0; x < picture.width; ++x, from += 4, to += 4) {
            to[0] = from[2], to[1] = from[1], to[2] = from[0], to[3] = from[3];
        }
    }
    picture.Reduce();
    // The fixed size that was chosen, not FieldSize, makes the box a fraction of the type size.
    const float size = file->size->metrics.y_ppem;
    glyph.box = {float(file->glyph->bitmap_left) / size, float(file->glyph->bitmap_top - picture.height) / size,
                 float(picture.width) / size, float(picture.height) / size};
    // The box is worked out before this line, since the picture is moved away here.
    glyph.place = {std::make_shared<Texture>(std::move(picture)), {0, 0, 1, 1}};
    glyph.coloured = true;
}

// Defined here, where Face is a complete type, as the unique_ptr needs it to delete one.
Font::Font() = default;
Font::~Font() = default;

std::shared_ptr<Font> Font::Load(const std::filesystem::path& file, int face) {
    // The constructor is private, which make_shared could not call. What Face throws goes on to
    // the caller.
    std::shared_ptr<Font> font(new Font);
    font->_face = std::make_unique<Face>(file.string(), face);
    return font;
}

void Font::SetFallbacks(std::vector<std::shared_ptr<Font>> fallbacks) {
    _fallbacks = std::move(fallbacks);
    // Layouts that compare the revision learn from this that they are out of date.
    ++_revision;
}

// Asks this face alone, not the fallbacks. Index 0 is the sign for a missing character.
bool Font::HasGlyph(char32_t character) const { return _face->GlyphOf(character) != 0; }

}  // namespace engine
