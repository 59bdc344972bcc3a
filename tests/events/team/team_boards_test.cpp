/*
 * Builds a team event's board from a hand-made reply and compares its rows, written as one string,
 * with the expected order. The reply lacks the player, one mate and the player's own team, which
 * the builder has to add from what the game knows.
 */
#include "events/team/leaderboard/TeamEventLeaderboardScrollView.h"

#include <gmock/gmock.h>

namespace Zelk {

TEST(TeamBoards, CompletesRanksAndGroupsAReply) {
    BCTeamEventData reply;
    for (const auto& [name, score] : {std::pair("anna", 20), {"Zoe", 20}, {"idle", 0}, {"Best", 70}})
        reply.Members.push_back({name, score, "", name, {}, {}});
    reply.Teams = {{"rival", "Rivals", 5, {}}};
    const auto board = TeamCoopLeaderboardData::Of(
        reply, {.own = {"me", "Me", "", "DE", 30},
                .mates = {{"Zoe", "Zoe", "", "US"}, {"absent", "absent", "", "US"}},
                .ownTeam = TeamVsTeamLeaderboardEntryData{"ours", "Ours", ""},
                .memberReward = [](int index) { return index == 0 ? RewardDict{{"regular", 50}} : RewardDict(); },
                .teamReward = [](int) { return RewardDict{{"heap_regular", 100}, {"heap_premium", 2}}; }});

    std::string rows;
    for (const auto& row : TeamEventLeaderboardScrollView::ConvertToLeaderboardItems(
             board, TeamEventLeaderboardType::MyTeam, "me", "ours")) {
        const auto* member = std::get_if<TeamCoopLeaderboardEntryData>(&row.entry);
        rows += member ? std::to_string(member->Rank) + member->PlayerName + (row.isOwnEntry ? "* " : " ") : "| ";
    }
    // Ranks run on across the bar, which parts members with points from those without. The star
    // marks the player's own row.
    EXPECT_EQ(rows, "1Best 2Me* 3Zoe 4anna | 5absent 6idle ");
    EXPECT_EQ(board.OwnScore, 0);
    EXPECT_FALSE(board.FindMember("Best")->RewardDictionary.empty());
    EXPECT_EQ(board.FindTeam("ours")->TeamRank, 2);
    // The prize function also offers 100 heap_regular, which must not appear in the team's entry.
    EXPECT_EQ(board.FindTeam("rival")->RewardDictionary, (RewardDict{{"heap_premium", 2}}));
}

}  // namespace Zelk
