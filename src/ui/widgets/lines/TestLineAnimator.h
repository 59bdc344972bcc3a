#pragma once

#include "ui/widgets/lines/UILineRenderer.h"

namespace Zelk {

// Draws the way between two places on a globe step by step, with an arrow at its end. The globe's centre is the origin
// of the line, which shows it from the front.
class TestLineAnimator : public engine::Component {
public:
    DESCRIBED;
    void GenerateLine(engine::Vec3 start, engine::Vec3 end, base::Delegate<> onComplete = {});
    void Reset();
    // For a globe that turns meanwhile: where a place is seen now, or nothing if it lies on the far side.
    std::function<std::optional<engine::Vec2>(engine::Vec3)> Projection;

protected:
    void OnLateUpdate() override;

private:
    base::Async<> Draw(engine::Vec3 start, engine::Vec3 end, base::Delegate<> onComplete);

    base::Ref<UILineRenderer> _line;
    base::Ref<engine::SceneObject> _arrowTip;  // a child of the line, drawn pointing right
    int _numOfSteps = 20;
    float _delayBetweenSteps = 0.1f;
    std::vector<engine::Vec3> _way;
};

}  // namespace Zelk
