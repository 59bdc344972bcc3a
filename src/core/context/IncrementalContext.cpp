/*
 * Registers the queued services, then initialises each new object once, in queue order.
 */
#include "core/context/IncrementalContext.h"

namespace Zelk {

void IncrementalContext::RegisterContext() {
    _released.clear();
    // Taken before OnRegisterContext, which empties the queue.
    auto batch = Distinct(_waiting);
    for (auto& [key, known] : _services) {
        // An object already initialised under a registered key is not initialised again.
        for (auto& service : batch) service->initialized |= known->initialized && known->identity == service->identity;
    }
    OnRegisterContext();
    for (auto& service : batch) {
        if (service->initialized || !service->initializable) continue;
        service->initializable->InitializeByContext(*this);
        service->initialized = true;
    }
}

}  // namespace Zelk
