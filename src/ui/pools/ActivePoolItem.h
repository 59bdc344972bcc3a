#pragma once

#include "engine/motion/GoPool.h"

namespace Zelk {

// A pooled object that need not be switched as a whole: with `_initialized` only its listed components are, which is
// cheaper for one with many children. Subclasses call these hooks from their own.
class ActivePoolItem : public engine::Component, public engine::IPoolItem {
public:
    DESCRIBED;

    void OnInstantiate() override { Deactivate(); }
    void OnSpawn() override;
    void OnRelease() override { Deactivate(); }

    void Deactivate() { Switch(false); }
    bool Initialized() const { return _initialized; }
    void RegisterComponent(engine::Component* component);
    void UnregisterComponent(const engine::Component* component) { std::erase(_components, component); }

private:
    void Switch(bool on);

    bool _initialized = false, _wasSpawn = false;
    std::vector<base::Ref<engine::Component>> _components;
};

}  // namespace Zelk
