#pragma once

#include "core/context/ContextBase.h"

namespace Zelk {

// The context of the whole game, which grows batch by batch while the game starts. A service is initialised once,
// however often it is queued.
class IncrementalContext : public ContextBase {
public:
    // Registers and initialises what is queued.
    void RegisterContext();
};

}  // namespace Zelk
