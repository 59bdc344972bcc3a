// The cards that lead to the store's other offers: the wheel, a basket, the treasure trail.
#include "store/baskets/IAPBasketManager.h"
#include "store/promotions/banners/BannerView.h"
#include "store/promotions/views/IAPInfo.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "store/treasure/EndlessTreasureLooks.h"
#include "store/treasure/EndlessTreasureManager.h"
#include "store/wheels/GachaBanner.h"
#include "store/wheels/OutOfMovesGacha.h"
#include "store/widgets/MarketItemFactory.h"

namespace Zelk {

// The GachaBanner beside it shows the wheel and opens it.
class OutOfMovesGachaBannerView : public BannerView {
public:
    DESCRIBED;
    bool ShouldBeShown(IContext& context) const override { return IsOutOfMovesWheelOpen(context); }

protected:
    // The wheel gets the detour itself and opens on its own, which is why the handler below does
    // no more than log the click. The level's uid is filled in for out-of-moves visits and empty
    // for out-of-lives ones.
    void OnSetup() override { GetComponent<GachaBanner>()->Setup(_visit.levelUid, _visit.detour); }
    void ActionButtonHandler() override { LogBannerClickedAnalytics("out_of_moves_gacha"); }
};
DESCRIBE(OutOfMovesGachaBannerView, BASE(BannerView));

// Sells a basket whose product is named by the basket's own config, so the template has to give
// the basket's uid and not the product's.
class BasketBannerView : public BannerView {
public:
    DESCRIBED;

    // Never while it runs: a second purchase would throw away the days that are left.
    bool ShouldBeShown(IContext& context) const override {
        // An unknown basket gives an empty optional and hides the card; it must be tested before
        // its state is read.
        const auto basket = context.Resolve<IAPBasketManager>()->GetBasket(_basketUid);
        return context.Resolve<IapManager>()->Ready() && basket && basket->State() == BasketState::NotPurchased;
    }

protected:
    void OnSetup() override {
        const auto baskets = _visit.services->Resolve<IAPBasketManager>();
        // value() throws on an empty optional. It relies on ShouldBeShown, which found this basket
        // just before the card was made.
        const IAPBasket basket = baskets->GetBasket(_basketUid).value();
        // The uid has to be in place before Setup, which looks the product up by it.
        Info().StoreItemUid = basket.Config->MarketItemUid;
        Info().Setup(*_visit.services);
        _coinsTotalNumberText->text =
            AmountText("regular", baskets->CoinsInAll(basket), *_visit.services->Resolve<ILocalizationManager>());
    }
    void ActionButtonHandler() override {
        const auto baskets = _visit.services->Resolve<IAPBasketManager>();
        // The basket's own condition is passed in, so DoBannerPurchase doesn't replace it with
        // that of a promotion. The basket's success view takes the place of the generic reward
        // screen.
        DoBannerPurchase(Info().StoreItemUid, {.IsOffered = baskets->WhileOnSale(_basketUid),
                                               .ShowGenericRewardScreen = false,
                                               .PurchaseSuccessViewPrefab = IAPBasketManager::PurchaseSuccessView});
    }

private:
    IAPInfo& Info() const { return *GetComponent<IAPInfo>(); }

    std::string _basketUid;
    base::Ref<engine::Label> _coinsTotalNumberText;
};
DESCRIBE(BasketBannerView, BASE(BannerView), FIELD(_basketUid), FIELD(_coinsTotalNumberText));

// Sells the next step of a trail, if that costs money.
class EndlessTreasureBanner : public BannerView {
public:
    DESCRIBED;

    // A step without a product has nothing to buy, so the card stays away until the trail reaches
    // one that has.
    bool ShouldBeShown(IContext& context) const override {
        const auto step = NextStep(context);
        return context.Resolve<IapManager>()->Ready() && step && !step->StoreItemUid.empty();
    }

protected:
    void OnSetup() override {
        // The step is kept as it was at set-up, so the card sells what it shows even if the trail
        // has moved on; WhileNext gets the same step to tie the offer to it. As ShouldBeShown has
        // just found a step, value() has one to return.
        _step = NextStep(*_visit.services).value();
        auto& info = *GetComponent<IAPInfo>();
        info.StoreItemUid = _step.StoreItemUid;
        info.Setup(*_visit.services);
        // A step without a chest leaves the image as the template has it.
        if (HasChest()) _visualTypeImage->sprite = Chest().Sprite;
    }
    void ActionButtonHandler() override {
        // The chest decides how the goods are presented: with one, the generic reward screen
        // appears with the open chest as its icon and without animation; with none, that screen is
        // left out.
        IapPurchaseParams params{.IsOffered = _visit.services->Resolve<EndlessTreasureManager>()->WhileNext(_step),
                                 .ShowGenericRewardScreen = HasChest()};
        if (HasChest()) params.RewardViewOverride = {.Icon = Chest().OpenSprite, .IgnoreAnimation = true};
        DoBannerPurchase(_step.StoreItemUid, params);
    }

private:
    std::optional<EndlessTreasure> NextStep(IContext& context) const {
        return context.Resolve<EndlessTreasureManager>()->GetCurrentEndlessTreasureItem(_endlessTreasureUid);
    }
    bool HasChest() const { return _step.VisualType != VisualType::None; }
    // Ask for it only after HasChest, as both callers do, because VisualType::None stands for no
    // chest.
    TreasureChest Chest() const {
        return EndlessTreasureVisualConfig::InUse(*_visit.services).ChestOf(_step.VisualType);
    }

    std::string _endlessTreasureUid = "default";
    base::Ref<engine::Image> _visualTypeImage;
    EndlessTreasure _step;
};
DESCRIBE(EndlessTreasureBanner, BASE(BannerView), FIELD(_endlessTreasureUid), FIELD(_visualTypeImage));

}  // namespace Zelk
