#pragma once
#include <set>
#include <string>
#include <vector>

#include "base/Random.h"

namespace Zelk {

// A card in the strip of players before or after a level.
struct LeaderboardItem {
    std::string Avatar;
    int Score = 0;
    std::string Name, Uid;
    int Rank = 0;
};

// Picks the cards of a strip: the player, and up to ten others. Without the player's row it logs an error.
struct LeaderboardResultFilter {
    using Items = std::vector<LeaderboardItem>;
    static constexpr size_t FilteredCount = 10;

    std::string ownUid, ownName;  // the name is "You", in the player's language
    std::set<std::string> friends = {};
    bool areStrangersLocked = false;

    // The player first, then the others as they came.
    Items BeforeLevel(Items leaderboard) const;
    // Ranked around the score that was just made: friends keep theirs, some strangers are put just above the player,
    // and the rest below.
    Items AfterLevel(Items leaderboard, int ownScore, base::Random& random) const;
};

}  // namespace Zelk
