// The kinds of cards that need no other offer.
#include "hud/frame/HudDoors.h"
#include "hud/frame/WindowDoor.h"
#include "hud/social/AskTeam.h"
#include "store/promotions/banners/BannerView.h"
#include "store/promotions/views/IAPInfo.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// The card works without a promotion: the text asks teammates for lives or suggests finding a
// team, and the button goes to the Social window in both cases. Since the handler is replaced
// whole, the base's banner actions are not run.
class AskForLivesBannerView : public BannerView {
public:
    DESCRIBED;

protected:
    void OnSetup() override {
        _text->SetTextId(HasTeam(*_visit.services) ? "PROMO_ASK_BANNER" : "PROMO_FIND_TEAM_BANNER");
        _buttonText->SetTextId(AskTeamTextId(*_visit.services));
    }
    void ActionButtonHandler() override {
        LogBannerClickedAnalytics("ask_for_lives");
        // The closure copies the services and not the card, so it doesn't depend on what becomes
        // of the card while the window gives way.
        _visit.detour([services = _visit.services] { return EnterWindow(*services, ModalsType::Social); });
    }

private:
    base::Ref<LocalizedText> _text, _buttonText;
};
DESCRIBE(AskForLivesBannerView, BASE(BannerView), FIELD(_text), FIELD(_buttonText));

// Sells the product of the IAPInfo beside it.
class IAPBannerView : public BannerView {
public:
    DESCRIBED;

    // This is asked of the template, before Setup has filled _visit, so it must use the context it
    // is given.
    bool ShouldBeShown(IContext& context) const override {
        const auto store = context.Resolve<IapManager>();
        if (!store->Ready()) return false;
        // A missing product counts as an error only once the store is ready; before that the card
        // is left out without a word.
        if (store->GetPurchasableItemByConfigId(Info().StoreItemUid)) return true;
        base::LogError("The product of the banner {}: {} is not initialized", Name(), Info().StoreItemUid);
        return false;
    }

protected:
    void OnSetup() override { Info().Setup(*_visit.services); }
    void ActionButtonHandler() override {
        // The two flags come from the template, so one class serves products with and without a
        // reward screen or a claim step.
        DoBannerPurchase(Info().StoreItemUid,
                         {.ShowGenericRewardScreen = _showsRewardScreen, .SkipClaim = _skipClaimModal});
    }

private:
    IAPInfo& Info() const { return *GetComponent<IAPInfo>(); }

    bool _skipClaimModal = false;
    bool _showsRewardScreen = true;  // not for the life lifter, which has no goods to show
};
DESCRIBE(IAPBannerView, BASE(BannerView), FIELD(_skipClaimModal), FIELD(_showsRewardScreen));

// Leads to a tile of the store.
class DiscountSaleBanner : public BannerView {
public:
    DESCRIBED;
    bool ShouldBeShown(IContext& context) const override { return context.Resolve<IapManager>()->Ready(); }

protected:
    void ActionButtonHandler() override {
        // The uid is copied into the closure, which therefore still has it if the card is gone
        // when the store opens.
        _visit.detour([services = _visit.services, uid = _storeUidToFocus] {
            return VisitStore(*services, {.mode = ShowMode::Immediate, .itemUid = uid, .focusInstantly = true});
        });
    }

private:
    std::string _storeUidToFocus;
};
DESCRIBE(DiscountSaleBanner, BASE(BannerView), FIELD(_storeUidToFocus));

}  // namespace Zelk
