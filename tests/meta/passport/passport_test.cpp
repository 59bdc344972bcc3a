/*
 * Checks the passport from its stored counts up to its pages, badge and reported events. The first
 * tests use the record and the date format alone; the others play the game, turn pages by buttons
 * or swipes, and compare the badge before and after something is seen or claimed. Page turns take
 * time, so scripts wait about 1.1 seconds after one unless the interruption itself is being
 * tested. Postcards are covered too, and the rank reward goes through the shared PaidOnce tests at
 * the end.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "core/time/CalendarText.h"
#include "engine/app/Clipboard.h"
#include "hud/badges/GameNotificationManager.h"
#include "logic/actions/SimpleActionController.h"
#include "meta/passport/PassportManager.h"
#include "meta/passport/postcards/PostCardManager.h"
#include "meta/quests/QuestManager.h"
#include "player/IAccountManager.h"
#include "support/HeardEvents.h"
#include "support/game/PaidOnce.h"
#include "ui/modals/IModalsBuilder.h"

#include <gmock/gmock.h>

namespace Zelk {

using testing::ElementsAre;

TEST(PassportInfo, AFamilyCountsItsMembersAndOthersTheirCompletions) {
    std::vector<PassportInfo::Record> records;
    PassportInfo info(records);
    for (int time : {1, 2, 3}) info.IncrementGameEventCompletedCount("koalas1", time);
    EXPECT_EQ(info.GetGameEventCompletedCount("koalas1"), 3);
    EXPECT_EQ(info.GetGameEventCompletedCount("koalas2"), 0);

    // Visiting alone gives koalas2 a record without a completion. From then on the two form a
    // family, and the three completions of koalas1 count as one member. The completion that
    // follows for koalas2 makes it two.
    info.SetLastVisitedStarIndex("koalas2", 0);
    EXPECT_EQ(info.GetGameEventCompletedCount("koalas1"), 1);
    info.IncrementGameEventCompletedCount("koalas2", 4);
    EXPECT_EQ(info.GetGameEventCompletedCount("koalas2"), 2);

    // An empty uid must not create a record, so the list below still has two names.
    info.IncrementGameEventCompletedCount("", 5);
    EXPECT_THAT(info.GetGameEventsWithExistingData(), ElementsAre("koalas1", "koalas2"));
}

TEST(PassportDates, FollowThePatternOfTheLanguage) {
    // March 7 has one digit in both month and day, which shows the padding: M and d give 3 and 7,
    // MM and dd give 03 and 07. Characters that are not pattern letters pass through unchanged.
    const std::chrono::sys_days day = std::chrono::year(2026) / 3 / 7;
    EXPECT_EQ(FormatDate(day, "MMM d, yyyy"), "Mar 7, 2026");
    EXPECT_EQ(FormatDate(day, "dd.MM.yyyy"), "07.03.2026");
    EXPECT_EQ(FormatDate(day, "yyyy年M月d日"), "2026年3月7日");
}

class Passport : public Playing {
protected:
    int Badge() { return Service<GameNotificationManager>()->Node("PassportNotifier").GetStatus(); }
    // A quick move 600 units up, made within a tenth of a second, turns to the next page.
    void SwipeUp() { Play("drag 540,1400 540,800 0.1"); }
};

TEST_F(Passport, TheFirstPageTellsOfThePlayerAndLeadsToHisNameAndBack) {
    StartFrom(12);
    // The name carries tags to prove that they reach the page as typed.
    Service<IAccountManager>()->ChangeNameAndAvatar("", "<b>Mo</b>");
    Play("push Profile/Body; until Print/Id; expect Print/Level 12; expect Days/Number 1; expect Scenes/Value 1; push "
         "Print/Id");
    EXPECT_EQ(engine::Clipboard::Text(), Service<BrainCloudManager>()->ProfileId());
    // Two ids belong to the player, and the one copied must be the backend profile id, not the
    // account uid.
    EXPECT_NE(engine::Clipboard::Text(), Service<IAccountManager>()->Profile().Uid());
    EXPECT_EQ(TextOf("Print/Name"), "<b>Mo</b>");

    Play("push Print/Rename; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::ChangeName));
    EXPECT_FALSE(IsModalOpen(ModalsType::Passport));
    Play("back; until Print/Rename");
}

TEST_F(Passport, AReachedRankRaisesTheBadgeAndPaysOnce) {
    StartFrom(30);
    const int64_t coins = Coins();
    EXPECT_EQ(Badge(), 1);
    Play("push Passport; until Print/Badges");
    SwipeUp();
    // The second tap falls on a rank already claimed and must add nothing to the 150 coins.
    Play("wait 1.1; tap rambler; tap rambler");
    EXPECT_EQ(Coins(), coins + 150);
    EXPECT_EQ(Badge(), 1) << "the second rank was reached long ago";

    Play("tap tripper; tap voyager; wait 0.3; expect Print/NextRank Pathfinder; expect Print/Cities 2/3");
    // The badge shows 1 however many ranks wait, so it stayed at 1 after the first claim and falls
    // to 0 once tripper and voyager are claimed too. Those two add 200 coins, 350 in sum.
    EXPECT_EQ(Badge(), 0);
    EXPECT_EQ(Coins(), coins + 350);
    EXPECT_TRUE(IsShown("Bubble/Plate"));
    EXPECT_TRUE(IsShown("pathfinder/Next"));
}

TEST_F(Passport, TheLastRankLeavesAFullBar) {
    StartFrom(12);
    // Finishing the whole quest leaves no next rank, so the page must fall back to the last one
    // with a full bar.
    Service<PassportManager>()->RanksQuest()->ForceFinish();
    Service<PassportManager>()->ShowPassportModal(PassportTab::Achievements);
    Play("until Print/Back; expect Print/Cities 5/5; expect Print/NextCaption Your rank; expect Print/NextRank Legend");
}

TEST_F(Passport, AWonStampFliesInAndRaisesTheBadgeUntilItIsSeen) {
    StartFrom(12);
    const int before = Badge();
    Play("passport stamp lanterntrail");
    EXPECT_EQ(Badge(), before + 1);
    // Raising the badge and showing the stamp are separate steps: the stamp counts as new until
    // its reveal has been watched.
    Play("passport reveal lanterntrail; until Slot5/Stamp; wait 1.1");
    EXPECT_EQ(Badge(), before);

    Play("push Card/Dismiss; wait 1.1");
    SwipeUp();
    Wait(1.1);
    EXPECT_TRUE(IsShown("Pages/Events")) << "there is no page behind it";
    // Goes back by swipe and by button, then returns to the stamps. One page alone must be visible
    // at the end, not two left over from the turns.
    Play("drag 540,800 540,1400 0.1; wait 1.1; push Print/Back; wait 1.1; push Print/Stamps; wait 1.1");
    EXPECT_TRUE(IsShown("Pages/Events"));
    EXPECT_FALSE(IsShown("Pages/Info"));
}

TEST_F(Passport, AStampInvitesOnlyToAnEventThatIsOpen) {
    StartFrom(24);
    Play("passport events; push Slot2/Stamp/Locked; wait 0.5; expect Says/Bubble/Text Win this event");
    // At level 24 that level is still to be won, so an event that opens after it is closed, while
    // the one in the second slot can already be won.
    Play("push Slot4/Stamp/Locked; wait 0.5; expect Says/Bubble/Text Opens after level 24");
}

TEST_F(Passport, ANewStampIsSeenThoughAnotherSharesItsPlace) {
    StartFrom(12);
    const int before = Badge();
    // Both stamps appear in the sixth slot. The second must clear the badge too, so what has been
    // seen has to be remembered by event and not by slot.
    for (const std::string city : {"popup_amsterdam", "popup_tulips"}) {
        Play("passport stamp " + city + "; passport reveal " + city + "; until Slot6/Stamp; wait 1.1");
        EXPECT_EQ(Badge(), before) << city;
        Service<IModalsManager>()->HideAllModals();
        Wait(1);
    }
}

TEST_F(Passport, ClosedInTheMiddleOfAFlipItOpensOnAWholePage) {
    StartFrom(12);
    // The drag goes 700 units sideways and 200 up, so it counts as sideways although it also
    // rises.
    Play("push Passport; until Print/Badges; drag 200,1400 900,1200 0.1");
    EXPECT_FALSE(IsShown("Pages/Achievements")) << "a sideways swipe turns nothing";
    SwipeUp();
    // Back comes 0.2 seconds into the flip, well before the page has settled.
    Play("wait 0.2; back; wait 0.3");
    Service<PassportManager>()->ShowPassportModal(PassportTab::Achievements);
    Wait(1.5);
    EXPECT_TRUE(IsShown("Pages/Achievements"));
    EXPECT_FALSE(IsShown("Pages/Info"));
}

TEST_F(Passport, WhoeverWaitsForItIsAlwaysAnswered) {
    StartFrom(12);
    const auto passport = Service<PassportManager>();
    // With nothing to show, the task must be finished on return, or its caller would wait forever.
    EXPECT_TRUE(passport->RevealGameEventStamp("an event without a reveal").IsDone());

    const auto reveal = passport->RevealGameEventStamp("koalas");
    Play("until Print/Slot1");
    // This request comes while the passport is already open, so it has to wait. Closing everything
    // must then finish both tasks, the one on show and the one still queued.
    const auto queued = passport->ShowPassportModal(PassportTab::Info);
    EXPECT_FALSE(reveal.IsDone());
    Service<IModalsManager>()->HideAllModals();
    Step(3);
    EXPECT_TRUE(reveal.IsDone());
    EXPECT_TRUE(queued.IsDone());
}

TEST_F(Passport, AnAnnouncementReportsHowItWasLeft) {
    StartFrom(12);
    // Listening starts before the announcement, or its first event would be missed.
    const support::HeardEvents heard;
    Service<SimpleActionController>()->ExecuteAction("passport", {{"announcement", "yes"}});
    Play("push Print/Badges; wait 1.1; back; wait 0.5; push Bar/Journal; wait 1; back; push Episode/Story");
    // ElementsAre accepts exactly these five lines in this order. The journal line is matched by
    // its beginning, as the rest of it does not matter here.
    EXPECT_THAT(heard.Lines("dau_interactions"),
                ElementsAre("auto_popups passport  False", "tap_on_auto_popups passport_clicks  False",
                            "tap_on_hud passport achievements_page True",
                            testing::StartsWith("tap_on_hud travel_journal"), "tap_on_hud story  False"));
    EXPECT_EQ(std::ranges::count(heard.events, "story_engagement", &BaseEvent::EventName), 1);
}

TEST_F(Passport, StarsFollowTheMilestonesAndAnUnknownEventHasNone) {
    StartFrom(2);
    const auto passport = Service<PassportManager>();
    // The reference is taken before the loop so that it gathers the events sent during it.
    const auto& news = Hear<PassportGameEventStateUpdatedEvent>();
    std::vector<int> stars;
    for (int count = 1; count <= 7; count++) {
        passport->IncrementGameEvent("koalas");
        passport->IncrementGameEvent("unknown");
        stars.push_back(passport->CompletedCountToStarIndex(count, "koalas"));
    }
    EXPECT_THAT(stars, ElementsAre(1, 1, 2, 2, 2, 3, 3));
    // News goes out when the star index changes, at counts 1, 3 and 6, and not for the other
    // increments. The unknown event is counted to 7 but has no milestones, so it sends none.
    EXPECT_EQ(news.size(), 3);
    EXPECT_EQ(passport->Info().GetGameEventCompletedCount("unknown"), 7);
    EXPECT_EQ(passport->CompletedCountToStarIndex(7, "unknown"), 0);
}

TEST_F(Passport, APostCardTurnsOverAndEndsWithATapBesideIt) {
    StartFrom(2);
    PostCard card;
    card.config.GrandpaMessage = "POSTCARD_SAMPLE_MESSAGE";
    const auto shown = Service<PostCardManager>()->SetupAfterLevelWin(card);
    // A tap beside the card before the hint appears must not end it. Pushing the front turns it
    // over, and the same tap after the hint finishes the task.
    Play("tap 540,1700; push Card/Front; until Card/Back; expect Back/Message Pip");
    EXPECT_FALSE(IsShown("Back/Fact"));
    EXPECT_FALSE(shown.IsDone()) << "the first tap came too early";
    Play("until PostCard/Hint; tap 540,1700; wait 0.1");
    EXPECT_TRUE(shown.IsDone());
    EXPECT_FALSE(Service<PostCardManager>()->IsPostCardAnimating());
}

// Reads the claim from the quest state and not from the page, so it holds whether or not the
// passport is open.
static bool IsFirstRankClaimed(IContext& context) {
    return context.Resolve<QuestManager>()->GetObjectiveState("travel_badge", "rambler") == ObjectiveState::Claimed;
}

// At level 12 the first rank can already be claimed, so the setup needs no further steps.
INSTANTIATE_TEST_SUITE_P(Passport, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "Rank",
                             .setUp = "from 12",
                             .steps = "push Passport; push Print/Badges; wait 1.1; push rambler; wait 1",
                             .isCollected = IsFirstRankClaimed}),
                         PaidOnce::NameOf);

}  // namespace Zelk
