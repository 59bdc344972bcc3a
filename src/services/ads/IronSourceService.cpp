/*
 * Joins the AdNetwork to the AdsManager. The service adds itself to the hub, starts the network
 * with the player's data and makes the placements, which load films and turn the network's events
 * into notices. A placement goes from Preload to Available, then through ShowAsync, Opened,
 * Rewarded and Closed, and loads again after that.
 */
#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/ads/AdNetwork.h"
#include "services/ads/AdsManager.h"
#include "services/platform/PlatformSettings.h"

namespace Zelk {

// Keeps a film of the mediation service loaded, and turns what the service tells into notices of the hub.
class IronSourceRewardedVideoAdPlacement : public IAdsPlacement {
public:
    explicit IronSourceRewardedVideoAdPlacement(const IContext& context)
        : _hub(context.Resolve<AdsManager>()), _network(context.Resolve<AdNetwork>()) {
        using Self = IronSourceRewardedVideoAdPlacement;
        _network->Available.Add(this, &Self::OnAvailable);
        _network->Unavailable.Add(this, &Self::OnUnavailable);
        _network->Opened.Add(this, &Self::OnOpened);
        _network->ShowFailed.Add(this, &Self::OnShowFailed);
        _network->Rewarded.Add(this, &Self::OnRewarded);
        _network->Closed.Add(this, &Self::OnClosed);
        // Comes after the handlers are added, so that the outcome of this first load is heard.
        Preload();
    }

    bool IsReady() const override { return _network->IsRewardedVideoAvailable(); }
    bool IsLoading() const override { return _isLoading; }

    void Preload() override {
        // One load at a time, and none before a set waiting time is over. The next line then
        // clears that time, so that a further failure can set a new one.
        if (_isLoading || _nextPreloadTime >= base::Clock::RealTime()) return;
        _nextPreloadTime = -1;
        _isLoading = true;
        _network->LoadRewardedVideo();
    }

    void ShowAsync(const std::string& placementId) override {
        // Set before the network is asked, since the handlers tell by it whether a film is this
        // placement's own.
        _isShowing = true;
        _shouldGiveRewardOnDismiss = false;  // a reward that came late was for the film before
        _network->ShowRewardedVideo(placementId);
    }

private:
    using Kind = AdsNotice::Kind;
    static constexpr int NumberOfFailsToWait = 2;
    static constexpr double SecondsToWaitAfterFails = 10;

    void OnAvailable() {
        _isLoading = false;
        _adFailCount = 0;
        _nextPreloadTime = -1;
        ReportNextFrame(Kind::Loaded, true);
    }

    void OnUnavailable() {
        _isLoading = false;
        // The first two failures in a row load again at once. The third makes the count 3, sets
        // the time ten seconds ahead, and the Preload below returns without loading. No timer ends
        // the wait: either a later Preload does, or Available, as the network keeps trying by
        // itself.
        if (++_adFailCount > NumberOfFailsToWait && _nextPreloadTime < 0) {
            _nextPreloadTime = base::Clock::RealTime() + SecondsToWaitAfterFails;
        }
        Preload();
    }

    // All placements hear the service, but a film is only that of the one which shows it.
    void OnOpened() {
        if (_isShowing) ReportNextFrame(Kind::Shown, true);
    }

    void OnShowFailed() {
        // Reads and clears the mark in one step, so a placement that shows nothing leaves here.
        // The failed show has used up the film, hence the new load.
        if (!std::exchange(_isShowing, false)) return;
        ReportNextFrame(Kind::Shown, false);
        Preload();
    }

    // Only a note: the reward is handed out in OnClosed. Placements that show nothing set it too,
    // and ShowAsync clears it before their next film.
    void OnRewarded() { _shouldGiveRewardOnDismiss = true; }

    base::Async<> OnClosed() {
        if (!std::exchange(_isShowing, false)) co_return;
        // A Rewarded that comes just after Closed, but before the next frame, still counts.
        co_await base::NextFrame();
        if (std::exchange(_shouldGiveRewardOnDismiss, false)) {
            _hub->Report({.kind = Kind::Rewarded, .placement = this, .currency = "regular", .amount = 10});
        }
        // The hub passes a notice on at the end of a frame, so these five frames let the listeners
        // deal with the reward before they hear of Dismissed.
        for (int frame = 0; frame < 5; frame++) co_await base::EndOfFrame();
        Preload();
        _hub->Report({.kind = Kind::Dismissed, .placement = this});
    }

    // Leaves the network's event first, so the hub is told a frame later and not from inside the
    // handler.
    base::Async<> ReportNextFrame(Kind kind, bool success) {
        co_await base::NextFrame();
        _hub->Report({.kind = kind, .placement = this, .success = success});
    }

    base::Ref<AdsManager> _hub;
    base::Ref<AdNetwork> _network;
    int _adFailCount = 0;
    // The real time until which Preload does nothing; -1 when there is no wait.
    double _nextPreloadTime = -1;
    bool _isLoading = false, _isShowing = false, _shouldGiveRewardOnDismiss = false;
};

// Starts the mediation service for this player, and makes its placements.
class IronSourceService : public base::Service, public IAdsService, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        _network = context.Resolve<AdNetwork>();
        // Both handlers are added before Init starts the network, so neither its completion nor an
        // impression can be missed.
        _network->InitializationCompleted.Add(this, [this] { _ready = true; });
        _network->Impression.Add(this, &IronSourceService::OnImpression);
        context.Resolve<AdsManager>()->AddService(this);

        const auto player = context.Resolve<IPlayerManager>()->Player();
        _network->Init(PlatformSettings::Read().adsAppKey, {.userId = context.Resolve<MultiDevice>()->GetUserId(),
                                                            .isPaying = player->IsPayer(),
                                                            .purchaseTotal = player->PlayerDO().TotalIAPUSD,
                                                            .creationDate = int64_t(player->PlayerDO().InstallDate),
                                                            .isTest = context.Resolve<GameFacts>()->flags.ZelkDebug});
    }

    std::unique_ptr<IAdsPlacement> CreatePlacement(const AdsPlacementParams& params) override {
        if (!std::holds_alternative<RewardedVideoAdParams>(params)) {
            throw base::BadCall("Wrong placement params type FakePlacementParams");
        }
        return std::make_unique<IronSourceRewardedVideoAdPlacement>(*_context);
    }
    // Tells that the network has started, not that a film is loaded; for that, ask the placement.
    bool IsReady() const override { return _ready; }
    void OnApplicationPause(bool pause) override { _network->OnApplicationPause(pause); }
    ImpressionData GetCurrentImpressionData() const override { return _impressionData; }

private:
    void OnImpression(const std::string& network, std::optional<double> revenue) {
        // Each impression replaces the last one, and a film whose revenue the network does not
        // tell counts as 0.
        _impressionData = {network, revenue.value_or(0)};
    }

    base::Ref<IContext> _context;
    base::Ref<AdNetwork> _network;
    ImpressionData _impressionData;
    bool _ready = false;
};
SERVICE(IronSourceService).After("AdsManager");

}  // namespace Zelk
