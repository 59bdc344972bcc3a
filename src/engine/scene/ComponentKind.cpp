/*
 * Learns once per class what copying and the rosters need, from the first component of it that is
 * asked about. Members are split by whether their values can be copied as they are or must be gone
 * through for references. A class that is not described keeps both lists empty.
 */
#include "engine/scene/ComponentKind.h"

#include "engine/ui/RectTransform.h"

#include <typeindex>
#include <unordered_map>

namespace engine {

namespace {

// Whether a value of that type may refer to objects somewhere inside.
bool Refers(const base::Type& type, int depth = 0) {
    // Ends the search in types that contain themselves. True is the careful answer: the member is
    // then gone through piece by piece when it is copied.
    if (depth > 6) return true;
    switch (type.kind) {
    case base::Kind::Reference:
        return true;
    case base::Kind::List:
    case base::Kind::Map:
    case base::Kind::Optional:
    case base::Kind::Pointer:
        return Refers(*type.element, depth + 1);
    case base::Kind::Class:
        for (const auto& member : type.described().Members()) {
            if (member.what == base::Member::What::Field && Refers(*member.type, depth + 1)) return true;
        }
        return false;
    default:
        return false;
    }
}

ComponentKind Learn(const Component& component) {
    ComponentKind kind;
    kind.isRect = typeid(component) == typeid(RectTransform);
    kind.described = base::FindClass(typeid(component));
    if (!kind.described) return kind;
    auto* whole = static_cast<const char*>(dynamic_cast<const void*>(&component));
    kind.offset = size_t(reinterpret_cast<const char*>(&component) - whole);
    for (const auto& member : kind.described->Members()) {
        bool isValue =
            member.what == base::Member::What::Field || (member.what == base::Member::What::Property && member.set);
        if (!isValue || member.mark == std::string_view("derived")) continue;
        // A type without a copy function also lands in referring, even if it refers to nothing,
        // because Cloning can still copy it by its parts.
        bool isPlain = member.type->copy && !Refers(*member.type);
        (isPlain ? kind.plain : kind.referring).push_back(&member);
    }
    return kind;
}

}  // namespace

ComponentKind& ComponentKind::Of(const Component& component) {
    // References into an unordered_map outlive its growth, so components can hold on to their
    // kind.
    static std::unordered_map<std::type_index, ComponentKind> kinds;
    auto [place, isNew] = kinds.try_emplace(typeid(component));
    if (isNew) {
        place->second = Learn(component);
        place->second.needsRect = component.NeedsRect();
    }
    return place->second;
}

}  // namespace engine
