/*
 * Stores the values that a material sets over those its look starts with. A Property turns a name
 * into a small number once, through a locked table shared by all, so that lookups compare numbers
 * instead of texts. Reads go through Find() and, for vectors, fall back on the look's start value.
 * Writes go through Entry(), which also gives the material a new revision, so a change can be
 * noticed by comparing numbers.
 */
#include "engine/draw/Material.h"

#include "base/Log.h"
#include "engine/draw/Looks.h"

#include <algorithm>
#include <deque>
#include <mutex>
#include <set>
#include <unordered_map>

namespace engine {

namespace {

// The keys of `ids` are views into the strings of `all`. A deque does not move its elements when
// it grows at the end; a vector would, and would leave the views dangling.
struct Names {
    std::mutex lock;
    std::deque<std::string> all;
    std::unordered_map<std::string_view, int> ids;
};

// Made at first use and not destroyed, so static Property objects can rely on it at start and
// exit.
Names& PropertyNames() {
    static auto* names = new Names;
    return *names;
}

// One counter serves all materials, so a new revision differs from those handed out before,
// whichever material had them.
unsigned NextRevision() {
    static unsigned last = 0;
    return ++last;
}

int FindLook(std::string_view name) {
    const auto looks = Looks();
    for (std::size_t i = 0; i < looks.size(); ++i) {
        if (looks[i].name == name) return int(i);
    }
    // Remembers the unknown names, so that each is logged once and not for every material.
    static std::set<std::string, std::less<>> reported;
    if (reported.emplace(name).second) base::LogWarning("no look is called \"{}\"; it draws as \"Plain\"", name);
    return 0;
}

const LookProperty* FindProperty(int look, const Property& property) {
    // The ids of all looks' properties, in their order.
    static const std::vector<std::vector<int>> ids = [] {
        std::vector<std::vector<int>> all;
        for (const auto& known : Looks()) {
            auto& list = all.emplace_back();
            for (const LookProperty& p : known.properties) list.push_back(Property(p.name).Id());
        }
        return all;
    }();
    const auto& list = ids[std::size_t(look)];
    const auto found = std::find(list.begin(), list.end(), property.Id());
    // The lists run parallel to Looks(), so a position among the ids is the position among the
    // properties.
    return found == list.end() ? nullptr : &Looks()[std::size_t(look)].properties[std::size_t(found - list.begin())];
}

}  // namespace

Property::Property(std::string_view name) {
    Names& names = PropertyNames();
    const std::lock_guard guard(names.lock);
    const auto found = names.ids.find(name);
    if (found != names.ids.end()) {
        _id = found->second;
        return;
    }
    _id = int(names.all.size());
    // The key must view the stored string, as the caller's text may be gone after this call.
    names.ids.emplace(names.all.emplace_back(name), _id);
}

const std::string& Property::Name() const {
    Names& names = PropertyNames();
    const std::lock_guard guard(names.lock);
    // The reference outlives the lock, which is fine as names are neither moved nor removed.
    return names.all[std::size_t(_id)];
}

Material::Material(std::string name, std::string_view look)
    : _name(std::move(name)), _look(FindLook(look)), _revision(NextRevision()) {}

std::string_view Material::Look() const { return Looks()[std::size_t(_look)].name; }

const Material::Value* Material::Find(const Property& property) const {
    for (const Value& value : _values) {
        if (value.id == property.Id()) return &value;
    }
    return nullptr;
}

// Counts as a change even if the entry exists, so call it just for writing. Use the reference at
// once, before another entry is added.
Material::Value& Material::Entry(const Property& property) {
    _revision = NextRevision();
    for (Value& value : _values) {
        if (value.id == property.Id()) return value;
    }
    return _values.emplace_back(Value{property.Id(), {}, nullptr});
}

bool Material::Has(const Property& property) const { return Find(property) || FindProperty(_look, property); }

// The material's own value comes first, then the look's start value, then zeros for a property
// that the look does not know.
Vec4 Material::GetVector(const Property& property) const {
    if (const Value* value = Find(property)) return value->vector;
    const LookProperty* known = FindProperty(_look, property);
    return known ? known->start : Vec4{};
}

Color Material::GetColor(const Property& property) const {
    const Vec4 v = GetVector(property);
    return {v.x, v.y, v.z, v.w};
}

std::shared_ptr<Texture> Material::GetTexture(const Property& property) const {
    const Value* value = Find(property);
    return value ? value->texture : nullptr;
}

void Material::Set(const Property& property, const Vec4& value) {
    // Setting the same vector again keeps the revision. A first value is stored even if it equals
    // the look's start; a texture gets a new revision each time.
    if (const Value* old = Find(property); old && old->vector == value) return;
    Entry(property).vector = value;
}

void Material::Set(const Property& property, std::shared_ptr<Texture> texture) {
    Entry(property).texture = std::move(texture);
}

}  // namespace engine
