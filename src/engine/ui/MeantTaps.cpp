/*
 * Judges whether a finger can have meant what it is on, from how long a button has been there,
 * which buttons lay covered and what was tapped of late. Reach asks WouldReach and then notes the
 * tap; Lift corrects that note later, and Look keeps the list of covered buttons that WouldReach
 * reads.
 */
#include "engine/ui/MeantTaps.h"

#include "base/Clock.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

namespace engine {

static constexpr double timeToSee = 0.25, timeToDecide = 0.5;

static bool AreOnOneSpot(Vec2 one, Vec2 other) {
    constexpr float fingerWidth = 60;
    return (one - other).Length() < fingerWidth;
}

static bool Decides(const SceneObject* object) {
    const auto* button = object ? object->GetComponent<Button>() : nullptr;
    return button && button->decides;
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
    const bool decides = Decides(object);
    const double pause = decides ? timeToDecide : timeToSee;
    const auto wasCovered = [&](const Covered& one) { return one.button == object && AreOnOneSpot(one.place, place); };
    if (button && (button->SecondsThere() < pause || std::ranges::any_of(_covered, wasCovered))) return false;
    return std::ranges::none_of(_taps, [&](const Tap& tap) {
        if (tap.dragged && object && object->IsInside(*tap.dragged)) return false;
        const bool isOnSpot = AreOnOneSpot(tap.start, place) || AreOnOneSpot(tap.end, place);
        // A tap in vain elsewhere 0.3 seconds ago holds back a button that decides, but nothing
        // else: the rest minds only a button reached on the same spot.
        const bool isHasty = decides ? isOnSpot || !tap.hasReachedButton : isOnSpot && tap.hasReachedButton;
        return isHasty && base::Clock::RealTime() - tap.time < pause;
    });
}

bool MeantTaps::Reach(const SceneObject* object, Vec2 place) {
    constexpr size_t mostTaps = 10;
    // Asked before the tap is noted, or the tap would count against itself.
    const bool isReached = WouldReach(object, place);
    _taps.push_front({place, place, base::Clock::RealTime(), isReached && object && object->GetComponent<Button>()});
    if (_taps.size() > mostTaps) _taps.pop_back();
    return isReached;
}

bool MeantTaps::StillMeans(const SceneObject* object, const Pointer& pointer) {
    return !Decides(object) || AreOnOneSpot(pointer.start, pointer.position);
}

void MeantTaps::Lift(Vec2 start, Vec2 end, bool hasClicked, const SceneObject* dragged) {
    const auto tap = std::ranges::find(_taps, start, &Tap::start);
    // The time starts anew at the lift, and a button that was reached but not clicked no longer
    // counts as reached. A tap that has dropped out of the list is left alone.
    if (tap != _taps.end()) *tap = {start, end, base::Clock::RealTime(), tap->hasReachedButton && hasClicked, dragged};
}

// Nobody taps on for longer than a second without looking.
void MeantTaps::Look() {
    constexpr double longestPause = 1;
    const double now = base::Clock::RealTime();
    std::erase_if(_covered, [now](const Covered& one) { return now - one.time > timeToSee; });
    if (_taps.empty() || now - _taps.front().time > longestPause) return;
    static std::vector<Graphic*> hits;
    const Vec2 place = _taps.front().end;
    Canvas::Hit(place, hits);
    for (const Graphic* hit : hits) {
        const auto* button = hit->GetComponentInParent<Button>();
        // The first hit is no part of this button, so something covers it. The button stays out of
        // reach until its newest entry is older than timeToSee, and so for a moment after the
        // cover has gone.
        if (button && !hits.front()->Owner().IsInside(button->Owner()))
            _covered.push_back({&button->Owner(), place, now});
    }
}

}  // namespace engine
