/*
 * Shows the player a bought thing with its picture, name and goods. A click on the button has the
 * wallet visualize the transactions tagged IAP and closes the modal. The thing has to be set
 * before the modal shows, because OnShow reads it; ShowClaimModal does so in the callback that it
 * hands to the builder.
 */
#include "store/purchases/IAPClaimModal.h"

#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "store/widgets/PackContents.h"
#include "store/widgets/ProductPicture.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class IAPClaimModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _claimButton;
    base::Ref<LocalizedText> _name;
    base::Ref<ProductPicture> _picture;
    base::Ref<PackContents> _goods;
};
DESCRIBE(IAPClaimModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_claimButton), FIELD(_name), FIELD(_picture),
         FIELD(_goods));

class IAPClaimModalController : public BaseModalsController<IAPClaimModalViewPresenter> {
public:
    void SetThing(BoughtThing thing) { _thing = std::move(thing); }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        // Cleared at each showing, or a controller that is shown again would ignore its button.
        _isClaimed = false;
        View()._picture->Show(_thing.icon, _thing.iconPrefab);
        View()._name->SetTextId(_thing.name);
        View()._goods->Show(_thing.goods);
        View()._claimButton->Clicked.Add(this, &IAPClaimModalController::Claim);
    }
    void PlayOpeningSound() override { AudioProxy::PlaySound("ClaimPopupAppearing"); }

private:
    void Claim() {
        // exchange gives back the old value: the first click gets false and goes on, a second gets
        // true and leaves, so the sound and the visualization run once per showing.
        if (std::exchange(_isClaimed, true)) return;
        AudioProxy::PlaySound("CollectReward");
        _services->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::IAP);
        Hide();
    }

    BoughtThing _thing;
    bool _isClaimed = false;
};
MODAL(IAPClaimModal, IAPClaimModalController);

base::Async<ModalEnd> ShowClaimModal(IContext& context, BoughtThing thing, ShowMode mode, bool mustBeSeen) {
    return context.Resolve<IModalsBuilder>()->Open<IAPClaimModalController>(
        [thing](auto& modal) { modal.SetThing(thing); }, {.mode = mode, .tag = "Iap", .mustBeSeen = mustBeSeen});
}

}  // namespace Zelk
