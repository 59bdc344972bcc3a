/*
 * Runs two timed team events against a server whose clock the tests move: in the road trip a team
 * adds up its members' scores, in the regatta it is ranked among ten teams. Submitting a score
 * returns the same kind of board as Trip and Battle, and RowOf picks one player from it. The
 * version in a board leads back to that run after it has ended, so tests keep it before they call
 * Pass.
 */
#include "protocol/backend/TeamEvents.h"
#include "server/population/Population.h"
#include "support/server/ServingTeams.h"

namespace Zelk::server {

using namespace std::chrono_literals;

// The road trip ends eight hours after the start of each test, and the regatta begins.
class TeamEventServing : public ServingTeams {
protected:
    BCTeamEventData Trip(const BCAuthData& player, int version = -1) {
        return Ask(player, Backend::FetchTeamCoopEvent, "roadtrip", version);
    }
    BCTeamEventData Battle(const BCAuthData& player) {
        return Ask(player, Backend::FetchTeamVsTeamEvent, "regatta", -1);
    }
    // Callers pass temporary boards, so the row is copied out. A player who is not listed gives a
    // default row instead of a failure.
    static BCTeamEventMembersData RowOf(const BCAuthData& player, const BCTeamEventData& board) {
        const auto row = std::ranges::find(board.Members, player.profileId, &BCTeamEventMembersData::PlayerId);
        return row == board.Members.end() ? BCTeamEventMembersData() : *row;
    }
    void Pass(std::chrono::hours time) {
        now += time;
        anna = Player("Anna");
    }
};

TEST_F(TeamEventServing, KeepsTheHighestScoreAndFreezesTheBoardAtTheEnd) {
    for (const int score : {40, 90, 90, 20}) Ask(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", score);
    const BCAuthData ben = Member("Ben");
    const BCTeamEventData running = Ask(ben, Backend::SubmitTeamCoopEventScore, "roadtrip", 30);
    EXPECT_EQ(RowOf(anna, running).Score, 90);
    // Anna's 90 stands although 20 came last, and her scores are not summed: with Ben's 30 the
    // team has 90 + 30 = 120.
    EXPECT_EQ(running.TeamScore, 120);
    EXPECT_TRUE(RefusalOf(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", -1));
    EXPECT_TRUE(RefusalOf(anna, Backend::SubmitTeamVsTeamEventScore, "roadtrip", 500));
    EXPECT_TRUE(RefusalOf(Player("Stranger"), Backend::FetchTeamCoopEvent, "roadtrip", -1));

    Pass(9h);
    EXPECT_TRUE(RefusalOf(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", 500));
    const BCTeamEventData ended = Trip(anna);
    Pass(8 * 24h);
    EXPECT_EQ(Trip(anna, running.LocalLeaderboardVersion).TeamScore, ended.TeamScore);
    EXPECT_EQ(RowOf(anna, Trip(anna, running.LocalLeaderboardVersion)).Score, 90);
    // Without a version the answer is no longer the ended run, and Anna has no points in it.
    EXPECT_EQ(RowOf(anna, Trip(anna)).Score, 0);
}

TEST_F(TeamEventServing, PointsThatComeLateCountUntilSomebodyHasSeenTheEnd) {
    const int version = Ask(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", 40).LocalLeaderboardVersion;
    Pass(9h);
    // The answer to the first late score already shows the end, so the 500 that follows changes
    // nothing.
    EXPECT_EQ(RowOf(anna, Ask(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", 90, version)).Score, 90);
    EXPECT_EQ(RowOf(anna, Ask(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", 500, version)).Score, 90);
}

TEST_F(TeamEventServing, TheLastChestDecidesThePlacesForAll) {
    const BCAuthData ben = Member("Ben");
    Ask(ben, Backend::SubmitTeamCoopEventScore, "roadtrip", 400);
    Ask(anna, Backend::SubmitTeamCoopEventScore, "roadtrip", 600);
    // 400 + 600 reaches 1,000, the last chest, so Ben's 900 comes too late and his row stays at
    // 400.
    const BCTeamEventData late = Ask(ben, Backend::SubmitTeamCoopEventScore, "roadtrip", 900);
    EXPECT_EQ(RowOf(ben, late).Score, 400);
    EXPECT_EQ(late.TeamScore, Trip(anna).TeamScore);
}

TEST_F(TeamEventServing, AnswersForTheTeamInWhichThePlayerHasScored) {
    const BCAuthData ben = Member("Ben");
    const BCTeamEventData board = Ask(ben, Backend::SubmitTeamCoopEventScore, "roadtrip", 60);
    Pass(60 * 24h);
    Trip(anna);  // the team removes whoever has not played for a month
    EXPECT_EQ(RoleOf(ben), "none");
    // Ben belongs to no team now, but the version leads to the one he scored for; without it he is
    // refused.
    const BCTeamEventData ended = Trip(Player("Ben"), board.LocalLeaderboardVersion);
    EXPECT_EQ(ended.OwnTeamUid, team);
    EXPECT_EQ(RowOf(ben, ended).Score, 60);
    EXPECT_TRUE(RefusalOf(Player("Ben"), Backend::FetchTeamCoopEvent, "roadtrip", -1));
}

TEST_F(TeamEventServing, AFewWinsADayReachTheLastChestAndTheFirstPlacesInTeamsOfAnySize) {
    std::vector<std::string> teams;
    Do([&](Call& call) {
        for (const MadeUpTeam& madeUp : Population(call).Teams()) {
            // Teams of 50 are left out because a player has to join; after the first three, only
            // teams of fewer than ten are added.
            if (madeUp.size < 50 && (teams.size() < 3 || madeUp.size < 10)) teams.push_back(madeUp.id);
        }
    });
    for (const std::string& id : teams) Ask(Player(id), Backend::JoinGroup, id);
    Pass(8h + 3 * 24h - 1h);

    constexpr int fourWinsADay = 4 * 14;
    for (const std::string& id : teams) {
        const BCAuthData player = Player(id);
        const BCTeamEventData trip = Trip(player);
        // Four days of 56 points make 224, so the mates must have more than 776 but less than
        // 1,000: the player's share then completes the road.
        EXPECT_THAT(*trip.TeamScore, testing::AllOf(testing::Lt(1000), testing::Gt(1000 - 4 * fourWinsADay))) << id;
        EXPECT_LT(trip.Members[2].Score, 4 * fourWinsADay) << id;

        const BCTeamEventData battle = Ask(player, Backend::SubmitTeamVsTeamEventScore, "regatta", 3 * fourWinsADay);
        EXPECT_EQ(battle.Teams.size(), 10u);
        // At most four rivals may be ahead, so 3 * 56 = 168 points must give fifth place or
        // better.
        EXPECT_LT(
            std::ranges::count_if(battle.Teams, [&](const auto& rival) { return rival.TeamScore > battle.TeamScore; }),
            5)
            << id;
    }
}

TEST_F(TeamEventServing, NudgesOnlyMatesWithinBothLimits) {
    EXPECT_EQ(Ask(anna, Backend::FetchTeamVsTeamStatus, "regatta").TeamEventStatus, 0);
    Pass(9h);
    EXPECT_EQ(Ask(anna, Backend::FetchTeamVsTeamStatus, "regatta").TeamEventStatus, 1);
    const std::vector mates{Member("Ben"), Member("Cleo"), Member("Dora"), Member("Emil")};
    // False means an answer with an error code; a request refused outright, as for strangers and
    // oneself, is checked with RefusalOf.
    const auto nudges = [&](const BCAuthData& sender, const BCAuthData& receiver) {
        return Ask(sender, Backend::NudgeTeamMember, "regatta", receiver.profileId).ErrorCode ==
               TeamNudgeError::NoError;
    };
    EXPECT_TRUE(RefusalOf(anna, Backend::NudgeTeamMember, "regatta", Player("Stranger").profileId));
    EXPECT_TRUE(RefusalOf(anna, Backend::NudgeTeamMember, "regatta", anna.profileId));

    EXPECT_TRUE(nudges(anna, mates[0]));
    EXPECT_EQ(History(anna).back().content.rich.MessageType, "NudgeTeamVsTeamEvent");
    EXPECT_GT(RowOf(mates[0], Battle(anna)).EventExtraData->LastNudgedTimestamp, 0);
    // Ben has just been nudged, so a second sender fails too; Anna's fourth nudge below fails
    // after three that went through.
    EXPECT_FALSE(nudges(mates[1], mates[0]));
    EXPECT_TRUE(nudges(anna, mates[1]));
    EXPECT_TRUE(nudges(anna, mates[2]));
    EXPECT_FALSE(nudges(anna, mates[3]));
    Pass(25h);
    EXPECT_TRUE(nudges(anna, mates[0]));
}

// It is a toss-up for each of them, so there are many.
TEST_F(TeamEventServing, AMadeUpMateNudgesPlayersWhoLagBehind) {
    Do([&](Call& call) { team = Population(call).Teams().at(1).id; });
    Pass(20h);
    int nudged = 0;
    for (int i = 0; i < 20; i++) {
        const BCAuthData player = Member("Idle" + std::to_string(i));
        // The first answer is dropped, as the nudge is looked for in a second fetch.
        Battle(player);
        nudged += RowOf(player, Battle(player)).EventExtraData->LastNudgedTimestamp > 0;
    }
    EXPECT_THAT(nudged, testing::AllOf(testing::Ge(1), testing::Le(3)));
}

}  // namespace Zelk::server
