/*
 * Turns the JSON of remote variable groups into trimmed texts and tells a group's observer about
 * changes. Content arrives by two ways: ResetWithCachedValues takes it from the cache, and
 * OnGroupChanged takes it from the service and writes it to the cache. Both go through GroupFrom
 * and end in Replace. A group has to be registered first, since neither way reaches an
 * unregistered name.
 */
#include "services/liveops/client/VariablesManager.h"

#include "core/log/BDebug.h"
#include "services/liveops/client/DashboardText.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

std::string CacheName(const std::string& group) { return "LPVar." + group; }

// What is empty or no text is passed over.
GroupData::Texts TextsOf(const base::Json& object) {
    GroupData::Texts texts;
    for (const auto& item : object.items()) {
        // Two keys that are the same after trimming share one entry, and the later text replaces
        // the earlier one.
        const std::string key = DashboardText::Trimmed(item.key()), text = DashboardText::Of(item.value());
        if (!key.empty() && !text.empty()) texts[key] = text;
    }
    return texts;
}

GroupData GroupFrom(const base::Json& value) {
    // A value that is no object gives an empty group instead of an error.
    if (!value.is_object()) return {};
    GroupData data{TextsOf(value), {}};
    for (const auto& item : value.items()) {
        const std::string key = DashboardText::Trimmed(item.key());
        // Only the outermost level makes subgroups: {"a": "x", "b": {"c": "y"}} gives the value a
        // = x and the subgroup b with c = y.
        if (!key.empty() && item.value().is_object()) data.subGroups[key] = TextsOf(item.value());
    }
    return data;
}

base::Json CachedFormOf(const GroupData& data) {
    auto form = base::Json::object();
    for (const auto& [name, texts] : data.subGroups) {
        form[name] = base::Json::object();
        for (const auto& [key, text] : texts) form[name][key] = text;
    }
    // The values come last, so a value that has the name of a subgroup takes its place in the
    // form.
    for (const auto& [key, text] : data.values) form[key] = text;
    return form;
}

// In whatever order their entries stand: the plain JSON type sorts them.
bool HaveSameContent(const GroupData& one, const GroupData& other) {
    return nlohmann::json(CachedFormOf(one)) == nlohmann::json(CachedFormOf(other));
}

}  // namespace

VariablesManager::VariablesManager(ILiveOpsService& service, LiveOpsCache& cache) : _service(service), _cache(cache) {
    service.ValueChanged.Add(this, &VariablesManager::OnGroupChanged);
}

void VariablesManager::RegisterCustomVarGroup(CustomVarGroup group) {
    // The name is copied first because the group is moved from in the next statement.
    const std::string name = group.groupName;
    if (_groups.try_emplace(name, Group{std::move(group), {}}).second) _service.Define(name, base::Json::object());
}

void VariablesManager::ResetWithCachedValues() {
    for (auto& [name, group] : _groups) Replace(group, GroupFrom(_cache.Get(CacheName(name))));
}

void VariablesManager::OnGroupChanged(const std::string& name) {
    Group* group = _groups.Find(name);
    if (!group) return;
    // The result is used without a test: RegisterCustomVarGroup has defined each name in _groups
    // at the service.
    const base::Json& value = *_service.ValueOf(name);
    if (value.empty()) {
        BDebug::Log(LogCat::Analytics, "Leanplum provided an empty group ({}) which may be caused by throttling issues",
                    name);
    }
    GroupData data = GroupFrom(value);
    _cache.Set(CacheName(name), CachedFormOf(data));
    Replace(*group, std::move(data));
}

void VariablesManager::Replace(Group& group, GroupData data) {
    if (HaveSameContent(group.data, data)) return;
    // The new data is in place before the observer runs. An exception from it ends here, so
    // ResetWithCachedValues still gets to the remaining groups.
    group.data = std::move(data);
    try {
        if (group.declaration.onChangesObserver) group.declaration.onChangesObserver(group.data);
    } catch (const std::exception& error) {
        base::LogWarning("Observer error for group '{}': {}", group.declaration.groupName, error.what());
    }
}

}  // namespace Zelk
