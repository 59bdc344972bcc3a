/*
 * Fetches and shows one rewarded video, and tells in a status row what became of it. Fetch creates
 * a placement and preloads it, Show plays it, and the notices of AdsManager come back through
 * OnNotice, which rewrites the status. The panel keeps the AdTest, so placement and status outlast
 * the rebuild after each button.
 */
#include "debug/panels/DebugPanelController.h"
#include "services/ads/AdsManager.h"
#include "services/platform/PlatformSettings.h"

namespace Zelk {

namespace {

// Tells what becomes of one film.
struct AdTest : base::Object {
    void OnNotice(const AdsNotice& notice) {
        // AdsManager reports on other placements as well, and those must not change this status.
        if (notice.placement.Get() != placement.get()) return;
        const std::string kind = base::ToText(notice.kind);
        switch (notice.kind) {
        case AdsNotice::Kind::Loaded:
        case AdsNotice::Kind::Shown:
            status = fmt::format("On{} Success: {}", kind, notice.success ? "True" : "False");
            break;
        case AdsNotice::Kind::Rewarded:
            status = fmt::format("OnRewarded Currency: {} amount: {}", notice.currency, notice.amount);
            break;
        case AdsNotice::Kind::PreLoading:
        case AdsNotice::Kind::PreLoadingFinished:
            // Leaves both status and log alone, so the last telling result stays in view.
            return;
        default:
            status = "On" + kind;
        }
        base::LogInfo("{}", status);
    }

    std::unique_ptr<IAdsPlacement> placement;
    std::string status = "No Ad";
};

void ShowAdsPanel(DebugPanelController& panel) {
    const auto ads = panel.Service<AdsManager>();
    auto& test = panel.Keep<AdTest>();
    ads->Notified.Add(&test, &AdTest::OnNotice);
    panel.Row()
        .Button("Fetch",
                [ads, &test] {
                    // Set before the calls below, so that a notice sent while they run is not
                    // overwritten.
                    test.status = "Fetch Ad";
                    test.placement =
                        ads->CreatePlacement(RewardedVideoAdParams{PlatformSettings::Read().rewardedVideoUnit});
                    // CreatePlacement may give nothing; the status then stays at "Fetch Ad".
                    if (test.placement) test.placement->Preload();
                })
        .Button("Show", [&test] {
            test.status = "Showing Ad";
            if (test.placement) test.placement->ShowAsync("Test");
        });
    panel.Row("Status").Value([&test] { return test.status; });
}

}  // namespace

DEBUG_PANEL("ads", ShowAdsPanel);

}  // namespace Zelk
