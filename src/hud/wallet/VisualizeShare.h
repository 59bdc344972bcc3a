#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "player/wallet/Transaction.h"

namespace Zelk {

// Lets only so much of what waits under that tag fly, because other rewards of that origin may wait for their own show.
base::Async<> VisualizeShareOfTag(IContext& context, const std::string& tag, const CurrencyDictionary& share);

}  // namespace Zelk
