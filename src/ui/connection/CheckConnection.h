#pragma once

#include "core/device/Connectivity.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

// False if there is none; the player is told then.
inline bool CheckConnection(const IContext& context) {
    if (!Connectivity::Reachable) context.Resolve<GenericModalFactory>()->ShowNoConnectionModal();
    return Connectivity::Reachable;
}

}  // namespace Zelk
