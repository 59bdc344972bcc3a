/*
 * Plays through a purchase, a sign-in and a sign-out while recording the log, then searches the
 * log and the crash reports for texts that must not appear in them. The texts are collected after
 * each stage, together with a crash report, and the search comes last so that it covers everything
 * written until then.
 */
#include "base/File.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/device/MultiDevice.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "player/IAccountManager.h"
#include "player/IapPurchasedEvent.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "services/notifications/NotificationManager.h"
#include "services/notifications/NotificationService.h"
#include "services/platform/PlatformFixture.h"
#include "services/platform/PlatformSettings.h"

#include <mutex>

namespace Zelk {
namespace {

// Hears the log with every category on, and knows what must not stand in it.
class Secrets : public OnTheDevice {
protected:
    // Done in the constructor, ahead of the start in the test body, so that the start is logged in
    // full too.
    Secrets() { setenv("MOSSGATE_LOG", "All", true); }
    ~Secrets() override {
        // Listening ends before the members are destroyed, so no line can reach a dead string or
        // mutex. The log is then set up again without the variable, for the tests that follow.
        base::StopListening(_listener);
        unsetenv("MOSSGATE_LOG");
        BDebug::Initialize({});
    }

    // Breadcrumbs are written only with a report.
    void NoteSecretsAndReport() {
        Service<MessageDispatcher>()->TriggerEvent(NotificationEnablingRequested{});
        Wait(1);
        secrets.push_back(Service<MultiDevice>()->GetUserId());
        secrets.push_back(Service<NotificationManager>()->GetNotificationToken());
        CrashLoggerService::LogException(CustomException{"a report", ""});
        Step(4);
    }

    std::string LogAndReports() {
        const std::lock_guard lock(_mutex);
        // value() throws if the report file is missing, so a report that was never written cannot
        // pass for one without secrets.
        return _log + base::ReadFile(folder / "analytics/crashes.jsonl").value();
    }

    std::vector<std::string> secrets;

private:
    std::mutex _mutex;
    std::string _log;
    // Declared last because members are initialized in order: the mutex and the string must exist
    // before a line can arrive.
    int _listener = base::ListenToLog([this](const base::LogLine& line) {
        const std::lock_guard lock(_mutex);
        _log.append(line.text).append("\n");
    });
};

TEST_F(Secrets, StandInNoLogLineOrBreadcrumbFromAPurchaseToSigningOut) {
    StandIns::Preset(StandIn::Film, Outcome::Accept);
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    StartFrom(12);
    Play("wait 1; device film; wait 1; pause; wait 1; resume");
    const auto& purchases = Hear<IapPurchasedEvent>();
    Play("wait 1; push Coins/Body; push coins_1/Buy; push Accept; until Reward/Collect; wait 1; push Reward/Collect; "
         "push Safe/Close; wait 1");
    ASSERT_EQ(purchases.size(), 1u);
    const std::string orderId = purchases[0].OrderId;
    // The token is worked out from the order id and the product, not read from the game. The field
    // name is searched for as well, which would show up a receipt logged whole.
    secrets = {PlayMoneyToken(orderId, "mossgate.coins_1"), "purchaseToken"};
    NoteSecretsAndReport();
    for (const auto change : {&IAccountManager::LoginToPlatforms, &IAccountManager::LogoutFromPlatforms}) {
        (*Service<IAccountManager>().*change)();
        Wait(1);
        ASSERT_TRUE(Arrive());
        NoteSecretsAndReport();
    }
    secrets.push_back(PlatformSettings::Read().testAccounts[0].password);

    const std::string shown = LogAndReports();
    // These two lines prove that the sign-in and the purchase were logged; without them the search
    // would also pass on an empty log.
    ASSERT_THAT(shown, testing::HasSubstr("login login_type:Password"));
    ASSERT_THAT(shown, testing::HasSubstr("OnPurchaseVerified product:Product:(txid:" + orderId));
    for (const std::string& secret : secrets) EXPECT_EQ(shown.find(secret), std::string::npos) << secret;
}

}  // namespace
}  // namespace Zelk
