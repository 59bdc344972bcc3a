/*
 * Checks how the counts of single badges add up in the ones above them, and how events of the game
 * end up as numbers on buttons. The first test needs no game and works on a manager of its own.
 * The second starts the game, sends events through the dispatcher and reads the text that the
 * button shows.
 */
#include "hud/HudFixture.h"
#include "hud/badges/BadgeFeeds.h"
#include "hud/badges/GameNotificationManager.h"

namespace Zelk {

TEST(Badges, SumsHearOnlyOfWhatCanBeSeen) {
    GameNotificationManager badges;
    INotifierStatus& menu = badges.GetNotifierByType(NotifierType::HudMenu);
    std::string heard;
    // Writes down the sum at each update: 2 for the jar, 2 again when its reward changes, 5 with
    // the basket, 3 while the jar is hidden, 6 when it returns with one more. Lowering an empty
    // badge and raising a hidden one add no digit.
    menu.StatusUpdated.Add(&menu, [&] { heard += std::to_string(menu.GetStatus()); });
    BaseNotifier& jar = badges.Leaf("TipJar");
    jar.DecrementNotifier();
    jar.SetNotifier(2);
    jar.SetNotifier(2, 5);
    badges.Leaf("Basket").SetNotifier(3);
    jar.Hide(true);
    jar.IncrementNotifier();
    jar.Hide(false);
    EXPECT_EQ(heard, "22536") << "the second time for the reward";
    EXPECT_EQ(badges.GetNotifierByStoreCategory("featured")->GetStatus(), 3);
    EXPECT_EQ(badges.GetNotifierByStoreCategory("regular")->GetRewardStatus(), 5);
}

using BadgeFeedsTest = HudFixture;

TEST_F(BadgeFeedsTest, RanksAndQuestsReachTheirButtons) {
    ComeHome(19);
    const auto messages = Service<MessageDispatcher>();
    // Clears what the start may have left, so that the count below begins at zero.
    for (const auto board : base::ValuesOf<LeaderboardNotifierType>())
        Service<GameNotificationManager>()->Leaf(base::ToText(board)).ResetNotifier();
    // The same board changes twice and still counts as one.
    for (int i = 0; i < 2; i++)
        messages->TriggerEvent(LeaderboardRankChangedEvent{LeaderboardNotifierType::PlayersWeekly});
    EXPECT_EQ(TextOf("Ranks/Holder/Badge/Dot/Text"), "1");

    const INotifierStatus& passport =
        Service<GameNotificationManager>()->GetNotifierByType(NotifierType::PassportNotifier);
    // The start may have left something here, so only the difference is checked: four events raise
    // it by two.
    const int before = passport.GetStatus();
    messages->TriggerEvent(QuestObjectivesDoneEvent{"travel_badge", "WC", 2, true});
    messages->TriggerEvent(QuestObjectivesDoneEvent{"other", "WC", 4, true});
    messages->TriggerEvent(QuestObjectivesDoneEvent{"other", "WL"});
    messages->TriggerEvent(QuestObjectivesDoneEvent{"other", "WC"});
    EXPECT_EQ(TextOf("Profile/Body/Badge/Dot/Text"), std::to_string(before + 2));
}

}  // namespace Zelk
