#pragma once

#include "base/Async.h"

namespace Zelk {

// What the settings ask of the store.
class IPurchaseRestorer {
public:
    virtual ~IPurchaseRestorer() = default;
    virtual base::Async<bool> RestorePurchases() = 0;  // false if there was nothing new
};

}  // namespace Zelk
