#pragma once

namespace Zelk {

// Whether the last check reached the network. Whoever checks keeps it up to date; the rest of the game reads it.
struct Connectivity {
    static inline bool Reachable = true;
};

}  // namespace Zelk
