#pragma once

#include "base/Describe.h"
#include "engine/motion/Curve.h"

namespace Zelk {

// How tiles fall, in cells and seconds. Downward speeds are negative.
struct TileFallingSettings {
    DESCRIBED;
    float StartFallingSpeed = -4;
    float MaxFallingSpeed = -24;
    float TimeToReachMaxSpeed = 0.33f;
    engine::Curve StartToMaxSpeedCurve = engine::Ease::Linear;
};

// How matched tiles go.
struct TileDestroySettings {
    DESCRIBED;
    float Duration = 0.2f;  // of the picture
    float BusyTime = 0.1f;  // how long nothing else may enter the cell
};

// What the board's looks and pace depend on. The values here are those of the game; a file M3Settings in the settings
// may change them.
struct M3Settings {
    DESCRIBED;
    Zelk::TileFallingSettings TileFallingSettings;
    TileDestroySettings Match, TileDestroyByBooster;
    int TapsToFire = 1;  // a special tile
    float SwapTime = 0.17f;
    float MergeTime = 0.18f;       // of tiles that become a special one
    float AutoMatchDelay = 0.09f;  // tiles that have just landed are seen before they match

    static const M3Settings& Get();
};

}  // namespace Zelk
