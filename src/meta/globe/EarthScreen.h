#pragma once

#include "core/context/IContext.h"

namespace Zelk {

// At the first visit after a city has opened, the globe draws the route to it.
void ShowGlobe(IContext& context);

// While the globe shows: leave it for the place where the player is.
struct LocationSelectedEvent {};

}  // namespace Zelk
