#pragma once

#include "base/Event.h"
#include "match3/rules/actions/Actions.h"

namespace Zelk {

// Each has a row of its name in Match3SpecialVoiceoversConfig, or is silent.
ENUM_OF(int, M3SpecialVoiceovers, None, ThingsLookingUp, LevelWon, LevelWonNearLoss, BoardCleanUp, BoltBolt,
        PowerUpCombine)

// Each source is felt only once within a short while.
inline int HapticSource(Coords cell) { return cell.Y * 256 + cell.X; }
inline int HapticSource(const void* thing) { return static_cast<int>(reinterpret_cast<uintptr_t>(thing)); }

// What the level around the board wants to hear while a turn plays. Places are those of the board, in cells. Nobody has
// to listen, and the turn waits for nobody.
//
// A turn that is cut short still tells what must add up: CometStarted, VizoScore and SuperBoostCharged. Goals and score
// are then read off the level.
struct BoardEvents {
    // --- Goals and points ---
    // Tiles, and also what is taken off a tile or a cell: ice, chains, grass, ivy, walls.
    base::Event<const ActionCollectGoal&> GoalCollected;
    base::Event<GoalType> GoalAdded;  // more of it has come onto the board
    base::Event<const Tile&> TileCreated;
    base::Event<TileState> TileModCreated;
    base::Event<int> ScoreGained;
    base::Event<const ActionVizoScore&> VizoScore;
    base::Event<const ActionAward&> Award;
    base::Event<const ActionSpawnDiscoRushCollect&> DiscoRushCollect;

    // --- Boosters ---
    base::Event<const ActionTryIncrementSuperBoost&> SuperBoostCharged;
    base::Event<> SuperBoostTitle;
    base::Event<> RainStarted;            // it has used up the super boost
    base::Event<Coords> UseSuperBoost;    // what is left of it becomes a colour bomb there
    base::Event<float&> ButlerGiftIntro;  // its boosters wait for so many seconds
    base::Event<bool> BottomPanelShown;   // it makes room for a booster that comes from below

    // --- The end of a level ---
    base::Event<bool&> AwaitsGoals;  // set it while something still flies to them: the victory comes after that
    base::Event<const ActionVictory&> Victory;
    base::Event<> BonusTime;
    base::Event<Coords> CometStarted;  // a move that is left becomes a booster there

    // --- Everything else ---
    base::Event<Match3CharacterAnim> CharacterAnimation;
    base::Event<M3SpecialVoiceovers> Voiceover;
    base::Event<ImpactPreset> Haptic;
    base::Event<ImpactPreset, int> QueuedHaptic;  // one of many at once, with its HapticSource
    base::Event<std::string> Stuck;               // a turn has come to a stop at these actions, and is completed
};

}  // namespace Zelk
