/*
 * Switches a button between two faces, a price and an owned count, of which each setup method
 * hides the other. The price compares itself with the wallet through a function handed over at
 * initialization. Presses go out through the component's own Clicked event, whichever face is
 * shown.
 */
#include "hud/widgets/PurchaseButton.h"

#include "hud/frame/HudDoors.h"

namespace Zelk {

DESCRIBE(PurchaseButton, BASE(ContextedUiBehaviour), FIELD(_price), FIELD(_owned));

void PurchaseButton::OnCreate() {
    ContextedUiBehaviour::OnCreate();
    GetComponent<engine::Button>()->Clicked.Add(this, [this] { Clicked(); });
}

void PurchaseButton::InitWithContextInternal(IContext& context) {
    _services = &context;
    // The function reads the balance when it is called, so a later Refresh of the price sees what
    // the store has added.
    _price->Init([wallet = context.Resolve<IWalletManager>()](const std::string& currency) {
        return wallet->Balance().GetCurrencyDelta(currency);
    });
}

void PurchaseButton::SetupPrice(const PriceDict& price) {
    // The price should have its balance function before it is set up.
    LazyInit();
    _owned->Owner().SetActive(false);
    _price->Owner().SetActive(true);
    _price->SetupPrice(price);
}

void PurchaseButton::SetupOwned(const std::string& sprite, int count) {
    _price->Owner().SetActive(false);
    _owned->Owner().SetActive(true);
    _owned->Setup(engine::Asset<engine::Sprite>(sprite), "×" + std::to_string(count));
}

base::Async<> PurchaseButton::OfferStore() {
    co_await DetourThroughStore(*_services);
    _price->Refresh();
}

}  // namespace Zelk
