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

constexpr double ConnectivityCheckInterval = 3, ResponseDurationThreshold = 0.5;  // seconds
constexpr int MaxConsecutiveLongResponses = 2;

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
        const double sent = base::Clock::RealTime();
        HttpReply reply;
        if (hasNetwork) {
            HttpRequest probe{.method = "HEAD", .path = ServerPaths::Probe};
            reply = co_await _transport->Send(std::move(probe));
        }
        Judge(reply, base::Clock::RealTime() - sent);

        // A network that comes or goes is reason to look at once.
        const double next = base::Clock::RealTime() + ConnectivityCheckInterval;
        while (base::Clock::RealTime() < next && Network::IsOnline == hasNetwork) co_await base::NextFrame();
    }
}

void ConnectivityStatusManager::Judge(const HttpReply& reply, double seconds) {
    if (reply.status >= 400) {
        BDebug::LogError(LogCat::General,
                         "Failed to send Head Request to url: {} . Message: HTTP {}, Result: Protocol Error",
                         ServerPaths::Probe, reply.status);
    }
    const bool isAnswered = reply.status == ServerPaths::ProbeStatus;
    const bool isSlow = isAnswered && seconds > ResponseDurationThreshold;
    _consecutiveLongResponses = isSlow ? std::min(_consecutiveLongResponses + 1, MaxConsecutiveLongResponses) : 0;
    UpdateConnectivityStatus(isAnswered && _consecutiveLongResponses < MaxConsecutiveLongResponses);
}

}  // namespace Zelk
