#pragma once

#include "base/Async.h"
#include "protocol/backend/Links.h"

namespace Zelk {

class BrainCloudManager;

// A link often comes before the login, so this waits a while for one. Nothing if the backend has not answered.
base::Async<std::optional<BCDeepLinkData>>
AskAboutLink(BrainCloudManager& backend, const Endpoint<BCConsumeLinkData, BCDeepLinkData>& question, std::string uid);

}  // namespace Zelk
