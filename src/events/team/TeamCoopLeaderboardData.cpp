/*
 * Builds the two boards of a team event from the server's reply and what the device adds to it. Of
 * converts the reply's rows first, then appends the missing ones, and ranks last, because ranks
 * and rewards depend on the full list. Where both sides know a member or team, the server's row
 * wins.
 */
#include "events/team/TeamCoopLeaderboardData.h"

#include <algorithm>
#include <tuple>

namespace Zelk {

// A member without a summary or country is shown as "US", and one without extra data has a nudge
// time of 0. Rank, reward and contribution are left for RankMembers.
static TeamCoopLeaderboardEntryData ConvertMember(const BCTeamEventMembersData& member) {
    const auto& summary = member.SummaryFriendData;
    return {.PlayerId = member.PlayerId,
            .PlayerName = member.PlayerName,
            .PlayerAvatar = member.PictureUrl,
            .PlayerCountry = summary ? std::string(summary->Country.Or("US")) : "US",
            .Score = member.Score,
            .LastNudgedTimestamp = member.EventExtraData ? member.EventExtraData->LastNudgedTimestamp : 0};
}

static void RankMembers(std::vector<TeamCoopLeaderboardEntryData>& members, const TeamBoardAdditions& additions) {
    for (auto& member : members)
        member.ContributionType = member.Score < 1 ? ContributionType::NotContributed : ContributionType::Contributed;
    // Contributed is declared before NotContributed, so it sorts first. The scores are swapped
    // between the sides to put the highest first, and names settle ties: Bo 5, Al 5 and Cy 0
    // become Al, Bo, Cy.
    std::ranges::stable_sort(members, [](const auto& a, const auto& b) {
        return std::tie(a.ContributionType, b.Score, a.PlayerName) <
               std::tie(b.ContributionType, a.Score, b.PlayerName);
    });
    int rankIndex = 0;
    for (auto& member : members) {
        // The reward is looked up by an index from 0 while Rank counts from 1, so the increment
        // must come after the lookup. Equal scores still get different ranks.
        member.RewardDictionary = additions.memberReward(rankIndex);
        member.Rank = ++rankIndex;
    }
}

static void RankTeams(std::vector<TeamVsTeamLeaderboardEntryData>& teams, const TeamBoardAdditions& additions) {
    std::ranges::stable_sort(teams, [](const auto& a, const auto& b) {
        return std::tie(b.TeamScore, a.TeamName) < std::tie(a.TeamScore, b.TeamName);
    });
    int rankIndex = 0;
    for (auto& team : teams) {
        // Each pass replaces the dictionary, so one entry remains however many the reward has. A
        // place without a reward leaves it as it was.
        for (const auto& [name, amount] : additions.teamReward(rankIndex)) team.RewardDictionary = {{name, amount}};
        team.TeamRank = ++rankIndex;
    }
}

TeamCoopLeaderboardData TeamCoopLeaderboardData::Of(const BCTeamEventData& reply, const TeamBoardAdditions& additions) {
    TeamCoopLeaderboardData board;
    board.TeamTotalScore = reply.TeamScore.value_or(0);
    board.LocalLeaderboardVersion = reply.LocalLeaderboardVersion;
    board.LocalLeaderboardId = reply.LocalLeaderboardId;
    board.OwnTeamUid = reply.OwnTeamUid;

    auto& members = board.TeamLeaderboardEntries;
    for (const BCTeamEventMembersData& member : reply.Members) members.push_back(ConvertMember(member));
    // The score is read at once because a later push_back may move the rows and leave this pointer
    // dangling. If the server does not list the player, OwnScore stays 0, even if the added row
    // has a score.
    if (const auto* own = board.FindMember(additions.own.PlayerId)) {
        board.OwnScore = own->Score;
    } else {
        members.push_back(additions.own);
    }
    for (const auto& mate : additions.mates) {
        // The search includes mates added earlier in this loop, so a duplicate in the list is
        // added once.
        if (!board.FindMember(mate.PlayerId)) members.push_back(mate);
    }
    RankMembers(members, additions);

    auto& teams = board.TeamVsTeamLeaderboardEntries;
    for (const BCTeamVsTeamData& team : reply.Teams) {
        const std::string icon = team.GroupSummaryData ? team.GroupSummaryData->Icon : "";
        teams.push_back({team.TeamUid, team.TeamName, icon, team.TeamScore});
    }
    if (additions.ownTeam && !board.FindTeam(additions.ownTeam->TeamUid)) teams.push_back(*additions.ownTeam);
    RankTeams(teams, additions);
    return board;
}

// The pointer leads into the vector and is valid until rows are added, sorted or removed. Null
// means that the player is not on the board.
const TeamCoopLeaderboardEntryData* TeamCoopLeaderboardData::FindMember(std::string_view playerId) const {
    const auto found = std::ranges::find(TeamLeaderboardEntries, playerId, &TeamCoopLeaderboardEntryData::PlayerId);
    return found == TeamLeaderboardEntries.end() ? nullptr : &*found;
}

const TeamVsTeamLeaderboardEntryData* TeamCoopLeaderboardData::FindTeam(std::string_view teamUid) const {
    const auto found =
        std::ranges::find(TeamVsTeamLeaderboardEntries, teamUid, &TeamVsTeamLeaderboardEntryData::TeamUid);
    return found == TeamVsTeamLeaderboardEntries.end() ? nullptr : &*found;
}

}  // namespace Zelk
