#include "store/baskets/IAPBasketManager.h"
#include "store/promotions/PromotionHudView.h"

namespace Zelk {

// The icon of a basket on offer: its own picture, and for how many days it pays.
class BasketPromotionHudView : public PromotionHudView {
public:
    DESCRIBED;

    void Refresh() override {
        PromotionHudView::Refresh();
        const auto basket = _context->Resolve<IAPBasketManager>()->GetBasket(_basketUid);
        if (!basket) return;
        SetIcon(engine::Asset<engine::Sprite>(basket->Config->Thumbnail));
        SetNumber(fmt::format("x{}", basket->GiftDays()));
    }

private:
    std::string _basketUid;
};
DESCRIBE(BasketPromotionHudView, BASE(PromotionHudView), FIELD(_basketUid));

}  // namespace Zelk
