/*
 * Draws how many players stay after a step of a royale and works out a winner's share of the pool.
 * PlayersLeft draws from the step's range; in the last step it first looks for the number of
 * winners whose share comes nearest to a part of what was spent, then draws around that. The row
 * must have at least one step.
 */
#include "events/royale/RoyaleDraw.h"

#include "config/tables/Events.h"
#include "core/log/BDebug.h"

#include <algorithm>
#include <cmath>

namespace Zelk::RoyaleDraw {

int PrizePerWinner(int prizePool, int winners) {
    return winners < 1 ? 0 : int(std::nearbyint(float(prizePool) / float(winners)));
}

// Of two that are equally near, the smaller.
static int NearestWinnersCount(const RoyaleGameEventConfig& row, int64_t prize) {
    const auto distance = [&](int winners) { return std::abs(PrizePerWinner(row.PrizePoolSize, winners) - prize); };
    int nearest = 1;
    for (int winners = 2; winners <= row.StepPlayersRanges.back().MaxPlayers; winners++) {
        if (distance(winners) < distance(nearest)) nearest = winners;
    }
    return nearest;
}

int PlayersLeft(const RoyaleGameEventConfig& row, int step, int playersBefore, int64_t spent, base::Random& random) {
    const int lastStep = int(row.StepPlayersRanges.size()) - 1;
    if (step < 0) BDebug::LogError(LogCat::General, "Step can not be negative for {}", row.Uid);
    if (step > lastStep) BDebug::LogError(LogCat::General, "Step can not be greater than {} for {}", lastStep, row.Uid);
    const auto& range = row.StepPlayersRanges[std::clamp(step, 0, lastStep)];
    // Whatever a new table says, nobody comes back, and the player is there to win.
    const int most = std::max(1, std::min(range.MaxPlayers, playersBefore));
    const int fewest = std::clamp(range.MinPlayers, 1, most);
    if (step < lastStep) return random.Range(fewest, most);

    // With a pool of 10000, 3000 spent and a factor of 0.8, the aim is 2400: 4 winners get 2500
    // and 5 get 2000, so 4 is nearest.
    const int nearest = NearestWinnersCount(row, int64_t(float(spent) * row.ReturnToPlayerPercentage));
    return std::clamp(random.Range(nearest - 2, nearest + 3), fewest, most);
}

}  // namespace Zelk::RoyaleDraw
