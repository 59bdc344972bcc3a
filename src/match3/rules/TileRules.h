#pragma once

#include "match3/rules/GoalType.h"
#include "match3/rules/Tile.h"

namespace Zelk {

// How much of a goal stands on the board, for the assist.
struct AssistPair {
    GoalType Key;
    int Value;
    friend bool operator==(const AssistPair&, const AssistPair&) = default;
};
using AssistPairs = FixedList<AssistPair, 8>;

// One row for each speciality: what its tiles are made with, and the rules in which the kind differs from the common
// ones. A rule that is left out (nullptr) is the common one.
struct TileRules {
    TileSpeciality Speciality = TileSpeciality::None;
    TileState State = TileState::None;
    DamageSource AllowedDamageSource = DamageSource::AllBase;
    BoosterItem BoostersApplicability = BoosterItem::All;

    // What the tile counts for: a parameter plus a fixed number, then what its death will bring.
    struct Assist {
        GoalType Goal = GoalType::None;  // None: by its layers
        TileParamEnum Param = TileParamEnum::None;
        int Plus = 0;
        GoalType SecondGoal = GoalType::None;
        int SecondValue = 0;
    } Assist;

    bool IsColorless = false;
    bool ShouldDelaySimulationOnReaction = false;

    void (*AddMandatoryParams)(Tile& tile) = nullptr;
    // Not asked for chained, iced or sand-covered tiles, which take every booster.
    bool (*CheckApplicability)(const Tile& tile, BoosterItem item, const Cell& cell, const Grid& grid) = nullptr;
    // Asked after the damage source has passed; the kind can only refuse.
    bool (*CanBeDamagedBy)(const Tile& tile, DamageSource source, TileKinds damageKind, DamageSource total) = nullptr;
    bool (*TryApplyAdjacentDamage)(Tile& tile, AdjacentHit& hit) = nullptr;
};

const TileRules& RulesOf(TileSpeciality speciality);

// Writes what the tile counts for, in the order of its kind.
void AddAssistState(const Tile& tile, AssistPairs& pairs);

}  // namespace Zelk
