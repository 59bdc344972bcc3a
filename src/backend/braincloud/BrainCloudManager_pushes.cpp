/*
 * Brings the server's pushes to the game by asking for them again and again. EnableRTT gets a
 * starting point from the server and starts Poll, whose pushes Deliver turns into events;
 * DisableRTT ends it. _rttSwitches lets an EnableRTT under way notice that it has been called off.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "core/device/Connectivity.h"
#include "protocol/backend/Chat.h"
#include "protocol/backend/Pushes.h"

namespace Zelk {

namespace {

constexpr double pauseBetweenPolls = 0.5, longestPause = 8;

template <class Response>
void Raise(const BCPush& push, base::Event<const Response&>& event) {
    auto data = JsonConvertExtensions::TryDeserializeObject<decltype(Response::data)>(push.data.text, push.service);
    if (data) event.Guarded(Response{push.service, push.operation, std::move(*data)});
}

}  // namespace

base::Async<> BrainCloudManager::EnableRTT() {
    if (_isAuthenticated && IsRTTEnabled()) co_return;
    const int switches = _rttSwitches;
    const BCPollInput start = co_await Send(Backend::EnableRTT);
    if (switches != _rttSwitches) {
        throw BackendError(400, BrainCloudError::ErrorCodeRTTClosed,
                           "RTT Connection has been closed. Re-Enable RTT to re-establish connection");
    }
    if (!IsRTTEnabled()) _polling = Poll(start.received);
}

void BrainCloudManager::DisableRTT() {
    // Counted before the test, so that an EnableRTT still awaiting its answer sees it and starts
    // no polling.
    _rttSwitches++;
    if (!IsRTTEnabled()) return;
    _polling.Stop();
    Tell(Backend::DisableRTT);
}

// It outlasts a lost network or session, and then goes on where it was.
base::Async<> BrainCloudManager::Poll(int64_t received) {
    for (double pause = pauseBetweenPolls;;) {
        co_await base::RealSeconds(pause);
        // Failures in a row lengthen the wait from 0.5 to 1, 2, 4 and at last 8 seconds; a success
        // goes back to 0.5.
        const double longer = std::min(pause * 2, longestPause);
        pause = pauseBetweenPolls;
        if (!Connectivity::Reachable) continue;
        std::vector<BCPush> pushes;
        try {
            pushes = co_await Send(Backend::PollPushes, received);
        } catch (const BackendError&) {
            pause = longer;
            continue;
        }
        for (const BCPush& push : pushes) {
            // The next poll goes on from the last id noted here, also if Deliver passes over that
            // service.
            received = push.id;
            Deliver(push);
        }
    }
}

void BrainCloudManager::Deliver(const BCPush& push) {
    if (push.service == "chat") Raise(push, RTTChatCallbackReceived);
    if (push.service == "presence") Raise(push, RTTPresenceCallbackReceived);
}

}  // namespace Zelk
