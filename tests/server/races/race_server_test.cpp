/*
 * Tests how the server runs a player's race against four rivals, from joining to the end, and in
 * the last test a rival's run by itself. Join and Submit send the requests, and Pass moves the
 * clock and signs in again, so that ann holds the session and the race data of the new time.
 * Several tests depend on where the clock stands between the start and the end of an event.
 */
#include "protocol/backend/Races.h"
#include "protocol/rpc/Races.h"
#include "server/races/RaceRivals.h"
#include "support/server/Serving.h"

#include <set>

namespace Zelk::server {

using std::chrono::hours;

// It is a Friday: the food carnival runs until Sunday morning.
class RacesOnServer : public Serving {
protected:
    BCUserRaceData Join(const std::string& event = "foodcarnival", const std::string& stage = "foodcarnival_stage1") {
        return Ask(ann, Backend::JoinRaceEvent, event, stage);
    }
    BCUserRaceData Submit(int score, const std::string& event = "foodcarnival") {
        return Ask(ann, Backend::SubmitRaceEventScore, event, score);
    }
    void Pass(std::chrono::seconds time) {
        now += time;
        ann = SignIn("ann");
    }
    static std::vector<int> ScoresOf(const BCUserRaceData& race) {
        std::vector<int> scores;
        for (const BCOpponentData& rival : race.opponents) scores.push_back(rival.score);
        return scores;
    }

    BCAuthData ann = SignIn("ann");
};

TEST_F(RacesOnServer, JoiningAndLeavingMayArriveTwice) {
    const BCUserRaceData race = Join();
    EXPECT_THAT(ScoresOf(race), testing::ElementsAre(0, 0, 0, 0));
    Pass(hours(1));
    EXPECT_EQ(Join().raceId, race.raceId);
    EXPECT_THAT(ann.RaceEventData, testing::Contains(testing::Field(&BCUserRaceData::raceId, race.raceId)));
    // The second time there is no race left to leave, and the answer has to be the same.
    for (int time = 0; time < 2; time++) {
        const BCUserRaceData left = Ask(ann, Backend::LeaveRaceEvent, "foodcarnival");
        EXPECT_FALSE(left.joined);
        EXPECT_EQ(left.raceStatus, int(RPC::ResultRaceStatus::Active));
    }
    EXPECT_NE(Join().raceId, race.raceId);
}

TEST_F(RacesOnServer, RefusesWhatTheTablesDoNotAllow) {
    EXPECT_TRUE(RefusalOf(ann, Backend::JoinRaceEvent, "snails", "foodcarnival_stage1"));
    EXPECT_TRUE(RefusalOf(ann, Backend::JoinRaceEvent, "foodcarnival", "worldrace_karting"));
    EXPECT_TRUE(RefusalOf(ann, Backend::JoinRaceEvent, "worldrace", "worldrace_karting"));
    EXPECT_TRUE(RefusalOf(ann, Backend::SubmitRaceEventScore, "foodcarnival", -1));
}

TEST_F(RacesOnServer, WhoseStageHasLeftTheTablesMayJoinAnother) {
    Join();
    // The published table holds snails alone, so the stage that ann has joined is gone.
    Operate({"publish", "RaceStageConfig", R"({"snails": {"RaceEventUid": "foodcarnival", "ScoreGoal": 3}})"});
    now += hours(1);
    const BCUserRaceData race = Join("foodcarnival", "snails");
    EXPECT_TRUE(race.joined);
    EXPECT_EQ(Join("foodcarnival", "snails").raceId, race.raceId);
}

TEST_F(RacesOnServer, AScoreIsATotalAndKeepsTheTimeAtWhichItWasReached) {
    Join();
    const double reached = Submit(2).ownScoreTimestamp;
    Pass(hours(1));
    EXPECT_EQ(Submit(2).ownScoreTimestamp, reached);
    // While the race runs a lower total is taken as well, and a higher one is cut to the goal: 99
    // becomes 3.
    EXPECT_EQ(Submit(0).ownScore, 0);
    EXPECT_EQ(Submit(99).ownScore, 3);

    Pass(hours(24 * 30));
    // After the end the 3 stays, although a lower total would have replaced it before.
    const BCUserRaceData late = Submit(1);
    EXPECT_EQ(late.ownScore, 3);
    EXPECT_EQ(late.raceStatus, int(RPC::ResultRaceStatus::Expired));
    EXPECT_EQ(late.opponents.size(), 4u);
}

TEST_F(RacesOnServer, ARushStandsStillWhenItsWindowHasClosed) {
    Pass(hours(60));
    Join("discorush", "discorush_colorbomb");
    Submit(500, "discorush");
    Pass(std::chrono::minutes(30));
    ASSERT_FALSE(ann.RaceEventData.empty());
    for (const BCUserRaceData& race : ann.RaceEventData) EXPECT_FALSE(race.joined && race.IsFinal);
    // The first score sent after the end still counts; the 900 that follows changes nothing and
    // finds the race final.
    EXPECT_EQ(Submit(600, "discorush").ownScore, 600) << "it was won in time";
    const BCUserRaceData end = Submit(900, "discorush");
    EXPECT_EQ(end.ownScore, 600);
    EXPECT_TRUE(end.IsFinal);
    EXPECT_THAT(ScoresOf(end), testing::Each(testing::AllOf(testing::Gt(20), testing::Lt(1000))));
    Pass(hours(2));
    EXPECT_EQ(ScoresOf(Ask(ann, Backend::FetchRaceEvent, "discorush")), ScoresOf(end));
}

TEST_F(RacesOnServer, RivalsArriveInAnyOrder) {
    std::set<int> firstPlaces;
    for (int race = 0; race < 30; race++) {
        Join();
        std::vector<BCOpponentData> rivals;
        const base::Moment joined = now;
        // Looks every 20 minutes until some rival has reached the goal of 3. Should two arrive
        // between two looks, the one with the lower index counts as first.
        while (rivals.empty() || std::ranges::count(rivals, 3, &BCOpponentData::score) == 0) {
            now += std::chrono::minutes(20);
            rivals = Ask(ann, Backend::FetchRaceEvent, "foodcarnival").opponents;
        }
        firstPlaces.insert(int(std::ranges::find(rivals, 3, &BCOpponentData::score) - rivals.begin()));
        Ask(ann, Backend::LeaveRaceEvent, "foodcarnival");
        // Back to one second after joining, so that thirty races fit into one running of the event
        // and each still begins at another moment.
        now = joined + std::chrono::seconds(1);
    }
    // Each of the four places was first at least once.
    EXPECT_EQ(firstPlaces.size(), 4u);
}

TEST(RivalRuns, ArriveWithinTheStagesTimesAndFallOnlyInStreaks) {
    RaceStageConfig stage;
    stage.ScoreGoal = 5;
    stage.MinBotTimeToReachGoalInSeconds = 1000;
    stage.MaxBotTimeToReachGoalInSeconds = 5000;
    for (const std::string type : {"Simple", "Streak"}) {
        RaceGameEventConfig race;
        race.RaceEventType = type;
        int falls = 0;
        for (int seed = 0; seed < 40; seed++) {
            const RivalRun run(race, stage, 5 + seed * 10, base::Random(seed));
            // One second before the shortest time nobody has arrived, and one second after the
            // longest everybody has.
            EXPECT_LT(run.After(999).score, 5);
            EXPECT_EQ(run.After(5001).score, 5);
            for (int time = 0; time < 5000; time += 20) falls += run.After(time + 20).score < run.After(time).score;
        }
        // All forty seeds count together: the Simple runs may not fall once, while a single fall
        // among the Streak runs is enough.
        EXPECT_EQ(falls > 0, type == "Streak");
    }
}

}  // namespace Zelk::server
