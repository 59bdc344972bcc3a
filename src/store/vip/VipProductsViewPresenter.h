/*
 * Declares the window of a VIP product, from its page to the result of the order. The controller
 * subscribes to the events, calls ShowProduct first, and reads the choices and addresses back
 * through the accessors. The view remembers the open page, but leaves it to the controller what
 * comes next.
 */
#pragma once

#include "store/vip/SelectionManagerBigScreen.h"
#include "store/vip/UiAddressFields.h"
#include "ui/modals/ModalsViewPresenter.h"
#include "ui/widgets/choices/Toggle.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class OrderSummary;

// A product's page, and the four of its checkout. One button leads on, another back.
class VipProductsViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // The numbers count: they index _pages and the table of titles, and going back subtracts one.
    // A new page needs its place in all of them.
    enum class Page { ProductPage, ShippingPage, ConfirmationPage, CheckoutUpdatePage, ResultPage };

    base::Event<> TriedToGoOn, TriedToGoBack, SupportRequested;

    void ShowProduct(const VIPProductsConfg& product);
    void ShowPicture(const VipOrder& order);
    void OpenPage(Page page);
    void ShowSummary(const VipOrder& order);
    void OpenResultPage(bool success);
    Page CurrentPage() const { return _page; }
    // While an order is on its way nothing reacts, and the window cannot be closed.
    void SetWorking(bool isWorking);
    // Points at the next button, for either address.
    void ShowMissingInfo();

    SelectionManagerBigScreen& Variants() const { return *_variants; }
    UiAddressFields& ShippingFields() const { return *_shipAddressFields; }
    bool LacksBillingAddress() const;

protected:
    void OnCreate() override;
    void OnCloseButton() override;

private:
    base::Ref<LocalizedText> _screenTitle, _description, _nextText, _resultPageText;
    std::vector<base::Ref<engine::Label>> _prices;
    std::vector<base::Ref<engine::Image>> _pictures;
    std::vector<base::Ref<engine::SceneObject>> _pages;  // in the order of Page
    std::vector<base::Ref<OrderSummary>> _summaries;
    base::Ref<SelectionManagerBigScreen> _variants;
    base::Ref<UiAddressFields> _shipAddressFields, _billingAddressFields;
    base::Ref<Toggle> _billingAddressToggle;
    base::Ref<engine::Button> _nextButton, _backButton, _supportButton;
    base::Ref<engine::SceneObject> _loading, _successResult, _unsuccessResult;
    base::Ref<GenericSpeechBubble> _errorBubble;

    // Id of a text, kept by ShowProduct for the first page's title and the result's text.
    std::string _productTitle;
    Page _page = Page::ProductPage;
};

}  // namespace Zelk
