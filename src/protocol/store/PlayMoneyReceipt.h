#pragma once

#include "base/Hash.h"

namespace Zelk {

// The "purchaseToken" that the stand-in store gives an order, and by which the server knows that order and product
// belong together. It is a checksum and no signature: there is no money to protect.
inline std::string PlayMoneyToken(const std::string& orderId, const std::string& productId) {
    return base::Hash(orderId + "\n" + productId);
}

}  // namespace Zelk
