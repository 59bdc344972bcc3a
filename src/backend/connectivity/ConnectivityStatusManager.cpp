#include "backend/connectivity/ConnectivityStatusManager.h"

#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/app/Application.h"
#include "protocol/backend/Files.h"

namespace Zelk {

SERVICE(ConnectivityStatusManager);

namespace {

constexpr double ConnectivityCheckInterval = 3;  // seconds

void UpdateConnectivityStatus(bool isReachable) {
    if (std::exchange(Connectivity::Reachable, isReachable) != isReachable) Connectivity::Changed.Guarded(isReachable);
}

}  // namespace

void ConnectivityStatusManager::InitializeByContext(IContext& context) {
    _transport = context.Resolve<ITransport>();
    engine::Application::Paused.Add(this, &ConnectivityStatusManager::OnApplicationPause);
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
    if (_checking.IsDone()) _checking = PeriodicConnectivityCheck();
}

base::Async<> ConnectivityStatusManager::PeriodicConnectivityCheck() {
    while (true) {
        const bool hasNetwork = Network::IsOnline;
        HttpReply reply;
        if (hasNetwork) {
            HttpRequest probe{.method = "HEAD", .path = ServerPaths::Probe};
            reply = co_await _transport->Send(std::move(probe));
        }
        Judge(reply);

        // A network that comes or goes is reason to look at once.
        const double next = base::Clock::RealTime() + ConnectivityCheckInterval;
        while (base::Clock::RealTime() < next && Network::IsOnline == hasNetwork) co_await base::NextFrame();
    }
}

// An answer is a connection, however long it took: a train has one, too.
void ConnectivityStatusManager::Judge(const HttpReply& reply) {
    if (reply.status >= 400) {
        BDebug::LogError(LogCat::General,
                         "Failed to send Head Request to url: {} . Message: HTTP {}, Result: Protocol Error",
                         ServerPaths::Probe, reply.status);
    }
    UpdateConnectivityStatus(reply.status == ServerPaths::ProbeStatus);
}

}  // namespace Zelk
