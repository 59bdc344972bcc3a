/*
 * Waits frame by frame for a login, sends the question once, then watches for the reply until a
 * time limit runs out.
 */
#include "backend/links/AskAboutLink.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Clock.h"
#include "core/device/Connectivity.h"

namespace Zelk {

base::Async<std::optional<BCDeepLinkData>>
AskAboutLink(BrainCloudManager& backend, const Endpoint<BCConsumeLinkData, BCDeepLinkData>& question, std::string uid) {
    constexpr double longestWait = 20, longestWaitOffline = 1.5;  // other links wait behind this one
    const double start = base::Clock::RealTime();
    base::Async<BCDeepLinkData> reply;
    while (!reply || !reply.IsDone()) {
        const double waited = base::Clock::RealTime() - start;
        // Reachability is read anew each frame, and one clock covers both login and reply: if the
        // connection goes after 3 seconds, the limit falls to 1.5 and the wait ends at once.
        if (waited >= (Connectivity::Reachable ? longestWait : longestWaitOffline)) co_return std::nullopt;
        if (!reply && backend.IsAuthenticated()) {
            reply = backend.Send(question, uid);
            reply.Then([](const auto& ended) { ended.Error(); });  // the backend has logged it
        }
        co_await base::NextFrame();
    }
    if (!reply.Succeeded()) co_return std::nullopt;
    co_return reply.Take();
}

}  // namespace Zelk
