#pragma once

#include "engine/scene/SceneObject.h"

#include <memory>

namespace engine {

// What clips change besides an object's posture: its own switch, or a described field of a component. Remembers the
// value that it has without them.
class ClipField {
public:
    enum class Kind : uint8_t { Switch, Number, Color, Step };

    // "active", "fillAmount", "Image.sprite", "rect.size.x" … Null if the object has nothing of that name.
    static std::unique_ptr<ClipField> Find(SceneObject& object, const std::string& name);

    bool Is(const SceneObject& object, const std::string& name) const { return _object == &object && _name == name; }
    Kind GetKind() const { return _kind; }
    // A value for steps, from its text; null if it is none.
    std::unique_ptr<base::Value> ReadStep(const std::string& text) const;

    Color value;                        // a number or switch is the red part
    const base::Value* step = nullptr;  // null: as without clips

    void Clear() {
        value = _rest;
        step = nullptr;
    }
    void Write();

private:
    bool Choose(const std::string& name);
    bool FindIn(Component& component, const std::string& name);
    void Read();

    base::Ref<SceneObject> _object;
    std::string _name;
    Kind _kind = Kind::Switch;
    base::Ref<Component> _component;
    void* _whole = nullptr;  // the component, as its description sees it
    const base::Member* _member = nullptr;
    const base::Member* _part = nullptr;  // a number within the member

    std::unique_ptr<base::Value> _room;  // on the way to and from the member
    std::unique_ptr<base::Value> _restStep;
    Color _rest;
    const base::Value* _written = nullptr;
};

}  // namespace engine
