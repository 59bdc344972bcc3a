/*
 * Puts together a text style from the label's own fields and its LabelStyle, and hands it with the
 * text to a TextBlock that measures and draws. The fields may be written at any moment, so
 * measuring, drawing and Block() each call Update() first, which passes on only what differs.
 */
#include "engine/ui/Label.h"

#include "engine/text/TextDirection.h"

namespace engine {

DESCRIBE(LabelStyle, FIELD(font), FIELD(size), FIELD(color), FIELD(outline), FIELD(drop), FIELD(outlineColor),
         FIELD(dropColor), FIELD(lineSpacing), FIELD(letterSpacing));
DESCRIBE(Label, BASE(Graphic), FIELD(text), FIELD(style), FIELD(outlineColor), FIELD(font), FIELD(size), FIELD(bold),
         FIELD(italic), FIELD(align), FIELD(place), FIELD(wrap), FIELD(overflow), FIELD(bestFit), FIELD(minSize),
         FIELD(lineSpacing), FIELD(letterSpacing), FIELD(tags), FIELD(shown));

const Material* LabelStyle::GetMaterial(const std::optional<Color>& otherOutline) const {
    // Plain letters need no material of their own.
    if (outline <= 0 && drop <= 0) return nullptr;
    Color around = otherOutline.value_or(outlineColor);
    // One material is kept for each outline color, so labels with the same color share it.
    for (const auto& [color, material] : _materials) {
        if (color == around.Packed()) return &material;
    }
    // Labels keep pointers to these only while they draw.
    Material& made = _materials.emplace_back(around.Packed(), Material("label", "Text")).second;
    made.Set("_OutlineColor", around);
    // Widths are given in proportion to the letters: an outline of 2 at size 40 becomes 0.05.
    made.Set("_OutlineWidth", outline / size);
    if (drop > 0) {
        // A fully transparent drop color stands for the outline's.
        made.Set("_ShadowColor", dropColor.a > 0 ? dropColor : around);
        made.Set("_ShadowOffset", Vec4{0, -drop / size, 0, 0});
    }
    return &made;
}

void Label::SetLiteral(std::string typed) {
    text = std::move(typed);
    // With tags off brackets show as typed. Literal() is for typed text that goes into a text with
    // tags.
    tags = false;
}

// Each bracket gets a stretch of its own, so that nothing typed can close one.
std::string Label::Literal(std::string_view typed) {
    std::string safe;
    for (const char sign : typed) safe += sign == '<' ? "<noparse><</noparse>" : std::string(1, sign);
    return KeepDirection(std::move(safe));
}

TextBlock& Label::Block() {
    Update();
    return _block;
}

// True if anything but the area has changed.
bool Label::Update() const {
    static const LabelStyle plain;
    const LabelStyle& way = style.Get() ? *style.Get() : plain;
    // The label's own font comes first, then the style's, then the usual one.
    const Asset<Font>& letters = font ? font : way.font ? way.font : _usualFont;
    // A size or line spacing of 0 or less leaves the choice to the style. Letter spacing may be
    // negative, so there only 0 does.
    TextStyle wanted{letters.Share(),
                     size > 0 ? size : way.size,
                     way.color,
                     bold,
                     italic,
                     align,
                     place,
                     wrap,
                     overflow,
                     bestFit,
                     minSize,
                     size > 0 ? size : way.size,
                     lineSpacing > 0 ? lineSpacing : way.lineSpacing,
                     letterSpacing != 0 ? letterSpacing : way.letterSpacing,
                     tags};
    bool changed = false;
    if (text != _block.GetText()) {
        _block.SetText(text);
        changed = true;
    }
    if (!(wanted == _block.Style())) {
        _block.SetStyle(wanted);
        changed = true;
    }
    // Marks the measured size as out of date. A new area does not, as PreferredSize() measures for
    // the width it is given.
    if (changed) _preferredWidth = -1;
    _block.SetArea(Owner().Rect()->Size());
    _block.SetShown(shown);
    return changed;
}

void Label::FitOnce() {
    if (bestFit) return;
    // Switched on for a single measurement whose result stays in size; from then on the text may
    // change without changing its size.
    bestFit = true;
    size = Block().FittedSize();
    bestFit = false;
}

Vec2 Label::PreferredSize(float width) const {
    Update();
    // Asking again for the same width costs no new measurement.
    if (_preferredWidth != width) {
        // Text that does not wrap is measured as wide as it likes, which 0 stands for.
        _preferred = _block.PreferredSize(wrap ? width : 0);
        _preferredWidth = width;
    }
    return _preferred;
}

void Label::Draw(CanvasPass& pass, const DrawStyle& around) {
    Update();
    DrawStyle drawn = around;
    if (const LabelStyle* way = style.Get()) {
        // A material set on the label itself goes before the style's, and then outline and drop
        // are not taken from the style.
        if (!drawn.material) drawn.material = way->GetMaterial(outlineColor);
    }
    Rect area = Owner().Rect()->Rect();
    // Moves the block's origin to the rectangle's corner: 100 by 40 around a central pivot starts
    // at (-50, -20).
    _block.Draw(*pass.renderer, Owner().ToWorld() * Matrix::Translation({area.x, area.y}), drawn);
}

namespace {

AssetKind LabelStyleKind() {
    auto kind =
        MakeRecordKind(base::TypeOf<LabelStyle>(), []() -> AssetKind::Value { return std::make_shared<LabelStyle>(); });
    kind.name = "text style";
    kind.within = "textStyles";
    return kind;
}

}  // namespace

}  // namespace engine

DEFINE_ASSET_KIND(engine::LabelStyle, engine::LabelStyleKind())
