/*
 * Places a ribbon over a wonder by its config row, shows its stars and plays its restoration.
 * Restoration goes one way: once PlayRestoration has begun, Show can only hide the ribbon.
 */
#include "meta/city/wonders/WonderMapView.h"

#include "config/tables/Map.h"
#include "engine/ui/RectTransform.h"
#include "meta/city/map/MapLoadable.h"
#include "meta/city/wonders/TierProgress.h"

namespace Zelk {

DESCRIBE(WonderMapView, BASE(engine::Component), FIELD(_ribbon), FIELD(_restorationHolder), FIELD(_rewardButton),
         FIELD(_speechBubble), FIELD(_progress), FIELD(_starsCurrencyImpactReceiver), FIELD(_revealTime),
         FIELD(_outroTime));

void WonderMapView::OnCreate() {
    _rewardButton->Clicked.Add(this, [this] {
        _speechBubble->ShowHideRewardButtonPressed(_reward,
                                                   _rewardButton->Owner().Rect()->WorldRect().At({0.5f, 0.9f}));
    });
}

void WonderMapView::Setup(const Wonder& wonder, int stars) {
    Owner().SetName("Wonder: " + wonder.Uid);
    Owner().SetLocalPosition(ToVector2(wonder.Config->Position));
    Owner().SetLocalScale({ToVector2(wonder.Config->Size), 1});
    _reward = wonder.Reward;
    _progress->Setup(stars, wonder.StarsPrice);
}

base::Async<> WonderMapView::PlayRestoration() {
    // Set before the burst starts, so that a later Show(true) cannot bring the ribbon back.
    _isRestored = true;
    engine::Tween::Play(*_ribbon, "burst").OnComplete(this, [this] { Show(false); });
    _restorationHolder->SetActive(true);
    engine::Tween::Wait(_outroTime).OnComplete(this, [this] { _restorationHolder->SetActive(false); });
    // The caller goes on at the reveal, while the holder is switched off by its own timer. By
    // default that is after 3 and 5 seconds.
    co_await base::Seconds(_revealTime);
}

}  // namespace Zelk
