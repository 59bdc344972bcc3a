#pragma once

#include "match3/rules/turn/GravitySystem.h"

// Levels with everything on them, each from its own seed.
namespace Zelk {

struct RandomLevel {
    LevelState state;
    SimulationInputParams params;

    // Plain boards hold coloured tiles alone.
    explicit RandomLevel(uint32_t seed, bool isPlain = false);
    // Mostly something that does something.
    PlayerInput AnyInput(RandomSystem& random) const;
};

}  // namespace Zelk
