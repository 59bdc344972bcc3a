/*
 * The way is kept as places in space, which Draw lengthens step by step, and OnLateUpdate turns it
 * into flat points anew. So the line follows a changing projection even while no place is added.
 */
#include "ui/widgets/lines/TestLineAnimator.h"

namespace Zelk {

DESCRIBE(TestLineAnimator, BASE(engine::Component), FIELD(_line), FIELD(_arrowTip), FIELD(_numOfSteps),
         FIELD(_delayBetweenSteps));

// On the sphere through the start.
static engine::Vec3 AlongGreatCircle(engine::Vec3 start, engine::Vec3 end, float share) {
    const engine::Vec3 from = start.Normalized(), to = end.Normalized();
    // Rounding can push the cosine just past 1, where acos has no result.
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
    _way.clear();
    _line->Points.clear();
    _arrowTip->SetActive(false);
}

void TestLineAnimator::OnLateUpdate() {
    if (_way.empty()) return;
    auto& points = _line->Points;
    points.clear();
    for (const engine::Vec3 place : _way) {
        // Places that the projection does not show are left out, so the arrow sits at the last one
        // seen.
        if (const auto seen = Projection ? Projection(place) : place.Xy()) points.push_back(*seen);
    }
    _arrowTip->SetActive(points.size() > 1);
    if (points.size() < 2) return;
    const engine::Vec2 last = points.back() - points[points.size() - 2];
    _arrowTip->SetLocalAngle(engine::Degrees(std::atan2(last.y, last.x)));
    _arrowTip->SetLocalPosition(points.back());
}

base::Async<> TestLineAnimator::Draw(engine::Vec3 start, engine::Vec3 end, base::Delegate<> onComplete) {
    // At least two, because the share is divided by steps - 1: 20 steps give 0, 1/19 and so on up
    // to 1.
    const int steps = std::max(_numOfSteps, 2);
    for (int step = 0; step < steps; step++) {
        _way.push_back(AlongGreatCircle(start, end, float(step) / float(steps - 1)));
        OnLateUpdate();
        co_await base::Seconds(_delayBetweenSteps);
    }
    onComplete();
}

}  // namespace Zelk
