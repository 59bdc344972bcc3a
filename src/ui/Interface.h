#pragma once

#include "core/context/ContextBase.h"

namespace Zelk {

// Puts the canvases for screens, curtains and modals into the scene, and queues their managers for the next
// registration. The first thing that the game does once it has assets.
struct Interface {
    static void AddTo(ContextBase& context);
};

}  // namespace Zelk
