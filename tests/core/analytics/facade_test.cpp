/*
 * Checks that the static analytics facade hands events to its sinks and their failures to the
 * crash reporter. The fixture clears the state both services share, puts time on a simulated clock
 * and registers a reporter; a test then starts the sinks and steps frames by hand, since start-up
 * and reports need the frame loop. The fakes write down what reaches them, so comparing whole
 * lists also catches doubles and wrong order. The last tests need no fixture, as they look at the
 * text made from events and parameters.
 */
#include "base/Clock.h"
#include "base/Frame.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace Zelk {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct TestSink : IAnalyticsService {
    explicit TestSink(AnalyticsSink kind) : kind(kind) {}
    AnalyticsSink Sink() const override { return kind; }
    void Initialize() override { heard.push_back("started"); }
    void LogEvent(const BaseEvent& event) override {
        // Noted before the throw, so an event that failed still shows in the list.
        heard.push_back(event.EventName);
        if (fails) throw base::Unavailable("the sink's disk is full");
    }

    AnalyticsSink kind;
    std::vector<std::string> heard;
    bool fails = false;
};

struct TestReporter : IExceptionNotifier {
    void Initialize() override {}
    void Log(const std::string& message) override { Hear(message); }
    void Notify(const CustomException& exception) override { Hear("report: " + exception.Message); }
    void InitializeUser(const ErrorReportingUserMainProperties&) override {}
    void SetCustomProperty(const std::string&, const std::string&) override {}
    void Restart() override {}
    void Hear(const std::string& text) {
        heard.push_back(text);
        if (fails) throw base::Unavailable("the reporter's disk is full");
    }

    std::vector<std::string> heard;
    bool fails = false;
};

class AnalyticsFacade : public testing::Test {
protected:
    AnalyticsFacade() {
        base::Clock::Simulate({});
        // Both services are static and outlive a test, so leftovers of an earlier one have to go
        // before the reporter is added.
        Analytics::Reset();
        CrashLoggerService::AddService(reporter);
        CrashLoggerService::Initialize();
    }
    ~AnalyticsFacade() override {
        Analytics::Reset();
        CrashLoggerService::Restart();
        base::Frame::Reset();
        base::Clock::Reset();
    }

    void StartSinks() {
        // Product is listed twice, and its single "started" shows that a sink already known is not
        // taken again.
        for (const auto& sink : {product, publisher, product}) Analytics::AddService(sink);
        Analytics::InitializeAsync();
        Step(3);
    }
    static void Step(int frames) {
        while (frames-- > 0) base::Frame::Step(0.02);
    }

    std::shared_ptr<TestSink> product = std::make_shared<TestSink>(AnalyticsSink::Product);
    std::shared_ptr<TestSink> publisher = std::make_shared<TestSink>(AnalyticsSink::Publisher);
    std::shared_ptr<TestReporter> reporter = std::make_shared<TestReporter>();
};

TEST_F(AnalyticsFacade, EarlyEventsArriveOnceInOrderAndOnlyWhereTheyAreMeant) {
    Analytics::LogEvent({"first"});
    Analytics::LogEventIntoSpecificService(AnalyticsSink::Publisher, {"step"});
    Analytics::LogEventIntoSpecificService(AnalyticsSink::LiveOps, {"for nobody"});
    StartSinks();
    Analytics::LogEvent({"later"});
    StartSinks();
    EXPECT_THAT(product->heard, ElementsAre("started", "first", "later"));
    EXPECT_THAT(publisher->heard, ElementsAre("started", "first", "step", "later"));

    Analytics::Restart();
    Analytics::LogEvent({"between two games"});
    // The old sink stays in reach as former: its 3 entries are "started", "first" and "later", so
    // nothing more came to it after the restart.
    const auto former = std::exchange(product, std::make_shared<TestSink>(AnalyticsSink::Product));
    StartSinks();
    EXPECT_THAT(product->heard, ElementsAre("started", "between two games"));
    EXPECT_EQ(former->heard.size(), 3u);
}

TEST_F(AnalyticsFacade, OnlyTheNewestEventsWaitForSinksThatNeverCome) {
    for (int i = 0; i < 5000; i++) Analytics::LogEvent({std::to_string(i)});
    StartSinks();
    // "started" and 1000 events make 1001, so 4000 of the 5000 were dropped, and "4999" shows that
    // the newest was kept.
    EXPECT_EQ(product->heard.size(), 1001u);
    EXPECT_EQ(product->heard.back(), "4999");
}

TEST_F(AnalyticsFacade, ASinkThatThrowsIsReportedOnceAndStopsNoOther) {
    support::ExpectError("service=TestSink message=the sink's disk is full");
    StartSinks();
    product->fails = true;
    Analytics::LogEvent({"level"});
    Step(3);
    // Product was added first and throws, yet the publisher behind it still gets the event.
    EXPECT_THAT(publisher->heard, ElementsAre("started", "level"));
    EXPECT_THAT(reporter->heard, ElementsAre("report: the sink's disk is full"));
}

TEST_F(AnalyticsFacade, SinksAndReportersThatBothFailComeToAnEnd) {
    support::ExpectError("disk is full");
    StartSinks();
    product->fails = reporter->fails = true;
    // The reporter throws on the breadcrumb, and that failure reaches the product as the event
    // "error_msg". The product throws on it and again on "level", yet the reporter hears of the
    // sink's full disk once; without such a stop the two would keep feeding each other.
    CrashLoggerService::Log("a breadcrumb");
    Analytics::LogEvent({"level"});
    Step(10);
    EXPECT_THAT(product->heard, ElementsAre("started", "error_msg", "level"));
    EXPECT_THAT(reporter->heard, ElementsAre("a breadcrumb", "report: the sink's disk is full"));
}

TEST_F(AnalyticsFacade, EachErrorLineIsOneReportFromAnyThreadAndShowsNoWholeUserId) {
    support::ExpectError("no save of");
    // The fixture has already initialised the service; if this second call hooked it up again, the
    // error below would be reported twice.
    CrashLoggerService::Initialize();
    CrashLoggerService::InitializeUser({.UserId = "0123456789abcdef"});
    base::LogWarning("only a warning");
    base::RunOnWorker([] {
        CrashLoggerService::Log("loading 0123456789abcdef");
        base::LogError("no save of 0123456789abcdef");
    });
    // Nothing is passed on from the worker itself; the lines wait for the next frames.
    EXPECT_THAT(reporter->heard, IsEmpty());
    Step(3);
    EXPECT_THAT(reporter->heard, ElementsAre("loading 012345...", "report: no save of 012345..."));
}

TEST(AnalyticsLog, ShowsNothingThatIsPrivate) {
    for (const BaseEvent& event :
         {DauInteractionsEvent("input", "newsletter", "private-words"), DeepLinkReceivedEvent("gift", "?private-words"),
          DauInteractionsEvent("ice_breaker_survey", "q1", "private-words"),
          PoiInstallEvent("tower", "private-words")}) {
        EXPECT_THAT(Analytics::GetEventParametersToLog(event), testing::Not(HasSubstr("private-words")));
    }
    EXPECT_EQ(Analytics::GetEventParametersToLog(DauInteractionsEvent("tap_on_hud", "menu", "FAQ", 2)),
              "category:tap_on_hud,family:menu,item:FAQ,notifer:True");
}

TEST(AnalyticsParameters, AreJsonWhateverTheyHoldAndCanBeFlattened) {
    const AnalyticsParameters parameters{{"a\"b", "line\n\\"},
                                         {"number", 5.1f},
                                         {"none", base::Text()},
                                         {"endless", std::numeric_limits<double>::infinity()},
                                         {"map", AnalyticsParameters{{"list", AnalyticsValue::List{1, true}}}}};
    // Ends where the nested map begins, the one place where the two results differ: an object in
    // the first, a string of escaped JSON in the second. Empty text and infinity both become null,
    // as JSON has no number for the latter.
    const std::string common = R"({"a\"b":"line\u000a\\","number":5.1,"none":null,"endless":null,"map":)";
    EXPECT_EQ(parameters.ToJson(), common + R"({"list":[1,true]}})");
    EXPECT_EQ(Analytics::ConvertEventParams(parameters).ToJson(), common + R"("{\"list\":[1,true]}"})");
}

}  // namespace

}  // namespace Zelk
