/*
 * Checks what the monitors and events write to analytics by listening to the lines they log. The
 * wallet monitor is called directly, the inventory monitor is reached through the message
 * dispatcher, and the event logs itself. The player's segment is a plain function of the amount
 * paid.
 */
#include "app/monitors/AnalyticsPropertiesMonitor.h"
#include "app/monitors/CurrencyMonitors.h"
#include "core/analytics/events/LiveOpsEvent.h"
#include "core/context/IncrementalContext.h"
#include "support/HeardEvents.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

using testing::ElementsAre;

TEST(CurrencyMonitors, TellOfEachCurrencyAndBoosterOnce) {
    IncrementalContext context;
    support::HeardEvents heard;
    auto wallet = std::make_shared<AnalyticsWalletMonitor>();
    auto messages = std::make_shared<MessageDispatcher>();
    // The booster event is sent through this very dispatcher, so it has to be in the context
    // before the monitors are registered with it.
    context.AddServiceToRegister<MessageDispatcher>(messages);
    context.AddServiceToRegister<AnalyticsWalletMonitor>(wallet);
    context.AddServiceToRegister<AnalyticsInventoryMonitor>(std::make_shared<AnalyticsInventoryMonitor>());
    context.RegisterContext();

    Transaction trade;
    // The amounts are chosen for their edges: 5,000,000,000 does not fit into 32 bits and is
    // reported as 2147483647, and a spending of -30 is reported as 30.
    trade.Earn("shovel", 5'000'000'000).Spend("premium", -30).Spend("regular", 7);
    wallet->TransactionMade(trade);  // about nothing
    trade.SetAnalyticsData("store", "boosters", "pack");
    wallet->TransactionMade(trade);
    // A copy that is marked as debug adds no line, so the trade appears once in the expected list.
    wallet->TransactionMade(Transaction(trade).SetDebug(true));
    messages->TriggerEvent(BoosterSpentEvent{"bomb_inf", "level7", "prelevel"});
    EXPECT_THAT(heard.Lines("currency_flow"),
                ElementsAre("store boosters pack Spend premium 30", "store boosters pack Spend regular 7",
                            "store boosters pack Earn shovel 2147483647", "prelevel level7 1 Spend bomb_inf 1"));
}

TEST(LiveOpsEvent, NestsWhatIsKnownOfTheEvent) {
    support::HeardEvents heard;
    // The bucket, given third, comes last in the nested text, and the name stands both outside and
    // inside it.
    LiveOpsEvent{"join", "race", "b7", "race_1", "100", "200", 3, 2, 50, 1}.Log();
    EXPECT_THAT(heard.Lines("liveops"),
                ElementsAre(R"(join game_event race {"name":"race","event_id":"race_1","start_time":"100",)"
                            R"("end_time":"200","humans":3,"bots":2,"score":50,"rank":1,"vantor_bucket_id":"b7"})"));
}

TEST(AnalyticsPropertiesMonitor, SegmentsBeginAboveTheirBounds) {
    // A bound belongs to the segment below it: 5 is still coffeebuyers, and 500 is superfans while
    // 501 is not.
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

}  // namespace

}  // namespace Zelk
