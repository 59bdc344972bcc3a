#pragma once

#include "base/Enum.h"
#include "ui/effects/DoFlyAnimator.h"

namespace Zelk {

ENUM(GoalFlyMode, GoalFlyAnimator, DoFlyAnimator, WaypointAnimator);

// How one thing flies from the board to its goal. The caller's factoryMethod brings it.
struct GoalIconFlySettings : DoFlySettings {
    GoalFlyMode flyMode = GoalFlyMode::GoalFlyAnimator;  // which of the animators the caller takes
    float rocketRelatedDelay = 0;                        // it stands at its start for so long

    // Without a first curve it waits where it is; without a second one it goes evenly.
    engine::Vec2 midPos;
    float flightDurationFirstSegment = 0, flightDurationSecondSegment = 0;
    std::optional<engine::Curve> motionFirstSegment, motionSecondSegment;
    // Points beside the straight way, over the whole flight. In the first segment motionSecondaryX and
    // motionSecondSecondaryY count, in the second the other two.
    std::optional<engine::Curve> motionSecondaryX, motionSecondaryY, motionSecondSecondaryX, motionSecondSecondaryY;

    // For waypoints: the places of this template's children, seen from the start. Time and curve are the first
    // segment's.
    base::Ref<const engine::SceneObject> relativeWaypointsPrefab;
    float additionalPerTileDelay = 0;
    bool overridePerTileDelay = false;  // so many times that, between these limits, instead of the tile's index
    engine::Vec2 randomTileDelayLimits;
    bool disableXMirroring = false;
};

// Flies a thing to a point in between, and from there to its goal. Done once it is there, or gone.
class GoalIconFlyAnimator : public engine::Component {
public:
    DESCRIBED;
    static GoalIconFlyAnimator& Instance();
    base::Async<> Launch(GoalIconFlySettings settings);
};

// Flies a thing along a curve that somebody drew, mirrored on the left half of the board.
class WaypointFlyAnimator : public engine::Component {
public:
    DESCRIBED;
    static WaypointFlyAnimator& Instance();
    // The tiles of a match follow each other by their index; -1: it is alone.
    base::Async<> Launch(GoalIconFlySettings settings, int matchIndex, engine::Vec2 centerPosition);
};

}  // namespace Zelk
