/*
 * Defines what a game asks about leaderboards and the members that receive the answer.
 * GetLeaderboards picks its tables with two sets of flags and gets lists of users and teams, plus
 * leaderboards that point into them. The three GameEvent records share one layout for a player's
 * standing in an event, while GetLastLeaderboard asks for one event and league. Field numbers are
 * set in Leaderboards.cpp and must be kept in step with the members here.
 */
#pragma once

#include "protocol/rpc/CommandBase.h"
#include "protocol/rpc/Users.h"

namespace Zelk::RPC {

// Both enums are used as sets of bits. For the types, All is 1 + 2 + 4 + 8 + 16 = 31, so a new
// type would be 32 and All would become 63. The categories have no written values and work because
// counting from 0 gives Global 1, Weekly 2 and All 3, which is 1 | 2; another name put before All
// would break that.
ENUM(LeaderboardType, LeaderboardTypeNone = 0, LeaderboardTypeWorld = 1, LeaderboardTypeCountry = 2,
     LeaderboardTypeFriends = 4, LeaderboardTypeTeamWorld = 8, LeaderboardTypeTeamCountry = 16, LeaderboardTypeAll = 31)
FLAGS(LeaderboardType)
ENUM(LeaderboardCategory, LeaderboardCategoryNone, LeaderboardCategoryGlobal, LeaderboardCategoryWeekly,
     LeaderboardCategoryAll)
FLAGS(LeaderboardCategory)

// One leaderboard, as places in the reply's list of users or teams.
struct LeaderboardData {
    DESCRIBED;
    // Only places are stored, so an entry can stand in several leaderboards without being
    // repeated. They mean something only together with the list of the same reply, and reordering
    // or filtering that list makes them wrong.
    std::vector<int> Indexes;
    int UserPosition = 0;
    int UserTrophies = 0;
};

struct GetLeaderboards : CommandBase {
    DESCRIBED;
    // Empty braces give None, so Types and Categories both have to be set to ask for something.
    LeaderboardType Types{};
    LeaderboardCategory Categories{};
    int LastSubmittedWeeklyScore = 0;
    base::Text LocalEndDateOfLastWeeklyStarted;
    // The reply.
    std::vector<SocialUserInfo> Users;
    // Optional, as are the other leaderboards here: one that was not returned can be told from one
    // that came back with no entries.
    std::optional<LeaderboardData> LeaderboardWorldData;
    std::optional<LeaderboardData> LeaderboardCountryData;
    std::optional<LeaderboardData> LeaderboardFriendsData;
    int Score = 0;
    std::optional<LeaderboardData> LeaderboardWeeklyWorldData;
    std::optional<LeaderboardData> LeaderboardWeeklyCountryData;
    std::optional<LeaderboardData> LeaderboardWeeklyFriendsData;
    int WeeklyScore = 0;
    std::vector<SocialUserInfo> WeeklyUsers;
    std::optional<LeaderboardData> LeaderboardTeamWorldData;
    std::optional<LeaderboardData> LeaderboardTeamCountryData;
    int TeamScore = 0;
    std::vector<SocialTeamInfo> Teams;

    // The outcome and the three weekly leaderboards, a line each, for a developer's log.
    std::string ToSpecialString() const;
};

struct GetLastLeaderboard : CommandBase {
    DESCRIBED;
    base::Text EventUid;
    base::Text League;
    // The reply.
    std::vector<PlayerEventLeaderboardDto> Users;  // the winner first
};

// Has the same members as GameEventSubmitScore; the class alone tells whether the command reads
// the standing or submits a score.
struct GameEventGetLeaderboard : CommandBase {
    DESCRIBED;
    int UnsubmittedScore = 0;
    std::vector<std::string> WatchedIds;
    base::Text EventId;
    int LastSubmittedScore = 0;
    base::Text LocalEndDateOfLastStarted;
    base::Text CurrentLeague;
    // The reply.
    std::vector<PlayerEventLeaderboardDto> Dtos;
    std::optional<PlayerEventLeaderboardDto> OwnDto;
    base::Text League;
    int CutIndex = 0;
    int CutSize = 0;
    base::Text ErrorMsg;
    int FireLeagueTotalCount = 0;
};

struct GameEventSubmitScore : CommandBase {
    DESCRIBED;
    int UnsubmittedScore = 0;
    std::vector<std::string> WatchedIds;
    base::Text EventId;
    int LastSubmittedScore = 0;
    base::Text LocalEndDateOfLastStarted;
    base::Text CurrentLeague;
    // The reply.
    std::vector<PlayerEventLeaderboardDto> Dtos;
    std::optional<PlayerEventLeaderboardDto> OwnDto;
    base::Text League;
    int CutIndex = 0;
    int CutSize = 0;
    base::Text ErrorMsg;
    int FireLeagueTotalCount = 0;
};

// Like the two records above but without FireLeagueTotalCount, so code shared by the three cannot
// rely on that member. It is not in the command table either.
struct GameEventLeagueUp : CommandBase {
    DESCRIBED;
    int UnsubmittedScore = 0;
    std::vector<std::string> WatchedIds;
    base::Text EventId;
    int LastSubmittedScore = 0;
    base::Text LocalEndDateOfLastStarted;
    base::Text CurrentLeague;
    // The reply.
    std::vector<PlayerEventLeaderboardDto> Dtos;
    std::optional<PlayerEventLeaderboardDto> OwnDto;
    base::Text League;
    int CutIndex = 0;
    int CutSize = 0;
    base::Text ErrorMsg;
};

}  // namespace Zelk::RPC
