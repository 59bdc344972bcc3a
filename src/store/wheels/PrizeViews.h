#pragma once

#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "store/wheels/Prize.h"

namespace Zelk {

class GachaOddsItem;
class IConfig;

// Puts the picture of a prize, 170 × 170, in place of what the holder had. Its view is "wheels/prizes/TYPE".
void ShowPrizeIn(engine::SceneObject& holder, const Prize& prize, const IConfig& config, bool withAmount = true);

// The chance of each prize of a wheel.
class OddsPanel : public engine::Component {
public:
    DESCRIBED;
    void Setup(const PrizeList& prizes, const IConfig& config);

private:
    base::Ref<GachaOddsItem> _gachaOddsItem;
    base::Ref<engine::SceneObject> _oddsContainer;
    std::vector<base::Ref<GachaOddsItem>> _rows;
};

struct GachaThemePreset {
    DESCRIBED;
    engine::Color LightColor, DarkColor, GlowColor, ButtonColor, ButtonGlow;
};

// "wheels/Face": the colours of a wheel, which tell a free spin from one that costs something.
class GachaThemeableView : public engine::Component {
public:
    DESCRIBED;
    void ApplyFree() { Apply(_freeGachaThemePreset); }
    void ApplyPaid() { Apply(_paidGachaThemePreset); }

protected:
    void OnCreate() override { ApplyFree(); }

private:
    void Apply(const GachaThemePreset& preset);

    std::vector<base::Ref<engine::Image>> LightSectors, DarkSectors, GlowSectors, Buttons, ButtonGlows;
    GachaThemePreset _freeGachaThemePreset, _paidGachaThemePreset;
};

}  // namespace Zelk
