/*
 * Plays deep links against a running game and its server, and checks what they pay, open or
 * refuse. Play scripts drive the game; the tests then compare the coin balance, the windows on
 * screen and the lists of pending links in the player's record. Links arrive at launch, by the
 * script's link step or through the game's own notifications, and what a link may do depends on
 * that way. One link is handled at a time, so several tests wait until DeepLinkManager has no
 * current one before they go on.
 */
#include "backend/transport/LocalTransport.h"
#include "engine/app/Application.h"
#include "extras/links/DeepLinkManager.h"
#include "hud/frame/WindowDoor.h"
#include "logic/actions/SimpleAction.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "server/Call.h"
#include "services/platform/NotificationCenter.h"
#include "support/game/PaidOnce.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

static const std::string welcome = "vantormossgate://gift?uid=welcome";
// It begins by waiting for the claim window, so it can follow any step that makes one appear.
static const std::string takeGift = "until ClaimGiftModal; push Content/Go; wait 1; push Reward/Collect; wait 3";

class Links : public Playing {
protected:
    // A reference to the live record, so a test can also plant a state by writing to it.
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }
    bool IsIdle() { return !Service<DeepLinkManager>()->CurrentDeepLink(); }
};

TEST_F(Links, AGiftPaysWhatTheServerHasRegisteredAndOnlyOnce) {
    // Set before StartFrom, so that the game finds it at launch. The link claims 99999, yet 500
    // are paid: the amount is the server's. %3C, %3D and %3E stand for <, = and >, and + for a
    // space, so the window has to read "<size=300>For you".
    engine::Application::LaunchLink = welcome + "&reward=regular:99999&message=%3Csize%3D300%3EFor+you";
    StartFrom(5);
    const int64_t before = Coins();
    Play("until ClaimGiftModal; expect Content/Text <size=300>For you; " + takeGift);
    EXPECT_EQ(Coins(), before + 500);
    EXPECT_TRUE(Record().PendingToBeExecutedDeepLinks.empty() && Record().PendingToBeConsumedDeepLinks.empty());

    for (const std::string& link : {welcome, std::string("vantormossgate://gift?uid=newyear2026")}) {
        Play("link " + link + "; until GenericModal; expect Panel/Ribbon/Title No gift left; back; gone GenericModal");
        // Closing the window must also release the link, or the next one would wait behind it.
        EXPECT_TRUE(WaitUntil([&] { return IsIdle(); }, 2)) << link;
    }
    EXPECT_EQ(Coins(), before + 500);
}

TEST_F(Links, AGiftThatIsOpenedOfflineBlocksNothingAndIsPaidWhenTheNetworkIsBack) {
    StartFrom(5);
    const int64_t before = Coins();
    Play("wait 3; offline");
    // Stops the test unless the connection is really gone, as a gift opened online would be paid
    // at once.
    ASSERT_TRUE(WaitUntil([] { return !Connectivity::Reachable; }));
    Play("link " + welcome + "; until NoConnectionModal 20; push Panel/Close");
    Play("link vantormossgate://modal?action=settingsmodal; until SettingsModal 30");
    EXPECT_EQ(Coins(), before);
    // The link is not sent again. The claim window has to come from what the game kept while it
    // was offline.
    Play("back; gone SettingsModal; online; " + takeGift);
    EXPECT_EQ(Coins(), before + 500);
}

TEST_F(Links, AGiftWhoseConsumptionIsUnconfirmedIsNotPaidAgain) {
    StartFrom(5);
    const int64_t before = Coins();
    // The state between payment and the server's confirmation. Opening the same link may only
    // clear this entry, not pay the 500 again.
    Record().PendingToBeConsumedDeepLinks = {"welcome"};
    Play("link " + welcome + "; wait 3");
    EXPECT_EQ(Coins(), before);
    EXPECT_TRUE(Record().PendingToBeConsumedDeepLinks.empty());
}

TEST_F(Links, HostileLinksGiveNothingAndHoldUpNoOther) {
    StartFrom(5);
    const int64_t before = Coins();
    support::ExpectError("is dropped");
    support::ExpectError("Can't find modal view");
    for (const char* link :
         {"promo?action=give_reward&regular=999", "promo?action=give_reward_via_popup&regular=999",
          "modal?action=give_reward&regular=999", "modal?action=DebugModal", "modal?action=BuddyGiftCard", "promo",
          "invite?from_uid=1", "poishare?poi_uid=1", "gift", "buddygift?uid=welcome&from_uid=x&iap_uid=y",
          "promo?action=ShowScreen&screen=match3", "promo?action=ShowScreen&screen=sidemap",
          "promo?action=ShowScreen&screen=popupcity", "promo?action=open_treasure", "nothing"}) {
        Play(std::string("link vantormossgate://") + link + "; wait 1.5");
        EXPECT_TRUE(IsIdle()) << link;
        EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true)) << link;
        // An ASSERT, since on another screen the remaining links would be tried under different
        // conditions.
        ASSERT_EQ(Screens().ShownScreen(), ScreenType::EpisodeScreen) << link;
    }
    EXPECT_EQ(Coins(), before);
    EXPECT_TRUE(Record().PendingToBeExecutedDeepLinks.empty());

    // The same action as in the first link above, which gave nothing. Here it pays 7, so the
    // refusal goes by where the action comes from.
    Service<IDeepLinkNotifier>()->NotifyAction("promo", "action=give_reward&regular=7");
    Wait(1);
    EXPECT_EQ(Coins(), before + 7) << "the game's own notifications may give";
}

TEST_F(Links, AFriendsGiftThatSomebodyElseHasTakenSaysSo) {
    StartFrom(15);
    const std::string link = "vantormossgate://buddygift?uid=g1&from_uid=ada&iap_uid=pack_day_trip";
    // Writes straight into the server's database. The cast holds only while the transport is the
    // local one. The gift is from ada and taken by ben, so the player is neither of them.
    static_cast<LocalTransport&>(*Service<ITransport>()).Server().Do(base::Clock::Now(), [&](server::Call& call) {
        call.db.Run(
            "INSERT INTO accounts (profile_id, user_hash, salt, password_hash, created_at, last_active, country) "
            "VALUES ('ada', '', '', '', 0, 0, 'GB')");
        call.db.Run("INSERT INTO shared_links (uid, profile_id, link, registered_at, taken_by) VALUES ('g1', 'ada', ?, "
                    "0, 'ben')",
                    link);
    });
    Play("link " + link + "; until GenericModal; expect Panel/Ribbon/Title Already opened; back; gone GenericModal");
    EXPECT_TRUE(WaitUntil([&] { return IsIdle(); }, 2));
}

TEST_F(Links, AModalLinkWaitsForTheForegroundAndForTheWindowBeforeIt) {
    StartFrom(15);
    Play("pause");
    // The value of link is itself JSON text. Decoded once it is a quoted string with \/ for each
    // slash, and decoded again it is the plain link.
    Service<NotificationCenter>()->Post(vantorCommon::NOTIFICATION_DEEPLINK_ONDEEPLINKRECEIVED,
                                        R"({"link": "\"vantormossgate:\\/\\/modal?action=settingsmodal\""})");
    Play("link vantormossgate://nothing; wait 1");
    EXPECT_FALSE(IsModalOpen(ModalsType::SettingsModal));
    // Settings opens only now, so the link outlasted the pause and the unknown link after it. The
    // trivia link then waits until back closes the settings.
    Play("resume; until SettingsModal; link vantormossgate://modal?action=notify_daily_trivia; wait 1");
    EXPECT_FALSE(IsModalOpen(ModalsType::DailyTrivia));
    Play("back; until DailyTriviaModal");
}

TEST_F(Links, OneThatArrivesOverALostLevelIsFollowedAtHome) {
    StartFrom(12);
    const int64_t before = Coins();
    for (const std::string window : {"StoreModal", "PassportModal"}) {
        Play("level 12; board; moves 1; waste 1; push Content/GiveUp; until StartLevelModal; wait 1");
        Service<IDeepLinkNotifier>()->NotifyAction("promo", "action=give_reward&regular=7");
        // The first letter tells the two windows apart: S is the store, the other is the passport.
        Play("wait 0.5; link vantormossgate://promo?action=" +
             std::string(window[0] == 'S' ? "open_store" : "passport"));
        // The first back closes the start window that the lost level led to; only then may the
        // linked window open.
        Play("wait 1; back; until " + window + " 20; wait 1; back; wait 1");
    }
    EXPECT_EQ(Coins(), before + 14) << "what gives something does not wait";
}

TEST_F(Links, OneThatArrivesOverAWindowOnTheGlobeIsFollowedThere) {
    StartFrom(81);
    Play("push Bar/World; wait 4; link vantormossgate://promo?action=passport; until PassportModal; wait 1");
    // No step leaves the globe in between, so the store has to open there once the passport is
    // closed.
    Play("link vantormossgate://promo?action=open_store; wait 1; back; until StoreModal");
}

// Also at the very beginning, when most of it is locked.
TEST_F(Links, EachWindowThatTheyMayNameOpensWholeOrSaysWhyNot) {
    // Taken from the registries, so a newly registered window is tested without a change here.
    // Actions count only if they have a CanBeExecuted.
    std::vector<std::string> names;
    for (const auto& [name, order, door] : base::Registry<WindowDoor>::All()) names.push_back(name);
    for (const auto& [name, order, action] : base::Registry<SimpleAction>::All()) {
        if (action.CanBeExecuted) names.push_back(name);
    }
    Start();
    for (const int level : {2, 60}) {
        Play(fmt::format("from {}; wait 5", level));
        const auto modals = Service<IModalsManager>();
        for (const std::string& name : names) {
            SCOPED_TRACE(fmt::format("{} at level {}", name, level));
            Play("link vantormossgate://modal?action=" + name);
            EXPECT_TRUE(WaitUntil([&] { return modals->IsShowingAModal(false) || IsShown("FloatingText/Body"); }, 5));
            Wait(1);
            // Null is fine here, as a floating text may have answered in place of a window.
            const ModalsController* window = modals->CurrentActiveModal();
            EXPECT_TRUE(!window || window->IsVisible());
            // Closing one window can bring up another, so back is tried up to five times.
            for (int time = 0; time < 5 && modals->IsShowingAModal(true); time++) Play("back; wait 1.5");
            EXPECT_FALSE(modals->IsShowingAModal(true));
            // A text left over from this name would pass for the answer to the next one.
            EXPECT_TRUE(WaitUntil([&] { return IsIdle() && !IsShown("FloatingText/Body"); }, 25));
        }
    }
}

static bool HasRichGift(IContext& context) {
    return context.Resolve<IPlayerManager>()->PlayerInventory().GetBoosterAmount("shovel") >= 70;
}
static bool HasAdminGift(IContext& context) {
    return context.Resolve<IPlayerManager>()->Player()->PlayerDO().AdminGifts.contains("regular");
}

// The operator's gift is found by a restart, while its again step only takes a gift and does not
// restart.
INSTANTIATE_TEST_SUITE_P(Gifts, PaidOnce,
                         testing::Values(RewardFlow{.name = "Link",
                                                    .setUp = "from 5; server giftlink rich regular:50,shovel:70",
                                                    .steps = "link vantormossgate://gift?uid=rich; " + takeGift,
                                                    .isCollected = HasRichGift},
                                         RewardFlow{.name = "Operator",
                                                    .setUp = "from 5; wait 1; server gift last regular 70",
                                                    .steps = "restart; " + takeGift,
                                                    .isCollected = HasAdminGift,
                                                    .again = takeGift}),
                         PaidOnce::NameOf);

}  // namespace Zelk
