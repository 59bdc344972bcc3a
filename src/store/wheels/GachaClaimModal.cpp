/*
 * Presents a wheel's prize and, on a tap, starts the currency flights to the wallet.
 * ShowGachaClaimModal opens the window with the prize and the wheel, waits until it closes, and
 * only then announces a booster. The wheel chooses the title and the tag by which the wallet finds
 * the transactions to show.
 */
#include "store/wheels/GachaClaimModal.h"

#include "config/IConfig.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/wallet/IUIWalletManager.h"
#include "level/LevelMessages.h"
#include "player/wallet/TransactionTag.h"
#include "store/wheels/GachaManager.h"
#include "store/wheels/PrizeViews.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// Claim shows the transactions that carry this tag, so a spin has to be booked under the same one.
// Every wheel but FreeSpin gets the out-of-moves tag.
const char* TransactionTagOf(GachaType wheel) {
    return wheel == GachaType::FreeSpin ? TransactionTag::GachaSpin : TransactionTag::GachaSpin_OutOfMoves;
}

class GachaClaimModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _claimButton;
    base::Ref<engine::SceneObject> _holder;
    base::Ref<LocalizedText> _titleText, _giftName;
};
DESCRIBE(GachaClaimModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_claimButton), FIELD(_holder),
         FIELD(_titleText), FIELD(_giftName));

class GachaClaimModalController : public BaseModalsController<GachaClaimModalViewPresenter> {
public:
    void SetPrize(Prize prize, GachaType wheel) {
        _prize = std::move(prize);
        _wheel = wheel;
    }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        // Reset for each showing, so a window shown again can be claimed again.
        _isClaimed = false;
        ShowPrizeIn(*View()._holder, _prize, *_services->Resolve<IConfig>(), !IsNamedByAmount());
        View()._titleText->SetTextId(_wheel == GachaType::OutOfMoves ? "GACHA_CLAIM_MODAL_TITLE_OOM"
                                                                     : "GACHA_CLAIM_MODAL_TITLE");
        ShowGiftName();
        View()._claimButton->Clicked.Add(this, &GachaClaimModalController::Claim);
    }
    void PlayOpeningSound() override { AudioProxy::PlaySound("ClaimPopupAppearing"); }

private:
    bool IsNamedByAmount() const {
        // Regular and Premium prizes have their Value for a name: 50 is shown as "50", with no
        // text id.
        return _prize.Type == GachaPrizeType::Regular || _prize.Type == GachaPrizeType::Premium;
    }

    void ShowGiftName() {
        if (IsNamedByAmount()) return View()._giftName->SetRawText(std::to_string(_prize.Value));
        std::string name = _services->Resolve<GachaManager>()->GetPrizeNameLocalizedId(_prize);
        // Moves and Life take fixed ids, whatever the manager returned; without an id the label is
        // cleared.
        if (_prize.Type == GachaPrizeType::Moves) name = "GACHA_PRIZE_MOVES";
        if (_prize.Type == GachaPrizeType::Life) name = "GACHA_PRIZE_LIFE";
        name.empty() ? View()._giftName->ClearText() : View()._giftName->SetTextId(name);
    }

    void Claim() {
        // A second tap before the window has hidden would start the flights again.
        if (std::exchange(_isClaimed, true)) return;
        AudioProxy::PlaySound("CollectReward");
        const auto flights = _services->Resolve<IUIWalletManager>();
        // Set before the flights start, so that they leave from the prize's holder.
        flights->OverrideFlyingCurrencySourceTransform(_prize.CurrencyUid(), *View()._holder);
        LeadOn(flights->VisualizeAllTransactionsWithTag(TransactionTagOf(_wheel)));
        Hide();
    }

    Prize _prize;
    GachaType _wheel = GachaType::FreeSpin;
    bool _isClaimed = false;
};
MODAL(GachaClaim, GachaClaimModalController);

base::Async<> ShowGachaClaimModal(IContext& context, Prize prize, GachaType wheel) {
    // Held as a Ref because the window may outlast the dispatcher, which is checked after the
    // wait.
    const base::Ref messages = context.Resolve<MessageDispatcher>();
    const auto modals = context.Resolve<IModalsBuilder>();
    auto window = modals->Open<GachaClaimModalController>([prize, wheel](auto& modal) { modal.SetPrize(prize, wheel); },
                                                          {.mode = modals->ModeFromHere(), .tag = "Iap"});
    co_await window;
    if (messages && prize.Type == GachaPrizeType::Booster)
        messages->TriggerEvent(BoosterBoughtEvent{prize.TypeData, false});
}

}  // namespace Zelk
