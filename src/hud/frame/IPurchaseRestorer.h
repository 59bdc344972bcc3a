#pragma once

#include "base/Async.h"

namespace Zelk {

// What the settings ask of the store.
class IPurchaseRestorer {
public:
    virtual ~IPurchaseRestorer() = default;
    // Whether there was anything new; nothing without an answer.
    virtual base::Async<std::optional<bool>> RestorePurchases() = 0;
};

}  // namespace Zelk
