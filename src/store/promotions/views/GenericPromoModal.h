#pragma once

#include "store/promotions/Promotion.h"

namespace Zelk {

// Shows the promotion's own view in the modal that they all share, at once or in its turn as that view says. Done when
// it has closed or was dropped.
base::Async<> OpenPromotionModal(IContext& context, std::shared_ptr<Promotion> promotion);

}  // namespace Zelk
