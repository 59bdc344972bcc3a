#pragma once

#include "base/Async.h"
#include "base/Describe.h"
#include "base/Event.h"

namespace engine {

class SceneObject;
struct ComponentKind;

// What gives a scene object its looks and behaviour. A described class, so that view templates can name it:
//
//     class Spinner : public engine::Component {        DESCRIBE(Spinner, BASE(engine::Component), FIELD(_speed));
//         DESCRIBED;
//         float _speed = 90;
//         void OnUpdate() override;
//     };
//
// The hooks come in the order in which they stand here. OnCreate waits until all fields are set and the object is
// active for the first time; only what was created is destroyed. What a hook throws is logged, and the game goes on.
class Component : public base::Object {
public:
    DESCRIBED;
    Component(const Component&) = delete;
    ~Component() override;

    SceneObject& Owner() const { return *_owner; }
    const std::string& Name() const;  // the owner's

    bool Enabled() const { return _enabled; }
    void SetEnabled(bool enabled);
    // Enabled, on an active object.
    bool IsActive() const { return _on; }

    // Ends a coroutine when the object is switched off: Start(Blink()). On an object that is off it ends at its first
    // wait.
    template <class T>
    base::Async<T> Start(base::Async<T> coroutine) {
        Keep(coroutine.State());
        return coroutine;
    }
    void StopAll();

    // Goes at the end of the frame. Until then it runs, but is no longer found.
    void Destroy();

    // The same as on the owner.
    template <class T>
    T* GetComponent() const;
    template <class T>
    T* GetComponentInChildren(bool inactiveToo = false) const;
    template <class T>
    T* GetComponentInParent() const;
    template <class T>
    std::vector<T*> GetComponentsInChildren(bool inactiveToo = false) const;

protected:
    Component() = default;

    virtual void OnCreate() {}
    virtual void OnEnable() {}
    virtual void OnStart() {}  // once, before the first of the next three
    // Each of these is called every frame only if a class overrides it, so never call them on Component itself.
    virtual void OnFixedStep() { NeedsNo(FixedSteps); }
    virtual void OnUpdate() { NeedsNo(Updates); }
    virtual void OnLateUpdate() { NeedsNo(LateUpdates); }
    virtual void OnDisable() {}
    virtual void OnDestroy() {}
    // The object, or one above it, has got another parent.
    virtual void OnParentChanged() {}

    // For the engine's own bases, so that a class that overrides OnEnable need not call them.
    virtual void Join() {}
    virtual void Leave() {}
    virtual bool NeedsRect() const { return false; }  // its object gets a RectTransform first

private:
    friend class SceneObject;
    friend class Scene;
    friend class Cloning;
    friend struct ComponentKind;
    enum Roster : uint8_t { FixedSteps, Updates, LateUpdates, RosterCount };

    void NeedsNo(Roster roster);
    void Keep(const base::StatePointer<base::AsyncState>& coroutine);
    void Hook(void (Component::*hook)());
    void Create();
    void SwitchOn();
    void SwitchOff();
    void End();

    SceneObject* _owner = nullptr;
    ComponentKind* _kind = nullptr;
    Component* _twin = nullptr;  // its copy, while it is being copied
    std::vector<base::StatePointer<base::AsyncState>> _coroutines;
    int _places[RosterCount] = {-1, -1, -1};
    bool _enabled = true;
    bool _created = false, _started = false, _on = false, _dying = false, _ended = false;
};

}  // namespace engine

#include "engine/scene/SceneObject.h"
