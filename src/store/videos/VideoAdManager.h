#pragma once

#include "hud/frame/HudDoors.h"

namespace Zelk {

class AdCapManager;
class VideoAdsPlayer;
struct AdPlacementConfig;

// Decides whether a video may be offered, plays it and has the server confirm it. The reward is the caller's to give,
// at once, so that it is saved together with the count of videos.
class VideoAdManager : public base::Service, public IContextInitializable, public IRewardedVideos {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    bool IsAdAvailable(const std::string& placement, bool reportsRefusal = true) override;
    base::Async<bool> TryToPlayVideoAd(std::string placement, std::string source = {}) override;

private:
    const char* WhyUnavailable(const std::string& placement) const;  // null if it is available
    bool IsOwedFor(const std::string& placement) const;
    base::Async<bool> Play(std::shared_ptr<const AdPlacementConfig> placement, std::string source);

    base::Ref<IContext> _context;
};

}  // namespace Zelk
