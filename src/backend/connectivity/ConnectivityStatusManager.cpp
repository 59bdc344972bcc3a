/*
 * Keeps Connectivity::Reachable up to date by probing the server in an endless coroutine. Each
 * round sends a request if there is a network, judges the reply, then waits for the interval to
 * pass or the network to change. Pausing the application stops the loop, and resuming starts it
 * afresh with an immediate probe.
 */
#include "backend/connectivity/ConnectivityStatusManager.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "engine/app/Application.h"
#include "protocol/backend/Files.h"

namespace Zelk {

SERVICE(ConnectivityStatusManager);

namespace {

constexpr double ConnectivityCheckInterval = 3;  // seconds

void UpdateConnectivityStatus(bool isReachable) {
    // The new value is stored before the event is raised, so listeners that read Reachable already
    // see it. An unchanged value raises nothing.
    if (std::exchange(Connectivity::Reachable, isReachable) != isReachable) Connectivity::Changed.Guarded(isReachable);
}

}  // namespace

void ConnectivityStatusManager::InitializeByContext(IContext& context) {
    _transport = context.Resolve<ITransport>();
    engine::Application::Paused.Add(this, &ConnectivityStatusManager::OnApplicationPause);
    // A first guess, set without an event, which holds until the first probe is judged.
    Connectivity::Reachable = Network::IsOnline;
    StartMonitoring();
}

void ConnectivityStatusManager::OnApplicationPause(bool paused) {
    if (paused) {
        StopMonitoring();
    } else {
        StartMonitoring();
    }
}

void ConnectivityStatusManager::StartMonitoring() {
    // A loop that still runs is kept, so a second call does not start another beside it.
    if (_checking.IsDone()) _checking = PeriodicConnectivityCheck();
}

base::Async<> ConnectivityStatusManager::PeriodicConnectivityCheck() {
    while (true) {
        // Remembered from before the request: if the network changes while the reply is awaited,
        // the wait below ends at once and the next probe follows.
        const bool hasNetwork = Network::IsOnline;
        HttpReply reply;
        if (hasNetwork) {
            HttpRequest probe{.method = "HEAD", .path = ServerPaths::Probe};
            reply = co_await _transport->Send(std::move(probe));
        }
        // Without a network nothing was sent, and the reply is judged with its default values.
        Judge(reply);

        // A network that comes or goes is reason to look at once.
        const double next = base::Clock::RealTime() + ConnectivityCheckInterval;
        while (base::Clock::RealTime() < next && Network::IsOnline == hasNetwork) co_await base::NextFrame();
    }
}

// An answer is a connection, however long it took: a train has one, too.
void ConnectivityStatusManager::Judge(const HttpReply& reply) {
    const bool isReachable = reply.status == ServerPaths::ProbeStatus;
    const std::string address = _transport->Address();
    // Once, not every three seconds.
    if (!isReachable && Connectivity::Reachable && Network::IsOnline && !address.empty()) {
        base::LogWarning("{} at {}",
                         reply.status == 0 ? "No server answers" : "Something else than this game's server answers",
                         address);
    }
    // This has to come after the warning, which compares with the old value: of three failures
    // after a success, only the first is logged.
    UpdateConnectivityStatus(isReachable);
}

}  // namespace Zelk
