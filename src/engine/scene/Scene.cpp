/*
 * Drives the scene's objects from the events of base::Frame. The three step handlers first run the
 * OnStart hooks that are due, then walk a roster of components, which Join() and Leave() keep.
 * What is to be destroyed waits in lists until CleanUp() ends it, and Bury() then frees the
 * objects whose code may have been running.
 */
#include "engine/scene/Scene.h"

#include "engine/scene/ComponentKind.h"
#include "engine/ui/Canvas.h"

#include <algorithm>

namespace engine {

using base::Frame;

Scene::Scene() {
    if (_current) throw base::BadCall("there is a scene already");
    _current = this;
    Frame::FixedStep.Add(this, &Scene::FixedStep);
    Frame::Update.Add(this, &Scene::Update);
    Frame::LateUpdate.Add(this, &Scene::LateUpdate);
    Frame::Draw.Add(this, &Scene::Layout);
    Frame::CleanUp.Add(this, &Scene::CleanUp);
}

Scene::~Scene() {
    // A hook may make new objects; it has had its chance after a few rounds.
    for (int round = 0; !_objects.empty() && round < 8; round++) {
        while (!_objects.empty()) _objects.back()->DestroyNow();
    }
    Bury();
    // Cleared last, because DestroyNow() and Detach() reach the scene through Current().
    _current = nullptr;
}

Scene& Scene::Current() {
    if (!_current) throw base::BadCall("there is no scene");
    return *_current;
}

SceneObject* Scene::Find(std::string_view path) const {
    if (path.starts_with('/')) path.remove_prefix(1);
    // For "/Shop/Panel" the top object "Shop" is asked for "Panel". If it has none, the search
    // goes on with the next top object called "Shop".
    size_t slash = path.find('/');
    for (auto* object : _objects) {
        if (object->Name() != path.substr(0, slash)) continue;
        if (slash == path.npos) return object;
        if (auto* found = object->Find(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

void Scene::Unload() {
    // A copy, since DestroyNow() takes objects out of _objects. One that a hook has destroyed
    // meanwhile is still in _graves, and its second DestroyNow() does nothing.
    auto objects = _objects;
    for (auto* object : objects) {
        if (!object->IsPersistent()) object->DestroyNow();
    }
    Unloaded.Guarded();
}

void Scene::NumberObjects() {
    unsigned next = 0;
    Visit([&](SceneObject& object) { object._treeOrder = next++; });
}

void Scene::FixedStep() {
    RunStarts();
    Walk(Component::FixedSteps, &Component::OnFixedStep);
}

void Scene::Update() {
    RunStarts();
    Walk(Component::Updates, &Component::OnUpdate);
}

void Scene::LateUpdate() {
    RunStarts();
    Walk(Component::LateUpdates, &Component::OnLateUpdate);
}

void Scene::Layout() { Canvas::Layout(); }

void Scene::RunStarts() {
    // The size is read anew in each round, so a component that an OnStart hook adds to the list
    // starts in this same pass.
    for (size_t i = 0; i < _starting.size(); i++) {
        Component* component = _starting[i];
        if (!component || !component->_on || component->_started) continue;
        // Set before the hook, so that a second entry for the same component is passed over.
        component->_started = true;
        component->Hook(&Component::OnStart);
    }
    _starting.clear();
}

void Scene::Walk(Component::Roster roster, void (Component::*hook)()) {
    auto& list = _rosters[roster];
    for (size_t i = 0, count = list.size(); i < count; i++) {
        // One that was switched on meanwhile, and has not started, stands behind the end.
        if (Component* component = list[i]) component->Hook(hook);
    }
    // Closing the gaps moves components forward, so their places are written anew: {A, null, B}
    // becomes {A, B}, and B goes from place 2 to 1.
    if (!_gaps[roster]) return;
    _gaps[roster] = false;
    std::erase(list, nullptr);
    for (size_t i = 0; i < list.size(); i++) list[i]->_places[roster] = int(i);
}

void Scene::Join(Component& component, Component::Roster roster) {
    // A place of -1 means that the component is not in this roster.
    if (component._places[roster] >= 0) return;
    component._places[roster] = int(_rosters[roster].size());
    _rosters[roster].push_back(&component);
}

void Scene::Leave(Component& component, Component::Roster roster) {
    if (component._places[roster] < 0) return;
    // The entry is emptied, not erased, so that the indexes of a walk in progress and the places
    // of the others stay right.
    _rosters[roster][size_t(std::exchange(component._places[roster], -1))] = nullptr;
    _gaps[roster] = true;
}

void Scene::CleanUp() {
    // What their last hooks destroy goes with the next frame.
    auto components = std::exchange(_dyingComponents, {});
    auto objects = std::exchange(_dying, {});
    for (auto& dying : components) {
        Component* component = dying.Get();
        // The reference is empty if the component has gone already, for instance together with its
        // object.
        if (!component) continue;
        component->End();
        component->EndLife();
        std::erase_if(component->Owner()._components, [&](auto& held) { return held.get() == component; });
    }
    for (auto& dying : objects) {
        if (SceneObject* object = dying.Get()) object->DestroyNow();
    }
    Bury();
}

void Scene::Bury() {
    while (!_graves.empty()) {
        // The list is moved out first: destructors may add to _graves, and the loop goes on until
        // nothing new has come.
        auto graves = std::exchange(_graves, {});
        graves.clear();
    }
}

}  // namespace engine
