/*
 * Raises analytics events and checks the names and parameters that would be reported. Some tests
 * call static methods and read the resulting lines from HeardEvents, which has to exist before the
 * calls. Others build an event and look at its EventParameters as JSON, where the order of the
 * fields counts too.
 */
#include "core/analytics/events/CurrencyFlowEvent.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/analytics/events/FunnelEvents.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/analytics/events/LevelEvents.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/analytics/events/SessionEvents.h"
#include "core/analytics/events/VantorFunnelEvent.h"
#include "support/HeardEvents.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

TEST(PublisherFunnel, NumbersItsStepsAsTheReportsExpect) {
    support::HeardEvents heard;
    VantorFunnelEvent::BonusTimeSkip("level1");
    VantorFunnelEvent::MetaGameIntroTutorial(1, false);
    VantorFunnelEvent::LevelWin("level3");
    // The step has a fixed name that is not built from the level: level10 is reported here as a
    // move in the sixth level. Renaming by the argument would break the reports.
    VantorFunnelEvent::Match3Tutorial("level10", 1, true);
    VantorFunnelEvent::UsedColorBombFromSuperBoost("level6");
    VantorFunnelEvent::LevelWinNextButtonTap("level10");
    VantorFunnelEvent::DialogueNarrative("welcome");
    // None of these is a step.
    VantorFunnelEvent::StartLevelScreen("level1");
    // The same methods as above, but with a level or move that has no step, so they must stay
    // silent.
    VantorFunnelEvent::LevelWin("level11");
    VantorFunnelEvent::Match3Tutorial("level3", 0, false);
    VantorFunnelEvent::Match3Tutorial("level6", 2, false);
    VantorFunnelEvent::UsedColorBombFromSuperBoost("level9");
    VantorFunnelEvent::MetaGameIntroTutorial(3, true);
    // The lines have to match in full and in order, so a step from one of the silent calls would
    // fail here. The dialogue passes its own name on and has the number -1.
    EXPECT_THAT(heard.Lines("vantorFunnel"),
                testing::ElementsAre("nux nux1 VantorFirstLevelBonusTimeSkip 650",
                                     "nux nux1 VantorTutorialAirportOneTap 1000", "nux nux1 VantorThirdLevelWin 2300",
                                     "nux tutorial VantorSixthLevelPlayerSecondMove 4600",
                                     "nux tutorial VantorSixthLevelPlayerThirdMove 4700",
                                     "nux nux1 VantorTenthLevelWinNextButtonTap 8100", "nux nux1 welcome -1"));
}

TEST(FunnelEvent, CountsOnlySomeLevels) {
    // The level can change the step: 12 becomes 5_2 in paris_tc101 but stays 12 in level12, where
    // it is not counted. An event that does not count is still built and only carries the flag.
    for (const auto& [name, uid, step, isCounted] : {std::tuple("5.1", "any", "5_2", true),
                                                     {"12", "paris_tc101", "5_2", true},
                                                     {"12", "level12", "12", false},
                                                     {"15", "level15", "15", true}}) {
        const auto event = FunnelEvent::FunnelEventWithLevel(name, uid);
        EXPECT_EQ(event.NuxName, step);
        EXPECT_EQ(event.ShouldBeRecord, isCounted) << name;
    }
}

TEST(LevelPlayedEvent, EndsWithItsGoalsEvenIfOneAskedForNothing) {
    LevelPlayed level;
    level.skillModifier = 1.5f;
    EXPECT_THAT(LevelPlayedEvent(level).EventParameters.ToJson(), testing::EndsWith(R"("skill_modifier":"1.50"})"));
    // Score reached 500 of 1000, which is 50 percent. Ice asked for 0 and counts as 100 instead of
    // dividing by zero, so the overall progress is (50 + 100) / 2 = 75.
    level.goals = {{"Score", 1000, 500}, {"Ice", 0, 0}};
    EXPECT_THAT(LevelPlayedEvent(level).EventParameters.ToJson(),
                testing::EndsWith(R"("goal_Score":1000,"goal_delta_percentage_Score":50,)"
                                  R"("goal_Ice":0,"goal_delta_percentage_Ice":100,"overall_progress":75})"));
}

TEST(AnalyticsEvents, LeaveOutOrCutWhatTheServicesDoNotTake) {
    // The pairs keep only the BaseEvent part of each event, so its constructor must have filled in
    // the parameters. An empty value is not treated alike everywhere: AdWatchStarted keeps its
    // empty network, while NoAdsAvailable leaves its first argument out. Numbers and flags can be
    // sent as text, and a condition of 150 letters is cut to 100.
    const std::pair<BaseEvent, std::string> cases[] = {
        {IAPResultEvent("fail", "pack"), R"({"status":"fail","product_id":"pack"})"},
        {IAPResultEvent("fail", "pack", "NoNetwork"),
         R"({"status":"fail","product_id":"pack","failure_reason":"NoNetwork"})"},
        {AdWatchStarted("booster", "", 0), R"({"source":"booster","network":""})"},
        {NoAdsAvailable("", "watch_cap_reached"), R"({"reason":"watch_cap_reached"})"},
        {DailyTriviaEngagementEvent("q", 3, true), R"({"uid":"q","streak":"3","answered_correctly":"True"})"},
        {LoginEvent({"mail", "phone"}), R"({"login_type":"mail,phone"})"},
        {ErrorMessage("a", "b", std::string(150, 'x'), {}), R"({"current_screen":"a","next_screen":"b","condition":")" +
                                                                std::string(100, 'x') + R"(","stacktrace":null})"}};
    for (const auto& [event, json] : cases) EXPECT_EQ(event.EventParameters.ToJson(), json);
    EXPECT_STREQ(CurrencyFlow::GetTypeFromIapConfig(2, "endlesstreasure_basket"), "basket");
    // The name alone does not decide: basket gives pack with a 5.
    EXPECT_STREQ(CurrencyFlow::GetTypeFromIapConfig(5, "basket"), "pack");
}

TEST(IAPPurchaseEvent, UnpacksAReceiptAndSurvivesAnyOtherText) {
    IAPPurchaseEvent purchase;
    // The payload is a text that holds JSON of its own, so it has to be parsed a second time.
    purchase.Receipt = R"({"Payload": "{\"json\": \"data\", \"signature\": \"signed\"}"})";
    EXPECT_EQ(purchase.UnpackReceipt().PurchaseDataJson.View(), "data");
    EXPECT_EQ(purchase.UnpackReceipt().Signature.View(), "signed");
    // Each text fails one step later than the one before: nothing at all, cut JSON, a list, a
    // payload that is no text, and a payload that holds a list. The result is an empty signature,
    // not an exception.
    for (const char* receipt : {"", "{", "[1]", R"({"Payload": 3})", R"({"Payload": "[]"})"}) {
        purchase.Receipt = receipt;
        EXPECT_FALSE(purchase.UnpackReceipt().Signature.has_value()) << receipt;
    }
}

TEST(TapOnAutoPopups, CountsOnlyWhileAWindowIsUpByItself) {
    support::HeardEvents heard;
    TapOnAutoPopups::LogIfExpected("passport_close", "before");
    // The awaited names outlive this call and belong to no object, so whoever sets them has to
    // clear them, or later taps would be counted too.
    TapOnAutoPopups::AwaitLogs({"passport_clicks", "passport_close"});
    TapOnAutoPopups::LogIfExpected("passport_close", "during");
    TapOnAutoPopups::ClearAwaitLogs({"passport_clicks", "passport_close"});
    TapOnAutoPopups::LogIfExpected("passport_clicks", "after");
    EXPECT_THAT(heard.Lines("dau_interactions"),
                testing::ElementsAre("tap_on_auto_popups passport_close during False"));
}

}  // namespace

}  // namespace Zelk
