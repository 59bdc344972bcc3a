#include "match3/view/M3Settings.h"

#include "engine/assets/Assets.h"

namespace Zelk {

DESCRIBE(TileFallingSettings, FIELD(StartFallingSpeed), FIELD(MaxFallingSpeed), FIELD(TimeToReachMaxSpeed),
         FIELD(StartToMaxSpeedCurve));
DESCRIBE(TileDestroySettings, FIELD(Duration), FIELD(BusyTime));
DESCRIBE(M3Settings, FIELD(TileFallingSettings), FIELD(Match), FIELD(TileDestroyByBooster), FIELD(TapsToFire),
         FIELD(SwapTime), FIELD(MergeTime), FIELD(AutoMatchDelay));

const M3Settings& M3Settings::Get() {
    static const M3Settings builtIn;
    if (!engine::Assets::IsOpen() || !engine::Assets::Has<M3Settings>("M3Settings")) return builtIn;
    static engine::Asset<M3Settings> file("M3Settings");
    return file.IsFound() ? *file : builtIn;
}

}  // namespace Zelk
