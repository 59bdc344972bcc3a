#pragma once

#include "match3/rules/AssistPairs.h"
#include "match3/rules/Tile.h"
#include "match3/rules/balance/ConsequenceState.h"
#include "match3/rules/turn/GeneralizedLayer.h"

#include <span>

namespace Zelk {

// What comes of a tile that dies.
enum class TileDeath : uint8_t {
    Collected,       // it counts for its goals
    Nothing,         // its hits have counted already
    SpawnsAnywhere,  // tiles, at random places
    SpawnsAround     // grass, in a square
};

enum class TileTrait : uint16_t {
    None = 0,
    DiesRepeatedly = 1 << 0,      // as often as its counts say
    TakesManyHitsATurn = 1 << 1,  // from the same turn
    CountsEachHit = 1 << 2,       // for its goals, not only the last one
    DelaysTurn = 1 << 3,          // until its reaction is over
    KeepsGrassAway = 1 << 4,
    StandsFirm = 1 << 5,  // does not fall in when the board is revealed, and no wave moves it
    BareMark = 1 << 6,    // its mark brings no other flags along, and level files leave it out
};
FLAGS(TileTrait)

// One row for each speciality: what its tiles are made with, what they count for, and the rules in which the kind
// differs from the common ones. A rule that is left out (nullptr) is the common one.
struct TileRules {
    TileSpeciality Speciality = TileSpeciality::None;
    TileState State = TileState::None;  // its own mark among them, which ends in Mod
    DamageSource AllowedDamageSource = DamageSource::AllBase;
    DamageSource DamageWithoutSand = DamageSource::None;  // allowed besides, unless sand covers the tile
    BoosterItem BoostersApplicability = BoosterItem::All;

    GoalType Goal = GoalType::None;         // the tile is one of its items
    GoalType Holds = GoalType::None;        // its items lie in the tile, which is none itself
    int (*ItemsIn)(const Tile&) = nullptr;  // how many of either it gives; commonly one

    // What the tile counts for: a parameter plus a fixed number, then what its death will bring.
    struct Assist {
        GoalType Goal = GoalType::None;  // None: by its layers
        TileParamEnum Param = TileParamEnum::None;
        int Plus = 0;
        GoalType SecondGoal = GoalType::None;
        int SecondValue = 0;
    } Assist;

    TileDeath Death = TileDeath::Collected;
    TileTrait Traits = TileTrait::None;
    // For power-ups alone. Which of two planned for one cell stays: only a higher one keeps its place.
    int8_t SpawnPriority = 0;
    // A single name stands for the whole tile, several for one hit each.
    GeneralizedLayer Layers[3] = {};
    ConsequenceType Consequences[2] = {};  // of moves, while such a tile is on the board

    void (*AddMandatoryParams)(Tile& tile) = nullptr;
    // True when the tile took the hit and stays.
    bool (*TryTakeHit)(Tile& tile, TileHit& hit) = nullptr;
    // Not asked for chained, iced or sand-covered tiles, which take every booster.
    bool (*CheckApplicability)(const Tile& tile, BoosterItem item, const Cell& cell, const Grid& grid) = nullptr;
    // Asked after the damage source has passed; the kind can only refuse.
    bool (*CanBeDamagedBy)(const Tile& tile, DamageSource source, TileKinds damageKind, DamageSource total) = nullptr;

    constexpr bool Is(TileTrait trait) const { return HasAny(Traits, trait); }
};

const TileRules& RulesOf(TileSpeciality speciality);
std::span<const TileRules> AllTileRules();

// The marks of the kinds that are items of that goal.
TileState MarksOf(GoalType goal);

// Writes what the tile counts for, in the order of its kind.
void AddAssistState(const Tile& tile, AssistPairs& pairs);

}  // namespace Zelk
