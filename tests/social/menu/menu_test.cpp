/*
 * Opens the menu in a running game and checks its lines, its badge and the windows behind it. Two
 * tests walk through the registries of badges and menu entries, so new entries are covered as soon
 * as they are registered.
 */
#include "hud/badges/GameNotificationManager.h"
#include "hud/menu/HudMenuEntry.h"
#include "logic/actions/SimpleActionController.h"
#include "social/menu/InfoModalFactory.h"
#include "support/game/Playing.h"

#include <set>

namespace Zelk {

using MenuTest = Playing;

TEST_F(MenuTest, LockedLinesSayWhyAndTheStoreLeadsBack) {
    StartFrom(12);
    Service<SimpleActionController>()->ExecuteAction("Menu", {});
    // The push on the locked line must have no effect, so the menu is still the open window
    // afterwards.
    Play("wait 1; expect Vizo/Words/Reason/Text This opens a little later; push Lines/Vizo; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::Menu));
    EXPECT_FALSE(IsShown("Lines/WebChat"));
    EXPECT_FALSE(IsShown("Lines/LikeUs")) << "there is no such page yet";

    Play("push Lines/GetCoins; wait 1.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::Store));
    // Back from the store has to end in the menu, or there would be no Ranks line to push.
    Play("back; wait 1.5; push Lines/Ranks; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::LeaderboardModal));
}

TEST_F(MenuTest, ItsBadgeCountsWhatTheLinesShow) {
    StartFrom(12);
    const auto badges = Service<GameNotificationManager>();
    // Names that some node counts into are sums of others. They are gathered first so that the
    // loop below sets the leaves alone.
    std::set<std::string> sums;
    for (const auto& [name, order, node] : base::Registry<BadgeNode>::All())
        sums.insert(node.countsIn.begin(), node.countsIn.end());
    for (const auto& [name, order, node] : base::Registry<BadgeNode>::All()) {
        if (!sums.contains(name)) badges->Leaf(name).SetNotifier(1);
    }
    int shown = 0;
    // Lines without a badge add nothing. The menu's own badge must equal what the rest show
    // together, so a node counted there without a line would be noticed.
    for (const auto& [name, order, line] : base::Registry<HudMenuEntry>::All()) {
        if (!line.badge.empty()) shown += badges->Node(line.badge).GetStatus();
    }
    EXPECT_EQ(badges->Node("HudMenu").GetStatus(), shown);
}

TEST_F(MenuTest, NoTwoLinesOpenTheSame) {
    std::set<std::pair<ModalsType, decltype(HudMenuEntry::open)>> ways;
    for (const auto& [name, order, line] : base::Registry<HudMenuEntry>::All())
        EXPECT_TRUE(ways.emplace(line.window, line.open).second) << name;
}

TEST_F(MenuTest, AGiftThatHasFailedIsTold) {
    Start();
    ShowGiftInfoModal(launcher->Game().WidestContext(), InfoModalType::GiftActionFail);
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::GenericModal); }, 2));
}

}  // namespace Zelk
