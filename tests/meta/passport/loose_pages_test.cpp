/*
 * Plays the passport's stamp and city pages: how a stamp or wonder leads to its sight, how a
 * wonder is restored, and how rewards are paid. Tests put the passport into a wanted state with
 * script commands, then compare coins, claims and open windows before and after. The reward tests
 * tap twice, drop the windows midway or cut the network, because a claim must pay once however the
 * windows end. The last part hands the stamp reward to the shared PaidOnce tests.
 */
#include "meta/city/wonders/WondersManager.h"
#include "meta/passport/PassportManager.h"
#include "meta/passport/booklet/PassportModalController.h"
#include "meta/passport/city/PassportTabCityController.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "support/ExpectedErrors.h"
#include "support/game/PaidOnce.h"

#include <gmock/gmock.h>

namespace Zelk {

using testing::ElementsAre;

class PassportPages : public Playing {
protected:
    // With both wonders standing, and the page open.
    void FinishAmsterdam() {
        Play("city; push Skip; wait 4; passport city amsterdam 10; until Print/Flag");
        Service<WondersManager>()->ValidateWondersState();
        Play("back; wait 0.5; passport city amsterdam; until Playable/Collect");
    }
    std::vector<std::string>& Claimed() { return Service<IPlayerManager>()->Player()->PlayerDO().ClaimedLocations; }
};

TEST_F(PassportPages, ANewStarOpensItsStampOnceAndCountsUp) {
    StartFrom(12);
    // Koalas reach their stars at 1, 3 and 6 completions. Four therefore date the second place,
    // leave the third empty and show 4/6 without a reward to collect.
    Play("passport stamp koalas 4; passport events; wait 5.5; expect Card/Progress/Text 4/6");
    EXPECT_TRUE(IsShown("Place2/Date"));
    EXPECT_FALSE(IsShown("Place3/Date"));
    EXPECT_FALSE(IsShown("Card/Collect"));

    Play("back; wait 0.5; passport events; wait 3.5; expect Slot8/Title Sunset Lounge");
    // The star was seen on the first visit, so the card no longer opens by itself; a tap on the
    // stamp still brings it.
    EXPECT_FALSE(IsShown("Panel/Card"));
    Play("push Slot1/Stamp/Paper; wait 0.1; expect Card/Progress/Text 4/6");
}

TEST_F(PassportPages, AStampLeadsToTheSightsOnceTheyAreOpen) {
    StartFrom(3);
    // At level 3 the sights are still closed, so the push must leave the passport open. The same
    // push from level 56 leaves it.
    Play("passport stamp koalas; passport events; push Slot1/Stamp/Sight; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::Passport));

    Play("from 56; popups off; wait 3; passport stamp koalas; passport events; push Slot1/Stamp/Sight; until Explore");
    EXPECT_FALSE(IsModalOpen(ModalsType::Passport));
}

TEST_F(PassportPages, ARestoredWonderLeadsToItsSight) {
    StartFrom(56);
    FinishAmsterdam();
    Play("push amsterdam_windmill/Photo; push Highlight/Discover; until Safe/Feed");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::POIScreen);
}

TEST_F(PassportPages, FromAnotherScreenAPreviewAndARestorationLeadHome) {
    const auto isHome = [&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; };
    StartFrom(12);
    Play("sights; until Explore; passport city mountains; push Print/Preview");
    EXPECT_TRUE(WaitUntil(isHome) && Arrive());

    // No city of the globe has wonders yet, so one is borrowed.
    Play("city; push Skip; wait 4; passport city amsterdam 5; until Print/Flag");
    // The cast throws if another window is on top, so the script waits for the passport's flag
    // first.
    auto& passport = dynamic_cast<PassportModalController&>(*Service<IModalsManager>()->CurrentActiveModal());
    // Nothing here keeps the pointer beyond this statement, so the flow itself must hold what it
    // needs to go on.
    std::make_shared<PassportTabCityController>(launcher->Game().WidestContext(), passport, "airport")
        ->StartCrossScreenRestorationFlow("amsterdam_windmill");
    EXPECT_TRUE(
        WaitUntil([&] { return isHome() && Service<WondersManager>()->IsWonderRestored("amsterdam_windmill"); }));
}

TEST_F(PassportPages, AWonderIsRestoredFromItsCitysPage) {
    StartFrom(12);
    Play("city; push Skip; wait 4; passport city amsterdam 5; push amsterdam_windmill/Restore/Button; wait 2; expect "
         "Playable/Stars 0");
    // The stars are already down to 0 while the wonder still waits: payment comes first, and the
    // restoration follows within the next second.
    EXPECT_FALSE(Service<WondersManager>()->IsWonderRestored("amsterdam_windmill"));
    Wait(1);
    EXPECT_TRUE(Service<WondersManager>()->IsWonderRestored("amsterdam_windmill"));
    EXPECT_FALSE(IsModalOpen(ModalsType::Passport));
}

TEST_F(PassportPages, ACitysRewardIsPaidAtTheTapWhateverBecomesOfItsWindow) {
    StartFrom(12);
    FinishAmsterdam();
    const int64_t coins = Coins();
    // Two taps in a row must still pay 1000 once. Closing the windows straight afterwards shows
    // that the payment does not wait for the reward window.
    Play("tap Playable/Collect; tap Playable/Collect");
    Service<IModalsManager>()->HideAllModals();
    Play("wait 1; passport city amsterdam; until Print/Flag");
    EXPECT_EQ(Coins(), coins + 1000);
    EXPECT_THAT(Claimed(), ElementsAre("amsterdam"));
    EXPECT_FALSE(IsShown("Playable/Collect"));
}

TEST_F(PassportPages, VipCoinsArePaidOnlyWhenTheServerAgrees) {
    StartFrom(12);
    const auto config = Service<IConfig>();
    config->UpdateBrainCloudConfigOverrides(
        {{"LocationConfig", R"({"amsterdam": {"CompletionReward": "vip=10, regular=70"}})"}});
    config->TriggerOnConfigUpdated();
    FinishAmsterdam();
    const int64_t coins = Coins();

    Play("tap Playable/Collect; tap Playable/Collect; until Reward/Collect");
    // At this point the regular part of the reward has been added, 70 coins in place of the usual
    // 1000.
    EXPECT_EQ(Coins(), coins + 70);

    // A save that has forgotten the claim gets nothing more.
    Service<IModalsManager>()->HideAllModals();
    Wait(4);
    // The second sweep removes windows that came up during the four seconds of waiting.
    Service<IModalsManager>()->HideAllModals();
    // Emptying the list imitates a save without the claim. The refusal then comes as the expected
    // error, and the passport closes.
    Claimed().clear();
    support::ExpectError("this location has been claimed");
    Play("passport city amsterdam; push Playable/Collect; wait 2");
    EXPECT_FALSE(IsModalOpen(ModalsType::Passport));

    Claimed().clear();
    Play("passport city amsterdam; until Playable/Collect; offline; tap Playable/Collect; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::Passport));
    // Covers both attempts since the first claim, the refused one and the offline one: neither has
    // added coins.
    EXPECT_EQ(Coins(), coins + 70);
}

static bool AreTheKoalasPaid(IContext& context) {
    return context.Resolve<PassportManager>()->Info().IsFullProgressRewardCollected("koalas");
}

// Six completions give the third star and so the full reward. The suite prefix keeps these test
// names apart from other uses of PaidOnce.
INSTANTIATE_TEST_SUITE_P(
    PassportPages, PaidOnce,
    testing::Values(RewardFlow{
        .name = "ThreeStars",
        .setUp = "from 12; passport stamp koalas 6; wait 0.5",
        .steps = "push Passport; push Print/Stamps; wait 1.1; push Slot1/Stamp/Paper; push Card/Collect; push "
                 "Reward/Collect",
        .isCollected = AreTheKoalasPaid}),
    PaidOnce::NameOf);

}  // namespace Zelk
