#pragma once

#include "base/Enum.h"

namespace Zelk {

// Whose servers the game talks to.
ENUM(EnvType, Dev = 0, Staging = 1, Prod = 2);

// What a build has for developers. Players get neither: only mossgate-debug has them, which ./play --debug builds.
struct BuildFlags {
    bool ZelkLog = false;    // the console
    bool ZelkDebug = false;  // the panels, and a choice of servers
};

}  // namespace Zelk
