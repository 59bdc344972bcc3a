/*
 * Leads a player through buying one product for VIP coins. The view reports taps as events, and
 * GoOn picks the step, so the open page and a running checkout decide what a tap does. The variant
 * is copied into the order on each change, the address when its page is left, and the finished
 * order goes to the VipProductsManager.
 */
#include "store/vip/VipProductsModal.h"

#include "services/IExternalLinksOpener.h"
#include "store/vip/VipProductsViewPresenter.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

// Gathers an order page by page, and places it.
class VipProductsController : public BaseModalsController<VipProductsViewPresenter> {
public:
    // Replaces the whole order, so a variant and an address left from an earlier showing go with
    // it.
    void SetProduct(std::shared_ptr<const VIPProductsConfg> product) { _order = {std::move(product)}; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        if (!_order.product) return;
        View().TriedToGoOn.Add(this, &VipProductsController::GoOn);
        View().TriedToGoBack.Add(this, &VipProductsController::GoBack);
        View().SupportRequested.Add(this, &VipProductsController::OpenSupport);
        View().Variants().VariantChanged.Add(this, &VipProductsController::TakeVariant);
        View().ShowProduct(*_order.product);
        // ShowProduct has set up the choices by now, so the order and its picture start from them
        // without waiting for a change.
        TakeVariant();
    }
    // Only a change of screens gets here during a checkout. The order goes on without its window.
    void OnHide() override { _checkout.Stop(); }

private:
    using Page = VipProductsViewPresenter::Page;

    void GoOn() {
        if (!_checkout.IsDone()) return;
        switch (View().CurrentPage()) {
        case Page::ProductPage:
            return StartCheckout();
        case Page::ShippingPage:
            return ConfirmShipping();
        case Page::ConfirmationPage:
            return View().LacksBillingAddress() ? View().ShowMissingInfo() : View().OpenPage(Page::CheckoutUpdatePage);
        case Page::CheckoutUpdatePage:
            _checkout = ConfirmCheckout();
            return;
        case Page::ResultPage:
            return Hide();
        }
    }
    void GoBack() {
        const Page page = View().CurrentPage();
        // Relies on the order of Page: from CheckoutUpdatePage, 3, it opens ConfirmationPage, 2.
        // OpenPage hides the back button on the result page.
        if (_checkout.IsDone() && page != Page::ProductPage) View().OpenPage(Page(int(page) - 1));
    }

    void TakeVariant() {
        _order.variant = View().Variants().GetVariant();
        View().ShowPicture(_order);
    }

    void StartCheckout() {
        // With the list of choices open, the first tap only closes it, and the next one goes on.
        if (View().Variants().IsOpen()) return View().Variants().HideSelection();
        View().OpenPage(Page::ShippingPage);
    }

    void ConfirmShipping() {
        _order.address = View().ShippingFields().CreateShippingAddress();
        if (!_order.address.RequiredFieldsFilled()) return View().ShowMissingInfo();
        View().ShowSummary(_order);
        View().OpenPage(Page::ConfirmationPage);
    }

    base::Async<> ConfirmCheckout() {
        View().SetWorking(true);
        auto order = _services->Resolve<VipProductsManager>()->Order(_order);
        // The order itself runs in the manager. If OnHide stops the wait here, MarkTold is not
        // reached, so the order is not marked as told to the player.
        const bool isAccepted = co_await order;
        View().SetWorking(false);
        View().OpenResultPage(isAccepted);
        _services->Resolve<VipProductsManager>()->MarkTold(_order.product->Uid);
        if (isAccepted) AudioProxy::PlaySound("EntityStatusModal_Congratulations");
    }

    void OpenSupport() { _services->Resolve<IExternalLinksOpener>()->Open(OwnPage::Support); }

    VipOrder _order;
    base::Async<> _checkout;
};
MODAL(VipProductsModal, VipProductsController);

base::Async<ModalEnd> ShowVipProductsModal(IContext& context, std::shared_ptr<const VIPProductsConfg> product) {
    const auto modals = context.Resolve<IModalsBuilder>();
    return modals->Open<VipProductsController>([product](auto& modal) { modal.SetProduct(product); },
                                               {.mode = modals->ModeFromHere()});
}

}  // namespace Zelk
