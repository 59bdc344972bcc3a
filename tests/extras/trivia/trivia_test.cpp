/*
 * Plays the daily trivia over simulated days and checks its pay, streak, order of questions and
 * reminders. Tests move the clock with the days and date steps, then answer either by taps,
 * through the fixture's Answer, or directly on DailyTriviaManager. The state lives in the player's
 * record, so it has to survive a restart, and some tests write to the record to set up a case that
 * would take long to play.
 */
#include "config/tables/Events.h"
#include "core/text/ILocalizationManager.h"
#include "extras/trivia/DailyTriviaManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

class DailyTrivia : public Playing {
protected:
    DailyTriviaManager& Trivia() { return *Service<DailyTriviaManager>(); }
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    // What answering today's question by taps has paid.
    int64_t Answer(bool correctly) {
        const int64_t before = Coins();
        Play("until DailyTriviaModal");
        const std::string right =
            Service<ILocalizationManager>()->getLocalizedText(Trivia().CurrentTrivia()->FirstAnswer);
        // Finds the first button that shows the right text or, for a wrong answer, the first that
        // does not. With the right text on button 1, a wrong answer takes button 2. Button 4 is
        // taken without a look, as the last one left.
        int button = 1;
        while (button < 4 && (TextOf(fmt::format("Answers/{}/Text", button)) == right) != correctly) button++;
        // Back is pressed right after the answer to show that it cannot close the window before
        // the verdict.
        Play(fmt::format("push Answers/{}; back; wait 0.3", button));
        EXPECT_TRUE(IsModalOpen(ModalsType::DailyTrivia)) << "it stays while the verdict comes";
        Play("wait 1; push Verdict/Go; gone DailyTriviaModal; wait 2");
        return Coins() - before;
    }
};

TEST_F(DailyTrivia, RightAnswersInARowPayMoreAndAWrongOneEndsThat) {
    StartFrom(14);
    EXPECT_FALSE(Trivia().IsInitialized());
    // Level 15 unlocks the trivia. With popups on the window opens by itself; later days open it
    // from the button on the HUD.
    Play("popups on; from 15");
    EXPECT_EQ(Answer(true), 30);
    EXPECT_FALSE(IsShown("DailyTriviaHud/Body"));
    Play("popups off; days 1; push DailyTriviaHud/Body");
    EXPECT_EQ(Answer(true), 60);
    // On a day already answered the link shows the verdict instead of the question, and nothing
    // more is paid.
    Play("link vantormossgate://modal?action=notify_daily_trivia; until Verdict/Go; expect Go/Text Keep playing; back; "
         "gone DailyTriviaModal");
    Play("days 3; restart; push DailyTriviaHud/Body");
    EXPECT_EQ(Trivia().Streak(), 2) << "missed days do no harm";
    EXPECT_EQ(Answer(false), 0);
    EXPECT_EQ(Trivia().Streak(), 0);
}

TEST_F(DailyTrivia, ADayPaysOnceHoweverOftenTheClockTurnsBackToIt) {
    StartFrom(15);
    Trivia().Answer(0);
    const int64_t coins = Coins();
    for (int turn = 0; turn < 3; turn++) {
        // Goes three days back and returns to the day already paid, with a restart each time so
        // that the saved state is what counts.
        Play("days -3; restart; wait 3; days 3; restart; wait 3");
        Trivia().Answer(0);
        EXPECT_EQ(Coins(), coins) << turn;
        EXPECT_FALSE(IsShown("DailyTriviaHud/Body"));
    }
    // A day not yet answered pays again, so the guard blocks no more than it should.
    Play("days 1; restart; wait 3");
    Trivia().Answer(0);
    EXPECT_GT(Coins(), coins);
}

TEST_F(DailyTrivia, AnAnswerAfterTheDaysEndLeavesTheNextQuestionOpen) {
    Play("date 2026-05-05T21:50");
    StartFrom(15);
    // 0.01 days are 14.4 minutes, which takes the clock from 21:50 to 22:04, past the end of the
    // trivia's day, with the question still open.
    Play("push DailyTriviaHud/Body; until DailyTriviaModal; days 0.01");
    EXPECT_EQ(Answer(true), 30);
    // The late answer counted for the old day, so the next question is open at once and continues
    // the streak with 60.
    Play("push DailyTriviaHud/Body");
    EXPECT_EQ(Answer(true), 60);
}

TEST_F(DailyTrivia, AUsedUpCycleStartsAnewInAnotherOrderThatOutlivesARestart) {
    StartFrom(15);
    const auto firstRound = Trivia().GetRemainingTrivias(0);
    Trivia().Answer(0);
    // Moves the start so far back that the cycle is used up. Refresh then begins a new one, with
    // day 0 and no used questions.
    Record().DailyTriviaStartDate -= 86400.0 * 1000;
    Trivia().Refresh();
    EXPECT_EQ(Trivia().GetTotalDaysSinceTriviaStart(), 0);
    EXPECT_TRUE(Record().UsedDailyTriviaUids.empty());
    const std::string today = Trivia().CurrentTrivia()->Uid;
    EXPECT_NE(today, firstRound.front()->Uid);
    Play("wait 1; restart");
    EXPECT_EQ(Trivia().CurrentTrivia()->Uid, today);

    Record().DailyTriviaStreak = DailyTriviaManager::MaxStreak;
    // A streak at its maximum starts again from 0 when the next question is shown.
    Trivia().Show();
    EXPECT_EQ(Trivia().Streak(), 0);
}

TEST_F(DailyTrivia, TheServerNamesTheQuestionOfAnOldSaveUntilItHandsThatOver) {
    StartFrom(15);
    const auto tell = [&](TriviaFromServer told) { Service<IAccountManager>()->TriviaUpdated(told); };
    tell({"venice"});
    EXPECT_NE(Trivia().CurrentTrivia()->Uid, "venice");
    // Makes this an old save, which follows the server. Before that, the same message had no
    // effect.
    Record().IsLocalDailyTrivia = false;
    tell({"venice"});
    support::ExpectError("Couldn't find trivia provided from server with uid atlantis");
    // An unknown question is reported as an error and leaves the current one, venice, in place.
    tell({"atlantis"});
    EXPECT_EQ(Trivia().CurrentTrivia()->Uid, "venice");
    // The flag hands the choice over to the game, which goes on with the first of its own
    // remaining questions.
    tell({"", true});
    EXPECT_TRUE(Trivia().IsLocallyScheduled());
    EXPECT_EQ(Trivia().CurrentTrivia(), Trivia().GetRemainingTrivias(0).front());
}

TEST_F(DailyTrivia, EachComingQuestionHasAReminderAtItsHour) {
    StartFrom(15);
    Service<LocalNotificationsScheduler>()->Schedule();
    auto reminders = Service<LocalNotificationsScheduler>()->ServerList();
    std::erase_if(reminders, [](const auto& one) { return !one.Id.value_or("").starts_with("DAILY_TRIVIA_"); });
    // One less than the questions left, as today's needs no reminder. That is why the first Id
    // ends in 2.
    ASSERT_EQ(reminders.size(), Trivia().GetRemainingTrivias(0).size() - 1);
    EXPECT_EQ(reminders[0].Id, "DAILY_TRIVIA_2");
    EXPECT_LE(reminders[0].Time, 86400 + 12 * 3600);  // the night may move it on
    EXPECT_EQ(reminders[1].Time - reminders[0].Time, 86400);
}

static bool HasAnswered(IContext& context) {
    return context.Resolve<IPlayerManager>()->Player()->PlayerDO().DailyTriviaStreak == 1;
}

// The third question is one of true or false, whose buttons keep their places.
INSTANTIATE_TEST_SUITE_P(Trivia, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "RightAnswer",
                             .setUp = "from 15; wait 1; days 2; restart; until DailyTriviaHud/Body",
                             .steps = "push DailyTriviaHud/Body; push Answers/1; wait 1.5; push Verdict/Go; wait 2",
                             .isCollected = HasAnswered}),
                         PaidOnce::NameOf);

}  // namespace Zelk
