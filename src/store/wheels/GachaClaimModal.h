#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "store/wheels/Prize.h"

namespace Zelk {

// Shows a prize that is paid already, and lets it fly to its counter. Done when the window has closed.
base::Async<> ShowGachaClaimModal(IContext& context, Prize prize, GachaType wheel);

const char* TransactionTagOf(GachaType wheel);

}  // namespace Zelk
