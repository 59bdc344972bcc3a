#pragma once

#include "base/Enum.h"
#include "core/formats/RewardsUtility.h"
#include "protocol/backend/TeamEvents.h"

#include <functional>

namespace Zelk {

// The members of the own team, or the teams.
ENUM(TeamEventLeaderboardType, MyTeam, Battle);
ENUM(ContributionType, Contributed, NotContributed, Excluded);

struct TeamCoopLeaderboardEntryData {
    std::string PlayerId, PlayerName, PlayerAvatar, PlayerCountry;
    int Score = 0, Rank = 0;
    Zelk::ContributionType ContributionType = Zelk::ContributionType::NotContributed;
    RewardDict RewardDictionary = {};
    double LastNudgedTimestamp = 0;  // Unix seconds
};

struct TeamVsTeamLeaderboardEntryData {
    std::string TeamUid, TeamName, TeamIcon;
    int TeamScore = 0, TeamRank = 0;
    RewardDict RewardDictionary = {};  // only the one thing that its row shows
};

// What the device knows besides the server's reply.
struct TeamBoardAdditions {
    TeamCoopLeaderboardEntryData own;
    std::vector<TeamCoopLeaderboardEntryData> mates = {};
    std::optional<TeamVsTeamLeaderboardEntryData> ownTeam = {};  // only in a battle
    std::function<RewardDict(int rankIndex)> memberReward, teamReward;
};

// Both boards of a team event, the best first.
struct TeamCoopLeaderboardData {
    int OwnScore = 0, TeamTotalScore = 0;  // as the server has them
    int LocalLeaderboardVersion = -1;
    std::string LocalLeaderboardId, OwnTeamUid;
    std::vector<TeamCoopLeaderboardEntryData> TeamLeaderboardEntries;
    std::vector<TeamVsTeamLeaderboardEntryData> TeamVsTeamLeaderboardEntries;

    // Adds those whom the reply leaves out, ranks all, and gives each place its reward.
    static TeamCoopLeaderboardData Of(const BCTeamEventData& reply, const TeamBoardAdditions& additions);

    const TeamCoopLeaderboardEntryData* FindMember(std::string_view playerId) const;
    const TeamVsTeamLeaderboardEntryData* FindTeam(std::string_view teamUid) const;
};

}  // namespace Zelk
