#pragma once

#include "engine/ui/Button.h"
#include "player/wallet/IWalletManager.h"
#include "ui/views/ContextedUiBehaviour.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

namespace Zelk {

// Buys something: it shows the price, marked if the player cannot pay it, or that he has one in his bag.
class PurchaseButton : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void SetupPrice(const PriceDict& price);
    void SetupOwned(const std::string& sprite, int count);
    // For a player who has too little: the store opens over the window, and the price is compared anew afterwards.
    base::Async<> OfferStore();

    base::Event<> Clicked;

protected:
    void OnCreate() override;
    void InitWithContextInternal(IContext& context) override;

private:
    base::Ref<UIPriceComponent> _price;
    base::Ref<UICurrencyBaseComponent> _owned;
    base::Ref<IContext> _services;
};

}  // namespace Zelk
