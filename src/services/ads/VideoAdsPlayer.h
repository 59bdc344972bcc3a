#pragma once

#include "services/ads/AdsManager.h"

namespace Zelk {

// Plays the game's rewarded videos:
//
//     if (co_await _videos->Play("free_life")) Grant(…);
class VideoAdsPlayer : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext& context) override;

    bool IsReady() const { return _videoPlacement && !_isShowing && _videoPlacement->IsReady(); }
    bool IsLoading() const { return _videoPlacement && _videoPlacement->IsLoading(); }
    void Preload();

    // Ends exactly once. True: watched to the end. False: closed early, failed, not ready, or another one still runs.
    // `starting` is called if the film is handed to the ad service.
    base::Async<bool> Play(const std::string& placementId, base::Delegate<> starting = {});
    // Whoever has asked for the running film no longer wants it: that Play ends with false.
    void OnVideoAdReleased() { End(false); }

    ImpressionData GetCurrentImpressionData() const { return _adsManager->GetCurrentImpressionData(); }
    bool IsFailedToLoad = false;

private:
    base::Async<> InitPlacement();
    void OnNotice(const AdsNotice& notice);
    void End(bool isRewarded);

    base::Ref<AdsManager> _adsManager;
    std::unique_ptr<IAdsPlacement> _videoPlacement;
    base::Async<> _setUp;
    std::optional<base::Promise<bool>> _outcome;
    bool _isShowing = false;  // lasts a little longer than the outcome: until the film is dismissed
};

}  // namespace Zelk
