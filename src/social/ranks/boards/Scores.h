#pragma once
#include <array>
#include <string>
#include <vector>

#include "hud/badges/BadgeFeeds.h"

namespace Zelk {

struct BCGroupLeaderboardData;
struct BCPlayerLeaderboardData;
namespace PBGame {
struct SocialData;
}

// One of the five leaderboards. Its name is also that of its badge, and its key for the backend and in the cache.
using LeaderboardFilter = LeaderboardNotifierType;

namespace LeaderboardFilterTypes {
inline constexpr std::array All{LeaderboardFilter::PlayersWeekly, LeaderboardFilter::PlayersWorld,
                                LeaderboardFilter::PlayersCountry, LeaderboardFilter::TeamsWorld,
                                LeaderboardFilter::TeamsCountry};

bool IsGroupCategory(LeaderboardFilter category);
bool IsCountryCategory(LeaderboardFilter category);
std::string CategoryToAnalyticsItem(LeaderboardFilter category, int position);  // "world_top_05"
}  // namespace LeaderboardFilterTypes

// A row: a player, or a team with its logo as the avatar.
struct Score {
    std::string Uid, Name, Country;
    int Trophies = 0;
    std::string Avatar = {};
    int Position = 0;
    std::string LastLocation = {}, LastLevel = {};
    bool IsOwnPlayer = false;
};

// The rows of one leaderboard, the best first. Their positions may have gaps: the top, then the player's neighbours.
class FilteredScoresData {
public:
    int UserPosition = -1, UserTrophies = -1;
    bool Loading = false;
    bool IsUnanswered = false;  // when it was last asked for, so nobody knows who else is on it

    const std::vector<Score>& GetScores() const { return _scores; }
    const Score* Find(std::string_view uid) const;
    int OwnIndex() const;  // -1 without an own row

    // `own` is the player as this device knows them, which may be ahead of the backend. A board that lacks them gets
    // them as its last row, once they have a trophy.
    void Take(const BCPlayerLeaderboardData& board, Score own);
    void Take(const BCGroupLeaderboardData& board, const Score* ownTeam);

    // Lifts the own row past those who have fewer.
    void RaiseOwnScore(int trophies, const std::string& lastLocation, const std::string& lastLevel);
    void SetOwnAvatar(const std::string& avatar);
    // As it looked before the own row passed so many others, or all that there are below it.
    FilteredScoresData BeforeClimbing(int places) const;

private:
    void Add(Score score);
    void MoveOwnRow(int to);

    std::vector<Score> _scores;
};

// The player's place on one board as the save keeps it: the latest that is known, and the one that was last shown.
struct SeenRank {
    static SeenRank Of(PBGame::SocialData& social, LeaderboardFilter category);

    int PlacesGained() const { return visualized - seen; }
    void AssignSeenToVisualized() const { visualized = seen; }

    int& seen;
    int& visualized;
};

}  // namespace Zelk
