#pragma once
#include "protocol/backend/Leaderboards.h"
#include "server/Call.h"
#include "server/accounts/Person.h"

namespace Zelk::server {

// The rows that are sent of a ranking of any length: the first hundred, and those around the sender, so that there is
// always somebody to pass. `ranking` has the best first, and `scoreOf` tells the score at an index of it.
BCPlayerLeaderboardData BoardOf(Call& call, const std::vector<Person>& ranking,
                                const std::function<int(size_t)>& scoreOf);

// Of the week that ends at the time that the game has joined, or else of the running one.
BCPlayerLeaderboardData WeeklyBoard(Call& call, const GetLeaderboardsInput& input);

}  // namespace Zelk::server
