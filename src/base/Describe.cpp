/*
 * Reads and writes values whose C++ type is known only at run time, flattens each class
 * description into one table, and finds classes by type, name or number. Static initialisers hand
 * their describing functions to detail::Register, which merely stores them. The first lookup
 * through TheRegistry calls them all and builds the indexes, which stay unchanged from then on. A
 * Class copies its bases' members with offsets counted from its own start, so lookups and casts
 * need no walk up the hierarchy.
 */
#include "base/Describe.h"

#include "base/Log.h"

#include <algorithm>
#include <cstring>
#include <typeindex>
#include <unordered_map>

namespace base {

// --- Type ---

std::string Type::Name() const { return TypeName(*cpp); }

// Widens by size and sign: the byte 0xFF gives -1 if signed and 255 if not. An unsigned 64-bit
// value above the int64_t range comes back negative, but SetInteger writes the same bits back.
int64_t Type::Integer(const void* value) const {
    switch (size) {
    case 1:
        return isSigned ? int64_t(*static_cast<const int8_t*>(value)) : *static_cast<const uint8_t*>(value);
    case 2:
        return isSigned ? int64_t(*static_cast<const int16_t*>(value)) : *static_cast<const uint16_t*>(value);
    case 4:
        return isSigned ? int64_t(*static_cast<const int32_t*>(value)) : *static_cast<const uint32_t*>(value);
    default:
        return *static_cast<const int64_t*>(value);
    }
}

// Keeps only the low bits that fit, without a range check: 300 stored in one byte becomes 44.
void Type::SetInteger(void* value, int64_t integer) const {
    // Must come before the narrowing, or 256 would lose its only set bit and be stored as false.
    if (kind == Kind::Bool) integer = integer != 0;
    switch (size) {
    case 1:
        *static_cast<uint8_t*>(value) = uint8_t(integer);
        break;
    case 2:
        *static_cast<uint16_t*>(value) = uint16_t(integer);
        break;
    case 4:
        *static_cast<uint32_t*>(value) = uint32_t(integer);
        break;
    default:
        *static_cast<uint64_t*>(value) = uint64_t(integer);
    }
}

double Type::Real(const void* value) const {
    return size == sizeof(float) ? *static_cast<const float*>(value) : *static_cast<const double*>(value);
}

void Type::SetReal(void* value, double real) const {
    if (size == sizeof(float)) {
        *static_cast<float*>(value) = float(real);
    } else {
        *static_cast<double*>(value) = real;
    }
}

// --- Member ---

void Member::Get(const void* object, void* value) const {
    if (what == What::Property) return get(At(object), value);
    if (!type->copy) throw BadCall(std::string(name) + " cannot be copied");
    type->copy(value, At(object));
}

bool Member::Set(void* object, const void* value) const {
    if (what == What::Property) {
        if (set) set(At(object), value);
        return set != nullptr;
    }
    if (type->copy) type->copy(At(object), value);
    return type->copy != nullptr;
}

// --- Class ---

Class::Class(std::string_view name, const Type& type, const Member* members, Creator creator)
    : type(type), creator(creator), _name(name.substr(name.rfind(':') + 1)) {
    // Bases go first so that the class's own members get higher indexes and win in _byName below.
    for (const Member* member = members; member->what != Member::What::End; member++) {
        if (member->what != Member::What::Base) continue;
        _members.push_back(*member);
        // Builds the base's description if it does not exist yet, so the order of registration
        // does not matter.
        const Class& base = member->base();
        // Only the first base counts for Base() and NumberInBase().
        if (!_base) {
            _base = &base;
            _numberInBase = member->number;
        }
        // Works on copies, leaving the base's table alone. A field at 8 in a base that starts at
        // 16 ends up at 24. The base's own Base entries come along too, which is why Is and As
        // need no recursion.
        for (Member inherited : base.Members()) {
            inherited.offset += member->offset;
            _members.push_back(inherited);
        }
    }
    for (const Member* member = members; member->what != Member::What::End; member++) {
        if (member->what == Member::What::Base) continue;
        _members.push_back(*member);
        if (member->what == Member::What::Field) _ownFields.push_back(*member);
    }
    for (size_t i = 0; i < _members.size(); i++) {
        const auto& member = _members[i];
        bool isValue = member.what == Member::What::Field || member.what == Member::What::Property;
        // A later member replaces an earlier one of the same name, so a redeclared field or
        // property hides the inherited one.
        if (isValue) _byName.insert_or_assign(std::string_view(member.name), uint32_t(i));
    }
}

const Member* Class::Find(std::string_view name) const {
    const uint32_t* index = _byName.Find(name);
    return index ? &_members[*index] : nullptr;
}

const Member* Class::FindField(int number) const {
    // Records number their fields from 1 without gaps, nearly always.
    if (number > 0 && size_t(number) <= _ownFields.size() && _ownFields[number - 1].number == number) {
        return &_ownFields[number - 1];
    }
    // Reached when numbers have gaps: with fields 1, 2 and 4, asking for 4 overshoots the three
    // entries and is found here. 0 marks a field without a number and never matches.
    for (const auto& field : _ownFields) {
        if (field.number == number && number != 0) return &field;
    }
    return nullptr;
}

// Returns all overloads, inherited ones first. The pointers lead into _members and stay valid as
// long as the class does.
std::vector<const Member*> Class::FindMethods(std::string_view name) const {
    std::vector<const Member*> found;
    for (const auto& member : _members) {
        if (member.what == Member::What::Method && member.name == name) found.push_back(&member);
    }
    return found;
}

bool Class::Is(const Class& other) const {
    if (this == &other) return true;
    return std::any_of(_members.begin(), _members.end(), [&](const Member& member) {
        return member.what == Member::What::Base && &member.base() == &other;
    });
}

// Adds the offset gathered through all levels of inheritance; null means that base is not among
// the bases.
void* Class::As(const Class& base, void* object) const {
    if (this == &base) return object;
    for (const auto& member : _members) {
        if (member.what == Member::What::Base && &member.base() == &base) return member.At(object);
    }
    return nullptr;
}

// --- All described classes ---

namespace {

auto& Registered() {
    // Created on first use because static initialisers of different files run in no fixed order,
    // and never deleted.
    static auto* list = new std::vector<const Class& (*)()>;
    return *list;
}

struct Registry {
    std::unordered_map<std::string, std::vector<const Class*>> byName;
    std::unordered_map<std::type_index, const Class*> byType;
    std::unordered_map<const Class*, std::unordered_map<int, const Class*>> subs;
    std::vector<const Class*> all;

    Registry() {
        for (auto* described : Registered()) {
            const Class& added = described();
            all.push_back(&added);
            byType[*added.type.cpp] = &added;
            std::string full = added.FullName();
            byName[full].push_back(&added);
            // A class outside any namespace would otherwise be listed twice under one name, and
            // FindClass would call it ambiguous.
            if (full != added.Name()) byName[std::string(added.Name())].push_back(&added);
            // 0 means that the class does not travel inside its base, so Sub(0) finds nothing.
            if (added.NumberInBase() == 0) continue;
            auto*& sub = subs[added.Base()][added.NumberInBase()];
            if (sub) LogError("{} and {} have the same number in {}", full, sub->FullName(), added.Base()->FullName());
            sub = &added;
        }
        std::sort(all.begin(), all.end(), [](auto* a, auto* b) { return a->FullName() < b->FullName(); });
    }
};

// Made when first asked for, when all static objects stand.
const Registry& TheRegistry() {
    // Whatever registers after this first call is not included, so no static initialiser should
    // look up a class.
    static const Registry registry;
    return registry;
}

template <class Map, class Key>
auto FindIn(const Map& map, const Key& key) {
    auto found = map.find(key);
    return found == map.end() ? nullptr : &found->second;
}

}  // namespace

bool detail::Register(const Class& (*described)()) {
    Registered().push_back(described);
    return true;
}

const Class* Class::Sub(int number) const {
    auto* subs = FindIn(TheRegistry().subs, this);
    auto* sub = subs ? FindIn(*subs, number) : nullptr;
    return sub ? *sub : nullptr;
}

const Class* FindClass(const std::type_info& type) {
    // Lists ask for the same class again and again.
    thread_local const std::type_info* lastType = nullptr;
    thread_local const Class* last = nullptr;
    // Each thread has its own pair, so no lock is needed. A miss is not remembered and searches
    // the map again.
    if (lastType == &type && last) return last;
    auto* found = FindIn(TheRegistry().byType, std::type_index(type));
    lastType = &type;
    return last = found ? *found : nullptr;
}

const Class* FindClass(std::string_view name) {
    auto* found = FindIn(TheRegistry().byName, std::string(name));
    if (!found) return nullptr;
    // A short name shared by two namespaces ends here; the full name still tells them apart.
    if (found->size() > 1) {
        throw BadData("several classes are called " + std::string(name) + ": " + found->front()->FullName() + " and " +
                      found->back()->FullName());
    }
    return found->front();
}

std::vector<const Class*> ClassesOf(const Class& base) {
    std::vector<const Class*> found;
    for (const Class* one : TheRegistry().all) {
        // Includes the base itself if it can be created.
        if (one->creator.create && one->Is(base)) found.push_back(one);
    }
    return found;
}

}  // namespace base
