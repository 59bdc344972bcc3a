#include "ui/widgets/lines/TestLineAnimator.h"

#include <numbers>

namespace Zelk {

DESCRIBE(TestLineAnimator, BASE(engine::Component), FIELD(_line), FIELD(_arrowTip), FIELD(_numOfSteps),
         FIELD(_delayBetweenSteps));

// On the sphere through the start.
static engine::Vec3 AlongGreatCircle(engine::Vec3 start, engine::Vec3 end, float share) {
    const engine::Vec3 from = start.Normalized(), to = end.Normalized();
    const float cosine = std::clamp(from.Dot(to), -1.0f, 1.0f), angle = std::acos(cosine) * share;
    const engine::Vec3 aside = (to - from * cosine).Normalized();
    return (from * std::cos(angle) + aside * std::sin(angle)) * start.Length();
}

void TestLineAnimator::GenerateLine(engine::Vec3 start, engine::Vec3 end, base::Delegate<> onComplete) {
    Reset();
    Start(Draw(start, end, std::move(onComplete)));
}

void TestLineAnimator::Reset() {
    StopAll();
    _line->Points.clear();
    _arrowTip->SetActive(false);
}

base::Async<> TestLineAnimator::Draw(engine::Vec3 start, engine::Vec3 end, base::Delegate<> onComplete) {
    const int steps = std::max(_numOfSteps, 2);
    for (int step = 0; step < steps; step++) {
        const engine::Vec2 point = AlongGreatCircle(start, end, float(step) / float(steps - 1)).Xy();
        if (step > 0) {
            const engine::Vec2 way = point - _line->Points.back();
            _arrowTip->SetActive(true);
            _arrowTip->SetLocalAngle(std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
        }
        _arrowTip->SetLocalPosition(point);
        _line->Points.push_back(point);
        co_await base::Seconds(_delayBetweenSteps);
    }
    onComplete();
}

}  // namespace Zelk
