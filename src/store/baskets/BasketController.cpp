/*
 * Shows a basket in a modal window with two pages, the offer and today's gift. SetupInfo or
 * SetupReward has to be called on the controller first; it keeps a copy of the basket, and OnShow
 * then picks the page by whether gifts were given. A tap on the price goes from the button through
 * the view's BuyClicked to OnBuy, which runs the callback and closes the window. The purchase
 * itself is left to whoever gave that callback.
 */
#include "store/baskets/BasketController.h"

#include "core/text/TextUtility.h"
#include "core/time/TimeText.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Image.h"
#include "store/baskets/IAPBasketManager.h"
#include "store/purchases/IapManager.h"
#include "store/widgets/IapPriceButton.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/amounts/UIRewardComponent.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

DESCRIBE(BasketLook, BASE(engine::Component), FIELD(_title), FIELD(_days), FIELD(_saleRibbon), FIELD(_picture),
         FIELD(_price));
DESCRIBE(BasketViewPresenter, BASE(ModalsViewPresenter), FIELD(_look), FIELD(_infoHolder), FIELD(_rewardHolder),
         FIELD(_basket), FIELD(_subTitle), FIELD(_atOnce), FIELD(_rewardComponent), FIELD(_specialRewardHolder),
         FIELD(_buyButton), FIELD(_daysNumberText), FIELD(_gifts), FIELD(_nextGift), FIELD(_collectButton));
MODAL(Basket, BasketController);

void BasketLook::Show(const IAPBasket& basket, IContext& services) {
    _title->SetTextId(basket.Config->Title);
    _days->FormatSetArgs({basket.GiftDays()});
    _picture->sprite = engine::Asset<engine::Sprite>(basket.Config->Thumbnail);
    _price->SetProduct(basket.Config->MarketItemUid);

    // A discount has its badge on the price, and needs no ribbon besides.
    const auto product = services.Resolve<IapManager>()->GetIapConfig(basket.Config->MarketItemUid);
    // An unknown product is null, and hasRibbon is then false, which also keeps the last line from
    // reading it.
    const bool hasRibbon = product && product->SaleBadgeText.empty() && !product->DiscountOfId.empty();
    _saleRibbon->Owner().Parent()->SetActive(hasRibbon);
    if (hasRibbon) _saleRibbon->SetTextId(product->DiscountOfId);
}

// --- The window ---

// It turns at midnight UTC, which is an evening in America.
std::string BasketViewPresenter::TimeToNextDay(const IAPBasket& basket) const {
    // The cast cuts the fraction before 59 seconds are added: 61.5 seconds left are handed over as
    // 120.
    return SpanText(int64_t(basket.GetRemainingTimeToDayRefresh()) + 59, *Localization);
}

void BasketViewPresenter::OnContextInitialized(IContext& context) {
    _services = &context;
    _buyButton->Clicked.Add(this, [this] { BuyClicked(); });
    _collectButton->Clicked.Add(this, &BasketViewPresenter::HideFromCloseButton);
}

void BasketViewPresenter::SetupInfo(const IAPBasket& basket) {
    _rewardHolder->SetActive(false);
    _infoHolder->SetActive(true);
    _look->Show(basket, *_services);
    _subTitle->SetTextId(basket.Config->Subtitle, {TimeToNextDay(basket)});
    _rewardComponent->SetupReward(basket.Reward());
    _specialRewardHolder->SetActive(!basket.RandomizedReward().empty());

    const int64_t coins = _services->Resolve<IAPBasketManager>()->CoinsAtOnce(basket);
    // CoinsAtOnce gives 0 for an unknown product as well as for one that pays no coins, and the
    // line is hidden then.
    _atOnce->Owner().SetActive(coins > 0);
    _atOnce->FormatSetArgs({ToCurrency(coins)});
}

void BasketViewPresenter::SetupReward(const IAPBasket& basket, const RewardDict& gifts) {
    _infoHolder->SetActive(false);
    _rewardHolder->SetActive(true);
    _look->Show(basket, *_services);
    _daysNumberText->FormatSetArgs({basket.GetNumberOfPassedDays(), basket.GiftDays()});
    // On the last gift day no days remain, so no next gift is announced.
    _nextGift->Owner().SetActive(basket.GetRemainingNumberOfDays() > 0);
    _nextGift->FormatSetArgs({TimeToNextDay(basket)});
    _gifts->SetupReward(gifts);
    engine::Tween::Play(*_basket, "drop");
    AudioProxy::PlaySound("GiftboxFallingAndOpenning");
}

void BasketController::Init(IContext& context) {
    ModalsController::Init(context);
    _baskets = context.Resolve<IAPBasketManager>();
    // An earlier payment has arrived while the offer is on display.
    _baskets->Refreshed.Add(this, [this] {
        // The gift page is left open, since its basket has been bought and would fail the test for
        // being on sale at the next refresh.
        if (IsVisible() && _basket && !_gifts && !_baskets->WhileOnSale(_basket->Uid())()) Hide();
    });
}

void BasketController::SetupInfo(const IAPBasket& basket, base::Delegate<> onBuy) {
    _basket = basket;
    // OnShow chooses the page by _gifts, so a set left from SetupReward would bring up the gift
    // page instead of the offer.
    _gifts.reset();
    _iapBuyCallback = std::move(onBuy);
}

void BasketController::SetupReward(const IAPBasket& basket, RewardDict gifts) {
    _basket = basket;
    _gifts = std::move(gifts);
}

void BasketController::OnShow() {
    ModalsController::OnShow();
    if (!_basket) return Hide();
    View().BuyClicked.Add(this, &BasketController::OnBuy);
    _gifts ? View().SetupReward(*_basket, *_gifts) : View().SetupInfo(*_basket);
}

void BasketController::OnBuy() {
    // The callback has to run before Hide, because OnHide clears it.
    _iapBuyCallback();
    Hide();
}

}  // namespace Zelk
