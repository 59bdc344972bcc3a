/*
 * Holds services in two maps: Queue fills the waiting one, OnRegisterContext moves its entries
 * into the registered one, and lookups read only that. A lookup tries this context and then those
 * behind it, or with _previousWins the previous one first. ReleaseContext tells the services and
 * moves them to _released, which keeps the owned ones alive a while longer.
 */
#include "core/context/ContextBase.h"

#include "core/log/ClassName.h"

namespace Zelk {

void IContext::ThrowMissing(const ServiceKey& key) { throw base::NotFound("Can't find resolver by " + key.Text()); }

std::string ServiceKey::Text() const { return ClassName(*type) + " with tag " + tag; }

ContextBase::~ContextBase() {
    // The last ones first, as they lean on the earlier ones. One that still looks for others finds none here.
    auto services = std::exchange(_services, {});
    while (!services.empty()) services.erase(--services.end());
}

void ContextBase::Queue(ServiceKey key, SharedRegistration service, bool replace) {
    // Only the queue is checked; a key that is already registered is replaced by the next
    // registration.
    if (!replace && _waiting.contains(key)) throw base::BadCall(ClassName(*key.type) + " already exists");
    _waiting[std::move(key)] = std::move(service);
}

void ContextBase::OnRegisterContext() {
    for (auto& [key, service] : _waiting) _services[key] = service;
    _waiting.clear();
}

const void* ContextBase::FindHere(const ServiceKey& key) const {
    if (_previousWins && _previousContext) {
        if (const void* found = _previousContext->FindHere(key)) return found;
    }
    auto* service = _services.Find(key);
    // Null, too, once the service is gone, so FindService looks further back.
    return service ? (*service)->Reference() : nullptr;
}

const void* ContextBase::FindService(const ServiceKey& key) const {
    if (const void* found = FindHere(key)) return found;
    return _previousContext ? _previousContext->FindService(key) : nullptr;
}

ContextBase::Registrations ContextBase::Replaced() const {
    Registrations replaced;
    if (!_previousWins || !_previousContext) return replaced;
    for (auto& [key, service] : _services) {
        if (_previousContext->FindHere(key)) replaced.emplace(key, service);
    }
    return replaced;
}

std::vector<ContextBase::SharedRegistration> ContextBase::Distinct(const Registrations& services) {
    base::OrderedMap<const void*, SharedRegistration> distinct;
    // Identity is the object's own address: one object under two keys gives one entry, its first
    // registration.
    for (auto& [key, service] : services) distinct.try_emplace(service->identity, service);
    std::vector<SharedRegistration> list;
    for (auto& [identity, service] : distinct) list.push_back(service);
    return list;
}

void ContextBase::ReleaseContext() {
    for (auto& service : Distinct(_services)) {
        base::Guard([&] {
            if (service->releasable) service->releasable->ReleaseByContext(*this);
        });
    }
    // Only after the loop, so that services can still resolve from the previous context while they
    // are released.
    _previousContext = nullptr;
    for (auto& [key, service] : _services) _released.push_back(service);
    _services.clear();
}

}  // namespace Zelk
