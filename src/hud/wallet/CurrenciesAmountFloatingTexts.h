#pragma once

#include "engine/motion/Curve.h"
#include "player/wallet/CurrencyDictionary.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

namespace Zelk {

// A block of what the player has got, which grows and rises over the screen before its icons drop into the counters.
class CurrenciesAmountFloatingTexts : public engine::Component {
public:
    DESCRIBED;
    float FlyingCoinsAnimationDelay = 2.8f;

    void StartFloatingAnimation(const CurrencyDictionary& amounts);
    // Rows are centred, and none is left with a single item.
    static std::vector<engine::Vec2> Layout(int count, int itemsPerLine, engine::Vec2 distance);

private:
    base::Ref<UICurrencyBaseComponent> _itemTemplate;
    float _floatingAnimationDuration = 3;
    int _itemsPerLine = 3;
    engine::Vec2 _itemsDistance{100, 100};
    engine::Curve _scaleCurve, _positionYCurve;
    engine::Tween _rise;
};

}  // namespace Zelk
