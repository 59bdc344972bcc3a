#pragma once

#include "engine/motion/Animator.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// "widgets/DiscountBadge": "30% off" on something in the store.
class DiscountBadge : public engine::Component {
public:
    DESCRIBED;
    static constexpr const char* DiscountLocalizationId = "DISCOUNT_PERCENTAGE_OFF";

    // `title` is the id of another text with a place for the discount. Without a discount the badge is hidden.
    void SetDiscount(const std::string& discount, const std::string& title = {}, bool animate = true);

private:
    base::Ref<engine::Animator> _animator;
    base::Ref<LocalizedText> _discountText;
};

}  // namespace Zelk
