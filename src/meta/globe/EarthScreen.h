#pragma once

#include "core/context/IContext.h"

namespace Zelk {

// At the first visit after a city has opened, the globe draws the route to it.
void ShowGlobe(IContext& context);

// While the globe shows: enter the city that has its focus.
struct LocationSelectedEvent {};

}  // namespace Zelk
