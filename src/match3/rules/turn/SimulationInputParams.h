#pragma once

#include "match3/rules/AssistState.h"
#include "match3/rules/GoalScoreRules.h"
#include "match3/rules/turn/SpawnerSettings.h"
#include "match3/rules/turn/TargetingWeights.h"

#include "base/OrderedMap.h"

#include <memory>
#include <optional>

namespace Zelk {

ENUM_OF(uint8_t, AutoBoosterSettlePriorityType, None, PowerUpMatchesPriority, SimpleMatchPriority,
        SimpleTileWithinMatchPriority, PropellerFormationPriority, LineBreakerFormationPriority, BombFormationPriority,
        ColorBombFormationPriority)

// In which order the tiles that a colour bomb turns into boosters get their bolts.
ENUM_OF(uint8_t, LightningsTargetingOrderType, Default, ByAscendingDistance, Random)

struct SlotMachineOutcome {
    int Count = 0;
    float Weight = 0;
};

// What the rules read of the match settings. Tables are shared and never change.
struct SimulationSettings {
    float PauseAfterRocketHit = 0.1f;
    float FormationByBoltIntroTime = 0.9f;
    float BoltRegularMinDuration = 0.4f;
    float AdditionalDelayForBoltRegular = 0.6f;
    float BoltBoosterMinDuration = 0.4f;
    LightningsTargetingOrderType LightningsOrderType = LightningsTargetingOrderType::Default;
    int FireWorksNumberOfRockets = 3;
    float ChanceToSpawnBombInBonusTime = 0.2f;
    int DiscoRushSimpleTileMatch = 1;
    int DiscoRushSpecialTileMatch = 1;
    int DiscoRushEndGameSpawn = 5;
    float SuperDiscoBall = 1;
    int SlotMachineMaxSameSpawnsPerLevel = 2;
    base::OrderedMap<SlotMachineRewardType, SlotMachineOutcome> SlotMachineRewards;
    base::OrderedMap<AutoBoosterSettlePriorityType, int> AutoBoosterPriorities;
    base::OrderedMap<DamageSource, TargetingWeights> MechanicTargeting;  // without a row: any cell
    std::vector<SpawnerSettings> Spawners;
    GoalScoreRules Score;
};

// A booster that the player brings along, placed at the end of his next move. The record names those that found a
// place.
struct PendingBooster {
    BoosterItem Item;                               // one that creates a special tile
    SmallCoords Position = Coords::OutOfGrid;       // anywhere
    std::optional<SimplifiedDirections> Direction;  // of a line breaker; else it is drawn

    bool IsButler() const {
        return HasAny(Item, BoosterItem::CreateLineBreakerButler | BoosterItem::CreateBombButler |
                                BoosterItem::CreateColorBombButler | BoosterItem::CreatePropellerButler);
    }
};

// What the world gives to the turns of one level, as one record that the turn only reads.
struct SimulationInputParams {
    std::shared_ptr<const SimulationSettings> Settings;
    FixedList<TileKinds, 8> UsedKinds;  // in the order of the level
    int TurnsLimit = 0;
    float StageScoreMultiplier = 1;      // later stages bring more points
    std::string LevelUid;                // for messages
    bool SimulateLoopException = false;  // a turn that does not end keeps what it has
    AssistState LevelStart;              // by which the assist measures progress
    bool CanUseSuperBoost = false;       // it is charged: a won level uses it
    FixedList<PendingBooster, 8> PendingBoosters;
    // What events of the world collect, besides the labels on tiles.
    FixedList<TileKinds, 8> KindsCollectedByEvents;
    FixedList<TileSpeciality, 8> PowerUpsCollectedByEvents;
    bool IsCollectRaceRunning = false;  // tiles that colour bombs take count for it
    bool KeepAssistLog = false;         // the record tells what the assist was asked and what it chose
};

}  // namespace Zelk
