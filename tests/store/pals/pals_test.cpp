/*
 * Follows the pals from the level that brings the first one through the days that bring others,
 * and checks the HUD badge, the dialog and the reminders. Days are passed by clock steps in the
 * scripts, and the tests ask FurryPalsManager for its state in between.
 */
#include "hud/badges/GameNotificationManager.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "store/pals/FurryPalsManager.h"
#include "support/HeardEvents.h"
#include "support/game/Playing.h"

namespace Zelk {

class FurryPalsTest : public Playing {
protected:
    FurryPalsManager& Pals() { return *Service<FurryPalsManager>(); }
};

TEST_F(FurryPalsTest, TheirLevelStartsTheDaysAndTheHudAnnouncesEachNewcomer) {
    StartFrom(25);
    EXPECT_TRUE(Pals().TimerNotStarted());
    Play("level 25; board; moves 2; done; play 1; until Go/Next; restart; until Level/Play");
    EXPECT_EQ(Pals().GetLastDeliveredPals(), "cat");

    Play("days 1; wait 3");
    EXPECT_EQ(Service<GameNotificationManager>()->Node("FurryPals").GetStatus(), 2);
    support::HeardEvents heard;
    Play("push FurryPalsHud/Body; until Content/Hello; expect Content/Name Biscuit; "
         "expect Content/Text Look for me in Level 50!");
    Play("push Content/Hello; until Words/Text; "
         "expect Words/Text Biscuit is here!; expect 3/Caption Tomorrow; push Content/Go; wait 1.5");
    // The event has to be sent once and name both pals in one value.
    EXPECT_EQ(std::ranges::count(heard.Values("dau_interactions", "item"), "cat,dog"), 1);
    EXPECT_FALSE(IsShown("FurryPalsHud/Body"));

    Play("restart; until Level/Play; pals; until Date/Text; expect Date/Text Tomorrow");
    EXPECT_FALSE(Pals().ReadyForManualCheck());
}

TEST_F(FurryPalsTest, TheyOpenByThemselvesOnceAndRemindAtNoonOfTheirDays) {
    StartFrom(26);
    EXPECT_TRUE(Pals().ShouldAutoShow());
    // Asking uses it up: the first call says yes, and the second, right after it, no.
    EXPECT_FALSE(Pals().ShouldAutoShow());

    const base::Moment now = base::Clock::Now();
    // The start of the local day plus 36 hours is noon tomorrow, turned back from local time for
    // the comparison.
    const base::Moment noon = base::FromLocal(base::LocalDay(now) + std::chrono::hours(24 + 12));
    // One second is allowed because the clock may move on between the two readings.
    EXPECT_NEAR(Pals().SecondsUntilReminder(Pals().Pals()[1]), std::chrono::duration<double>(noon - now).count(), 1);
    Service<LocalNotificationsScheduler>()->Schedule();
    const auto isOfPal = [](const auto& one) { return one.Id.value_or("").starts_with("FURRY_PAL_NOTIF_"); };
    EXPECT_EQ(std::ranges::count_if(Service<LocalNotificationsScheduler>()->ServerList(), isOfPal), 6);
    EXPECT_EQ(Pals().GetSimplifiedAnimaForLevel("level40")->GetAnimalSkin(), AnimalSkin::Panda);
    Play("push FurryPalsHud/Body; until Content/Hello; expect Content/Name Marmalade; "
         "expect Content/Text Look for me in Level 39!");
}

TEST_F(FurryPalsTest, ComingBackADayLaterBringsTheNextOneAndAfterTheLastLevelItHidesNowhere) {
    StartFrom(81);
    Play("days 1; push FurryPalsHud/Body; until Content/Hello; expect Content/Name Biscuit");
    // From level 81 no pal has a level left to hide in, so the text that names one must be
    // missing.
    EXPECT_FALSE(IsShown("AnimalRewardModal/Panel/Content/Text"));
}

}  // namespace Zelk
