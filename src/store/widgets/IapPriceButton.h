#pragma once

#include "engine/ui/Button.h"
#include "ui/widgets/amounts/DiscountBadge.h"

namespace Zelk {

class IapManager;

// "store/PriceButton": what a product costs in money, with the badge of its discount and its former price struck out.
// It follows the store's answers by itself. Its owner listens to Clicked, and calls IapPurchaseProcessor.
class IapPriceButton : public ContextedUiBehaviour {
public:
    DESCRIBED;

    // `discount` takes the place of the row's SaleBadgeText.
    void SetProduct(std::string productUid, std::string discount = {});
    engine::Button& Button() const { return *GetComponent<engine::Button>(); }

    // The price times the multiplier; 0 unless the multiplier is above 1.
    static double FormerPrice(double price, double multiplier);

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    void Refresh();

    base::Ref<engine::Label> _price, _formerPrice;
    base::Ref<DiscountBadge> _discountBadge;  // may stand anywhere in the view that has this button
    base::Ref<IapManager> _manager;
    base::Ref<ILocalizationManager> _texts;
    std::string _productUid, _discount;
};

}  // namespace Zelk
