#pragma once

#include "assets/bundles/PriorityLoader.h"
#include "base/Async.h"
#include "core/context/IContext.h"

namespace engine {
struct BundleInfo;
}

namespace Zelk {

class ITransport;
class NetworkMetricsManager;

// The download of one bundle, with all its attempts. It begins at once, and ends with this object.
class RemoteLoadHandler : public base::Object {
public:
    static constexpr int RequestTimeout = 60;  // seconds, for the network to come back and again for the request

    RemoteLoadHandler(IContext& game, PriorityLoader& loader, std::string name, LoadPriority priority, int retries);

    // Done when the bundle is installed. Fails with the reason of the last attempt.
    const base::Async<>& GetHandle() const { return _handle; }
    // Counts if it still waits for a place, and for later attempts.
    void Hurry(LoadPriority priority) { _priority = std::min(_priority, priority); }

    static std::string GetRemoteUrl(const engine::BundleInfo& bundle);

private:
    base::Async<> Run(int retries);
    base::Async<> Attempt(engine::BundleInfo bundle);
    base::Async<> WaitForConnectivity();

    base::Ref<ITransport> _transport;
    base::Ref<NetworkMetricsManager> _metrics;
    PriorityLoader& _loader;
    const std::string _name;
    LoadPriority _priority;
    base::Async<> _handle;
};

}  // namespace Zelk
