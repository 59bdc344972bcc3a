/*
 * Checks which reminders reach the device's notification tray, at what time, and what opening one
 * records. A pause stands for the player leaving: reminders are planned at that moment, and a
 * resume withdraws them. The tests therefore pause first, then move the clock with a date step,
 * and read the tray's pending and shown lists. Opened messages are followed through the recorded
 * events, and the token through a callback of the notification service.
 */
#include "player/ILivesManager.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "services/notifications/NotificationService.h"
#include "services/platform/PlatformFixture.h"
#include "support/HeardEvents.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

class Reminders : public OnTheDevice {
protected:
    void SetUp() override {
        // Set before the start, so that the game plans nothing by another zone.
        base::Clock::SetZone(12h);  // the tests begin at midnight UTC, which is noon there
        StartFrom(5);
    }
    NotificationTray& Tray() { return *Service<NotificationTray>(); }
    std::vector<std::string> Titles(const std::vector<NotificationTray::Item>& items) {
        std::vector<std::string> titles;
        for (const auto& item : items) titles.push_back(item.message.Title);
        return titles;
    }
    std::vector<RPC::NotificationData> DailyOnes() {
        // A copy, since auto drops any reference, so erasing here leaves the scheduler's own list
        // whole.
        auto list = Service<LocalNotificationsScheduler>()->ServerList();
        std::erase_if(list, [](const auto& one) { return !one.Id->starts_with("DAILY_D"); });
        return list;
    }
};

TEST_F(Reminders, FullHeartsAreToldWhileAwayUnlessThePlayerComesBackOrSaysNo) {
    const auto hearts = testing::Contains("All hearts are full!");
    Play("pause");
    EXPECT_THAT(Titles(Tray().Pending()), testing::Not(hearts));
    Play("resume");

    // Without a missing life there is nothing to refill, which is why the first pause planned no
    // hearts reminder and the next one does.
    Service<ILivesManager>()->SpendLife(true);
    Step();
    Play("pause");
    EXPECT_THAT(Titles(Tray().Pending()), hearts);
    ASSERT_EQ(DailyOnes().size(), 15u);
    // Time counts in seconds, so the last of the fifteen lies 90 * 86400 = 7776000 seconds ahead.
    EXPECT_EQ(DailyOnes().back().Time, 90 * 86400);
    Play("resume");
    EXPECT_TRUE(Tray().Pending().empty());

    Service<UserSettings>()->SetNotificationsON(false);
    Play("pause");
    EXPECT_TRUE(Tray().Pending().empty());
    EXPECT_TRUE(DailyOnes().empty());
    Play("resume");

    Service<UserSettings>()->SetNotificationsON(true);
    Play("pause; wait 0.1");
    EXPECT_TRUE(Tray().Shown().empty());
    Play("date 2026-05-01T02:00; wait 0.1");
    ASSERT_THAT(Titles(Tray().Shown()), ElementsAre("All hearts are full!"));

    const support::HeardEvents events;
    const std::string id = Tray().Shown()[0].message.MessageId;
    Tray().Open(id);
    // The second opening of the same id must add no event, so a single line is heard below.
    Tray().Open(id);
    EXPECT_THAT(events.Lines("notification"), ElementsAre(testing::HasSubstr("LIFES_REFILLED")));
}

TEST_F(Reminders, ThoseOfTheServerComeOnceAndOnlyWhileThePlayerIsAway) {
    Service<MessageDispatcher>()->TriggerEvent(NotificationEnablingRequested{});
    // The date jumps after the resume, so the reminders fall due while the player is there and
    // must not show.
    Play("wait 1; pause; wait 1; resume; date 2026-05-02T01:00; wait 11");
    EXPECT_TRUE(Tray().Shown().empty());

    Play("pause; wait 1; date 2026-05-03T02:00; wait 21");
    EXPECT_EQ(std::ranges::count(Titles(Tray().Shown()), "A new day on the road"), 1);
    EXPECT_EQ(std::ranges::count(Titles(Tray().Shown()), "One more level?"), 0) << "that is the second day's";
}

TEST_F(Reminders, WaitOutTheQuietHours) {
    // Cutting the time down to a whole UTC day gives local noon, and the offsets below count from
    // it.
    const base::Moment noon = std::chrono::floor<std::chrono::days>(base::Clock::Now());
    // Pairs of wanted and expected time. 8h59 after noon is 20:59 and stays. 9h01 is 21:01, too
    // late, and moves twelve hours on to 09:01. 20h59 is 08:59, too early, and moves on to 20:59.
    // 21h01 is 09:01 and stays.
    const std::pair<std::chrono::minutes, std::chrono::minutes> cases[] = {
        {8h + 59min, 8h + 59min}, {9h + 1min, 21h + 1min}, {20h + 59min, 32h + 59min}, {21h + 1min, 21h + 1min}};
    for (const auto& [wanted, expected] : cases) {
        // Rounded up because Time takes whole seconds: rounding down could land just before the
        // wanted minute, and the floor below would then give the minute before.
        const auto delay = std::chrono::ceil<std::chrono::seconds>(noon + wanted - base::Clock::Now());
        Service<NotificationManager>()->Schedule({.Time = int(delay.count())});
        EXPECT_EQ(std::chrono::floor<std::chrono::minutes>(Tray().Pending().back().due - noon), expected);
    }
    EXPECT_THAT(Notification().SerializeToJson(), testing::StartsWith(R"({"id":null,"notif_type":null,)"));
}

TEST_F(Reminders, AnOpenedPushMessageIsTrackedAndAMalformedOneDropped) {
    const support::HeardEvents events;
    const auto push = Service<NotificationService>();
    // The flag comes as text, and TRUE in capitals is accepted. Arrival alone records nothing; the
    // event comes with Open.
    push->Receive({.Title = "Hello", .Data = {{"data", R"({"id": "greeting", "is_local": "TRUE"})"}}});
    Step();
    EXPECT_TRUE(events.Lines("notification").empty());
    Tray().Open(Tray().Shown().at(0).message.MessageId);

    support::ExpectError("a push message is dropped");
    // Broken JSON, JSON that is no object, an id that is no text and a flag that is no truth
    // value. Each is marked as opened, yet none may add an event.
    for (const char* data : {"[", "7", R"({"id": 7})", R"({"is_local": "perhaps"})"}) {
        push->Receive({.Data = {{"data", data}}, .NotificationOpened = true});
    }
    EXPECT_THAT(events.Lines("notification"), ElementsAre(testing::HasSubstr("greeting")));
}

TEST_F(Reminders, TheTokenIsAskedForOnceAndStaysTheSame) {
    Service<MessageDispatcher>()->TriggerEvent(NotificationEnablingRequested{});
    Step(10);
    const std::string token = Service<NotificationManager>()->GetNotificationToken();
    EXPECT_FALSE(token.empty());

    base::Object owner;
    Service<NotificationService>()->TokenReceived.Add(
        &owner,
        [this](bool, const std::string& told, const std::string& other) { heard.push_back(told + "|" + other); });
    Service<NotificationService>()->RefreshNotificationToken();
    Service<NotificationService>()->RefreshNotificationToken();
    // Both answers carry the token read above, but the second text repeats it only in the first of
    // them.
    EXPECT_THAT(Answers(), ElementsAre(token + "|" + token, token + "|"));
}

}  // namespace
}  // namespace Zelk
