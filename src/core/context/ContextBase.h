#pragma once

#include "base/OrderedMap.h"
#include "core/context/IContext.h"

#include <memory>
#include <vector>

template <>
struct std::hash<Zelk::ServiceKey> {
    size_t operator()(const Zelk::ServiceKey& key) const {
        return key.type->hash_code() ^ (key.tag.empty() ? 0 : std::hash<std::string>()(key.tag));
    }
};

namespace Zelk {

// What all contexts share: a queue of services to register, and the registered ones in the order in which their keys
// first came.
class ContextBase : public IContext {
public:
    ContextBase() = default;
    ~ContextBase() override;

    // Queues a service for the next registration, under the interface that it answers for. A key is queued once.
    // The service is a std::shared_ptr, or a plain pointer to a component, which belongs to the scene.
    template <class Key, class Pointer>
    void AddServiceToRegister(Pointer service, const std::string& tag = {}) {
        Queue({typeid(Key), tag}, Make<Key>(std::move(service)), false);
    }
    // The same, in place of one that is queued under that key.
    template <class Key, class Pointer>
    void AddServiceToRegisterOverride(Pointer service, const std::string& tag = {}) {
        Queue({typeid(Key), tag}, Make<Key>(std::move(service)), true);
    }

    void ReleaseContext() override;

protected:
    struct Registration {
        virtual ~Registration() = default;
        virtual const void* Reference() const = 0;  // to a Ref of the key's type; null once the service is gone
        const void* identity = nullptr;             // the object itself, whatever its key
        bool initialized = false;
        std::shared_ptr<const void> owned;
        base::Ref<IContextInitializable> initializable;
        base::Ref<IContextReleasable> releasable;
    };
    using SharedRegistration = std::shared_ptr<Registration>;
    using Registrations = base::OrderedMap<ServiceKey, SharedRegistration>;

    // Registers what is queued. A context with services of its own overrides this and adds them.
    virtual void OnRegisterContext();
    template <class Key, class Pointer>
    void RegisterInstance(Pointer service, const std::string& tag = {}) {
        _services[ServiceKey{typeid(Key), tag}] = Make<Key>(std::move(service));
    }

    const void* FindService(const ServiceKey& key) const override;
    const void* FindHere(const ServiceKey& key) const;
    // Those for which the previous context answers instead.
    Registrations Replaced() const;
    // Each service once, in order, however many keys it has.
    static std::vector<SharedRegistration> Distinct(const Registrations& services);

    Registrations _waiting;
    Registrations _services;
    std::vector<SharedRegistration> _released;  // kept alive until the next registration
    base::Ref<ContextBase> _previousContext;
    bool _previousWins = false;  // for keys that both contexts hold

private:
    template <class Key>
    struct RegistrationAs : Registration {
        const void* Reference() const override { return service ? &service : nullptr; }
        base::Ref<Key> service;
    };
    template <class Key, class Pointer>
    static SharedRegistration Make(Pointer pointer) {
        auto* raw = std::to_address(pointer);
        if (!raw) throw base::BadCall("a service is missing");
        auto service = std::make_shared<RegistrationAs<Key>>();
        service->identity = dynamic_cast<const void*>(raw);
        service->service = base::Ref<Key>(raw);
        service->initializable = dynamic_cast<IContextInitializable*>(raw);
        service->releasable = dynamic_cast<IContextReleasable*>(raw);
        if constexpr (!std::is_pointer_v<Pointer>) service->owned = std::move(pointer);
        return service;
    }
    void Queue(ServiceKey key, SharedRegistration service, bool replace);
};

}  // namespace Zelk
