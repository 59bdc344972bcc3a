/*
 * Draws the pages of a VIP order and turns its buttons into events, leaving the decisions to
 * whoever listens. ShowProduct comes first, since it fills the variants and stores the title that
 * OpenPage puts on the first page. OpenPage then switches between pages, and ShowSummary fills the
 * summary blocks from the order. OpenResultPage builds on OpenPage and adjusts what it has
 * written, and SetWorking locks the window while an order runs.
 */
#include "store/vip/VipProductsViewPresenter.h"

#include "core/text/TextUtility.h"

namespace Zelk {

// "vip/Summary": what is ordered, for whom, and where to.
class OrderSummary : public engine::Component {
public:
    DESCRIBED;

    void Show(const VipOrder& order, ILocalizationManager& texts) {
        std::string variant;
        // The first value gets the count and the later ones a plus: the texts "Blue" and "L" make
        // "1x Blue + L". Without axes the line stays empty.
        for (const auto& [axis, value] : order.variant)
            variant += (variant.empty() ? "1x " : " + ") + texts.getLocalizedText(value);
        _picture->sprite = engine::Asset<engine::Sprite>(order.PictureName());
        _productText->SetTextId(order.product->Title);
        _variantText->SetLiteral(variant);
        _deliveryNameText->SetLiteral(order.address.RecipientText());
        _deliveryAddressText->SetLiteral(order.address.AddressText(texts));
    }

private:
    base::Ref<engine::Image> _picture;
    base::Ref<LocalizedText> _productText;
    base::Ref<engine::Label> _variantText, _deliveryNameText, _deliveryAddressText;
};
DESCRIBE(OrderSummary, BASE(engine::Component), FIELD(_picture), FIELD(_productText), FIELD(_variantText),
         FIELD(_deliveryNameText), FIELD(_deliveryAddressText));

DESCRIBE(VipProductsViewPresenter, BASE(ModalsViewPresenter), FIELD(_screenTitle), FIELD(_description),
         FIELD(_nextText), FIELD(_resultPageText), FIELD(_prices), FIELD(_pictures), FIELD(_pages), FIELD(_summaries),
         FIELD(_variants), FIELD(_shipAddressFields), FIELD(_billingAddressFields), FIELD(_billingAddressToggle),
         FIELD(_nextButton), FIELD(_backButton), FIELD(_supportButton), FIELD(_loading), FIELD(_successResult),
         FIELD(_unsuccessResult), FIELD(_errorBubble));

void VipProductsViewPresenter::OnCreate() {
    ModalsViewPresenter::OnCreate();
    _nextButton->Clicked.Add(this, [this] { TriedToGoOn(); });
    _backButton->Clicked.Add(this, [this] { TriedToGoBack(); });
    _supportButton->Clicked.Add(this, [this] { SupportRequested(); });
    _billingAddressToggle->Switched.Add(this, [this](bool isOn) { _billingAddressFields->Owner().SetActive(isOn); });
}

void VipProductsViewPresenter::ShowPicture(const VipOrder& order) {
    for (const auto& picture : _pictures) picture->sprite = engine::Asset<engine::Sprite>(order.PictureName());
}

void VipProductsViewPresenter::ShowProduct(const VIPProductsConfg& product) {
    _productTitle = product.Title;
    product.LongDescription.empty() ? _description->ClearText() : _description->SetTextId(product.LongDescription);
    for (const auto& price : _prices) price->text = ToCurrency(product.Price);
    _variants->Init(product.ProductOptions);
    // Frees the buttons, which stay locked if a checkout was stopped before its reply.
    SetWorking(false);
    OpenPage(Page::ProductPage);
}

void VipProductsViewPresenter::OpenPage(Page page) {
    struct Texts {
        std::string title, button;
    };
    // One row for each Page, in its order, as the page is the index: ConfirmationPage, 2, takes
    // the third row. The table is built on each call because the first title depends on the
    // product.
    const Texts texts[] = {{_productTitle, "VIP_CHECKOUT"},
                           {"MONETIZR_SHIPPING_ADDRESS_TITLE", "VIP_CONTINUE"},
                           {"MONETIZR_SHIPPING_TYPE_TITLE", "VIP_CONTINUE"},
                           {"MONETIZR_CONFIRMATION_TITLE", "VIP_CLAIM"},
                           {"MONETIZR_RESULT_SUCCESS_TITLE", "VIP_DONE"}};
    _page = page;
    // A hint about missing fields belongs to the page being left.
    _errorBubble->HideSpeechBubble();
    for (size_t i = 0; i < _pages.size(); i++) _pages[i]->SetActive(i == size_t(page));
    _screenTitle->SetTextId(texts[size_t(page)].title);
    _nextText->SetTextId(texts[size_t(page)].button);
    _backButton->Owner().SetActive(page != Page::ProductPage && page != Page::ResultPage);
    if (page == Page::ShippingPage) _shipAddressFields->FocusFirstEmptyField();
}

void VipProductsViewPresenter::ShowSummary(const VipOrder& order) {
    for (const auto& summary : _summaries) summary->Show(order, *Localization);
}

void VipProductsViewPresenter::OpenResultPage(bool success) {
    _successResult->SetActive(success);
    _unsuccessResult->SetActive(!success);
    OpenPage(Page::ResultPage);
    // OpenPage writes the success title for this page, so the failure title has to come after it.
    if (!success) _screenTitle->SetTextId("VIP_RESULT_FAILURE_TITLE");
    const std::string name = Localization->getLocalizedText(_productTitle);
    _resultPageText->SetTextId("VIP_RESULT_SUCCESS", {std::string_view(name)});
}

void VipProductsViewPresenter::SetWorking(bool isWorking) {
    _loading->SetActive(isWorking);
    for (const auto& button : {_nextButton, _backButton, CloseButton}) button->interactable = !isWorking;
}

void VipProductsViewPresenter::OnCloseButton() {
    // The loading sign doubles as the flag of a running order, so a close request is dropped while
    // it shows.
    if (!_loading->Active()) ModalsViewPresenter::OnCloseButton();
}

bool VipProductsViewPresenter::LacksBillingAddress() const {
    // With the toggle off nothing can be lacking, whatever the hidden billing fields hold.
    return _billingAddressToggle->IsOn() && !_billingAddressFields->CreateShippingAddress().RequiredFieldsFilled();
}

void VipProductsViewPresenter::ShowMissingInfo() {
    // Takes down a bubble that is still up, so a repeated tap shows it anew.
    _errorBubble->HideSpeechBubble();
    _errorBubble->ShowSpeechBubble("MONETIZR_SPEECHBUBBLE_MISSING_SHIPPING_INFO", _nextButton->Owner());
}

}  // namespace Zelk
