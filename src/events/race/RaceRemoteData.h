#pragma once

#include "protocol/backend/Races.h"

#include <algorithm>

namespace Zelk {

// What the server has told of the player's race. The player's own score is in the save.
struct RaceRemoteData {
    std::string RaceId;  // empty while nothing is known
    int JoinTimestamp = 0;
    std::vector<BCOpponentData> OpponentStates;
    bool IsFinal = false;  // no score changes any more

    // From 1. Of equal scores the earlier one is ahead; at the start the player is last.
    int CalculatePlace(int score, double scoreTimestamp) const {
        return 1 + int(std::ranges::count_if(OpponentStates, [&](const BCOpponentData& rival) {
                   if (rival.score != score) return rival.score > score;
                   return rival.scoreTimestamp == scoreTimestamp ? score == 0 : rival.scoreTimestamp < scoreTimestamp;
               }));
    }
    int CountOpponentsAt(int goal) const {
        return int(std::ranges::count_if(OpponentStates, [&](const auto& rival) { return rival.score >= goal; }));
    }
};

}  // namespace Zelk
