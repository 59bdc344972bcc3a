/*
 * Both ways of registering first link the previous context through Begin, then initialise each
 * distinct queued service once. They differ in what a key held by both contexts means: an
 * exception, or a release of the service that is replaced.
 */
#include "core/context/RigwellContext.h"

namespace Zelk {

void RigwellContext::Begin(IContext* previous) {
    _released.clear();
    // Null if there is no previous context or it is no ContextBase.
    _previousContext = dynamic_cast<ContextBase*>(previous);
    OnRegisterContext();
}

void RigwellContext::RegisterContext(IContext* previous) {
    Begin(previous);
    for (auto& [key, service] : Replaced())
        throw base::BadCall(key.Text() + " already exists in an available context!");
    for (auto& service : Distinct(_services)) {
        if (service->initializable) service->initializable->InitializeByContext(*this);
    }
}

void RigwellContext::RegisterContextOverride(IContext* previous) {
    Begin(previous);
    for (auto& [key, service] : Replaced()) {
        if (service->releasable) service->releasable->ReleaseByContext(*this);
    }
    for (auto& service : Distinct(_services)) {
        if (!service->initializable) continue;
        service->initializable->ForceDefaultValues();
        service->initializable->InitializeByContext(*this);
    }
}

}  // namespace Zelk
