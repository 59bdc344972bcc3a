/*
 * Checks the ledger that keeps the states of event runnings which are not current, each under a
 * name and a start time. A state is laid aside as resting or ended and taken up again at most
 * once, while the knowledge that a running was paid outlasts its state. The ledger works on the
 * player's record, so the tests also look at the size of the save and at notes in an older form.
 */
#include "player/PeriodLedger.h"

#include "player/Player.h"

#include <gtest/gtest.h>

namespace Zelk {
namespace {

using PBGame::PBGameEventState;
using PBGame::PBRaceEventState;
using PBGame::PeriodStanding;

class PeriodLedgers : public testing::Test {
protected:
    static constexpr int64_t week = 7 * 86400;

    void LayAside(int64_t start, PeriodStanding standing, int score = 1) {
        PBRaceEventState race;
        race.CurrentStartTimestamp = double(start);
        race.Score = score;
        ledger.LayAside("race", start, standing, race);
    }
    // The score of what is taken up; -1 for nothing.
    int TakeUp(int64_t now, int64_t running = 0) {
        const auto race = ledger.TakeUp<PBRaceEventState>("race", now, running);
        return race ? race->Score : -1;
    }

    // The order matters: members are made as they are declared, and both the player and the ledger
    // need the record.
    std::shared_ptr<PBGame::PBPlayer> record = std::make_shared<PBGame::PBPlayer>();
    Player player{record};
    PeriodLedger ledger{*record};
};

TEST_F(PeriodLedgers, WhatRestsComesBackOnceItHasBegunAndWhatHasEndedOnlyWhileItRuns) {
    LayAside(2 * week, PeriodStanding::Resting, 20);
    LayAside(week, PeriodStanding::Ended, 10);
    EXPECT_EQ(TakeUp(week - 1), -1);
    EXPECT_EQ(TakeUp(week + 1), -1) << "it is not that one's turn";
    EXPECT_EQ(TakeUp(week + 1, week), 10);
    // A resting state comes back once its start has passed, even if another running is current.
    // The ended one above needed its own start as the running.
    EXPECT_EQ(TakeUp(9 * week, 9 * week), 20) << "its end is still to be seen";
    EXPECT_EQ(TakeUp(9 * week, 2 * week), -1) << "each comes back once";
}

TEST_F(PeriodLedgers, WhatWasPaidStaysPaid) {
    ledger.MarkPaid("race", week);
    EXPECT_TRUE(ledger.IsPaid("race", week));
    EXPECT_FALSE(ledger.IsPaid("race", 2 * week) || ledger.IsPaid("regatta", week));
    EXPECT_EQ(TakeUp(week, week), -1);
    // A picture may be finished after its consolation.
    LayAside(week, PeriodStanding::Ended, 10);
    EXPECT_EQ(TakeUp(week, week), 10);
    EXPECT_TRUE(ledger.IsPaid("race", week));
    EXPECT_TRUE(ledger.WasPaidWithin("race", week + 50, 100));
    // The span leaves out its end: 50 seconds after the start lies within 100, and exactly 100
    // does not.
    EXPECT_FALSE(ledger.WasPaidWithin("race", week + 100, 100));
}

TEST_F(PeriodLedgers, StaySmallAndForgetNothingThatCouldPayAgain) {
    for (int64_t number = 1; number <= 200; number++) LayAside(number * week, PeriodStanding::Ended);
    EXPECT_LT(base::Encode(*record).size(), 1500u);
    // Nothing was marked as paid here. A running whose state was dropped to save room counts as
    // paid, so it cannot pay a second time.
    EXPECT_TRUE(ledger.IsPaid("race", 190 * week)) << "its state is gone";
    EXPECT_EQ(TakeUp(200 * week, 199 * week), 1);
}

TEST_F(PeriodLedgers, ReadTheNotesOfOlderSaves) {
    const auto old = std::make_shared<PBGame::PBPlayer>();
    // The units differ: the first and third starts are in minutes, 10080 for one week, and the
    // second is in seconds. Once read, five of the six notes are gone from the table.
    old->GameEventPersistentState.emplace().ValuesTable = {
        {"Last_Period_cookingfair", int(week / 60)},
        {"roadtrip_teamcoop_last_finalized_timestamp", int(2 * week)},
        {"koalas_last_start", int(3 * week / 60)},
        {"koalas_last_score", 45},
        {"koalas_last_status", 3},
        {"Best_League_cookingfair", 2},
    };
    const Player reader(old);
    PeriodLedger read(*old);
    EXPECT_TRUE(read.IsPaid("cookingfair", week));
    EXPECT_TRUE(read.IsPaid("roadtrip", 2 * week));
    const auto koalas = read.TakeUp<PBGameEventState>("koalas", 3 * week, 3 * week);
    ASSERT_TRUE(koalas);
    EXPECT_EQ(koalas->CurrentScore, 45);
    EXPECT_EQ(old->GameEventPersistentState->ValuesTable.size(), 1u);
}

}  // namespace
}  // namespace Zelk
