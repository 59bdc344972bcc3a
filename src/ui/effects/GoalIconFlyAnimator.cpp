/*
 * Flies a thing to its goal in one of two ways: over a middle point with a curve for each segment,
 * or along a path built from a template's children. Both launches wait, fetch the thing through
 * Place, tell the start, move it and finish in Arrive. The thing may vanish during a wait, so its
 * reference is checked again afterwards; if it is gone, neither the arrival callback nor the
 * release method is called.
 */
#include "ui/effects/GoalIconFlyAnimator.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "ui/views/OnePerScene.h"

namespace Zelk {

using engine::SceneObject, engine::Vec3;
using Item = base::Ref<SceneObject>;

DESCRIBE(GoalIconFlyAnimator, BASE(engine::Component));
DESCRIBE(WaypointFlyAnimator, BASE(engine::Component));

namespace {

bool IsValidCurve(const std::optional<engine::Curve>& curve) {
    // A curve that has no list of keys passes, but a list needs two keys or more to count.
    return curve && (!curve->Keys() || curve->Keys()->size() >= 2);
}

float At(const std::optional<engine::Curve>& curve, float time, float otherwise = 0) {
    return IsValidCurve(curve) ? curve->At(time) : otherwise;
}

// Empty if the caller has nothing to fly.
Item Place(const GoalIconFlySettings& how) {
    // This runs before the thing is asked for, so it runs even if the factory then brings none.
    if (how.onStartCallback) base::Guard(how.onStartCallback);
    SceneObject* item = how.factoryMethod ? how.factoryMethod() : nullptr;
    if (item) how.PlaceAtStart(*item);
    return item;
}

void Arrive(const GoalIconFlySettings& how, const Item& item) {
    // The flight loops end before their share reaches 1, so the last step onto the goal is made
    // here.
    item->SetPosition({how.toPos, item->Position().z});
    if (how.onTargetReachedCallback) base::Guard([&] { how.onTargetReachedCallback(0); });
    // The callback may have removed the thing, hence the second check.
    if (item && how.releaseMethod) how.releaseMethod(*item);
}

}  // namespace

GoalIconFlyAnimator& GoalIconFlyAnimator::Instance() { return OnePerScene<GoalIconFlyAnimator>(); }
WaypointFlyAnimator& WaypointFlyAnimator::Instance() { return OnePerScene<WaypointFlyAnimator>(); }

base::Async<> GoalIconFlyAnimator::Launch(GoalIconFlySettings how) {
    if (how.startDelay > 0) co_await base::Seconds(how.startDelay);
    const Item item = Place(how);
    if (!item) co_return;
    if (how.rocketRelatedDelay > 0) co_await base::Seconds(how.rocketRelatedDelay);
    // One frame passes even without any delay, and the start position is read only after it.
    co_await base::NextFrame();
    if (!item) co_return;
    how.TellStart();

    const Vec3 start = item->Position(), middle{how.midPos, start.z}, target{how.toPos, start.z};
    const float first = how.flightDurationFirstSegment, second = how.flightDurationSecondSegment;
    float total = 0;
    // A duration of 0 skips the loop, and with it the division by that duration.
    for (; item && total < first; total += base::Clock::Delta()) {
        const float whole = total / (first + second);
        item->SetPosition(Lerp(start, middle, At(how.motionFirstSegment, total / first)) +
                          Vec3(At(how.motionSecondaryX, whole), At(how.motionSecondSecondaryY, whole)));
        co_await base::NextFrame();
    }
    // This segment counts its own time from 0, while total keeps what the first one really took.
    // With segments of 0.4 and 0.6 seconds and a first loop that ended at 0.41, the sideways
    // curves go on at 0.41 of the whole.
    for (float time = 0; item && time < second; time += base::Clock::Delta()) {
        const float whole = (total + time) / (first + second);
        item->SetPosition(Lerp(middle, target, At(how.motionSecondSegment, time / second, time / second)) +
                          Vec3(At(how.motionSecondSecondaryX, whole), At(how.motionSecondaryY, whole)));
        co_await base::NextFrame();
    }
    if (item) Arrive(how, item);
}

base::Async<> WaypointFlyAnimator::Launch(GoalIconFlySettings how, int matchIndex, engine::Vec2 centerPosition) {
    if (how.startDelay > 0) co_await base::Seconds(how.startDelay);
    const Item item = Place(how);
    if (!item) co_return;
    const auto [least, most] = how.randomTileDelayLimits;
    // A lone thing with index -1 counts as 0. Index 3 with 0.05 seconds per tile and a delay of
    // 0.2 waits 0.35 seconds.
    const float turn =
        how.overridePerTileDelay ? base::Random::Shared().Range(least, most) : float(std::max(0, matchIndex));
    const float wait = how.rocketRelatedDelay + turn * how.additionalPerTileDelay;
    if (wait > 0) co_await base::Seconds(wait);
    if (!item) co_return;

    const Vec3 start = item->Position();
    const float mirror = how.disableXMirroring || start.x > centerPosition.x ? 1 : -1;
    std::vector<Vec3> path;
    if (how.relativeWaypointsPrefab) {
        for (const auto* point : how.relativeWaypointsPrefab->Children()) {
            // A child at x 100 lies 100 to the right of the start, or to the left if mirrored; the
            // factor 0 keeps the path at the depth of the start.
            path.push_back(start + point->LocalPosition() * Vec3(mirror, 1, 0));
        }
    }
    path.emplace_back(how.toPos, start.z);
    how.TellStart();
    // Stands in for a missing or invalid curve: the share stays 0, so the thing rests at its start
    // for the whole duration and Arrive then puts it on the goal.
    const engine::Curve resting(std::vector<engine::CurveKey>{{0, 0}, {1, 0}});
    auto flight = engine::Tween::Path(*item, std::move(path), how.flightDurationFirstSegment);
    flight.SetEase(IsValidCurve(how.motionFirstSegment) ? *how.motionFirstSegment : resting);
    co_await flight.Done();
    if (item) Arrive(how, item);
}

}  // namespace Zelk
