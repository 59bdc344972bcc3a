#pragma once

#include "level/Level.h"
#include "level/LevelMessages.h"
#include "match3/rules/AssistState.h"
#include "match3/rules/PlayerInput.h"

namespace Zelk {

// Hears of all that happens in an attempt, on the main thread. The generator's state is that before what is told.
// A level makes a LevelAnalyticsReporter, unless the game's context has another.
class ILevelAnalyticsReporter {
public:
    using RandomState = NetRandomGenerationValues;
    using Price = std::vector<std::pair<std::string, int64_t>>;
    struct LevelEnd {
        LevelOutcome Outcome;
        int ShuffleCount;
        std::vector<std::string> InventoryPowerUps;  // brought along; with "_inf" if they cost nothing
        AssistState Original, ProgressAchieved;
    };

    virtual ~ILevelAnalyticsReporter() = default;

    virtual void LevelStarted(const Level&, const std::string& /*activeGameEvent*/) {}
    virtual void ReportLevelEnded(const Level&, const LevelEnd&) {}
    virtual void ReportStuckEvent(const Level&, const std::string& /*details*/) {}
    virtual std::string GetReplayData() const { return ""; }

    virtual void RegisterPlayerMove(const RandomState&, const PlayerInput&) {}
    virtual void RegisterFirstMove() {}
    virtual void RegisterWastedMove() {}  // it has brought no goal nearer
    virtual void RegisterPowerUpCreatedDuringGame() {}
    virtual void RegisterItemDestroyedOn(const Tile&) {}

    virtual void BoostUsed(const std::string& /*booster*/) {}
    virtual void RegisterAppliedAutoBoosters(const std::vector<AutoBoostInstance>&) {}
    virtual void MovesBought(const Price&) {}
    virtual void RegisterMovesAdded(const RandomState&, int /*moves*/) {}
    virtual void RegisterSuperDiscoBallValueUpdate(const RandomState&, float /*value*/) {}
};

}  // namespace Zelk
