#pragma once

#include "base/Random.h"

namespace Zelk {

struct RoyaleGameEventConfig;

// The other players of a royale exist nowhere: how many of them stay after each step is drawn.
namespace RoyaleDraw {

// Halves go to the even neighbour. Nothing without winners.
int PrizePerWinner(int prizePool, int winners);
// In the last step, so many stay that a share gives back about the row's part of what the player has spent.
int PlayersLeft(const RoyaleGameEventConfig& row, int step, int playersBefore, int64_t spent, base::Random& random);

}  // namespace RoyaleDraw
}  // namespace Zelk
