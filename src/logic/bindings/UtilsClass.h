#pragma once

namespace Zelk {

// The store has been switched to its long list, or back. Conditions of its items read that through "utils".
struct ShowExtendedStoreIapEvent {
    bool isExtended;
};

}  // namespace Zelk
