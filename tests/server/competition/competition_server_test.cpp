/*
 * Plays two recurring competitions through the backend calls that a game makes, on a server whose
 * clock is the fixture's `now`. A test moves the clock into a period, joins a group, and passes
 * the version and id from that reply on to read the same group again or to submit a score. The
 * rivals' points follow the clock, so a test moves `now` and asks again instead of waiting. What a
 * helper returns is a snapshot of one reply, which later calls leave as it is.
 */
#include "protocol/backend/Competitions.h"
#include "support/server/Serving.h"

#include <gmock/gmock.h>

namespace Zelk::server {

using namespace std::chrono_literals;

class Competing : public Serving {
protected:
    static constexpr const char *casual = "cookingfair", *plain = "ruveduoscars";

    // Sets the clock to the second hour of that competition's next period.
    TScheduledTime GoToNext(const std::string& uid) {
        // The period is copied before the clock moves, so a caller can still compare times with
        // its start and end once it is over.
        const TScheduledTime period = Ask(Anna(), Backend::GetSingleEventRemoteData, uid).GameEventData->Schedule.at(0);
        now = base::Moment(std::chrono::milliseconds(*period.StartingAt)) + 1h;
        return period;
    }
    BCAuthData Anna() { return SignIn("anna"); }
    BCCompEventLeaderboardData Join(const BCAuthData& player, const std::string& uid, std::string league = "Silver") {
        return Ask(player, Backend::GetCompEventLeaderboard, uid, league);
    }
    // Names the group by an earlier reply, which is how a test can still read it after its period
    // has ended.
    BCCompEventLeaderboardData Again(const std::string& uid, const BCCompEventLeaderboardData& group) {
        return Ask(Anna(), Backend::GetCompEventLeaderboard, uid, "Silver", group.UpdatedLeaderboardVersion,
                   group.UpdatedLeaderboardId);
    }
    BCLeaderboardUserData Submit(const std::string& uid, const BCCompEventLeaderboardData& group, int score) {
        const BCAuthData anna = Anna();
        const auto reply = Ask(anna, Backend::SubmitCompEventScore, uid, "Silver", score,
                               group.UpdatedLeaderboardVersion, group.UpdatedLeaderboardId);
        // The result of the search is used unchecked, so the reply has to hold Anna's row.
        // Expected refusals go through RefusalOf instead.
        return *std::ranges::find(*reply.UserDataList, anna.profileId, &BCLeaderboardUserData::UserId);
    }
    static std::map<std::string, int> ScoresOf(const BCCompEventLeaderboardData& group) {
        std::map<std::string, int> scores;
        for (const BCLeaderboardUserData& entry : *group.UserDataList) scores[entry.UserId] = entry.Score;
        return scores;
    }
};

TEST_F(Competing, OneOfTheTwoRunsOnEveryDay) {
    // Steps of 23 hours shift the time of day back by one hour each, so the 15 samples, spread
    // over 14 * 23 = 322 hours, do not all fall at the same hour.
    for (int day = 0; day < 15; day++, now += 23h) {
        const auto running = std::ranges::count_if(Anna().GameEventData, [this](const BCUserGameEventData& event) {
            return (event.EventId == casual || event.EventId == plain) && event.CurrentPeriod &&
                   ContainsTime(*event.CurrentPeriod, now) && event.Schedule.size() == 3;
        });
        EXPECT_EQ(running, 1) << day;
    }
}

TEST_F(Competing, RivalsOnlyGainAndStandStillAfterTheEnd) {
    for (const std::string uid : {casual, plain}) {
        const TScheduledTime period = GoToNext(uid);
        const auto group = Join(Anna(), uid);
        auto before = ScoresOf(group);
        // A made-up rival shows in its id: the pattern wants a b as the last but one character of
        // five blocks divided by dashes. Exactly one row, Anna's, must fail to match.
        const auto isBot = testing::Matches(testing::ContainsRegex(".{6}b.-.{2}b.-.b.-.b.-.{10}b."));
        EXPECT_THAT(before.size(), testing::AllOf(testing::Ge(30u), testing::Le(50u)));
        EXPECT_EQ(std::ranges::count_if(before, [&](auto& row) { return !isBot(row.first); }), 1);

        // The clock moves after the loop's check, so the last round reads the group when the
        // period is already over, and `before` leaves the loop with the final scores.
        while (ContainsTime(period, now)) {
            now += 7h;
            const auto after = ScoresOf(Again(uid, group));
            for (const auto& [id, score] : before) EXPECT_GE(after.at(id), score);
            before = after;
        }
        // Rivals who never moved would pass the loop as well, so the final scores must differ from
        // those at the start.
        EXPECT_NE(before, ScoresOf(group));
        now += 30 * 24h;
        // Anna has submitted nothing in time, and the readings above have already shown her the
        // end, so 9000 no longer counts and she stays at 0.
        EXPECT_EQ(Submit(uid, group, 9000).Score, 0);
        EXPECT_EQ(ScoresOf(Again(uid, group)), before);
    }
}

TEST_F(Competing, ASteadyPlayerWinsAndAnIdleOneDoesNot) {
    const TScheduledTime period = GoToNext(casual);
    const auto group = Join(Anna(), casual);
    now = base::Moment(std::chrono::milliseconds(*period.EndingAt)) - 1min;
    // The times are in milliseconds, 86'400'000 to a day. A period of three days, for example,
    // would make the winning total 3 * 10 * 30 = 900, while the 30 submitted first is one level's
    // worth.
    const int days = int((*period.EndingAt - *period.StartingAt) / 86'400'000);
    EXPECT_GT(Submit(casual, group, 30).Rank, 20);
    EXPECT_EQ(Submit(casual, group, days * 10 * 30).Rank, 1);  // ten levels a day, most of them in streaks
}

TEST_F(Competing, NobodyHasPointsAtTheStartNorWinsAnHourBeforeTheEnd) {
    const TScheduledTime period = GoToNext(casual);
    now = base::Moment(std::chrono::milliseconds(*period.StartingAt)) + 1min;
    for (const auto& [id, score] : ScoresOf(Join(Anna(), casual))) EXPECT_EQ(score, 0);

    now = base::Moment(std::chrono::milliseconds(*period.EndingAt)) - 1h;
    const auto late = Join(SignIn("ben"), casual);
    EXPECT_THAT(ScoresOf(late), testing::Contains(testing::Pair(testing::_, testing::Gt(100))));
}

TEST_F(Competing, OfEqualScoresTheOneThatWasReachedFirstIsAhead) {
    GoToNext(casual);
    Join(Anna(), casual);
    Join(SignIn("ben"), casual);
    const auto submit = [&](const std::string& name) {
        // Each submission gets a minute of its own, so that Ben's 5000 is older than Anna's and
        // the time can decide between them.
        now += 1min;
        return *Ask(SignIn(name), Backend::SubmitCompEventScore, casual, "Silver", 5000).UserDataList;
    };
    submit("ben");
    const auto tied = submit("anna");  // who joined first
    EXPECT_EQ(tied[0].UserId, SignIn("ben").profileId);
    EXPECT_EQ(tied[1].UserId, Anna().profileId);

    // A made-up rival, too, was there before a player who has only now drawn level.
    now += 30h;
    const auto later = Join(SignIn("cleo"), casual, "Golden");
    // The first row is the leader. Cleo submits exactly that score, so only the time at which it
    // was reached can keep the rival ahead of her.
    const BCLeaderboardUserData rival = (*later.UserDataList)[0];
    const auto drawn = *Ask(SignIn("cleo"), Backend::SubmitCompEventScore, casual, "Golden", rival.Score).UserDataList;
    EXPECT_EQ(drawn[0].UserId, rival.UserId);
}

TEST_F(Competing, AScoreIsATotalThatNeverFalls) {
    GoToNext(plain);
    const auto group = Join(Anna(), plain);
    EXPECT_EQ(Submit(plain, group, 40).Score, 40);
    // Adding would make 80 of this repeat, and taking the latest value would let the 25 below
    // lower the score. Keeping the highest makes repeated and delayed requests harmless.
    EXPECT_EQ(Submit(plain, group, 40).Score, 40);
    EXPECT_EQ(Submit(plain, group, 25).Score, 40);
    EXPECT_TRUE(RefusalOf(Anna(), Backend::SubmitCompEventScore, plain, "Silver", -1));
}

TEST_F(Competing, AScoreThatComesLateCountsUntilSomebodyHasSeenTheEnd) {
    GoToNext(casual);
    const auto group = Join(Anna(), casual);
    now += 10 * 24h;
    EXPECT_EQ(Submit(casual, group, 40).Score, 40);
    // The reply to the 40 has shown Anna the end, so the 90 comes too late although it names the
    // same group.
    EXPECT_EQ(Submit(casual, group, 90).Score, 40);
    const auto period = group.CurrentPeriod->VersionId;
    EXPECT_TRUE(RefusalOf(SignIn("ben"), Backend::SubmitCompEventScore, casual, "Silver", 1, -1, base::Text(), *period))
        << "his first point is too late for a group";
}

TEST_F(Competing, PlayersOfALeagueMeetAndNobodyEntersAGroupByItsId) {
    GoToNext(casual);
    const auto group = Join(Anna(), casual);
    EXPECT_EQ(Join(SignIn("ben"), casual).UpdatedLeaderboardId, group.UpdatedLeaderboardId);
    // A player who already has a group keeps it for the period, even when asking for another
    // league.
    EXPECT_EQ(Join(Anna(), casual, "Fire").UpdatedLeaderboardId, group.UpdatedLeaderboardId);
    // Cleo hands in the version and id of Anna's group, which she has not joined, and must be
    // given a different one.
    EXPECT_NE(Ask(SignIn("cleo"), Backend::GetCompEventLeaderboard, casual, "Fire", group.UpdatedLeaderboardVersion,
                  group.UpdatedLeaderboardId)
                  .UpdatedLeaderboardId,
              group.UpdatedLeaderboardId);
    EXPECT_TRUE(RefusalOf(Anna(), Backend::GetCompEventLeaderboard, casual, "Wood"));
    EXPECT_TRUE(RefusalOf(Anna(), Backend::GetCompEventLeaderboard, "nothing", "Silver"));
}

}  // namespace Zelk::server
