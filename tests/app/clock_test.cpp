// What a wrong clock leaves behind in the save.
#include "backend/connectivity/TimeManager.h"
#include "base/Json.h"
#include "config/IConfig.h"
#include "extras/trivia/DailyTriviaManager.h"
#include "meta/quests/QuestManager.h"
#include "player/IBoosterManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "store/pals/FurryPalsManager.h"
#include "store/promotions/PromotionManager.h"
#include "store/tipjar/TipJarManager.h"
#include "store/videos/AdCapManager.h"
#include "store/wheels/GachaManager.h"
#include "support/game/Playing.h"
#include "support/player/SpeaksOfTime.h"

#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

// Plays under a wrong date and then looks at the save and the managers once the date is right. The
// save is searched as a whole, so that a moment in a newly added field is found without a line for
// it here.
class WrongClock : public Playing {
protected:
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    // All moments in the save that are later than in a week, by their paths.
    std::vector<std::string> MomentsFarAhead() {
        // The clock counts in milliseconds, the limit in seconds. Eight days leave a day to spare
        // beyond the week.
        const double limit = double(base::Clock::Now().time_since_epoch().count()) / 1000 + 8 * 86400;
        std::vector<std::string> paths;
        const base::Json record = base::ToJson(base::TypeOf<PBGame::PBPlayer>(), &Record()).flatten();
        for (const auto& [path, value] : record.items()) {
            // Anything that is no number, or whose path doesn't speak of time, counts as 0 and so
            // falls below the limit.
            const double number = value.is_number() && support::SpeaksOfTime(path) ? double(value) : 0;
            // Some fields hold milliseconds: 1780000000000 is above 1e11 and becomes 1780000000.
            // As seconds, 1e11 would lie thousands of years ahead, so the two can't be confused.
            // What is still 1e10 or more after that is no moment at all.
            const double seconds = number > 1e11 ? number / 1000 : number;
            if (seconds > limit && seconds < 1e10) paths.push_back(path);
        }
        return paths;
    }
};

TEST_F(WrongClock, AYearAheadShutsNothingOnceItIsRightAgain) {
    StartFrom(61);
    Play("date 2027-06-01T12:00; restart; wait 3; team join Mossy Boots; cups 5");
    const auto jars = Service<TipJarManager>();
    jars->Select(*jars->OrderedTipJars().front());
    Service<DailyTriviaManager>()->Answer(0);
    // Each placement gets both a watched film and a failed one, since either leaves a moment
    // behind.
    for (const auto& [uid, placement] : Service<IConfig>()->Get<AdPlacementConfig>()) {
        Service<AdCapManager>()->RecordWatchedAd(*placement);
        Service<AdCapManager>()->RecordValidationFail(*placement);
    }
    Service<GachaManager>()->Roll(GachaType::OutOfMoves, {GachaPrizeType::Regular, 5}, {"out_of_moves", "", "Gacha"});
    Play("lives 0; push Lives/Body; push AskForLivesBanner/Go; push Buttons/Ask; wait 3; restart; wait 3");

    Play("date 2026-06-01T12:00; restart; wait 3");
    EXPECT_THAT(MomentsFarAhead(), testing::IsEmpty());
    // A jar chosen in 2027 would otherwise keep him waiting for a year more.
    EXPECT_LE(Service<TipJarManager>()->GetRemainingTime(), 4 * 3600);
    EXPECT_TRUE(Service<DailyTriviaManager>()->CurrentTrivia());
}

TEST_F(WrongClock, WhoeverBeganInTheFutureHasPlayedForADay) {
    StartFrom(12);
    // There is no restart after the date goes back, so the save has to be put right while the game
    // is open.
    Play("date 2027-06-01T12:00; wait 1; from 20; wait 2; date 2026-06-01T12:00; wait 1");
    EXPECT_THAT(MomentsFarAhead(), testing::IsEmpty());
}

TEST_F(WrongClock, APlayerWhoBeganWithOneHasPlayedForADay) {
    StartFrom(12);
    // The first is the start of 2010, the second noon on 1 June 2027. Neither can be the day on
    // which he began, so both have to give way to today.
    constexpr double emptyBattery = 1262304000, aYearAhead = 1811851200;
    for (const double began : {emptyBattery, aYearAhead}) {
        Record().InstallDate = began;
        Play("date 2026-06-01T12:00; restart; wait 3");
        EXPECT_EQ(Service<TimeManager>()->DaysSinceInstall(), 0);
    }
    Play("date 2010-01-01T00:00; restart; wait 3");
    // Not a negative number of days, though the clock now stands sixteen years before the
    // beginning.
    EXPECT_EQ(Service<TimeManager>()->DaysSinceInstall(), 0);
    Play("date 2026-06-03T12:00; restart; wait 3");
    // From noon on 1 June to noon on 3 June. The beginning that was put right has been saved, and
    // the visit to 2010 has not moved it.
    EXPECT_EQ(Service<TimeManager>()->DaysSinceInstall(), 2);
}

// The parameter tells whether the game is closed while the date is put right.
class EmptyBattery : public WrongClock, public testing::WithParamInterface<bool> {};

TEST_P(EmptyBattery, WhatBeganWithItHasAllItsTime) {
    Play("date 2010-01-01T00:05");
    StartFrom(20);
    Play("reward life_inf=30,bomb_inf=30; wait 12");
    // The game is open when the network tells the time, or is started then.
    const bool isClosed = GetParam();
    if (isClosed) launcher.reset();
    Play("date 2026-06-01T12:00");
    if (isClosed) Start();
    Play("wait 12");
    // Thirty minutes were given in 2010. More than 25 must be left after the leap to 2026, so the
    // end has to move along with the clock instead of lying sixteen years back.
    EXPECT_GT(Service<ILivesManager>()->TimeTillInfiniteLivesEnd(), 25 * 60);
    EXPECT_GT(Service<IBoosterManager>()->GetTimeLeft("bomb"), 25 * 60);
    EXPECT_TRUE(Service<PromotionManager>()->IsActive("starter_pack"));
    const auto quest = Service<QuestManager>()->GetQuest("winning_run");
    EXPECT_GT(quest->GetObjectiveRemainingTime("five_in_a_row"), 2 * 86400);
    EXPECT_EQ(quest->GetState(), QuestState::InProgress);
}
INSTANTIATE_TEST_SUITE_P(WrongClock, EmptyBattery, testing::Bool());

TEST_F(WrongClock, DaysBehindForAMomentCostNothingThatLasts) {
    StartFrom(20);
    Play("reward life_inf=60,bomb_inf=60; wait 2; push Reward/Collect; wait 2");
    for (const int days : {1, 30}) {
        for (const char* closes : {"", "restart; "}) {
            // With 30 and a restart this plays "days -30; restart; wait 8; days 30; restart; wait
            // 8". The clock ends where it began, so of the 60 minutes only the waits may be gone,
            // less than five in all four rounds.
            Play(fmt::format("days -{0}; {1}wait 8; days {0}; {1}wait 8", days, closes));
            EXPECT_GT(Service<ILivesManager>()->TimeTillInfiniteLivesEnd(), 55 * 60) << days << closes;
            EXPECT_GT(Service<IBoosterManager>()->GetTimeLeft("bomb"), 55 * 60) << days << closes;
            EXPECT_TRUE(Service<PromotionManager>()->IsActive("starter_pack")) << days << closes;
            EXPECT_EQ(Service<QuestManager>()->GetQuest("winning_run")->GetState(), QuestState::InProgress) << days;
        }
    }
    // The time must still run: a true day uses up the hour.
    Play("days 1; wait 8");
    EXPECT_EQ(Service<ILivesManager>()->TimeTillInfiniteLivesEnd(), 0);
}

TEST_F(WrongClock, ADayAwayFillsHeartsAndTipJarAlsoAfterAClockThatWasOnceAhead) {
    StartFrom(30);
    const auto jars = Service<TipJarManager>();
    Play("days 1; wait 2; lives 0; wait 2");
    jars->Select(*jars->OrderedTipJars().back());
    Play("days -1; wait 2");
    EXPECT_EQ(Lives(), 0);
    EXPECT_EQ(jars->GetCurrentJarState(), TipJarState::InProgress);
    // Hearts and jar were emptied a day ahead, so by those moments only 0.01 of a day, some 14
    // minutes, has passed now. He has really been away for a whole day, and that has to count.
    Play("days 1.01; wait 2");
    EXPECT_EQ(Lives(), 5);
    EXPECT_EQ(jars->GetCurrentJarState(), TipJarState::ReadyToClaim);
}

TEST_F(WrongClock, AGlanceAheadEndsNoEndlessTools) {
    StartFrom(20);
    Play("reward bomb_inf=30; wait 2; push Reward/Collect; wait 2");
    // A day ahead the 30 minutes are long over, and a level is opened just then. That look must
    // not strike the tools from the save, as they are still good when the day is taken back.
    Play("days 1; push Level/Play; wait 1; back; wait 1; days -1; wait 1");
    EXPECT_GT(Service<IBoosterManager>()->GetTimeLeft("bomb"), 25 * 60);
    // 0.03 of a day is about 43 minutes, more than the 30 that were given.
    Play("days 0.03; wait 1");
    EXPECT_EQ(Service<IBoosterManager>()->GetTimeLeft("bomb"), 0);
}

TEST_F(WrongClock, YearsBackMakeNoGiftLonger) {
    StartFrom(20);
    Play("reward life_inf=30; wait 2; restart; wait 3; date 2010-01-01T00:00; wait 1; restart; wait 3");
    const int64_t left = Service<ILivesManager>()->TimeTillInfiniteLivesEnd();
    EXPECT_GT(left, 25 * 60);
    // The upper bound is the point here: measured from 2010, an end in 2026 would be sixteen years
    // of endless lives.
    EXPECT_LE(left, 30 * 60);
}

}  // namespace
}  // namespace Zelk
