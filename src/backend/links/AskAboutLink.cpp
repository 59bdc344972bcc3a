#include "backend/links/AskAboutLink.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Clock.h"

namespace Zelk {

base::Async<std::optional<BCDeepLinkData>>
AskAboutLink(BrainCloudManager& backend, const Endpoint<BCConsumeLinkData, BCDeepLinkData>& question, std::string uid) {
    constexpr double longestLogin = 20;
    const double end = base::Clock::RealTime() + longestLogin;
    while (!backend.IsAuthenticated()) {
        if (base::Clock::RealTime() >= end) co_return std::nullopt;
        co_await base::NextFrame();
    }
    try {
        const auto reply = backend.Send(question, uid);
        co_return co_await reply;
    } catch (const BackendError&) {
        co_return std::nullopt;
    }
}

}  // namespace Zelk
