#pragma once

#include "engine/assets/Asset.h"
#include "engine/draw/Sprite.h"
#include "engine/scene/Component.h"

namespace Zelk {

// Drops a handful of icons into a counter, for gains whose origin has no flights of its own.
class DroppableAnimator : public engine::Component {
public:
    DESCRIBED;
    struct Drop {
        engine::Asset<engine::Sprite> icon;
        std::vector<engine::Vec2> fromPositions;  // none: the middle of the screen
        engine::Vec2 toPosition;
        int64_t preferredCount = 0;
        float delay = 0;
    };

    float FlightDuration = 0.9f;

    base::Async<> AnimateDroppables(Drop drop);  // done when all have arrived, or were taken back
    void Interrupt();

private:
    int _stepsCount = 4, _minAdjustableCount = 1, _maxAdjustableCount = 12;
    float _extraFlyTimePerDroppable = 0.05f, _maxStartDelay = 0.1f, _delayBetweenSteps = 0.3f;
    float _minOffset = 0.02f, _maxOffset = 0.2f;

    float _prepOffsetMult = 1;  // launches bend to the two sides in turn
    std::vector<base::Async<>> _launches;
};

}  // namespace Zelk
