/*
 * Tests the made-up players and teams who fill the ranks, teams and contests around the real ones.
 * A Population is built from a Call each time and asked for its best, its teams or the rivals of a
 * contest, while several tests move the shared clock between the questions. Those compare the same
 * question at different times: trophies may grow but not fall, and the rivals of a contest have to
 * stay who they were.
 */
#include "config/tables/System.h"
#include "server/population/Population.h"
#include "server/tables/GameTables.h"
#include "support/server/Serving.h"

#include <set>

namespace Zelk::server {
namespace {

TEST_F(Serving, TheMadeUpTeamsHoldEveryKindThatAPlayerCanMeet) {
    Do([](Call& call) {
        const Population population(call);
        std::set<std::string> names;
        for (const MadeUpPlayer& player : population.Players()) names.insert(player.name);
        EXPECT_GT(names.size(), 850u);
        EXPECT_EQ(std::ranges::count(population.Teams(), 50, &MadeUpTeam::size), 1);
        for (const MadeUpTeam& team : population.Teams()) {
            // Membership is known on both sides, so each member's teamId has to lead back to the
            // team that lists him.
            for (const std::string& member : team.members) EXPECT_EQ(population.Find(member)->teamId, team.id);
        }
    });
}

TEST_F(Serving, MadeUpPlayersMoveOnAloneButASteadyPlayerBeatsThem) {
    SignIn("anna");
    std::map<std::string, int> trophies;
    int lastLevel = 0;
    // The gaps add up: the clock stands 0, 1, 8, 38 and 3688 days after the start.
    for (const int days : {0, 1, 7, 30, 3650}) {
        now += std::chrono::days(days);
        int movers = 0;
        Do([&](Call& call) {
            lastLevel = GameTables::Of(call).GetDefault<SystemConfig>()->MaxProgressionLevel;
            for (const Person& person : Population(call).Best(2000)) {
                // Somebody who is new to the map had 0 trophies, so in the first round everybody
                // with a trophy counts as a mover.
                const int before = std::exchange(trophies[person.profileId], person.trophies);
                ASSERT_GE(person.trophies, before);
                ASSERT_LT(person.trophies, lastLevel);
                ASSERT_LE(person.lastActive, call.Seconds());
                movers += person.trophies > before;
            }
        });
        EXPECT_GT(movers, 100) << days;
    }
    // The others stay below lastLevel, so a player who signs in at that very level has to be
    // first.
    const BCAuthData anna = SignInWith("anna", lastLevel);
    Do([&](Call& call) { EXPECT_EQ(Population(call).Best(1).at(0).profileId, anna.profileId); });
}

TEST_F(Serving, TheRanksBeginWhenTheClockIsRight) {
    const base::Moment right = now;
    // Starts a fresh server at firstStart, then collects the trophies at the right time and 30
    // days later. What the ranks were at firstStart itself is left out, as only the later ones
    // have to agree.
    const auto trophiesAfter = [&](base::Moment firstStart) {
        server.emplace(ServerOptions{.dataFolder = "build/data"});
        std::vector<int> trophies;
        for (const base::Moment time : {firstStart, right, right + std::chrono::days(30)}) {
            now = time;
            SignIn("anna");
            if (time == firstStart) continue;
            Do([&](Call& call) {
                for (const Person& person : Population(call).Best(1000)) trophies.push_back(person.trophies);
            });
        }
        return trophies;
    };
    const auto expected = trophiesAfter(right - std::chrono::milliseconds(1));
    for (const int year : {2010, 2027})
        EXPECT_EQ(trophiesAfter(std::chrono::sys_days(std::chrono::year(year) / 1 / 1)), expected) << year;
}

TEST_F(Serving, EveryCountryHasAFullLeaderboardOfPeopleWhoCanBeFoundAgain) {
    Do([](Call& call) {
        const Population population(call);
        const auto board = population.Best(100, "IS");
        ASSERT_EQ(board.size(), 100u);
        for (const Person& person : board) {
            EXPECT_EQ(person.country, "IS");
            EXPECT_EQ(population.FindAnybody(person.profileId)->name, person.name);
        }
        for (const char* id : {"local-", "local-IS-100", "made-up-9999", ""}) EXPECT_FALSE(population.FindAnybody(id));
    });
}

TEST_F(Serving, RivalsStayTheSameAndPlayWhileTheContestRuns) {
    SignIn("anna");
    const base::Moment start = now + std::chrono::hours(5);
    std::vector<MadeUpPlayer> rivals;
    Do([&](Call& call) { rivals = Population(call).Rivals("race 1", 4, 10); });
    now += std::chrono::days(40);
    server->Do(now, [&](Call& call) {
        EXPECT_EQ(Population(call).Rivals("race 1", 4, 10).back().profileId, rivals.back().profileId);
        EXPECT_NE(Population(call).Rivals("race 2", 4, 10).back().profileId, rivals.back().profileId);
    });
    for (const MadeUpPlayer& rival : rivals) {
        EXPECT_EQ(Habits::WinsInContest(rival, 1, start, start), 0);
        EXPECT_GT(Habits::WinsInContest(rival, 1, start, start + std::chrono::minutes(12)), 0);
        int wins = 0;
        // Ten days in steps of seven minutes; the last moment looked at is one minute before the
        // end.
        for (base::Moment time = start; time < start + std::chrono::days(10); time += std::chrono::minutes(7)) {
            const int before = std::exchange(wins, Habits::WinsInContest(rival, 1, start, time));
            ASSERT_GE(wins, before);
        }
        // A rival with a pace of 6 has to win 60 in ten days, give or take 10.
        EXPECT_NEAR(wins, rival.pace * 10, rival.pace + 4);
    }
}

}  // namespace
}  // namespace Zelk::server
