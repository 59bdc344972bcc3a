#pragma once

#include "engine/ui/Image.h"
#include "hud/widgets/PurchaseButton.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

class LocalizedText;

class NoMoreLivesViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    void Setup(const PriceDict& livesPrice, int livesToFill, int difficulty);
    // The heart that comes next fills up as its time goes by.
    void ShowLives(int lives, int64_t secondsToNext, int64_t secondsForOne);
    void ShowOffers(bool canAskFriends, bool hasBanners);
    void RefreshAd(bool isAvailable);

    base::Ref<PurchaseButton> _buyButton;
    base::Ref<engine::Button> _adButton, _getGiftsButton;
    base::Ref<engine::SceneObject> _bannerContainer;

private:
    base::Ref<LocalizedText> _title;
    base::Ref<engine::Label> _time, _livesToFillText;
    std::vector<base::Ref<engine::Image>> _hearts;
    base::Ref<engine::RectTransform> _mainPanelRoot;
    float _liftForBanners = 0;
};

}  // namespace Zelk
