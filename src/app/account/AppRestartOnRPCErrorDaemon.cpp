/*
 * Waits for the network after a connection error of either RPC service, then restarts the game.
 * The error only starts the updates by frame; the decision falls in OnUpdate.
 */
#include "app/account/AppRestartOnRPCErrorDaemon.h"

#include "backend/forms/RPCService.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "core/device/Connectivity.h"

namespace Zelk {

namespace {

constexpr float checkDuration = 3;

}  // namespace

AppRestartOnRPCErrorDaemon::AppRestartOnRPCErrorDaemon(IContext& context)
    : _restartable(context.Resolve<IRestartable>()) {
    context.Resolve<RpcComm>()->OnConnectionErrorDetails.Add(this, &AppRestartOnRPCErrorDaemon::OnError);
    context.Resolve<RPCService>()->OnConnectionErrorDetails.Add(this, &AppRestartOnRPCErrorDaemon::OnError);
}

void AppRestartOnRPCErrorDaemon::OnError(const std::string&) {
    base::Frame::Update.Add(this, &AppRestartOnRPCErrorDaemon::OnUpdate);
}

void AppRestartOnRPCErrorDaemon::OnUpdate() {
    // The timer starts at -5, so after a single error the first look comes after about 8 seconds
    // of real time, and further ones every 3 while the network is away.
    _timer += base::Clock::RealDelta();
    if (_timer < checkDuration) return;
    _timer = 0;
    if (Connectivity::Reachable) _restartable->Restart();
}

}  // namespace Zelk
