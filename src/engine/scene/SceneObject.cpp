/*
 * Keeps the tree of objects, switches parts of it on and off, and takes them out of it. An object
 * stands in its parent's list of children or, at the top, in the scene's; Attach() and Detach()
 * keep the two sides in step. Changes of activity go through SwitchTree(), which marks the whole
 * branch before it calls a component. Destroying an object switches it off, ends its components,
 * detaches it and hands it to the scene to be freed later. Inert objects skip the hooks and are
 * freed at once.
 */
#include "engine/scene/SceneObject.h"

#include "engine/scene/ComponentKind.h"
#include "engine/scene/Scene.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>

namespace engine {

DESCRIBE(SceneObject, PROPERTY(Active).Named("active"), PROPERTY(LocalPosition).Named("position"),
         PROPERTY(LocalAngles).Named("rotation"), PROPERTY(LocalScale).Named("scale"));

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
    auto* object = new SceneObject;
    object->_name = std::move(name);
    object->_inert = parent && parent->_inert;
    object->Attach(parent);
    // Set directly, without SwitchTree(): there are no components to tell yet.
    if (!object->_inert) object->_active = !parent || parent->_active;
    return *object;
}

// The caller owns this root. It is in no list of siblings, which is why the tree methods test for
// an inert object without a parent before they use Siblings().
std::unique_ptr<SceneObject> SceneObject::MakeInert(std::string name) {
    std::unique_ptr<SceneObject> object(new SceneObject);
    object->_name = std::move(name);
    object->_inert = true;
    return object;
}

SceneObject::~SceneObject() {
    // Components first: their destructors may still look at the tree.
    _components.clear();
    for (auto* child : _children) delete child;
}

std::string SceneObject::Path() const { return (_parent ? _parent->Path() : "") + "/" + _name; }

// --- The tree ---

std::vector<SceneObject*>& SceneObject::Siblings() const {
    return _parent ? _parent->_children : Scene::Current()._objects;
}

void SceneObject::Attach(SceneObject* parent, int index) {
    _parent = parent;
    if (!parent && _inert) return;
    auto& siblings = Siblings();
    // The default index INT32_MAX is clamped to the size, which is the place behind the last
    // sibling.
    siblings.insert(siblings.begin() + std::clamp(index, 0, int(siblings.size())), this);
    if (!_inert) Scene::Current()._revision++;
}

void SceneObject::Detach() {
    if (!_parent && _inert) return;
    std::erase(Siblings(), this);
    _parent = nullptr;
    if (!_inert) Scene::Current()._revision++;
}

void SceneObject::SetParent(SceneObject* parent, Keep keep) {
    if (parent == _parent) return;
    if (parent && parent->IsInside(*this)) throw base::BadCall(Path() + " cannot be moved into itself");
    // Both must be inert or neither, and an inert object cannot go to the top of the scene.
    if (parent ? parent->_inert != _inert : _inert) throw base::BadCall(Path() + " belongs to a template: clone it");
    if (_gone || (parent && parent->_gone)) {
        return base::LogWarning("{} cannot be moved: {} is going", Path(), _gone ? "it" : parent->Path());
    }

    // Read before Detach(), while the old parent still counts.
    Matrix world = keep == Keep::World ? ToWorld() : Matrix();
    Quaternion rotation = keep == Keep::World ? Rotation() : Quaternion();
    Vec3 scale = keep == Keep::World ? WorldScale() : Vec3();
    Detach();
    Attach(parent);
    if (_rect) _rect->MarkStale();
    // Needed even where the local values stay the same, as the world matrix depends on the new
    // parent too.
    MarkMoved();
    if (keep == Keep::World) {
        Vec3 above = parent ? parent->WorldScale() : Vec3{1, 1, 1};
        // A world scale of 6 under a parent of 2 gives a local 3. Under a parent scaled to 0 no
        // local value can restore it, and 0 is used.
        auto part = [](float whole, float by) { return by != 0 ? whole / by : 0; };
        SetRotation(rotation);
        SetLocalScale({part(scale.x, above.x), part(scale.y, above.y), part(scale.z, above.z)});
        SetPosition(world.Position());
    }
    bool active = _activeSelf && (!parent || parent->_active);
    if (_inert) return;
    // Only a real change is switched: moving from one active parent to another runs no on or off
    // hooks.
    if (active != _active) SwitchTree(active);
    Visit([](SceneObject& object) {
        for (size_t i = 0; i < object._components.size(); i++) {
            Component& component = *object._components[i];
            if (component._created) component.Hook(&Component::OnParentChanged);
        }
    });
}

int SceneObject::SiblingIndex() const {
    if (!_parent && _inert) return 0;
    auto& siblings = Siblings();
    return int(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
    if (!_parent && _inert) return;
    auto& siblings = Siblings();
    auto from = siblings.begin() + SiblingIndex();
    // The object is in the list itself, so the last place is size - 1.
    auto to = siblings.begin() + std::clamp(index, 0, int(siblings.size()) - 1);
    if (from == to) return;
    if (from < to) {
        // The ones between close up by one place: in {A, B, C, D}, moving A to 2 gives {B, C, A,
        // D}, and moving D to 1 gives {A, D, B, C}.
        std::rotate(from, from + 1, to + 1);
    } else {
        std::rotate(to, from, from + 1);
    }
    if (!_inert) Scene::Current()._revision++;
}

bool SceneObject::IsInside(const SceneObject& ancestor) const {
    for (auto* object = this; object; object = object->_parent) {
        if (object == &ancestor) return true;
    }
    return false;
}

SceneObject* SceneObject::Find(std::string_view path) const {
    size_t slash = path.find('/');
    auto name = path.substr(0, slash);
    auto rest = slash == path.npos ? std::string_view() : path.substr(slash + 1);
    // "../Play" asks the parent for "Play". At the top of the tree the answer is null.
    if (name == "..") return !_parent || rest.empty() ? _parent : _parent->Find(rest);
    for (auto* child : _children) {
        if (child->_name != name) continue;
        if (slash == path.npos) return child;
        // If this child lacks the rest of the path, a later one of the same name may have it.
        if (auto* found = child->Find(rest)) return found;
    }
    return nullptr;
}

// --- On and off ---

void SceneObject::SetActive(bool active) {
    if (_activeSelf == active) return;
    _activeSelf = active;
    bool above = !_parent || _parent->_active;
    // Under an inactive parent only the object's own switch is kept; Mark() follows it when the
    // parent comes on.
    if (!_inert && above && !_gone) SwitchTree(active);
}

// Collects the components whose activity changes, parents before children. A child with its own
// switch off is skipped with all below it, since nothing there changes.
void SceneObject::Mark(bool on, std::vector<Component*>& touched) {
    if (_active == on) return;
    _active = on;
    for (auto& component : _components) touched.push_back(component.get());
    for (auto* child : _children) {
        if (child->_activeSelf) child->Mark(on, touched);
    }
}

// All are marked first, then called: whoever looks around in a hook sees the tree as it will be. Hooks may switch and
// destroy as they like; nothing is freed before the end of the frame.
void SceneObject::SwitchTree(bool on) {
    static std::vector<Component*> touched;  // shared by nested calls, so that a steady game allocates nothing
    // A nested call works behind this point and cuts the list back when it is done. The list may
    // grow and move meanwhile, so the loops use indexes.
    size_t begin = touched.size();
    Mark(on, touched);
    size_t end = touched.size();
    if (on) {
        for (size_t i = begin; i < end; i++) {
            // Asked again for each one, because an earlier hook may have switched its object back.
            // All are created before the first is switched on.
            if (touched[i]->_owner->_active) touched[i]->Create();
        }
        for (size_t i = begin; i < end; i++) {
            if (touched[i]->_owner->_active) touched[i]->SwitchOn();
        }
    } else {
        for (size_t i = begin; i < end; i++) {
            if (touched[i]->_owner->_active) continue;
            touched[i]->StopAll();
            touched[i]->SwitchOff();
        }
    }
    touched.resize(begin);
}

// --- Components ---

Component& SceneObject::AddComponent(const base::Class& type) {
    auto component = base::Create<Component>(type);
    Component& added = *component;
    Add(std::move(component));
    return added;
}

void SceneObject::Add(std::unique_ptr<Component> component) {
    Component& added = *component;
    added._owner = this;
    added._kind = &ComponentKind::Of(added);
    // An object has at most one rectangle. A component that needs one gets it added first, so the
    // rectangle stands before it in _components.
    if (added._kind->isRect) {
        if (_rect) throw base::BadCall(Path() + " has a rectangle already");
        _rect = static_cast<RectTransform*>(&added);
        _rect->MarkAllStale();
    } else if (added._kind->needsRect && !_rect) {
        AddComponent<RectTransform>();
    }
    _components.push_back(std::move(component));
    // In an inactive object the component waits: SwitchTree() creates it when the object comes on.
    if (!_active) return;
    added.Create();
    // Whatever runs in Create() may have switched the object off.
    if (_active) added.SwitchOn();
}

// --- The end ---

void SceneObject::Destroy() {
    if (_inert) return DestroyNow();
    // The flag puts the object in the queue only once, however often this is called.
    if (!std::exchange(_dying, true)) Scene::Current()._dying.push_back(this);
}

void SceneObject::DestroyNow() {
    if (_inert) {
        if (!_parent) throw base::BadCall(_name + " is a template and belongs to its asset");
        Detach();
        delete this;
        return;
    }
    // Set before any hook runs, so that a hook which destroys the same object again returns here.
    if (std::exchange(_gone, true)) return;
    // What the hooks take out of the tree while it is switched off, such as a pooled effect, survives.
    if (_active) SwitchTree(false);
    // Only now are those below marked: SetParent() refuses objects that are going, and the hooks
    // above could still move them out.
    Visit([](SceneObject& object) { object._gone = true; });
    End();
    Detach();
    Scene::Current()._graves.emplace_back(this);
}

void SceneObject::DestroyChildren() {
    // Backwards, because inert children leave the list at once: taking out the last of three
    // leaves places 0 and 1 as they were.
    for (size_t i = _children.size(); i-- > 0;) _children[i]->Destroy();
}

void SceneObject::End() {
    Visit([](SceneObject& object) {
        for (size_t i = 0; i < object._components.size(); i++) object._components[i]->End();
    });
    // All have heard of it while the others still stood; from here on references are empty.
    Visit([](SceneObject& object) {
        for (size_t i = 0; i < object._components.size(); i++) object._components[i]->EndLife();
        object.EndLife();
    });
}

}  // namespace engine
