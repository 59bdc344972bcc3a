/*
 * Makes a second tree of objects and components from a given one, by way of the described members
 * of each class. The first pass leaves in each source object, and in each component that it
 * copies, a pointer to its copy, _twin. The second pass needs these to turn references, so it
 * cannot start before the whole tree is copied. Then the twins are cleared, and only the finished
 * copy is attached and, where it is to be active, switched on.
 */
#include "engine/scene/ComponentKind.h"
#include "engine/scene/Scene.h"
#include "engine/ui/RectTransform.h"

namespace engine {

using base::Kind;
using base::Type;

// Copies a tree of objects: first all objects with their plain fields, then the fields that refer to objects, so that
// those inside the tree can be turned to the copies.
class Cloning {
public:
    static SceneObject& Run(const SceneObject& source, SceneObject* parent) {
        bool inert = parent && parent->_inert;
        SceneObject* copy = CopyObjects(source, inert);
        CopyReferences(source);
        // A twin left behind would mislead a later clone: a reference from another tree to this
        // object would be turned to the present copy.
        Forget(source);
        copy->Attach(parent);
        bool active = copy->_activeSelf && (!parent || parent->_active);
        // Last of all, so that hooks of the copies find fields, references and parent in place.
        // Under an inert parent nothing is switched on.
        if (active && !inert) copy->SwitchTree(true);
        return *copy;
    }

private:
    static SceneObject* CopyObjects(const SceneObject& source, bool inert) {
        auto* copy = new SceneObject;
        source._twin = copy;
        copy->_name = source._name;
        copy->_position = source._position;
        copy->_angles = source._angles;
        copy->_rotation = source._rotation;
        copy->_scale = source._scale;
        copy->_layer = source._layer;
        copy->_activeSelf = source._activeSelf;
        copy->_inert = inert;
        copy->_components.reserve(source._components.size());
        for (auto& component : source._components) CopyComponent(*component, *copy);
        copy->_children.reserve(source._children.size());
        for (auto* child : source._children) {
            SceneObject* copied = CopyObjects(*child, inert);
            copied->_parent = copy;
            copy->_children.push_back(copied);
        }
        return copy;
    }

    static void CopyComponent(Component& source, SceneObject& owner) {
        // Cleared before the ways out below: a component that is skipped has no twin, and
        // CopyReferences passes it over.
        source._twin = nullptr;
        ComponentKind& kind = *source._kind;
        if (source._dying) return;
        if (!kind.described || !kind.described->creator.create) {
            return base::LogError("{}: {} is not described and cannot be copied", owner._name,
                                  base::TypeName(typeid(source)));
        }
        // The creator returns the start of the whole object, and the Component may lie further in,
        // behind another base. With an offset of 16 it begins 16 bytes after to.
        void* to = kind.described->creator.create();
        auto& copy = *reinterpret_cast<Component*>(static_cast<char*>(to) + kind.offset);
        source._twin = &copy;
        owner._components.emplace_back(&copy);
        copy._owner = &owner;
        copy._kind = &kind;
        // Of the component's state only this flag is taken over. Created, started and on stay
        // false and no coroutine is copied, so the copy begins its life anew.
        copy._enabled = source._enabled;
        if (kind.isRect) owner._rect = static_cast<RectTransform*>(&copy);
        const void* from = Whole(source);
        for (const auto* member : kind.plain) {
            if (member->what == base::Member::What::Field) {
                member->type->copy(member->At(to), member->At(from));
            } else {
                CopyProperty(*member, to, from);
            }
        }
    }

    // A dynamic_cast to void gives the start of the most derived object, from which At counts. The
    // const is cast away because the same function also serves the copy, which is written to.
    static void* Whole(const Component& component) { return const_cast<void*>(dynamic_cast<const void*>(&component)); }

    static void CopyProperty(const base::Member& member, void* to, const void* from) {
        // A property has no address to copy from, so its value passes through a temporary one. Up
        // to 64 bytes it lies on the stack; only larger types take a base::Value.
        alignas(std::max_align_t) char room[64];
        if (member.type->size <= sizeof room) {
            member.type->construct(room);
            member.get(member.At(from), room);
            member.set(member.At(to), room);
            member.type->destroy(room);
        } else {
            base::Value value(*member.type);
            member.get(member.At(from), value.At());
            member.set(member.At(to), value.At());
        }
    }

    // Walks the source, not the copy, since the twins are kept there. A field is copied straight
    // into its place; a property is read into one value, turned into a second and then set, so
    // that its setter sees only the turned one.
    static void CopyReferences(const SceneObject& source) {
        for (auto& component : source._components) {
            if (!component->_twin || component->_kind->referring.empty()) continue;
            const void* from = Whole(*component);
            void* to = Whole(*component->_twin);
            for (const auto* member : component->_kind->referring) {
                if (member->what == base::Member::What::Field) {
                    Copy(*member->type, member->At(to), member->At(from));
                } else {
                    base::Value original(*member->type), turned(*member->type);
                    member->get(member->At(from), original.At());
                    Copy(*member->type, turned.At(), original.At());
                    member->set(member->At(to), turned.At());
                }
            }
        }
        for (auto* child : source._children) CopyReferences(*child);
    }

    static void Forget(const SceneObject& source) {
        source._twin = nullptr;
        for (auto& component : source._components) component->_twin = nullptr;
        for (auto* child : source._children) Forget(*child);
    }

    // Any described value, also one whose C++ type cannot be copied as a whole.
    static void Copy(const Type& type, void* to, const void* from) {
        switch (type.kind) {
        case Kind::Reference:
            type.refer(to, Turned(type.target(from)));
            return;
        case Kind::List:
        case Kind::Map:
            type.clear(to);
            type.Each(from, [&](const void* key, const void* element) {
                // Elements are built apart and then inserted, so that references within them, and
                // within keys, are turned as well.
                base::Value copied(*type.element);
                Copy(*type.element, copied.At(), element);
                if (key) {
                    base::Value copiedKey(*type.key);
                    Copy(*type.key, copiedKey.At(), key);
                    type.insert(to, copiedKey.At(), copied.At());
                } else {
                    type.insert(to, nullptr, copied.At());
                }
            });
            return;
        case Kind::Optional:
            if (const void* held = type.get(from)) return Copy(*type.element, type.make(to), held);
            return type.reset(to);
        case Kind::Pointer:
            return CopyPointer(type, to, from);
        case Kind::Class:
            // Only fields count within a nested class; properties are left out here, unlike those
            // of the component itself.
            for (const auto& member : type.described().Members()) {
                if (member.what == base::Member::What::Field) Copy(*member.type, member.At(to), member.At(from));
            }
            return;
        default:
            type.copy(to, from);
        }
    }

    // Keeps the real class of what is held: if a pointer to a base holds a derived object, a
    // derived one is created, handed over as that base, and then filled from the whole original.
    // Where no real class is known, the declared one is used.
    static void CopyPointer(const Type& type, void* to, const void* from) {
        const void* held = type.get(from);
        if (!held) return type.reset(to);
        const base::Class* real = type.dynamic ? type.dynamic(from) : nullptr;
        if (!real) return Copy(*type.element, type.make(to), held);
        void* made = real->creator.create();
        type.adopt(to, real->As(type.element->described(), made));
        Copy(real->type, made, type.whole(from));
    }

    // Inside a cloned tree, a child that refers to its parent gets the parent's copy. What has no
    // twin stays as it is: null, an object outside the tree, or a component that was skipped.
    static base::Object* Turned(base::Object* target) {
        if (auto* component = dynamic_cast<Component*>(target)) return component->_twin ? component->_twin : target;
        if (auto* object = dynamic_cast<SceneObject*>(target)) return object->_twin ? object->_twin : target;
        return target;
    }
};

SceneObject& SceneObject::Clone(SceneObject* parent) const { return Cloning::Run(*this, parent); }

}  // namespace engine
