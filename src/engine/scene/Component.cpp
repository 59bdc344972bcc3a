/*
 * Leads a component through its life: created once, switched on and off many times, ended once.
 * Flags are set before the hooks run, so a hook that throws or calls back does not bring the same
 * step about twice. Switching on enters the component in the scene's rosters, and switching off
 * takes it out.
 */
#include "engine/scene/Component.h"

#include "engine/scene/ComponentKind.h"
#include "engine/scene/Scene.h"

#include <algorithm>

namespace engine {

DESCRIBE(Component, PROPERTY(Enabled).Named("enabled"));

Component::~Component() = default;

const std::string& Component::Name() const { return _owner->Name(); }

void Component::SetEnabled(bool enabled) {
    if (_enabled == enabled) return;
    _enabled = enabled;
    // On an inactive object only the flag changes; SwitchOn reads it later.
    if (!_owner || !_owner->IsActive()) return;
    if (enabled) {
        SwitchOn();
    } else {
        SwitchOff();
    }
}

void Component::Keep(const base::StatePointer<base::AsyncState>& coroutine) {
    if (!coroutine || coroutine->IsDone()) return;
    if (!_owner->IsActive() || _ended) return coroutine->Stop();
    // Finished ones are dropped here, so the list does not grow with each start.
    std::erase_if(_coroutines, [](auto& held) { return held->IsDone(); });
    _coroutines.push_back(coroutine);
}

void Component::StopAll() {
    auto coroutines = std::exchange(_coroutines, {});
    for (auto& coroutine : coroutines) coroutine->Stop();
}

void Component::Destroy() {
    // Too much counts on it: the layout, what is drawn on the object, and the rectangles below.
    if (_kind->isRect) throw base::BadCall(_owner->Path() + " keeps its rectangle as long as it is there");
    if (std::exchange(_dying, true)) return;
    if (!_owner->_inert) Scene::Current()._dyingComponents.push_back(this);
}

void Component::NeedsNo(Roster roster) {
    // Reached when a class has not overridden the hook. The kind is shared, so later components of
    // that class do not even join the roster.
    _kind->calls[roster] = false;
    Scene::Current().Leave(*this, roster);
}

void Component::Hook(void (Component::*hook)()) {
    try {
        (this->*hook)();
    } catch (...) {
        base::LogException(std::current_exception(), _owner->Path() + ", " + base::TypeName(typeid(*this)));
    }
}

void Component::Create() {
    if (_ended || std::exchange(_created, true)) return;
    Hook(&Component::OnCreate);
}

void Component::SwitchOn() {
    if (_on || !_enabled || !_created || _ended) return;
    _on = true;
    auto& scene = Scene::Current();
    if (!_started) scene._starting.push_back(this);
    for (int roster = 0; roster < RosterCount; roster++) {
        if (_kind->calls[roster]) scene.Join(*this, Roster(roster));
    }
    Join();
    Hook(&Component::OnEnable);
}

void Component::SwitchOff() {
    if (!_on) return;
    _on = false;
    for (int roster = 0; roster < RosterCount; roster++) Scene::Current().Leave(*this, Roster(roster));
    Leave();
    Hook(&Component::OnDisable);
}

void Component::End() {
    if (std::exchange(_ended, true)) return;
    StopAll();
    // Before OnDestroy, so that OnDisable comes first.
    SwitchOff();
    if (_created) Hook(&Component::OnDestroy);
    if (_started) return;
    auto& starting = Scene::Current()._starting;
    // Blanked instead of erased, so the other entries keep their places. All are replaced, as
    // switching off and on before the start enters a component twice.
    std::replace(starting.begin(), starting.end(), this, static_cast<Component*>(nullptr));
}

}  // namespace engine
