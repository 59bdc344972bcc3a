#pragma once

#include "engine/ui/CanvasPart.h"
#include "engine/ui/Touches.h"

namespace Zelk {

// Catches touches where one of some other graphics would, unseen, and tells of each press anywhere else.
class RaycastTargetBasedOnRaycastMasks : public engine::Graphic {
public:
    DESCRIBED;

    std::vector<base::Ref<engine::Graphic>> copyRaycastStateFromMasks;
    base::Event<> ClickHandled;

    bool Catches(engine::Vec2 point) const override;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void Draw(engine::CanvasPass&, const engine::DrawStyle&) override {}

private:
    void OnTouch(const engine::Gesture& touch);
};

}  // namespace Zelk
