#include "logic/actions/SimpleActionController.h"
#include "social/menu/InfoModalFactory.h"
#include "support/game/Playing.h"

namespace Zelk {

using MenuTest = Playing;

TEST_F(MenuTest, LockedLinesSayWhyAndTheStoreLeadsBack) {
    StartFrom(12);
    Service<SimpleActionController>()->ExecuteAction("Menu", {});
    Play("wait 1; expect Vizo/Words/Reason/Text This opens a little later; push Lines/Vizo; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::Menu));
    EXPECT_FALSE(IsShown("Lines/WebChat"));

    Play("push Lines/GetCoins; wait 1.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::Store));
    Play("back; wait 1.5; push Lines/Ranks; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::LeaderboardModal));
}

TEST_F(MenuTest, AGiftThatHasFailedIsTold) {
    Start();
    ShowGiftInfoModal(launcher->Game().WidestContext(), InfoModalType::GiftActionFail);
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::GenericModal); }, 2));
}

}  // namespace Zelk
