#pragma once

#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

// In its turn: offers VIP coins for a "hat" or a "tshirt", or asks the winner of a "portrait" for an address.
base::Async<ModalEnd> ShowPhysicalReward(IContext& context, std::string rewardUid);

}  // namespace Zelk
