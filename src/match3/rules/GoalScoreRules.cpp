/*
 * Looks up points by the flags that a state or damage source shares with each table row.
 */
#include "match3/rules/GoalScoreRules.h"

#include <algorithm>

namespace Zelk {

int GoalScoreRules::GetTileStateDestroyScore(TileState state) const {
    int score = 0;
    for (const auto& [layer, points] : TileStateDestroyScores)
        if (HasAny(state, layer)) score += points;
    return score;
}

int GoalScoreRules::GetMaxDamageSourceBonusScore(DamageSource source) const {
    int best = 0;
    // Fitting rows of 10 and 30 give 30; below 0 nothing counts.
    for (const auto& [group, points] : DamageSourceBonusScores)
        if (HasAny(source, group)) best = std::max(best, points);
    return best;
}

}  // namespace Zelk
