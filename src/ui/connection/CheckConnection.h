#pragma once

#include "core/device/Connectivity.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

// False if there is none; the player is told then.
inline bool CheckConnection(const IContext& context) {
    if (!Connectivity::Reachable) context.Resolve<GenericModalFactory>()->ShowNoConnectionModal();
    return Connectivity::Reachable;
}

// The id of a floating text for whoever has got no answer from a server.
inline std::string WhyUnanswered() {
    return Connectivity::Reachable ? FailureTexts().textId : "OFFLINE_CONNECTION_PROBLEM";
}

}  // namespace Zelk
