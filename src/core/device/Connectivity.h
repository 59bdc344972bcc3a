#pragma once

#include "base/Event.h"

namespace Zelk {

// Whether the last check reached the servers. ConnectivityStatusManager keeps it up to date; the rest of the game reads
// it. A test that plays the whole game sets Network::IsOnline instead.
struct Connectivity {
    static inline bool Reachable = true;
    static inline base::Event<bool> Changed;
};

}  // namespace Zelk
