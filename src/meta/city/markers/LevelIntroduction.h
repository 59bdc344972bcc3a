#pragma once

#include "player/Location.h"

#include <functional>

namespace Zelk {

// In a level's BuildingWaiting. The numbers are saved.
ENUM(IntroducingAnimationState, None = 0, Required = 2)

// The levels with a monument cut a city into groups, and each group comes onto the map when the one before is passed.
struct LevelIntroduction {
    using IsMonument = std::function<bool(const PBGame::LevelState&)>;

    // Makes the levels visible whose turn it is, and marks those that are to land before the player's eyes.
    static LevelIntroduction Apply(const Location::LevelStates& levels, const IsMonument& isMonument);

    bool IsWaitingForLocationIntroduce = false;    // it was the first group's turn
    bool IsWaitingForNextDestinationFlow = false;  // it was a later one's
};

}  // namespace Zelk
