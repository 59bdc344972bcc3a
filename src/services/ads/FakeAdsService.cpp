/*
 * Makes placements that play a timed script in place of a film. ShowAsync starts the script, whose
 * notices go through the AdsManager while the reward server is told alongside. It takes about 1.5
 * seconds, or 3.5 with the preloading part.
 */
#include "services/ads/FakeAdsService.h"

#include "base/Random.h"
#include "core/device/MultiDevice.h"
#include "core/log/BDebug.h"
#include "services/ads/AdNetwork.h"
#include "services/ads/AdsManager.h"

namespace Zelk {

namespace {

class FakePlacement : public IAdsPlacement {
public:
    explicit FakePlacement(IContext& context) : _context(&context) {}

    void Preload() override {}
    bool IsReady() const override { return true; }
    bool IsLoading() const override { return false; }
    void ShowAsync(const std::string&) override {
        // A call during a running script is dropped, so the notices of two shows never mix within
        // one placement.
        if (_show.IsDone()) _show = Show();
    }

private:
    using Kind = AdsNotice::Kind;

    base::Async<> Show() {
        // A draw of 6 or more counts as loaded; 5 or less goes through the two seconds of
        // preloading first.
        const bool isLoaded = base::Random::Shared().Range(0, 10) > 5;
        if (!isLoaded) {
            Report(Kind::PreLoading);
            co_await base::Seconds(2);
            Report(Kind::PreLoadingFinished);
        }
        // Not awaited, so the notices keep their pace however long the servers take to answer.
        TellServers();
        co_await base::Seconds(0.25);
        Report(Kind::Loaded);
        co_await base::Seconds(0.25);
        Report(Kind::Started);
        co_await base::Seconds(1);
        Report(Kind::Shown);
    }

    base::Async<> TellServers() {
        // Without a reward server there is nobody to tell, and the script runs on all the same.
        const auto servers = _context->Find<IAdRewardServer>();
        if (!servers) co_return;
        try {
            co_await servers->ReportWatchedVideo(_context->Resolve<MultiDevice>()->GetUserId());
            BDebug::Log(LogCat::Ads, "Fake Ads URL Request: answered");
        } catch (const base::Unavailable& error) {
            BDebug::LogWarning(LogCat::Ads, "Fake Ads URL Request: {}", error.what());
        }
    }

    void Report(Kind kind) { _context->Resolve<AdsManager>()->Report({.kind = kind, .placement = this}); }

    base::Ref<IContext> _context;
    // Kept so that ShowAsync can see whether the last script has ended.
    base::Async<> _show;
};

}  // namespace

std::unique_ptr<IAdsPlacement> FakeAdsService::CreatePlacement(const AdsPlacementParams& params) {
    if (!std::holds_alternative<FakePlacementParams>(params)) {
        throw base::BadCall("Wrong placement params type RewardedVideoAdParams");
    }
    return std::make_unique<FakePlacement>(*_context);
}

}  // namespace Zelk
