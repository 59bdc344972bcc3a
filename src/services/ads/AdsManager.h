#pragma once

#include "base/Async.h"
#include "base/Event.h"
#include "services/ads/Ads.h"

namespace Zelk {

// The hub between the ad services and whoever wants to hear of their placements.
class AdsManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    void AddService(IAdsService* service) { _services.emplace_back(service); }
    // Of the first service; null without one.
    std::unique_ptr<IAdsPlacement> CreatePlacement(const AdsPlacementParams& params);
    bool IsReady() const;
    ImpressionData GetCurrentImpressionData() const;

    // For placements. Listeners hear of it at the end of the frame, never inside the placement's own call.
    base::Async<> Report(AdsNotice notice);
    base::Event<const AdsNotice&> Notified;

private:
    void OnApplicationPause(bool pause);
    void CountWatchedAd(const AdsNotice& notice);

    base::Ref<IContext> _context;
    std::vector<base::Ref<IAdsService>> _services;
};

// Raised on the MessageDispatcher once a watched film is counted in the player's record.
struct AdWatchedEvent {};

}  // namespace Zelk
