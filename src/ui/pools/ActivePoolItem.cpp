/*
 * Switches a pooled object on and off, either as a whole or by its listed components. Spawning
 * switches on, instantiating and releasing switch off.
 */
#include "ui/pools/ActivePoolItem.h"

#include "ui/components/SceneExtensions.h"

namespace Zelk {

DESCRIBE(ActivePoolItem, BASE(engine::Component), FIELD(_initialized), FIELD(_components));

void ActivePoolItem::OnSpawn() {
    _wasSpawn = true;
    Switch(true);
}

void ActivePoolItem::RegisterComponent(engine::Component* component) {
    if (component) _components.emplace_back(component);
}

// Particles and trails begin anew by themselves when they are switched on.
void ActivePoolItem::Switch(bool on) {
    if (!_initialized) return Owner().SetActive(on);
    std::erase(_components, nullptr);
    for (const auto& component : _components) {
        auto* animator = dynamic_cast<engine::Animator*>(component.Get());
        // Has to come before the animator is disabled, as it asks for an active one. Until the
        // first spawn there is nothing played to put back.
        if (animator && !on && _wasSpawn && animator->IsActive()) PlayMainOrRebind(*animator);
        component->SetEnabled(on);
    }
}

}  // namespace Zelk
