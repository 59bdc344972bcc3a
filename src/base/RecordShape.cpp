/*
 * Works out, once for each class, how its records are laid out as numbered fields, and keeps the
 * result in one table for the whole program. ShapeOf and RootField take the lock; beneath it Of
 * and Field call each other, so asking for one class also shapes the classes its numbered fields
 * hold. Neither inner method locks by itself.
 */
#include "base/RecordShape.h"

#include "base/Text.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <unordered_map>

namespace base {

namespace {

// Records can hold each other in circles, so a shape stands in the table before its fields are known. Everything that
// it reaches is made under the same lock; nobody sees half of it.
class Shapes {
public:
    const RecordShape& Of(const Class& type) {
        auto& shape = _shapes[&type];
        if (shape) return *shape;
        shape = std::make_unique<RecordShape>();
        RecordShape& made = *shape;  // the table may move while it grows
        // Climbs only while a class has a number in its base. Each step goes in front, so the
        // outermost base ends up first and the type itself last.
        for (const Class* level = &type; level; level = level->NumberInBase() ? level->Base() : nullptr) {
            made.levels.insert(made.levels.begin(), {level, level->NumberInBase(), {}});
        }
        for (auto& level : made.levels) {
            // Any address will do to see where the level's own part begins.
            char* whole = reinterpret_cast<char*>(uintptr_t(4096));
            auto start = uint32_t(static_cast<char*>(type.As(*level.type, whole)) - whole);
            for (const Member& member : level.type->OwnFields()) {
                // Number 0 keeps a member out of the shape.
                if (member.number == 0) continue;
                level.fields.push_back(
                    Field(member.name, member.number, start + uint32_t(member.offset), member.isPairs, *member.type));
            }
            std::sort(level.fields.begin(), level.fields.end(),
                      [](const auto& a, const auto& b) { return a.number < b.number; });
        }
        return made;
    }

    RecordField Field(const char* name, int number, uint32_t offset, bool isPairs, const Type& type) {
        const Type* inner = &type;
        // Descends to the innermost element. A map of int to lists sets isPairs, a list of maps to
        // int does not.
        while (inner->element) {
            if (inner->kind == Kind::Map && (inner->element->kind == Kind::List || inner->element->kind == Kind::Map)) {
                isPairs = true;
            }
            inner = inner->element;
        }
        // In a circle this returns the entry still being filled; its address holds, as each shape
        // has its own allocation.
        const RecordShape* shape = inner->kind == Kind::Class ? &Of(inner->described()) : nullptr;
        return {name, number, offset, BlankSize(type), isPairs, QuickOf(type), &type, shape};
    }

    std::recursive_mutex mutex;

private:
    static RecordField::Quick QuickOf(const Type& type) {
        if (type.kind == Kind::Enum && type.size == 4 && type.isSigned) return RecordField::Quick::Int;
        if (type == TypeOf<int>()) return RecordField::Quick::Int;
        if (type == TypeOf<Text>()) return RecordField::Quick::Text;
        return type == TypeOf<std::vector<int>>() ? RecordField::Quick::Ints : RecordField::Quick::No;
    }
    // A 4-byte integer gives 4, a 24-byte vector 24, a 2-byte integer 0.
    static uint32_t BlankSize(const Type& type) {
        switch (type.kind) {
        case Kind::String:
        case Kind::Class:
        case Kind::Value:
        case Kind::Optional:
            return 0;
        default:
            return type.size == 1 || type.size == 4 || type.size % 8 == 0 ? type.size : 0;
        }
    }

    std::unordered_map<const Class*, std::unique_ptr<RecordShape>> _shapes;
};

Shapes& TheShapes() {
    static Shapes shapes;
    return shapes;
}

}  // namespace

// The reference stays good after the lock is released, since entries are never removed or
// replaced.
const RecordShape& ShapeOf(const Class& type) {
    Shapes& shapes = TheShapes();
    std::lock_guard lock(shapes.mutex);
    return shapes.Of(type);
}

std::string RecordName(const Class& type) {
    std::string family = type.FullName();
    const size_t end = family.rfind("::");
    // For "game::PBConfig::Reward" the family is cut to "game::PBConfig", then to what follows its
    // last colon. With no colon left, npos + 1 wraps to 0 and keeps it whole.
    if (end == std::string::npos) return std::string(type.Name());
    family.resize(end);
    return family.substr(family.rfind(':') + 1) + "." + std::string(type.Name());
}

RecordField RootField(const Type& type) {
    Shapes& shapes = TheShapes();
    std::lock_guard lock(shapes.mutex);
    return shapes.Field("", 1, 0, true, type);
}

}  // namespace base
