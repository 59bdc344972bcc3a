#pragma once

#include "engine/Math.h"
#include "engine/scene/Component.h"

namespace engine {

class Canvas;
class CanvasPart;
class RectTransform;

// One thing in the scene: a name, a place, components and children, which are drawn in their order. The scene owns it.
// An object in a template is the same, only inert: none of its components runs.
class SceneObject final : public base::Object {
public:
    enum class Keep { World, Local };

    DESCRIBED;
    // At the top of the scene, or as the last child of a parent.
    static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
    // A copy of the whole tree under it, with references inside it pointing into the copy. It has the same name and
    // local place, and is switched on like the original.
    SceneObject& Clone(SceneObject* parent = nullptr) const;

    const std::string& Name() const { return _name; }
    void SetName(std::string name) { _name = std::move(name); }
    std::string Path() const;  // "/Shop/Panel/Play"

    // Its own switch, and whether it and all above it are on.
    bool Active() const { return _activeSelf; }
    void SetActive(bool active);
    bool IsActive() const { return _active; }

    // --- The tree ---
    SceneObject* Parent() const { return _parent; }
    const std::vector<SceneObject*>& Children() const { return _children; }
    void SetParent(SceneObject* parent, Keep keep = Keep::World);
    int SiblingIndex() const;
    void SetSiblingIndex(int index);  // beyond the ends is the first or last place
    void MoveToFront() { SetSiblingIndex(INT32_MAX); }
    void MoveToBack() { SetSiblingIndex(0); }
    bool IsInside(const SceneObject& ancestor) const;  // or the same
    // The first child of that name; "Panel/Play" goes deeper, ".." up. Null if there is none.
    SceneObject* Find(std::string_view path) const;
    // Itself and all below, parents before children.
    template <class F>
    void Visit(F visit) {
        visit(*this);
        for (size_t i = 0; i < _children.size(); i++) _children[i]->Visit(visit);
    }

    // How many objects stand before it in the whole scene, since that was last counted. For sorting.
    unsigned TreeOrder() const { return _treeOrder; }

    // --- The place: in the parent's space, and in the world's ---
    Vec3 LocalPosition() const;
    void SetLocalPosition(Vec3 position);
    Vec3 Position() const { return ToWorld().Position(); }
    void SetPosition(Vec3 position);
    const Quaternion& LocalRotation() const { return _rotation; }
    void SetLocalRotation(const Quaternion& rotation);
    Quaternion Rotation() const;
    void SetRotation(const Quaternion& rotation);
    Vec3 LocalAngles() const { return _angles; }  // in degrees, as they were set
    void SetLocalAngles(Vec3 degrees);
    void SetLocalAngle(float degrees) { SetLocalAngles({0, 0, degrees}); }  // in the plane
    Vec3 LocalScale() const { return _scale; }
    void SetLocalScale(Vec3 scale);
    Vec3 WorldScale() const;
    const Matrix& ToWorld() const;
    Matrix ToLocal() const { return ToWorld().Inverse(); }
    // Set for those that have a rectangle: everything on a canvas.
    RectTransform* Rect() const { return _rect; }

    // Which cameras see it: see Layer. In a template those below it are in the same one, unless they name another.
    int Layer() const { return _layer; }
    void SetLayer(int layer) { _layer = layer; }

    // --- Components, found by class or by interface ---
    template <class T>
    T& AddComponent() {
        auto component = std::make_unique<T>();
        T& added = *component;
        Add(std::move(component));
        return added;
    }
    Component& AddComponent(const base::Class& type);
    template <class T>
    T* GetComponent() const {
        for (auto& component : _components) {
            if (T* found = component->_dying ? nullptr : dynamic_cast<T*>(component.get())) return found;
        }
        return nullptr;
    }
    template <class T>
    T& GetOrAddComponent() {
        T* found = GetComponent<T>();
        return found ? *found : AddComponent<T>();
    }
    // The object itself is asked first. Inactive objects are passed over unless asked for.
    template <class T>
    T* GetComponentInChildren(bool inactiveToo = false) const {
        if (!inactiveToo && !_activeSelf) return nullptr;
        if (T* found = GetComponent<T>()) return found;
        for (auto* child : _children) {
            if (T* found = child->GetComponentInChildren<T>(inactiveToo)) return found;
        }
        return nullptr;
    }
    template <class T>
    T* GetComponentInParent() const {
        T* found = GetComponent<T>();
        return found || !_parent ? found : _parent->GetComponentInParent<T>();
    }
    template <class T>
    std::vector<T*> GetComponentsInChildren(bool inactiveToo = false) const {
        std::vector<T*> found;
        CollectComponents(found, inactiveToo);
        return found;
    }
    template <class T>
    void CollectComponents(std::vector<T*>& found, bool inactiveToo) const {
        if (!inactiveToo && !_activeSelf) return;
        for (auto& component : _components) {
            if (T* one = component->_dying ? nullptr : dynamic_cast<T*>(component.get())) found.push_back(one);
        }
        for (auto* child : _children) child->CollectComponents(found, inactiveToo);
    }
    const std::vector<std::unique_ptr<Component>>& Components() const { return _components; }

    // --- The end ---
    // At the end of the frame it and all below go; until then they keep their places.
    void Destroy();
    // Out of the scene within the call: all references to it are empty afterwards. A hook may do this to its own
    // object.
    void DestroyNow();
    void DestroyChildren();
    // A persistent object at the top of the scene stays when another scene is loaded.
    void SetPersistent(bool persistent) { _persistent = persistent; }
    bool IsPersistent() const { return _persistent; }

    SceneObject(const SceneObject&) = delete;
    ~SceneObject() override;

private:
    friend class Scene;
    friend class Component;
    friend class RectTransform;
    friend class Canvas;
    friend class CanvasPart;
    friend class CanvasGroup;
    friend class Cloning;
    friend class TemplateReader;

    SceneObject() = default;
    static std::unique_ptr<SceneObject> MakeInert(std::string name);
    void Add(std::unique_ptr<Component> component);
    void Attach(SceneObject* parent, int index = INT32_MAX);
    void Detach();
    std::vector<SceneObject*>& Siblings() const;
    void SwitchTree(bool on);
    void Mark(bool on, std::vector<Component*>& touched);
    void MarkMoved();
    void PlaceAt(const Matrix& world);
    void End();

    std::string _name;
    SceneObject* _parent = nullptr;
    std::vector<SceneObject*> _children;
    std::vector<std::unique_ptr<Component>> _components;
    RectTransform* _rect = nullptr;
    Canvas* _canvas = nullptr;
    CanvasPart* _parts = nullptr;          // those that are on
    mutable SceneObject* _twin = nullptr;  // its copy, while it is being copied

    Vec3 _position, _angles, _scale{1, 1, 1};
    Quaternion _rotation;
    mutable Matrix _toWorld;
    mutable bool _moved = true;  // and then so are all below: _toWorld must be computed anew

    int _layer = 0;
    unsigned _treeOrder = 0;
    bool _activeSelf = true, _active = false, _inert = false, _persistent = false, _dying = false, _gone = false;
};

template <class T>
T* Component::GetComponent() const {
    return _owner->GetComponent<T>();
}
template <class T>
T* Component::GetComponentInChildren(bool inactiveToo) const {
    return _owner->GetComponentInChildren<T>(inactiveToo);
}
template <class T>
T* Component::GetComponentInParent() const {
    return _owner->GetComponentInParent<T>();
}
template <class T>
std::vector<T*> Component::GetComponentsInChildren(bool inactiveToo) const {
    return _owner->GetComponentsInChildren<T>(inactiveToo);
}

}  // namespace engine
