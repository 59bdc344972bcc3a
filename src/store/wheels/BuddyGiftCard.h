#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"

namespace Zelk {

// The winner of a gift card may share it as a link, which gives its product to the first friend who opens it. Shows the
// next one that the GachaManager keeps, and then the coins that it has paid its winner.
base::Async<> OfferToSendGiftCard(IContext& context);

}  // namespace Zelk
