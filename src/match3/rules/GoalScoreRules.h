#pragma once

#include "match3/rules/TileVocabulary.h"

#include <array>
#include <utility>
#include <vector>

namespace Zelk {

ENUM_OF(uint8_t, GoalActionType, None, Match, TileRemove, RemoveAdjacentLayer, BackgroundDamaged, Rowbreaker,
        Columnbreaker, Cross, Bomb, BombAndBomb, TripleCross, Whirlpool, ColorBombAndSimpleTile,
        ColorBombAndSpecialTile, AnimalReleased, SmallCross, Comet)

// What everything on the board is worth, as the score table has it. What is not set scores nothing.
struct GoalScoreRules {
    using Points = std::array<int, 64>;  // by the number of a name

    int NormalTileScore = 20;
    int CometBaseScore = 0;
    int BackgroundDamagedScore = 0;
    int BackgroundRemovedScore = 0;
    float ComboMult = 0;                                                // how much of a combo's multiplier counts
    std::vector<std::pair<TileState, int>> TileStateDestroyScores;      // all that fit add up
    std::vector<std::pair<DamageSource, int>> DamageSourceBonusScores;  // the best that fits counts
    Points TileSpecDestroyScores{};
    Points TileSpecAdjacentDamage{};
    Points SpecialScores{};

    int GetTileStateDestroyScore(TileState state) const;
    int GetMaxDamageSourceBonusScore(DamageSource source) const;
};

}  // namespace Zelk
