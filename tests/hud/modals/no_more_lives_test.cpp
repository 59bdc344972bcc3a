/*
 * Follows a player without lives from the level button through the ways to get hearts and on to
 * the level. The window steps aside for a detour, such as the store, the team or a banner, and
 * comes back when that ends without hearts. Once hearts have come, the level's start window opens
 * instead. Opened from the lives bar, the same window leads to no level.
 */
#include "hud/HudFixture.h"
#include "hud/frame/HudDoors.h"
#include "hud/modals/HudModals.h"
#include "hud/modals/NoMoreLivesViewPresenter.h"
#include "player/ILivesManager.h"

namespace Zelk {

class NoMoreLivesTest : public HudFixture {
protected:
    void TryToPlayWithoutLives(int64_t coins) {
        ComeHome(19);
        Play("lives 0");
        SetCoins(coins);
        ASSERT_TRUE(Tap("Level/Play"));
        ASSERT_TRUE(Opens(ModalsType::MapNoMoreLives));
    }
    // Closes the start window and waits, so a second request to start would show up as another
    // open window.
    void ExpectTheLevelStartsOnce() {
        ASSERT_TRUE(Opens(ModalsType::LevelStart));
        ASSERT_TRUE(Tap("StartLevelModal/Panel/Close"));
        Wait(1);
        EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    }
};

TEST_F(NoMoreLivesTest, ThePlayerComesBackFromStoreAndTeamAndBuysHisWayToTheLevel) {
    // 10 coins do not pay for a refill, so the refill button leads to the store.
    TryToPlayWithoutLives(10);
    EXPECT_EQ(TextOf("AskForLivesBanner/Go/Text"), "Find a team") << "he has none yet";
    for (const auto& [button, detour] :
         {std::pair("Content/Refill", ModalsType::Store), {"AskForLivesBanner/Go", ModalsType::Social}}) {
        ASSERT_TRUE(Tap(button));
        ASSERT_TRUE(Opens(detour));
        EXPECT_FALSE(IsModalOpen(ModalsType::MapNoMoreLives));
        Wait(0.3);
        CloseTopModal();
        ASSERT_TRUE(Opens(ModalsType::MapNoMoreLives));
    }
    // The hearts are set while the window is open. The refill adds five on top of them, 2 + 5 = 7,
    // and costs 250 of the 300 coins.
    Play("lives 2");
    SetCoins(300);
    ASSERT_TRUE(Tap("Content/Refill"));
    EXPECT_EQ(Coins(), 50);
    EXPECT_EQ(Lives(), 7);
    ExpectTheLevelStartsOnce();
    // The bar splits 7 hearts into the usual five and "+2" to spare.
    EXPECT_EQ(TextOf("Lives/Body/Number"), "5");
    EXPECT_EQ(TextOf("Lives/Body/More/Text"), "+2");
}

TEST_F(NoMoreLivesTest, AVideoBringsOneHeart) {
    TryToPlayWithoutLives(0);
    // The answer is laid ready before the tap that starts the film.
    Play("answer Film Accept");
    ASSERT_TRUE(Tap("Offers/Video"));
    ExpectTheLevelStartsOnce();
    EXPECT_EQ(Lives(), 1);
}

TEST_F(NoMoreLivesTest, AHeartLifterBringsPlacesForItsHearts) {
    ComeHome();
    // The lifter is applied at the end of a round, after the window has closed. The first window
    // therefore has 5 places and the next one 8.
    for (const size_t places : {5, 8}) {
        Play("lives 3; push Lives/Body; until Content/Hearts; wait 0.5");
        EXPECT_EQ(
            scene.FindComponent<NoMoreLivesViewPresenter>()->Owner().Find("Panel/Content/Hearts")->Children().size(),
            places);
        Play("back; wait 0.5");
        Service<ILivesManager>()->ApplyLifeLifter();
    }
}

TEST_F(NoMoreLivesTest, FromTheBarItLeadsNowhere) {
    ComeHome();
    Play("lives 3");
    ASSERT_TRUE(Tap("Lives/Body"));
    ASSERT_TRUE(Tap("OutOfLivesModal/Panel/Close"));
    Wait(1);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

// Keeps the detour it is handed, so the test decides when the player leaves. The empty child
// object gives the test something to look for.
class OneBanner : public base::Service, public IOutOfLivesBanners {
public:
    Detour leave;
    bool FillContainerWithBanners(engine::SceneObject& container, Detour detour) override {
        engine::SceneObject::Create("OneBanner", &container);
        leave = std::move(detour);
        return true;
    }
};

TEST_F(NoMoreLivesTest, ABannerLeadsAwayAndBackUntilItHasBroughtHearts) {
    ComeHome(19);
    const auto banner = FillWith<IOutOfLivesBanners, OneBanner>();
    Play("lives 0; push Level/Play");
    // The first detour brings nothing, so the window and its banner return. The second brings
    // hearts, so the level starts.
    for (const bool buys : {false, true}) {
        ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::MapNoMoreLives) && IsShown("OneBanner"); }, 5));
        banner->leave([]() -> base::Async<> { co_await base::Seconds(1); });
        Wait(0.6);
        EXPECT_FALSE(IsShown("OneBanner"));
        // Only 0.6 of the detour's 1 second have passed, so the hearts arrive while the player is
        // still away.
        if (buys) Play("lives 5");
    }
    ExpectTheLevelStartsOnce();
}

TEST_F(NoMoreLivesTest, SpareHeartsExplainThemselves) {
    ComeHome(19);
    Play("lives 7");
    ASSERT_TRUE(Reads("More/Text", "+2"));
    ASSERT_TRUE(Tap("Lives/Body/More"));
    EXPECT_THAT(TextOf("More/Bubble/Says"), testing::HasSubstr("Spare"));
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    // A touch elsewhere on the screen closes the bubble.
    Touch(engine::Screen::Size() * 0.7f);
    EXPECT_FALSE(IsShown("More/Bubble"));
}

}  // namespace Zelk
