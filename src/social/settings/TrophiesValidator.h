#pragma once
#include "core/context/IContext.h"

namespace Zelk {

// Counts the profile's trophies anew, one for each stage of a level outside the side maps. Without `force` only for a
// profile that has none.
void ValidateTrophies(IContext& context, bool force);

}  // namespace Zelk
