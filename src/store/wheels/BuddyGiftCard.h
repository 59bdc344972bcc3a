#pragma once

#include "core/context/IContext.h"
#include "store/wheels/Prize.h"
#include "ui/modals/ModalRequest.h"

namespace Zelk {

// The winner of a gift card may share it as a link, which gives its product to the first friend who opens it. Done when
// he has sent or declined it.
base::Async<ModalEnd> OfferToSendGiftCard(IContext& context, Prize card);

}  // namespace Zelk
