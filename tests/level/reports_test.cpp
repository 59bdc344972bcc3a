/*
 * Plays levels through LevelFixture and compares what they report with what happened on the board.
 * Events are gathered in heard and read back by their key, while recording marks come through the
 * static Recorder callback. The loss test also decodes the replay from the clipboard, so the
 * report, the clipboard and the recorded moves must agree.
 */
#include "core/analytics/FunnelTracker.h"
#include "core/device/GameFacts.h"
#include "engine/app/Clipboard.h"
#include "level/LevelFixture.h"
#include "match3/rules/replay/ReplayLevelSystem.h"
#include "player/IapPurchasedEvent.h"
#include "services/device/RedordingManager.h"
#include "support/HeardEvents.h"

namespace Zelk {

using testing::ElementsAre;

class ReportsTest : public LevelFixture {
protected:
    // Recorder is static and outlives the test, while the callback set in the first test holds a
    // reference to a local vector.
    ~ReportsTest() override { RedordingManager::Recorder = nullptr; }
    support::HeardEvents heard;
    // at(0) throws when no such event was heard, which fails the test instead of reading past the
    // end.
    std::string Reported(const char* key) { return heard.Values("level", key).at(0); }
};

TEST_F(ReportsTest, TheFirstLevelTellsOfItsStartAndItsWinAndEndsSoon) {
    std::vector<RedordingManager::RecordingEvent> marks;
    RedordingManager::Recorder = [&](const auto& mark) { marks.push_back(mark); };
    Start(3);
    if (!Game()) GoToLevel(1);
    // Move does the work in the condition and returns false when it has made no move, so the loop
    // needs no body.
    while (hand.Move(LevelHand::Aim::Win)) {
    }
    ASSERT_TRUE(Game()->HasWon());
    const double lastMove = base::Clock::Time();
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelSuccessNoLB); }));
    RecordProperty("seconds", std::to_string(base::Clock::Time() - lastMove));
    EXPECT_LT(base::Clock::Time() - lastMove, 8) << "of game time, without skipping";
    EXPECT_THAT(heard.Values("start_level", "level_uid"), ElementsAre("level1"));
    EXPECT_THAT(heard.Values("level", "level_outcome"), ElementsAre("1"));
    EXPECT_EQ(Reported("overall_progress"), "100");
    EXPECT_EQ(Reported("winstreak"), "1");
    EXPECT_EQ(Reported("city"), "MainProgression");
    EXPECT_EQ(Reported("version").size(), 32u);
    ASSERT_EQ(marks.size(), 2u);
    EXPECT_EQ(marks[0].Name + " " + marks[1].Name, "level_started_level1 level_ended_level1");
    EXPECT_THAT(marks[1].Properties, testing::HasSubstr(R"("winstreak":1)"));
}

TEST_F(ReportsTest, ALossTellsWhatWasSpentAndItsReplayReadsBack) {
    StartFrom(2);
    GoToBoard(Plain, [](auto& row) { row.GoodTurns = 1; });
    const auto random = Game()->RandomState();
    MatchTheRedOnes();
    const auto messages = Service<MessageDispatcher>();
    messages->TriggerEvent(IapPurchasedEvent{1.5});
    messages->TriggerEvent(GachaSpinPurchasedEvent{false, {{"regular", 7}}});
    // coins_spent is 350 in the end: the 250 paid for more moves and the 100 of this spin. The 7
    // of the spin before does not count.
    messages->TriggerEvent(GachaSpinPurchasedEvent{true, {{"regular", 100}}});
    ASSERT_TRUE(Tap("Content/Buy"));
    Play("wait 1; cheats; push Copy replay; cheats; push Buttons/Lose");
    ASSERT_TRUE(DeclineUntil());
    EXPECT_THAT(TextOf("Goals/List/GoalWithStatus/Amount"), testing::MatchesRegex("89. of 900 to.+go"));

    EXPECT_EQ(Reported("level_outcome"), "0");
    EXPECT_EQ(Reported("loss_reason"), "Red");
    EXPECT_EQ(Reported("coins_spent"), "350");
    EXPECT_EQ(Reported("usd_spent"), "1.5");
    // The row's single turn and the five bought moves make 6.
    EXPECT_EQ(Reported("adjusted_moves_allowed"), "6");
    EXPECT_EQ(Reported("player_moves"), engine::Clipboard::Text());
    ReplayLevelSystem replay;
    replay.SetFromBinaryData(engine::Clipboard::Text());
    ASSERT_EQ(replay.Records.size(), 2u);
    // A record keeps the random state from before its move, which is why the state is taken ahead
    // of the match.
    EXPECT_EQ(replay.Records[0].RandomState, random);
    EXPECT_EQ(replay.TurnToString(0), "1. Swap [2,1] [2,0]");
    EXPECT_EQ(replay.TurnToString(1), "2. AddedMoves 5");
    Service<FunnelTracker>()->SendFunnels();
    EXPECT_THAT(heard.Lines("funnel_stuck"), testing::IsEmpty());
}

TEST_F(ReportsTest, OnlyADebugBuildHasAButtonForTheDebugMenu) {
    StartFrom(2);
    GoToBoard(Plain);
    EXPECT_EQ(TextOf("DebugMenuButton/Text"), "");
    // The flag is turned on while a board is already open, so the level is lost and played again
    // to look for the button on a new one.
    Service<GameFacts>()->flags.ZelkDebug = true;
    Play("cheats; push Buttons/Lose");
    ASSERT_TRUE(DeclineUntil());
    Play("push Content/Play; board; push DebugMenuButton; push Buttons/Win");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelSuccessNoLB); }));
}

}  // namespace Zelk
