#include "engine/ui/MeantTaps.h"

#include "base/Clock.h"
#include "engine/ui/Button.h"

#include <algorithm>

namespace engine {

static constexpr double timeToSee = 0.25, timeToDecide = 0.5;

static bool AreOnOneSpot(Vec2 one, Vec2 other) {
    constexpr float fingerWidth = 60;
    return (one - other).Length() < fingerWidth;
}

MeantTaps& MeantTaps::OfFingers() {
    static MeantTaps taps;
    return taps;
}

MeantTaps& MeantTaps::OfBackKey() {
    static MeantTaps taps;
    return taps;
}

bool MeantTaps::WouldReach(const SceneObject* object, Vec2 place) const {
    const auto* button = object ? object->GetComponent<Button>() : nullptr;
    const bool decides = button && button->decides;
    const double pause = decides ? timeToDecide : timeToSee;
    if (button && button->SecondsThere() < pause) return false;
    return std::ranges::none_of(_taps, [&](const Tap& tap) {
        const bool isOnSpot = AreOnOneSpot(tap.place, place);
        const bool isHasty = decides ? isOnSpot || !tap.hasReachedButton : isOnSpot && tap.hasReachedButton;
        return isHasty && base::Clock::RealTime() - tap.time < pause;
    });
}

bool MeantTaps::Reach(const SceneObject* object, Vec2 place) {
    constexpr size_t mostTaps = 10;
    const bool isReached = WouldReach(object, place);
    _taps.push_front({place, base::Clock::RealTime(), isReached && object && object->GetComponent<Button>()});
    if (_taps.size() > mostTaps) _taps.pop_back();
    return isReached;
}

void MeantTaps::Lift(Vec2 place) {
    const auto tap = std::ranges::find_if(_taps, [&](const Tap& one) { return AreOnOneSpot(one.place, place); });
    if (tap != _taps.end()) tap->time = base::Clock::RealTime();
}

}  // namespace engine
