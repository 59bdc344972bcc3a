/*
 * Exercises the services around the device: vibration, permissions, session recording, memory
 * warnings, help desk and inbox. Some tests use the services of a started game, while others build
 * the object themselves and give it preferences or a desk of their own. Time matters in several of
 * them, so they wait between the calls and compare the whole sequence of what was told.
 */
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/device/AndroidPermissionsController.h"
#include "services/device/MMVibrationsWrapper.h"
#include "services/device/MemoryAdvice.h"
#include "services/device/ScreenRecorder.h"
#include "services/helpdesk/HelpDeskManager.h"
#include "services/inbox/InboxManager.h"
#include "services/platform/PlatformFixture.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {
namespace {

using DeviceServices = OnTheDevice;
using testing::ElementsAre;

TEST_F(DeviceServices, ImpactsOfOneMomentAreFeltOneAfterTheOther) {
    StartFrom(15);
    const auto motor = Service<MMVibrationsWrapper>();
    std::vector<int> felt;
    base::Object hand;
    motor->Vibrate.Add(&hand, [&](int, int amplitude) { felt.push_back(amplitude); });
    // Four impacts go in, but only three are felt, and no strength comes twice although
    // HeavyImpact is queued twice. Two of the four share the number 1.
    motor->EnqueueHaptic(ImpactPreset::LightImpact, 1);
    motor->EnqueueHaptic(ImpactPreset::HeavyImpact, 1);
    motor->EnqueueHaptic(ImpactPreset::MediumImpact, 2);
    motor->EnqueueHaptic(ImpactPreset::HeavyImpact, 3);
    // The first impact is felt during the call itself, before a frame has passed.
    EXPECT_THAT(felt, ElementsAre(87));
    Wait(0.15);
    EXPECT_THAT(felt, ElementsAre(87, 140));
    // The third impact needs this time. It must be felt before the vibrations are switched off, so
    // that the rest of the test adds nothing.
    Wait(0.1);
    Service<UserSettings>()->SetVibrationsON(false);
    // With the setting off, both ways in must stay silent: the direct call and the queue.
    motor->PlayHaptic(ImpactPreset::LightImpact);
    motor->EnqueueHaptic(ImpactPreset::LightImpact, 4);
    Wait(0.3);
    EXPECT_THAT(felt, ElementsAre(87, 140, 166));
}

TEST_F(DeviceServices, APermissionIsAskedOnceAndARefusalForGoodIsExplained) {
    StartFrom(5);
    const auto permissions = Service<AndroidPermissionsController>();
    StandIns::Preset(StandIn::Permission, Outcome::Ask);
    const auto camera = permissions->RequestPermission(Permission::Camera);
    // The request stays open until the dialog is answered, so the tap has to come before the
    // Await.
    ASSERT_TRUE(Tap("Others/Never"));
    EXPECT_EQ(Await(camera), PermissionStatus::Denied);
    EXPECT_TRUE(WaitUntil([this] { return TextOf("Ribbon/Title") == "No camera"; }, 3));
    ASSERT_TRUE(Tap("Panel/Close"));
    Wait(0.5);

    StandIns::Preset(StandIn::Permission, Outcome::Never);
    // This permission gets the general title "Not allowed", while the camera above has a title of
    // its own.
    permissions->RequestPermission("android.permission.SEND_SMS");
    EXPECT_TRUE(WaitUntil([this] { return TextOf("Ribbon/Title") == "Not allowed"; }, 3));

    StandIns::Preset(StandIn::Permission, Outcome::Accept);
    EXPECT_EQ(Await(permissions->RequestPermission(Permission::Camera)), PermissionStatus::Denied);
}

TEST_F(DeviceServices, TheSettingsBehindTheHelpPageUndoEitherAnswer) {
    StandIns::Preset(StandIn::Permission, Outcome::Never);
    StartFrom(5);
    Service<AndroidPermissionsController>()->Grant(Permission::Camera);
    Play("wait 1; device help; push Card/Permissions; push Permissions/Choice0; wait 1; push Permissions/Choice1");
    Restart();
    EXPECT_TRUE(Service<AndroidPermissionsController>()->HasPermission(Permission::PostNotifications));
    EXPECT_TRUE(Service<AndroidPermissionsController>()->IsRefused(Permission::Camera));
}

TEST_F(DeviceServices, TheSampleOfRecordedSessions) {
    Preferences settings(folder / "recording.json");
    // Nothing is set yet, and a recording that was not enabled takes nobody.
    EXPECT_FALSE(ScreenRecorder::Qualifies(settings, {137, 4096, 1, true}));
    settings.SetInt("recording/enabled", 1);
    settings.SetFloat("recording/users_percent", 38);
    // At 38 percent 137 is taken and 138 is not, which fits a comparison of the last two digits:
    // 37 lies below 38, and 38 does not. 3072 is the lowest second value that passes. A third
    // value of 4 is too high only while the flag behind it is true.
    const std::pair<RecordingCandidate, bool> cases[] = {{{137, 3072, 3, true}, true},
                                                         {{138, 3072, 3, true}, false},
                                                         {{137, 3071, 3, true}, false},
                                                         {{137, 3072, 4, true}, false},
                                                         {{137, 3072, 4, false}, true}};
    for (const auto& [candidate, isSampled] : cases)
        EXPECT_EQ(ScreenRecorder::Qualifies(settings, candidate), isSampled);
    // The first candidate passed above with the same values, so the stored level alone turns it
    // away.
    settings.SetInt("user/highest_passed_level", 4);
    EXPECT_FALSE(ScreenRecorder::Qualifies(settings, cases[0].first));
}

TEST_F(DeviceServices, MemoryAdviceFollowsTheSystemsWarning) {
    MemoryAdvice advice;
    std::vector<MemoryState> states;
    advice.RegisterWatcher(1, [&](MemoryState state) { states.push_back(state); });
    Play("wait 1.5; lowmemory; wait 1");
    // Two and a half seconds pass, but the watcher is called just twice: a state that stays the
    // same is not repeated.
    EXPECT_THAT(states, ElementsAre(MemoryState::OK, MemoryState::Critical));
}

// A desk that does answer.
struct AnsweringDesk : base::Object, IHelpDeskImpl {
    void ShowHelpCenterWithConfig(const HelCenterOptions&) override {}
    void ShowRequestCreationWithConfig(const ContactConfig& made) override { request = made; }
    void ShowRequestList() override {}
    // The fields are kept for the test, and the delegate for errors is never called.
    void SetUserFields(const HelpDeskFields& told, base::Delegate<const HelpDeskError&>) override { fields = told; }
    // The answer comes within the call, so a poll has taken its effect as soon as it is counted.
    void GetUpdates(base::Delegate<const HelpDeskUpdatesResponse&> onAnswer) override {
        polls++;
        onAnswer({.hasUpdate = hasAnswer});
    }

    ContactConfig request;
    HelpDeskFields fields;
    int polls = 0;
    bool hasAnswer = true;
};

TEST_F(DeviceServices, TheHelpDeskTellsWhoAsksAndWatchesForAnAnswer) {
    StartFrom(5);
    // The sum spent is set before the desk is asked, since the tags "Payer" and "Whale" and the
    // type "Super_Fan" follow from it.
    Service<IPlayerManager>()->Player()->PlayerDO().TotalIAPUSD = 500;
    AnsweringDesk desk;
    // The manager gets a plain pointer to the desk. The desk is declared first and so outlives it.
    HelpDeskManager help(&desk);
    help.InitializeByContext(launcher->Game().WidestContext());
    std::vector<bool> changes;
    help.TicketRespondedStateChanged.Add([&](bool has) { changes.push_back(has); });

    help.CreateTicket("Stuck");
    EXPECT_THAT(desk.request.Tags, ElementsAre("Payer", "Whale", testing::_, "vantormossgate"));
    EXPECT_EQ(desk.polls, 0);
    help.ShowHelpCenter();
    help.ShowHelpCenter();
    EXPECT_EQ(desk.fields["player_type"], "Super_Fan");
    EXPECT_LT(desk.fields["user_id"].size(), 12u) << "a whole one would open the account";
    Wait(21);
    EXPECT_EQ(desk.polls, 3);
    desk.hasAnswer = false;
    help.ShowAllMyTickets();
    // Three polls answered yes and one answered no, but only changes are passed on: one true and
    // one false.
    EXPECT_THAT(changes, ElementsAre(true, false));

    // This is the game's own manager and not the one over the test desk. It shows a page inside
    // the game.
    Service<HelpDeskManager>()->ShowAllMyTickets();
    EXPECT_EQ(TextOf("Header/Title"), "Help and support");
}

TEST_F(DeviceServices, TheInboxKeepsOneItemForEachSenderAndAction) {
    StartFrom(5);
    const auto& announced = Hear<NewInboxItemEvent>();
    const auto inbox = Service<InboxManager>();
    using Kind = InboxMessage::Kind;
    for (const Kind kind : {Kind::LifeReceived, Kind::LifeReceived, Kind::GiftRequested}) {
        inbox->AddInboxItem({.kind = kind, .FromPlayerId = "otto"});
    }
    inbox->AddInboxItem({.kind = Kind::FreeSpinReceived});
    ASSERT_EQ(inbox->GetInbox().size(), 3u);
    EXPECT_EQ(inbox->GetInbox()[1].UserAction, UserActionType::SendGift);
    // Both counts are three, for different reasons. The inbox holds a life, a gift request and a
    // spin, as the second life fell together with the first. Announced were life, life and gift
    // request.
    EXPECT_EQ(announced.size(), 3u) << "also the repeated one, but not that without a sender";
}

}  // namespace
}  // namespace Zelk
