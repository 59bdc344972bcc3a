/*
 * Declares the view of the lives window, which decides nothing itself: its caller passes in
 * prices, lives, times and offers, beginning with Setup.
 */
#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "hud/widgets/PurchaseButton.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

class LocalizedText;

class NoMoreLivesViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    void Setup(const PriceDict& livesPrice, int places, int difficulty);
    // The heart that comes next fills up as its time goes by.
    void ShowLives(int lives, int64_t secondsToNext, int64_t secondsForOne);
    void ShowOffers(bool canAskFriends, bool hasBanners, const char* askTextId);
    void RefreshAd(bool isAvailable);

    // This class adds no click handlers to these buttons, so whoever opens the window subscribes
    // to them.
    base::Ref<PurchaseButton> _buyButton;
    base::Ref<engine::Button> _adButton, _getGiftsButton;
    base::Ref<engine::SceneObject> _bannerContainer;

private:
    base::Ref<LocalizedText> _title, _askText;
    base::Ref<engine::Label> _time, _livesToFillText;
    base::Ref<engine::SceneObject> _hearts;
    engine::Asset<engine::Template> _heart;
    // Setup rebuilds this list, and ShowLives compares each index with the number of lives: below
    // it is full, equal to it is growing, above it is empty.
    std::vector<base::Ref<engine::Image>> _places;  // what grows in each
    base::Ref<engine::RectTransform> _mainPanelRoot;
    float _liftForBanners = 0;
};

}  // namespace Zelk
