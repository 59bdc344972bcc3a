/*
 * Walks a described value depth first and hands each part to a visitor, a holder before what it
 * holds. Path and place grow side by side: rules pick fields by the path, and findings show the
 * place.
 */
#include "config/rules/FieldWalk.h"

#include <fmt/format.h>

namespace Zelk {

static std::string Below(const std::string& path, const std::string& name) {
    return path.empty() ? name : path + "." + name;
}

static void WalkField(const WalkedField& field, const std::function<void(const WalkedField&)>& visit) {
    visit(field);
    const auto& [type, value, path, place, owner] = field;
    if (type.kind == base::Kind::Optional || type.kind == base::Kind::Pointer) {
        // A filled optional is thus visited twice under one path, first itself and then its
        // content; an empty one is visited once.
        if (const void* held = type.get(value)) WalkField({*type.element, held, path, place, owner}, visit);
    } else if (type.kind == base::Kind::Class) {
        for (const base::Member& member : type.described().Members()) {
            if (member.what != base::Member::What::Field) continue;
            WalkField({*member.type, member.At(value), Below(path, member.name), Below(place, member.name),
                       type.described().Name()},
                      visit);
        }
    } else if (type.kind == base::Kind::List) {
        int i = 0;
        type.Each(value, [&](const void*, const void* element) {
            const std::string itsPlace = fmt::format("{}[{}]", field.place, i++);
            WalkField({*field.type.element, element, field.path, itsPlace, field.owner}, visit);
        });
    } else if (type.kind == base::Kind::Map && type.key->kind == base::Kind::String) {
        // Only the keys are visited, not the values. A key "gold" in Price.Currencies has that
        // path and the place "Price.Currencies.gold".
        type.Each(value, [&](const void* key, const void*) {
            const auto& name = *static_cast<const std::string*>(key);
            visit({*field.type.key, key, field.path, Below(field.place, name), field.owner});
        });
    }
}

void WalkFields(const base::Type& type, const void* row, const std::function<void(const WalkedField&)>& visit) {
    // The row itself is visited first, with an empty path and no owner.
    WalkField({type, row, "", ""}, visit);
}

}  // namespace Zelk
