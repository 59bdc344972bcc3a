#pragma once

#include "base/Frame.h"
#include "engine/scene/SceneObject.h"

namespace engine {

// The scene: one at a time. It lives in the frames of base::Frame, which tests step by hand:
//
//     Scene scene;
//     auto& object = SceneObject::Create("Play");
//     scene.Step(0.016);
class Scene : public base::Object {
public:
    Scene();
    ~Scene() override;
    static Scene& Current();
    static bool Exists() { return _current; }

    const std::vector<SceneObject*>& Objects() const { return _objects; }  // those at the top, in drawing order
    SceneObject* Find(std::string_view path) const;
    template <class T>
    T* FindComponent(bool inactiveToo = false) const {
        for (auto* object : _objects) {
            if (T* found = object->GetComponentInChildren<T>(inactiveToo)) return found;
        }
        return nullptr;
    }
    template <class F>
    void Visit(F visit) {
        for (size_t i = 0; i < _objects.size(); i++) _objects[i]->Visit(visit);
    }

    void Step(double seconds) { base::Frame::Step(seconds); }

    // Destroys all but the persistent objects at once, then tells. Whoever loads the next scene does this first.
    void Unload();
    base::Event<> Unloaded;

    // Grows with every change of the tree, so that sorted lists know when to sort again.
    unsigned Revision() const { return _revision; }
    void NumberObjects();  // brings SceneObject::TreeOrder up to date

private:
    friend class SceneObject;
    friend class Component;

    void FixedStep();
    void Update();
    void LateUpdate();
    void Layout();
    void CleanUp();
    void Walk(Component::Roster roster, void (Component::*hook)());
    void RunStarts();
    void Join(Component& component, Component::Roster roster);
    void Leave(Component& component, Component::Roster roster);
    void Bury();

    static inline Scene* _current = nullptr;
    std::vector<SceneObject*> _objects;
    // Who is called in each frame, in the order of switching on. Empty places are closed after the walk.
    std::vector<Component*> _rosters[Component::RosterCount];
    bool _gaps[Component::RosterCount] = {};
    std::vector<Component*> _starting;
    std::vector<base::Ref<SceneObject>> _dying;  // one may go earlier, with its parent
    std::vector<base::Ref<Component>> _dyingComponents;
    std::vector<std::unique_ptr<SceneObject>> _graves;  // freed at the end of the frame: their code may still run
    unsigned _revision = 1;
};

}  // namespace engine
