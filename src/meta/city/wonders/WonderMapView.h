#pragma once

#include "engine/ui/Button.h"
#include "hud/widgets/InfoBubble.h"
#include "meta/city/wonders/Wonder.h"
#include "ui/effects/CurrencyImpactReceiver.h"

namespace Zelk {

class TierProgress;

// The ribbon on a wonder that collects stars: how far it is, and a gift that tells what it will bring.
class WonderMapView : public engine::Component {
public:
    DESCRIBED;

    void Setup(const Wonder& wonder, int stars);
    void Show(bool show) { _ribbon->SetActive(show && !_isRestored); }
    CurrencyImpactReceiver& StarsReceiver() const { return *_starsCurrencyImpactReceiver; }
    // Done when the wonder stands revealed; the rest of the show goes on.
    base::Async<> PlayRestoration();

private:
    void OnCreate() override;

    base::Ref<engine::SceneObject> _ribbon, _restorationHolder;
    base::Ref<engine::Button> _rewardButton;
    base::Ref<InfoBubble> _speechBubble;
    base::Ref<TierProgress> _progress;
    base::Ref<CurrencyImpactReceiver> _starsCurrencyImpactReceiver;
    float _revealTime = 3, _outroTime = 5;

    RewardDict _reward;
    bool _isRestored = false;
};

}  // namespace Zelk
