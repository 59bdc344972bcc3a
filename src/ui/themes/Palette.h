/*
 * Separates what a palette holds from the parts that wear it. IPalette is the set of questions,
 * PaletteSettings answers them from its described fields, and PaletteApplier asks them for the
 * graphics that a view lists by name. The getter names are therefore part of the data: a view
 * writes them without "Get", and renaming one means changing the views too.
 */
#pragma once

#include "engine/assets/Assets.h"
#include "engine/motion/Curve.h"
#include "engine/ui/Image.h"

namespace Zelk {

// The colours and pictures in which an event shows the common parts of the interface.
class IPalette {
public:
    using Color = engine::Color;
    using Sprite = engine::Asset<engine::Sprite>;
    virtual ~IPalette() = default;

    // A view reaches this as "Color1". That works only for getters with a row in the slot tables
    // of Palette.cpp; a new getter needs its own row there.
    virtual Color GetColor1() const = 0;
    virtual Color GetColor2() const = 0;
    virtual Color GetColor3() const = 0;
    virtual Color GetColor4() const = 0;
    virtual Color GetColor5() const = 0;
    // Has no slot, so a view cannot name it in a PaletteApplier; PaletteEffects puts it on its
    // "materials".
    virtual engine::Asset<engine::Material> GetMaterial1() const = 0;
    virtual Sprite GetSprite1() const = 0;
    virtual Sprite GetSprite2() const = 0;
    virtual Sprite GetSprite3() const = 0;
    virtual Sprite GetSprite4() const = 0;
    virtual engine::Gradient GetGradientConfig() const = 0;  // for texts
    virtual Color GetBgColorConfig() const = 0;
    virtual Sprite GetBgSprite() const = 0;
    virtual Sprite GetRuveduBgSprite() const = 0;
    virtual Color GetSettingsBgColor() const = 0;
    virtual Color GetShadowColor() const = 0;
    virtual Color GetShadow2Color() const = 0;
    virtual Sprite GetBoosterSprite() const = 0;
    virtual Sprite GetBoosterBgSprite() const = 0;
    // Fills the areas of GradientGraphic, while the one from GetGradientConfig colours letters.
    virtual engine::Gradient GetGradient() const = 0;
    virtual Sprite GetRibbonSprite() const = 0;
    virtual Color GetSeparatorColor() const = 0;
    virtual Color GetSeparatorShadowColor() const = 0;
};

// One from content/settings/palettes:  Asset<PaletteSettings>("palettes/Festival")
class PaletteSettings : public IPalette {
public:
    DESCRIBED;

    Color GetColor1() const override { return _color1; }
    Color GetColor2() const override { return _color2; }
    Color GetColor3() const override { return _color3; }
    Color GetColor4() const override { return _color4; }
    Color GetColor5() const override { return _color5; }
    engine::Asset<engine::Material> GetMaterial1() const override { return _material; }
    // The numbered sprites are stored under other names: a view that lists "Sprite1" gets
    // _progressBarSprite, and "Sprite4" gets _stampSprite.
    Sprite GetSprite1() const override { return _progressBarSprite; }
    Sprite GetSprite2() const override { return _hatSprite; }
    Sprite GetSprite3() const override { return _starSprite; }
    Sprite GetSprite4() const override { return _stampSprite; }
    engine::Gradient GetGradientConfig() const override { return _gradientConfig; }
    // The slot is called "BgColorConfig" although the field is _bgColor; "BgColor" in a view would
    // make PaletteApplier throw.
    Color GetBgColorConfig() const override { return _bgColor; }
    // Another pair whose names differ: "BgSprite" in a view shows _topElementBgSprite.
    Sprite GetBgSprite() const override { return _topElementBgSprite; }
    Sprite GetRuveduBgSprite() const override { return _ruveduBgSprite; }
    Color GetSettingsBgColor() const override { return _settingsBgColor; }
    Color GetShadowColor() const override { return _shadowColor; }
    Color GetShadow2Color() const override { return _shadow2Color; }
    // "BoosterSprite" is the highlight, and "BoosterBgSprite" below is what _boosterBgSprite
    // holds.
    Sprite GetBoosterSprite() const override { return _boosterHighlightSprite; }
    Sprite GetBoosterBgSprite() const override { return _boosterBgSprite; }
    engine::Gradient GetGradient() const override { return _gradient; }
    Sprite GetRibbonSprite() const override { return _ribbonSprite; }
    Color GetSeparatorColor() const override { return _separatorColor; }
    Color GetSeparatorShadowColor() const override { return _separatorShadowColor; }

private:
    // A further colour for views takes a field here, its FIELD entry in DESCRIBE, a getter in both
    // classes and a SLOT row.
    Color _color1, _color2, _color3, _color4, _color5;
    Color _settingsBgColor, _shadowColor, _shadow2Color, _bgColor, _separatorColor, _separatorShadowColor;
    Sprite _progressBarSprite, _hatSprite, _starSprite, _stampSprite, _ribbonSprite;
    Sprite _topElementBgSprite, _ruveduBgSprite, _boosterHighlightSprite, _boosterBgSprite;
    engine::Gradient _gradient, _gradientConfig;
    engine::Asset<engine::Material> _material;
};

// Gives the parts of a view what a palette has for them, by the name of its getter:
//
//     "PaletteApplier": {"sprites": {"RibbonSprite": ["@Ribbon"]}, "outlines": {"ShadowColor": ["@Ribbon/Title"]}}
class PaletteApplier : public engine::Component {
public:
    DESCRIBED;
    // An image for which the palette has no sprite is hidden.
    void Apply(const IPalette* palette);

private:
    using Parts = base::OrderedMap<std::string, std::vector<base::Ref<engine::Graphic>>>;
    // Keys are slot names, values the graphics to dress. Colours go to graphics of all kinds,
    // outlines only to labels and sprites only to images. A graphic may stand in more than one
    // map, as a label with both a colour and an outline does.
    Parts colors, outlines, sprites;
};

}  // namespace Zelk
