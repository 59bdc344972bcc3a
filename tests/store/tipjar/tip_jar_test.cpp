/*
 * Follows a tip jar from the choice in the store through filling to the payout, and checks what
 * tells the player about it: badge, announcement, popup and notification. A jar fills by the
 * clock, so the tests push the stored start back or let days pass in a script. Payouts are drawn
 * within a range and are therefore checked by their bounds or drawn from a fixed seed.
 */
#include "base/Random.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/frame/HudDoors.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/notifications/NotificationTray.h"
#include "services/platform/StandIns.h"
#include "store/tipjar/TipJarManager.h"
#include "support/HeardEvents.h"
#include "support/game/PaidOnce.h"

#include <set>

namespace Zelk {

class TipJars : public Playing {
protected:
    TipJarManager& Jars() { return *Service<TipJarManager>(); }
    int Badge() { return Service<GameNotificationManager>()->Node("TipJar").GetStatus(); }
    // Moves the start of the filling into the past instead of waiting. It goes by the jar last
    // chosen, so it belongs after the choice.
    void Age(double seconds) {
        Service<IPlayerManager>()->Player()->PlayerDO().PBTipJarData->LastSelectedTipJarTimestamp -= seconds;
    }
};

TEST(TipJarReward, BothEndsOfTheRangeComeAndAnExtraInTheSameCurrencyIsAdded) {
    TipJarConfig jar;
    jar.MainRewardCurrency = "regular";
    jar.MainRewardRange = {5, 6};
    jar.AdditionalRewardChance = 1;
    jar.AdditionalRewards = {{0, {{"bomb", 1}}}, {2, {{"regular", 100}}}};
    base::Random random(1);
    std::set<int> amounts;
    // The main reward gives 5 or 6 and the extra is always the 100 regular, as the bomb stands at
    // 0, so only 105 and 106 can come. Fifty draws are plenty to see both, and the fixed seed
    // keeps the run repeatable.
    for (int i = 0; i < 50; i++) {
        RewardDict reward = TipJarManager::DrawReward(jar, random);
        EXPECT_FALSE(reward.contains("bomb"));
        amounts.insert(reward["regular"]);
    }
    EXPECT_EQ(amounts, (std::set{105, 106}));
    EXPECT_TRUE(TipJarManager::DrawReward(TipJarConfig(), random).empty());
}

TEST_F(TipJars, AJarIsChosenInTheStoreFillsThereAndIsEmptied) {
    StartFrom(14);
    EXPECT_FALSE(Jars().IsAnyUnlocked());
    Play("from 15; link vantormossgate://promo?action=open_store&item=tipjars; wait 2; push tipjars; until "
         "large/Locked; "
         "push small/Choose; until Filling/Timer; wait 1; push tipjars; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::Store)) << "a jar that is filling leads nowhere";
    EXPECT_EQ(Badge(), 0);

    // Two hours are enough for the small jar. The badge goes 0, 1, 0 as the jar fills, is full and
    // is emptied.
    Age(2 * 3600);
    Play("until tipjars/Full; wait 5");
    EXPECT_EQ(Badge(), 1);
    const int64_t before = Coins();
    Play("push tipjars; until Reward/Collect; wait 1; push Reward/Collect; until medium/Choose; wait 1; back; "
         "until tipjars/Unselected");
    EXPECT_GE(Coins() - before, 15);
    EXPECT_LE(Coins() - before, 25);
    EXPECT_EQ(Badge(), 0);
}

TEST_F(TipJars, AFullJarComesByItselfUnlessThePlayerHasSaidNo) {
    StartFrom(15);
    Jars().Select(*Jars().OrderedTipJars().front());
    // This setting and the full jar both have to survive the restart: the badge shows the jar, but
    // no announcement follows.
    Jars().SetAutoPickUpWhenJarIsReady(false);
    Play("wait 1; days 1; restart; until Level/Play");
    EXPECT_EQ(Badge(), 1);
    EXPECT_FALSE(Jars().ShouldShowCollectAnnouncement());

    Jars().SetAutoPickUpWhenJarIsReady(true);
    // Set up before the restart, so that the click made in the popup is heard and can be counted.
    support::HeardEvents heard;
    Play("popups on; restart; until Reward/Collect; wait 1; push Reward/Collect; push medium/Choose");
    EXPECT_EQ(Jars().CurrentJar()->Uid, "medium");
    Wait(3);
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal()) << "nobody has asked for the store";
    EXPECT_EQ(std::ranges::count(heard.Values("dau_interactions", "family"), "tip_jar_clicks"), 1);
}

TEST_F(TipJars, TenWinsWithoutOneLeadToTheStoreAndAFullOneRemindsThePlayer) {
    StartFrom(15);
    // Asking before each win shows that the limit is reached with the last one and not earlier.
    for (int win = 0; win < TipJarManager::LevelsEndedToForciblyShowStoreModal; win++) {
        EXPECT_FALSE(Jars().ShouldShowStoreAnnouncement());
        Service<ILocationManager>()->OnLevelPassed("level14", false);
    }
    ASSERT_TRUE(Jars().ShouldShowStoreAnnouncement());
    Jars().OpenStoreModal();
    Play("until tipjars/Unselected; push tipjars; push small/Choose; until Filling/Timer; wait 1");
    EXPECT_FALSE(Jars().ShouldShowStoreAnnouncement());

    const auto tray = Service<NotificationTray>();
    const auto isOfJar = [](const auto& item) { return item.message.Title == "Your jar is full!"; };
    // The reminder lies in the tray once the game is paused, and there must be just one.
    Play("pause");
    EXPECT_EQ(std::ranges::count_if(tray->Pending(), isOfJar), 1);
    Play("resume");
}

TEST_F(TipJars, AVideoDoublesWhatItHolds) {
    StandIns::Preset(StandIn::Film, Outcome::Accept);
    StartFrom(15);
    const int64_t before = Coins();
    Jars().Select(*Jars().OrderedTipJars().front());
    Play("wait 1; days 1; restart; until Level/Play; link vantormossgate://promo?action=open_store&item=tipjars; "
         "wait 2; push tipjars; until Reward/Double");
    // The coins are already paid when the double button appears, so this is the amount drawn. A
    // draw of 20 thus ends at 40, and the restart must not add another 20.
    const int64_t held = Coins() - before;
    EXPECT_GE(held, 15);
    Play("push Reward/Double; wait 1");
    EXPECT_EQ(Coins() - before, 2 * held);
    EXPECT_FALSE(IsShown("Reward/Double"));
    Play("restart; until Level/Play");
    EXPECT_EQ(Coins() - before, 2 * held);
}

TEST_F(TipJars, TheChoiceOpensAlsoFromAStoreThatLiesOverAnotherWindow) {
    StartFrom(15);
    Play("push Level/Play; until Content/Play; wait 1");
    VisitStore(launcher->Game().WidestContext(), {.mode = ShowMode::Immediate, .itemUid = "tipjars"});
    Play("wait 2; push tipjars; push small/Choose; until Filling/Timer");
}

// Tells PaidOnce whether the flow has paid: a full jar remains the current one until it is
// collected.
static bool IsJarEmptied(IContext& context) { return !context.Resolve<TipJarManager>()->CurrentJar(); }

// What a jar holds is drawn: the same seed gives the same.
INSTANTIATE_TEST_SUITE_P(
    TipJar, PaidOnce,
    testing::Values(RewardFlow{
        .name = "Collect",
        .setUp = "from 15; link vantormossgate://promo?action=open_store&item=tipjars; wait 2; push tipjars; "
                 "push small/Choose; wait 1; days 1; restart; until Level/Play",
        .steps = "link vantormossgate://promo?action=open_store&item=tipjars; wait 2; seed 3; push tipjars; "
                 "until Reward/Collect; wait 1; push Reward/Collect",
        .isCollected = IsJarEmptied}),
    PaidOnce::NameOf);

}  // namespace Zelk
