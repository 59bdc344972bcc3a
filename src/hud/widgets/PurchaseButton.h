#pragma once

#include "engine/ui/Button.h"
#include "player/wallet/IWalletManager.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/views/ContextedUiBehaviour.h"
#include "ui/widgets/amounts/UIPriceComponent.h"

namespace Zelk {

// Buys something: it shows the price, marked if the player cannot pay it, or that he has one in his bag.
class PurchaseButton : public ContextedUiBehaviour {
public:
    DESCRIBED;

    void SetupPrice(const PriceDict& price);
    void SetupOwned(const std::string& sprite, int count);
    // The player has tapped it, and has too little.
    void Refuse();

    base::Event<> Clicked;

protected:
    void OnCreate() override;
    void InitWithContextInternal(IContext& context) override;

private:
    base::Ref<UIPriceComponent> _price;
    base::Ref<UICurrencyBaseComponent> _owned;
    base::Ref<IFloatingTextManager> _texts;
};

}  // namespace Zelk
