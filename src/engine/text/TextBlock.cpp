/*
 * Lays a text out on demand and draws it in layers. The setters just drop what has become stale: a
 * new text or style discards the TextLayout, a new area only the placing of its signs. Whoever
 * asks for signs, lines, links or bounds goes through Update(), which calls ReadText() to parse
 * and shape again if needed and then has TextLayout::Set() fill the block's fields. Draw() goes
 * over the same signs for shadow, outline and face, from back to front, and adds the pictures
 * last.
 */
#include "engine/text/TextBlock.h"

#include "engine/text/TextLayout.h"

namespace engine {

// One of the layers that make up a text: its shadow, its outline or its face.
struct TextBlock::Layer {
    Color upper, lower;  // lower: at the baseline
    float grown = 0, softness = 0;
    Vec2 offset;
    bool face = false;  // takes the signs' own colours, the others only their opacity
};

namespace {

// The values of a material with the look "Text", with lengths in points.
struct TextLook {
    Color face = White, lower = Transparent, outline = Transparent, shadow = Transparent;
    float outlineWidth = 0, shadowSoftness = 0;
    Vec2 shadowOffset;

    // The material gives lengths as shares of the type size: an outline width of 0.05 at size 40
    // becomes 2 points. PlaceCorners() divides by the size of each sign, so the outline is equally
    // wide around large and small signs of one text.
    static TextLook Of(const Material& material, float size) {
        static const Property faceColor("_FaceColor"), faceColor2("_FaceColor2"), outlineColor("_OutlineColor"),
            outlineWidth("_OutlineWidth"), shadowColor("_ShadowColor"), shadowOffset("_ShadowOffset"),
            shadowSoftness("_ShadowSoftness");
        const Vec4 offset = material.GetVector(shadowOffset);
        return {.face = material.GetColor(faceColor),
                .lower = material.GetColor(faceColor2),
                .outline = material.GetColor(outlineColor),
                .shadow = material.GetColor(shadowColor),
                .outlineWidth = material.GetFloat(outlineWidth) * size,
                .shadowSoftness = material.GetFloat(shadowSoftness) * size,
                .shadowOffset = Vec2{offset.x, offset.y} * size};
    }
};

// On the face, the colour goes from `lower` at the baseline to `upper` at 0.7 of the size, by the
// height of the corner: a top at 0.35 gets an even mix. A sign with its own colour takes just the
// opacity of `own`. Shadow and outline keep their colour and take the opacity of both sign and
// text.
Color ColorOf(const TextGlyph& glyph, int corner, const auto& layer, const Color& own) {
    const Color& sign = glyph.colors[corner];
    Color color = layer.upper;
    if (layer.face) {
        const float height = corner == 1 || corner == 2 ? glyph.top : glyph.bottom;
        color = Lerp(layer.lower, layer.upper, height / 0.7f) * (glyph.ownColor ? sign : sign * own);
        if (glyph.ownColor) color.a *= own.a;
    } else {
        color.a *= sign.a * own.a;
    }
    return color;
}

void PlaceCorners(Vertex* v, const TextGlyph& glyph, const auto& layer, const Matrix& toWorld, const DrawStyle& style,
                  const Color& own) {
    // The edge of a shape lies at 0.5 in the field, and the range from 0 to 1 covers twice the
    // Spread. Growing by half a Spread thus moves the edge from 0.5 to 0.25. The floor of 0.02
    // keeps it above zero, where the empty outside would count as inside.
    constexpr float Spread = float(Font::Face::FieldSpread) / Font::Face::FieldSize;
    // Lengths in points become shares of this sign's size, and those become steps of the distance field.
    const float grown = layer.grown / glyph.size + glyph.bold, softness = layer.softness / glyph.size;
    const std::uint32_t edge =
        Vertex::Edge(std::max(0.02f, 0.5f - grown / (2 * Spread)), std::min(0.5f, softness / (2 * Spread)));
    // The field reaches far beyond the shape; drawing only what this layer can show saves most of the pixels.
    const float spare = glyph.character < 0 ? 0 : std::max(0.0f, Spread - grown - softness - 0.06f);
    // Size of the quad as a share of the type size, worked back from its uv through the pixels of
    // the atlas. Lines under text have uv without extent, so they get no inset. The limit of one
    // half keeps opposite sides from crossing.
    const float wide = (glyph.uv[3].x - glyph.uv[0].x) * GlyphAtlas::Side / Font::Face::FieldSize;
    const float high = (glyph.uv[1].y - glyph.uv[0].y) * GlyphAtlas::Side / Font::Face::FieldSize;
    const float insetX = wide > 0 ? std::min(0.5f, spare / wide) : 0,
                insetY = high > 0 ? std::min(0.5f, spare / high) : 0;
    const auto packed = [&](int corner) {
        Color color = ColorOf(glyph, corner, layer, own) * style.color;
        color.a *= style.opacity;
        return color.Packed();
    };
    const Color* colors = glyph.colors;
    const bool oneColor =
        layer.upper == layer.lower && colors[0] == colors[1] && colors[0] == colors[2] && colors[0] == colors[3];
    const std::uint32_t first = packed(0);
    for (int i = 0; i < 4; ++i) {
        const float tx = i < 2 ? insetX : 1 - insetX, ty = i == 0 || i == 3 ? insetY : 1 - insetY;
        // Positions and uv move inwards by the same shares, so the shape stays where it was.
        // Starting from the four corners instead of a box keeps this right for slanted signs and
        // for those that a caller has moved.
        const auto within = [&](const auto* corners) {
            return Lerp(Lerp(corners[0], corners[3], tx), Lerp(corners[1], corners[2], tx), ty);
        };
        v[i].position = toWorld.Point(within(glyph.corners) + layer.offset);
        v[i].uv = within(glyph.uv);
        v[i].edge = edge;
        v[i].color = oneColor ? first : packed(i);
    }
}

}  // namespace

std::function<std::shared_ptr<const Sprite>(std::string_view)> TextBlock::FindSprite;

TextBlock::TextBlock() = default;
TextBlock::~TextBlock() = default;
TextBlock::TextBlock(TextBlock&&) noexcept = default;
TextBlock& TextBlock::operator=(TextBlock&&) noexcept = default;

void TextBlock::SetText(std::string text) {
    if (text == _text) return;
    _text = std::move(text);
    _layout.reset();
    _valid = false;
}

// Puts the new colour into a copy of the old style; if that equals the new style, nothing else has
// changed. Colour comes in at Draw(), so the layout can stay. The lower limits matter because
// TextLayout divides by the size.
void TextBlock::SetStyle(const TextStyle& style) {
    TextStyle recoloured = _style;
    recoloured.color = style.color;
    const bool onlyColor = recoloured == style;
    _style = style;
    // All lengths are shares of the size.
    _style.size = std::max(style.size, 0.001f);
    _style.minSize = std::max(style.minSize, 0.001f);
    if (onlyColor) return;
    _layout.reset();
    _valid = false;
}

void TextBlock::SetArea(Vec2 size) {
    if (size == _area) return;
    _area = size;
    _valid = false;
}

// Needs a font, which the callers check. Signs hold faces and glyph numbers of the font, so a new
// revision of it calls for a new layout even if text and style are the same.
void TextBlock::ReadText() {
    const unsigned fonts = _style.font->Revision();
    if (_layout && fonts == _fonts) return;
    _fonts = fonts;
    _layout = std::make_unique<TextLayout>(_text, _style);
    _valid = false;
}

void TextBlock::Update() {
    if (!_style.font) return;
    // Comes before the test of `_valid`, which it may clear. A new window alone leaves the shaped
    // text as it is and just places it again, since textures and uv come from an atlas that has
    // been emptied.
    ReadText();
    const unsigned window = GlyphAtlas::Instance().Window();
    if (_valid && window == _window) return;
    _valid = true;
    _window = window;
    _layout->Set(*this);
}

Vec2 TextBlock::PreferredSize(float width) {
    if (!_style.font) return {};
    ReadText();
    // With best fit this is the room at the largest size, whatever the area is. A width of 0
    // breaks lines at line feeds only.
    return _layout->Measure(_style, _style.bestFit ? _style.maxSize : _style.size, _style.wrap ? width : 0);
}

std::vector<TextGlyph>& TextBlock::Glyphs() {
    Update();
    return _glyphs;
}

const std::vector<TextLine>& TextBlock::Lines() {
    Update();
    return _lines;
}

const std::vector<TextLink>& TextBlock::Links() {
    Update();
    return _links;
}

const std::u32string& TextBlock::Characters() {
    // Without a font there is no layout, and the reference must still outlive the call.
    static const std::u32string none;
    Update();
    return _layout ? _layout->Markup().characters : none;
}

Rect TextBlock::Bounds() {
    Update();
    return _bounds;
}

float TextBlock::FittedSize() {
    Update();
    return _fittedSize;
}

// A hit counts over the full height of the line and from the end of one sign to the end of the
// next, not just on the drawn shape. Lines() comes first because it also brings `_glyphs` and
// `_links` up to date.
const TextLink* TextBlock::LinkAt(Vec2 point) {
    for (const TextLine& line : Lines()) {
        if (point.y < line.baseline - line.descent || point.y >= line.baseline + line.ascent) continue;
        float left = line.left;
        for (int i = line.firstGlyph; i < line.firstGlyph + line.glyphCount; ++i) {
            const float right = _glyphs[std::size_t(i)].end;
            if (point.x >= left && point.x < right) {
                for (const TextLink& link : _links) {
                    if (i >= link.firstGlyph && i < link.firstGlyph + link.glyphCount) return &link;
                }
            }
            left = right;
        }
    }
    return nullptr;
}

void TextBlock::Draw(Renderer& renderer, const Matrix& toWorld, const DrawStyle& style) {
    Update();
    if (_glyphs.empty()) return;
    static const Property grey("_Grey");
    TextLook look;
    DrawStyle plain = style;
    if (style.material && style.material->Look() == "Text") {
        look = TextLook::Of(*style.material, _fittedSize);
        // The look now holds the material's values, so the renderer gets the style without it; its
        // grey would be lost and is carried over. A material with another look stays in the style.
        plain.material = nullptr;
        plain.grey = std::max(style.grey, style.material->GetFloat(grey));
    }
    // The shadow grows by the same width, so that it is the shadow of the outlined shape. A
    // transparent outline counts as none for both.
    const float outline = look.outline.a > 0 ? look.outlineWidth : 0;
    if (look.shadow.a > 0) {
        DrawLayer(renderer, toWorld, plain,
                  {look.shadow, look.shadow, outline, look.shadowSoftness, look.shadowOffset, false});
    }
    if (outline > 0) DrawLayer(renderer, toWorld, plain, {look.outline, look.outline, outline, 0, {}, false});
    DrawLayer(renderer, toWorld, plain, {look.face, look.lower.a > 0 ? look.lower : look.face, 0, 0, {}, true});
    DrawPictures(renderer, toWorld, plain);
}

// Signs that share a texture go out in one call. Hidden signs are passed over without ending such
// a run: with textures A, hidden, A, B the first call has two signs and the second one. The
// renderer gives room for `count` quads, so both loops must ask the same `shown`.
void TextBlock::DrawLayer(Renderer& renderer, const Matrix& toWorld, const DrawStyle& style, const Layer& layer) const {
    const auto shown = [&](const TextGlyph& glyph) {
        return glyph.visible && !glyph.picture && (_shown < 0 || glyph.character < _shown);
    };
    for (std::size_t i = 0; i < _glyphs.size();) {
        if (!shown(_glyphs[i])) {
            ++i;
            continue;
        }
        const Texture* texture = _glyphs[i].texture.get();
        std::size_t end = i;
        int count = 0;
        for (; end < _glyphs.size() && (!shown(_glyphs[end]) || _glyphs[end].texture.get() == texture); ++end) {
            count += shown(_glyphs[end]);
        }
        Vertex* v = renderer.DrawDistanceField(count, *texture, 0, style).data();
        for (; i < end; ++i) {
            if (!shown(_glyphs[i])) continue;
            PlaceCorners(v, _glyphs[i], layer, toWorld, style, _style.color);
            v += 4;
        }
    }
}

// Also draws the coloured signs of fonts, such as emoji, which TextLayout marks as pictures. They
// get neither shadow nor outline.
void TextBlock::DrawPictures(Renderer& renderer, const Matrix& toWorld, const DrawStyle& style) const {
    for (const TextGlyph& glyph : _glyphs) {
        if (!glyph.picture || !glyph.visible || (_shown >= 0 && glyph.character >= _shown)) continue;
        DrawStyle faded = style;
        faded.color = {1, 1, 1, style.color.a};  // a dark text has bright pictures
        faded.opacity *= glyph.colors[0].a * _style.color.a;
        Vertex* v = renderer.DrawQuads(1, glyph.texture.get(), faded).data();
        for (int i = 0; i < 4; ++i) {
            v[i].position = toWorld.Point(glyph.corners[i]);
            v[i].uv = glyph.uv[i];
        }
    }
}

}  // namespace engine
