#include "app/monitors/AnalyticsPropertiesMonitor.h"
#include "app/monitors/CurrencyMonitors.h"
#include "app/monitors/LoadingProcessTracker.h"
#include "core/analytics/events/LiveOpsEvent.h"
#include "core/context/IncrementalContext.h"
#include "support/HeardEvents.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace Zelk {

namespace {

using testing::ElementsAre;

TEST(CurrencyMonitors, TellOfEachCurrencyAndBoosterOnce) {
    IncrementalContext context;
    support::HeardEvents heard;
    auto wallet = std::make_shared<AnalyticsWalletMonitor>();
    auto messages = std::make_shared<MessageDispatcher>();
    context.AddServiceToRegister<MessageDispatcher>(messages);
    context.AddServiceToRegister<AnalyticsWalletMonitor>(wallet);
    context.AddServiceToRegister<AnalyticsInventoryMonitor>(std::make_shared<AnalyticsInventoryMonitor>());
    context.RegisterContext();

    Transaction trade;
    trade.Earn("shovel", 5'000'000'000).Spend("premium", -30).Spend("regular", 7);
    wallet->TransactionMade(trade);  // about nothing
    trade.SetAnalyticsData("store", "boosters", "pack");
    wallet->TransactionMade(trade);
    wallet->TransactionMade(Transaction(trade).SetDebug(true));
    messages->TriggerEvent(BoosterSpentEvent{"bomb_inf", "level7", "prelevel"});
    EXPECT_THAT(heard.Lines("currency_flow"),
                ElementsAre("store boosters pack Spend premium 30", "store boosters pack Spend regular 7",
                            "store boosters pack Earn shovel 2147483647", "prelevel level7 1 Spend bomb_inf 1"));
}

TEST(LiveOpsEvent, NestsWhatIsKnownOfTheEvent) {
    support::HeardEvents heard;
    LiveOpsEvent{"join", "race", "b7", "race_1", "100", "200", 3, 2, 50, 1}.Log();
    EXPECT_THAT(heard.Lines("liveops"),
                ElementsAre(R"(join game_event race {"name":"race","event_id":"race_1","start_time":"100",)"
                            R"("end_time":"200","humans":3,"bots":2,"score":50,"rank":1,"vantor_bucket_id":"b7"})"));
}

TEST(AnalyticsPropertiesMonitor, SegmentsBeginAboveTheirBounds) {
    for (auto [paid, segment] : {std::pair(0.0, "player"),
                                 {0.01, "coffeebuyers"},
                                 {5, "coffeebuyers"},
                                 {20, "supporters"},
                                 {100, "fans"},
                                 {500, "superfans"},
                                 {501, "superfans_plus"}}) {
        EXPECT_STREQ(AnalyticsPropertiesMonitor::GetPlayerSegment(paid), segment) << paid;
    }
}

TEST(LoadingProcessTracker, TellsForItsShareOfPlayers) {
    auto file = std::filesystem::path(testing::TempDir()) / ("tracker-" + std::to_string(getpid()));
    auto preferences = std::make_shared<Preferences>(file);
    auto count = [&](int limit, int threshold) {
        preferences->SetInt("PT/UsersModLimit", limit);
        preferences->SetInt("PT/UsersModThreshold", threshold);
        size_t told = 0;
        for (int i = 0; i < 200; i++) {
            preferences->SetString("user/udid", "device-" + std::to_string(i * 7919));
            IncrementalContext context;
            support::HeardEvents heard;
            auto tracker = std::make_shared<LoadingProcessTracker>(preferences);
            context.AddServiceToRegister<MultiDevice>(std::make_shared<MultiDevice>(preferences));
            context.AddServiceToRegister<FPSTracker>(std::make_shared<FPSTracker>());
            context.AddServiceToRegister<LoadingProcessTracker>(tracker);
            context.RegisterContext();
            tracker->LogStep("Step");
            told += heard.events.size();
        }
        return told;
    };
    EXPECT_EQ(count(100, 100), 200u);
    EXPECT_THAT(count(0, 0), testing::AllOf(testing::Gt(5u), testing::Lt(40u)));  // one in ten
    preferences->SetInt("PT/Enabled", 0);
    EXPECT_EQ(count(100, 100), 0u);
    preferences.reset();
    std::filesystem::remove(file);
}

}  // namespace

}  // namespace Zelk
