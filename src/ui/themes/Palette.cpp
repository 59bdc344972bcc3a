/*
 * Hands the colours and sprites of a palette to the graphics of a view. The view's data names a
 * slot, two tables turn that name into a getter of IPalette, and Dress sets the result on each
 * graphic listed. Material and gradients take another way, through a PaletteEffects on the same
 * object.
 */
#include "ui/themes/Palette.h"

#include "engine/ui/Label.h"
#include "ui/themes/PaletteEffects.h"

namespace Zelk {

DESCRIBE(PaletteSettings, FIELD(_color1), FIELD(_color2), FIELD(_color3), FIELD(_color4), FIELD(_color5),
         FIELD(_progressBarSprite), FIELD(_hatSprite), FIELD(_starSprite), FIELD(_stampSprite), FIELD(_gradient),
         FIELD(_ribbonSprite), FIELD(_gradientConfig), FIELD(_topElementBgSprite), FIELD(_ruveduBgSprite),
         FIELD(_boosterHighlightSprite), FIELD(_boosterBgSprite), FIELD(_settingsBgColor), FIELD(_shadowColor),
         FIELD(_shadow2Color), FIELD(_bgColor), FIELD(_material), FIELD(_separatorColor), FIELD(_separatorShadowColor));
DESCRIBE(PaletteApplier, BASE(engine::Component), FIELD(colors), FIELD(outlines), FIELD(sprites));

namespace {

// Pairs a name from the data with the getter that answers it; T is what the getter returns.
template <class T>
struct Slot {
    std::string_view name;
    T (IPalette::*get)() const;
};
// SLOT(Color1) gives {"Color1", &IPalette::GetColor1}, so a name and its getter cannot drift
// apart.
#define SLOT(name) {#name, &IPalette::Get##name}
constexpr Slot<IPalette::Color> colorSlots[] = {SLOT(Color1),
                                                SLOT(Color2),
                                                SLOT(Color3),
                                                SLOT(Color4),
                                                SLOT(Color5),
                                                SLOT(BgColorConfig),
                                                SLOT(SettingsBgColor),
                                                SLOT(ShadowColor),
                                                SLOT(Shadow2Color),
                                                SLOT(SeparatorColor),
                                                SLOT(SeparatorShadowColor)};
constexpr Slot<IPalette::Sprite> spriteSlots[] = {SLOT(Sprite1),       SLOT(Sprite2),         SLOT(Sprite3),
                                                  SLOT(Sprite4),       SLOT(BgSprite),        SLOT(RuveduBgSprite),
                                                  SLOT(BoosterSprite), SLOT(BoosterBgSprite), SLOT(RibbonSprite)};
#undef SLOT

template <class Part>
void Dress(const auto& parts, const auto& slots, const IPalette& palette, auto dress) {
    for (const auto& [name, graphics] : parts) {
        const auto slot = std::ranges::find_if(slots, [&name = name](auto& one) { return one.name == name; });
        // An unknown name throws even if its list is empty. Parts dressed before it keep their new
        // look.
        if (slot == std::end(slots)) throw base::BadData("a palette has no " + name);
        for (const auto& graphic : graphics) {
            // The cast gives null for an empty reference and for a graphic of another kind, such
            // as a label among the sprites; both are passed over.
            if (auto* part = dynamic_cast<Part*>(graphic.Get())) dress(*part, (palette.*slot->get)());
        }
    }
}

}  // namespace

void PaletteApplier::Apply(const IPalette* palette) {
    // Without a palette the view keeps the look it has.
    if (!palette) return;
    Dress<engine::Graphic>(colors, colorSlots, *palette, [](auto& part, auto color) { part.color = color; });
    Dress<engine::Label>(outlines, colorSlots, *palette, [](auto& text, auto color) { text.outlineColor = color; });
    Dress<engine::Image>(sprites, spriteSlots, *palette, [](auto& image, auto sprite) {
        image.sprite = sprite;
        // Set both ways, so an image hidden by one palette comes back with the next that has a
        // sprite for it.
        image.SetEnabled(bool(sprite));
    });
    if (auto* effects = GetComponent<PaletteEffects>()) effects->Apply(*palette);
}

}  // namespace Zelk
