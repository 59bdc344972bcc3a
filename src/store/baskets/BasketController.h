#pragma once

#include "store/baskets/IAPBasket.h"
#include "ui/modals/ModalsController.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace Zelk {

class IAPBasketManager;
class IapPriceButton;
class LocalizedText;
class UIRewardComponent;

// What the store's tile and the window both show of a basket.
class BasketLook : public engine::Component {
public:
    DESCRIBED;
    void Show(const IAPBasket& basket, IContext& services);

private:
    base::Ref<LocalizedText> _title, _days, _saleRibbon;  // the ribbon is the parent of its text
    base::Ref<engine::Image> _picture;
    base::Ref<IapPriceButton> _price;
};

// One of two pages: the offer, or today's gift.
class BasketViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Event<> BuyClicked;

    void SetupInfo(const IAPBasket& basket);
    void SetupReward(const IAPBasket& basket, const RewardDict& gifts);

protected:
    void OnContextInitialized(IContext& context) override;

private:
    std::string TimeToNextDay(const IAPBasket& basket) const;

    base::Ref<BasketLook> _look;
    base::Ref<engine::SceneObject> _infoHolder, _rewardHolder, _basket;

    base::Ref<LocalizedText> _subTitle, _atOnce;
    base::Ref<UIRewardComponent> _rewardComponent;
    base::Ref<engine::SceneObject> _specialRewardHolder;
    base::Ref<engine::Button> _buyButton;

    base::Ref<LocalizedText> _daysNumberText, _nextGift;
    base::Ref<UIRewardComponent> _gifts;
    base::Ref<engine::Button> _collectButton;

    base::Ref<IContext> _services;
};

// IAPBasketManager opens it.
class BasketController : public BaseModalsController<BasketViewPresenter> {
public:
    void SetupInfo(const IAPBasket& basket, base::Delegate<> onBuy);
    void SetupReward(const IAPBasket& basket, RewardDict gifts);  // which are paid already

    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override { _iapBuyCallback = nullptr; }

private:
    void OnBuy();

    std::optional<IAPBasket> _basket;
    std::optional<RewardDict> _gifts;  // none: the offer
    base::Delegate<> _iapBuyCallback;
    base::Ref<IAPBasketManager> _baskets;
};

}  // namespace Zelk
