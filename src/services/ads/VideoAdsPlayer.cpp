/*
 * Shows one rewarded video at a time and turns the notices about it into the result of a single
 * Play. A coroutine waits for the ads manager before it creates the placement; until then Play
 * resolves to false. Play stores its promise in _outcome, OnNotice settles it through End, and
 * _isShowing keeps another film from starting meanwhile.
 */
#include "services/ads/VideoAdsPlayer.h"

#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "services/platform/PlatformSettings.h"

namespace Zelk {

SERVICE(VideoAdsPlayer);

void VideoAdsPlayer::InitializeByContext(IContext& context) {
    _adsManager = context.Resolve<AdsManager>();
    _adsManager->Notified.Add(this, &VideoAdsPlayer::OnNotice);
    _setUp = InitPlacement();
}

void VideoAdsPlayer::ReleaseByContext(IContext&) {
    // The coroutine may still be waiting for the manager, and would otherwise create a placement
    // after the release.
    _setUp.Stop();
    _videoPlacement.reset();
}

// However late the service gets ready, as after a start without a network.
base::Async<> VideoAdsPlayer::InitPlacement() {
    while (!_adsManager->IsReady()) co_await base::NextFrame();
    _videoPlacement = _adsManager->CreatePlacement(RewardedVideoAdParams{PlatformSettings::Read().rewardedVideoUnit});
}

void VideoAdsPlayer::Preload() {
    if (!_videoPlacement || _isShowing || IsReady() || IsLoading()) return;
    _videoPlacement->Preload();
    IsFailedToLoad = false;
}

base::Async<bool> VideoAdsPlayer::Play(const std::string& placementId, base::Delegate<> starting) {
    base::Promise<bool> outcome;
    // A failed load counts as no placement here, so the Preload below tries again and clears the
    // flag.
    const bool hasPlacement = _videoPlacement && !IsFailedToLoad;
    if (!hasPlacement) BDebug::LogError(LogCat::Ads, "Placement is null, will not show ad.");
    if (!hasPlacement || !IsReady()) {
        Preload();
        outcome.Resolve(false);
        return outcome.Future();
    }
    _outcome = outcome;
    _isShowing = true;
    starting();
    _videoPlacement->ShowAsync(placementId);
    return outcome.Future();
}

void VideoAdsPlayer::OnNotice(const AdsNotice& notice) {
    if (!_videoPlacement || notice.placement != _videoPlacement.get()) return;
    // _isShowing stays set, as the film is not yet dismissed; the dismissal calls End(false)
    // later, which finds _outcome already empty.
    if (notice.kind == AdsNotice::Kind::Rewarded) return End(true);
    if (notice.kind == AdsNotice::Kind::Loaded && !notice.success) IsFailedToLoad = true;
    if (notice.kind == AdsNotice::Kind::Dismissed || !notice.success) {
        _isShowing = false;
        End(false);
    }
}

void VideoAdsPlayer::End(bool isRewarded) {
    if (const auto outcome = std::exchange(_outcome, std::nullopt)) outcome->Resolve(isRewarded);
}

}  // namespace Zelk
