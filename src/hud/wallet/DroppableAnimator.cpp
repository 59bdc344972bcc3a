/*
 * Turns one drop into a launch of DoFlyAnimator for each origin, with its own bend, random delay
 * and duration, and waits frame by frame until they are done. The handles are also kept in the
 * component, so that an interruption can stop the launches of several drops that overlap.
 */
#include "hud/wallet/DroppableAnimator.h"

#include "base/Random.h"
#include "engine/scene/Screen.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/DoFlyAnimator.h"

namespace Zelk {

DESCRIBE(DroppableAnimator, BASE(engine::Component), FIELD(FlightDuration), FIELD(_stepsCount),
         FIELD(_minAdjustableCount), FIELD(_maxAdjustableCount), FIELD(_extraFlyTimePerDroppable),
         FIELD(_maxStartDelay), FIELD(_delayBetweenSteps), FIELD(_minOffset), FIELD(_maxOffset));

base::Async<> DroppableAnimator::AnimateDroppables(Drop drop) {
    if (drop.fromPositions.empty()) drop.fromPositions.push_back(engine::Screen::Area().Centre());
    DoFlySettings settings;
    settings.icon = drop.icon;
    settings.toPos = drop.toPosition;
    settings.stepsCount = drop.preferredCount > 0
                              ? int(std::clamp<int64_t>(drop.preferredCount, _minAdjustableCount, _maxAdjustableCount))
                              : _stepsCount;
    settings.stepDelay = _delayBetweenSteps;
    settings.flightDuration = FlightDuration;
    settings.onStartCallback = [] { AudioProxy::PlaySound("CurrencyFlyStart"); };
    settings.onTargetReachedCallback = [](int) { AudioProxy::PlaySound("CurrencyFlyEnd"); };

    std::vector<base::Async<>> launches;
    for (const engine::Vec2 from : drop.fromPositions) {
        // Flipped before use and kept between calls, so even drops with a single origin change
        // sides: the first launch gets offsets from -0.02 to -0.2, the second from 0.02 to 0.2.
        _prepOffsetMult = -_prepOffsetMult;
        settings.fromPos = from;
        settings.minPrepOffset = _minOffset * _prepOffsetMult;
        settings.maxPrepOffset = _maxOffset * _prepOffsetMult;
        settings.startDelay = drop.delay + base::Random::Shared().Range(0.0f, _maxStartDelay);
        launches.push_back(DoFlyAnimator::Instance().Launch(settings));
        // Applies from the next origin on: three of them fly 0.9, 0.95 and 1 second.
        settings.flightDuration += _extraFlyTimePerDroppable;
    }
    // Finished handles go first, or the list would grow with each drop. The wait below uses the
    // local list, because Interrupt empties this one.
    std::erase_if(_launches, [](const auto& launch) { return launch.IsDone(); });
    _launches.insert(_launches.end(), launches.begin(), launches.end());
    while (!std::ranges::all_of(launches, &base::Async<>::IsDone)) co_await base::NextFrame();
}

void DroppableAnimator::Interrupt() {
    for (auto& launch : std::exchange(_launches, {})) launch.Stop();
}

}  // namespace Zelk
