/*
 * Checks what is measured while the game runs: loading spans, requests, time offline, unfinished
 * funnels and short memory. The fixture listens for spans that end and turns each into one line of
 * text with its name, milliseconds and children, so a test can list what it expects. Time moves
 * through Wait on a simulated clock, which makes the durations exact. Spans that end early are
 * held back until SetDetailedAnalytics tells how much may be sent for this player.
 */
#include "base/Frame.h"
#include "core/analytics/FunnelTracker.h"
#include "core/analytics/metrics/LoadingTimeMetricsManager.h"
#include "core/analytics/metrics/NetworkMetricsManager.h"
#include "core/analytics/metrics/OfflineSessionTrackingManager.h"
#include "core/device/Connectivity.h"
#include "core/device/MemoryTracker.h"
#include "support/ExpectedErrors.h"
#include "support/HeardEvents.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace Zelk {

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Metrics : public testing::Test {
protected:
    Metrics() {
        base::Clock::Simulate({});
        metrics.SpanEnded.Add([this](const Span& span) {
            std::string text = fmt::format("{} {}", span.name, (span.end - span.start).count());
            for (const Span& child : span.children) text += " <" + child.name + ">";
            spans.push_back(text);
        });
    }
    ~Metrics() override {
        // Reachable is static, so a test that left it false would put later ones offline.
        Connectivity::Reachable = true;
        base::Frame::Reset();
        base::Clock::Reset();
    }

    static void Wait(double seconds) {
        // An eighth of a second is exact in binary, so the countdown lands on 0 without rounding:
        // Wait(2.25) is 18 frames.
        for (; seconds > 0; seconds -= 0.125) base::Frame::Step(0.125);
    }
    // The start, with one table, one step and one request.
    void Load(LoadingTimeMetricsManager& loading, NetworkMetricsManager& network) {
        const base::Moment start = network.Now();
        loading.ConfigsLoadingStart(false);
        Wait(1);
        loading.ReportConfigLoad("table", 0.5, false);
        loading.ReportAllConfigsLoad(false);
        network.ReportHttpRequest({"/login", "POST", start});
        loading.ReportInitialLoadingStep("step");
        EXPECT_THAT(spans, IsEmpty()) << "nobody knows yet how much this player tells";
    }

    MetricsManagerHelper metrics;
    std::vector<std::string> spans;
};

TEST_F(Metrics, SpansCarryTheirStepsForSampledPlayersAndLeaveOutPauses) {
    NetworkMetricsManager network(metrics);
    LoadingTimeMetricsManager loading(metrics);
    Load(loading, network);
    metrics.SetDetailedAnalytics(true);
    metrics.OnApplicationPause(true);
    Wait(60);
    metrics.OnApplicationPause(false);
    Wait(1);
    // A resume without a pause before it must change nothing. One second in Load and one after the
    // pause give initial_loading its 2000, with the 60 seconds left out.
    metrics.OnApplicationPause(false);
    loading.ReportLoading();
    loading.ReportLoading();
    for (int visit = 0; visit < 2; visit++) {
        loading.LoadingStarted("Map", "Level", "win");
        loading.ReportLoading();
    }
    EXPECT_THAT(spans, ElementsAre("/login 1000", "all_configs_load_vital 1000 <table>", "initial_loading 2000 <step>",
                                   "screen_loading/[Level]->[Map]/[win]-firstEnter- 0",
                                   "screen_loading/[Level]->[Map]/[win] 0"));
    loading.LevelLoadingStarted();
    Wait(2.25);
    EXPECT_EQ(loading.GetLevelLoadingDuration(), 2.3);
}

TEST_F(Metrics, SpansAreOnlyThePhasesForOtherPlayersWhoseBundlesStillCount) {
    NetworkMetricsManager network(metrics);
    LoadingTimeMetricsManager loading(metrics);
    Load(loading, network);
    metrics.SetDetailedAnalytics(false);
    // The first answer stands: despite this true the spans have no children and "/login" is
    // absent.
    metrics.SetDetailedAnalytics(true);
    loading.ReportLoading();
    // The sum of 6'000'003'250 bytes is beyond 32 bits; in thousands and rounded to one decimal it
    // gives 6'000'003.3.
    for (const size_t size : {3'000'000'000ul, 3'000'003'250ul})
        network.ReportAssetBundleDownloadRequest("/bundle", {}, 200, size);
    EXPECT_THAT(spans, ElementsAre("all_configs_load_vital 1000", "initial_loading 1000"));
    EXPECT_EQ(network.AssetsDownloadTotalSizeInSession(), 6'000'003.3);
}

TEST_F(Metrics, TellOfBeingOfflineButNotOfADropOut) {
    OfflineSessionTrackingManager tracker(metrics);
    const auto beOffline = [](double seconds) {
        Connectivity::Reachable = false;
        Wait(seconds);
        Connectivity::Reachable = true;
    };
    beOffline(5);
    Wait(25);
    EXPECT_THAT(spans, IsEmpty());
    // This starts at 30 seconds, the first frame offline is at 30.125 and the span ends at 60,
    // hence 29875, although the network is back at 40.
    beOffline(10);
    Wait(50);
    EXPECT_THAT(spans, ElementsAre("offline_session 29875")) << "from the first frame without a network to the check";
    beOffline(8.125);
    // A pause ends the span at once: from 90.125 to 98.125 seconds is 8000 ms.
    tracker.OnApplicationPause(true);
    EXPECT_EQ(spans.back(), "offline_session 8000");
}

TEST(FunnelTracker, ReportsAtTheNextStartWhatWasNeverFinished) {
    support::ExpectError("Funnel Match3Level has already been started");
    const auto folder = std::filesystem::path(testing::TempDir()) / ("funnels-" + std::to_string(getpid()));
    {
        FunnelTracker killed(folder);
        killed.UpdateFunnel(Funnel::Match3Level, "not running");
        killed.StartFunnel(Funnel::LoadingScreens, "finished");
        killed.EndFunnel(Funnel::LoadingScreens);
        killed.StartFunnel(Funnel::Match3Level, "A");
        // Refused because "A" is still running, so the steps below go to "A".
        killed.StartFunnel(Funnel::Match3Level, "B");
        for (const char* step : {"x", "y"}) killed.UpdateFunnel(Funnel::Match3Level, step);
    }
    support::HeardEvents heard;
    // The first round reports the funnel and clears it; the second finds nothing, so one line is
    // heard.
    for (int start = 0; start < 2; start++) FunnelTracker(folder).SendFunnels();
    EXPECT_THAT(heard.Lines("funnel_stuck"), ElementsAre("Match3Level A|x|y"));
    std::filesystem::remove_all(folder);
}

TEST_F(Metrics, MemoryIsShortFromItsLimitOnAndForGoodAfterAWarning) {
    // One byte under 400 MiB; the increment below reaches the limit itself, which already counts
    // as short.
    int64_t heap = (400 << 20) - 1;
    MemoryTracker memory([&] { return heap; });
    EXPECT_FALSE(memory.IsShouldDisposeUnusedAssets());
    heap++;
    EXPECT_FALSE(memory.IsShouldDisposeUnusedAssets()) << "it is measured once a second";
    Wait(1.125);
    EXPECT_TRUE(memory.IsShouldDisposeUnusedAssets());
    heap = 0;
    memory.OnLowMemory();
    // Long enough for a new measurement, so it is the warning and not an old reading that keeps
    // the answer true.
    Wait(2);
    EXPECT_TRUE(memory.IsShouldDisposeUnusedAssets());
}

}  // namespace

}  // namespace Zelk
