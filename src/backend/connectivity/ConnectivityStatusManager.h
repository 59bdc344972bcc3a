#pragma once

#include "backend/transport/ITransport.h"
#include "core/context/IContext.h"

namespace Zelk {

// Asks the game's own server every three seconds whether it is there, while the game is in front, and tells the rest of
// the game through Connectivity. One probe that fails means offline.
class ConnectivityStatusManager : public base::Service, public IContextInitializable, public IContextReleasable {
public:
    void InitializeByContext(IContext& context) override;
    void ReleaseByContext(IContext&) override { StopMonitoring(); }

    void StartMonitoring();
    void StopMonitoring() { _checking.Stop(); }

private:
    base::Async<> PeriodicConnectivityCheck();
    void Judge(const HttpReply& reply);
    void OnApplicationPause(bool paused);

    base::Ref<ITransport> _transport;
    base::Async<> _checking;
};

}  // namespace Zelk
