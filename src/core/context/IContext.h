#pragma once

#include "base/Object.h"

#include <string>
#include <typeinfo>

namespace Zelk {

// What a service answers for: its interface and, where there are several of a kind, a tag.
struct ServiceKey {
    ServiceKey(const std::type_info& type, std::string tag) : type(&type), tag(std::move(tag)) {}
    bool operator==(const ServiceKey& other) const { return *type == *other.type && tag == other.tag; }
    std::string Text() const;  // for messages

    const std::type_info* type;
    std::string tag;
};

// Where a service finds the others.
class IContext : public base::Object {
public:
    // The service registered as T, here or in a context behind this one. Keep it in a Ref<T>: services never own each
    // other, the contexts own them all. Throws NotFound if there is none.
    template <class T>
    base::Ref<T> Resolve(const std::string& tag = {}) const {
        auto found = Find<T>(tag);
        if (!found) ThrowMissing({typeid(T), tag});
        return found;
    }
    // The same, but empty if there is none.
    template <class T>
    base::Ref<T> Find(const std::string& tag = {}) const {
        auto* service = static_cast<const base::Ref<T>*>(FindService({typeid(T), tag}));
        return service ? *service : base::Ref<T>();
    }

    // Tells the services that they are released and forgets them. They stay alive until the context is destroyed or
    // registered again, because others may still call them on the way out.
    virtual void ReleaseContext() = 0;

protected:
    // A Ref to the key's own type, or null.
    virtual const void* FindService(const ServiceKey& key) const = 0;
    [[noreturn]] static void ThrowMissing(const ServiceKey& key);
};

// A service that wants to be told when its context is ready. Here it resolves what it needs; all services of the same
// registration can be resolved by then, but those behind it are not initialised yet.
class IContextInitializable {
public:
    virtual ~IContextInitializable() = default;
    virtual void InitializeByContext(IContext& context) = 0;
    // Called before that when a context is registered over an earlier registration, as at each start of a level: puts
    // back to their defaults the fields that must not survive it.
    virtual void ForceDefaultValues() {}
};

// A service that wants to be told when its context goes. It may be called, released and initialised again afterwards.
class IContextReleasable {
public:
    virtual ~IContextReleasable() = default;
    virtual void ReleaseByContext(IContext& context) = 0;
};

}  // namespace Zelk
