#include "config/Config.h"

#include "base/Json.h"
#include "core/BDebug.h"
#include "core/Preferences.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

constexpr const char* BrainCloudConfigOverridePrefKey = "BC/Config_Overrides";

}  // namespace

void Config::InitializeByContext(IContext& context) {
    _preferences = context.Find<Preferences>();
    if (!_preferences) return;
    std::string stored = _preferences->GetString(BrainCloudConfigOverridePrefKey);
    if (stored.empty()) return;
    try {
        ConfigOverrides::Patches patches;
        base::FromJson(base::ParseJson(stored, BrainCloudConfigOverridePrefKey), patches);
        Override(ConfigOverrides::Source::Backend, std::move(patches));
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::Config, "the stored overrides are no use: {}", error.what());
    }
}

std::string Config::GetHash(std::string_view name) const {
    const Table* table = _tables.Find(name);
    return table ? table->hash : "";
}

void Config::SetTable(const ConfigTable& table, std::shared_ptr<const void> rows, const std::string& hash) {
    auto [place, isNew] = _tables.try_emplace(table.name);
    if (isNew) _names.try_emplace(std::type_index(*table.Row().cpp), table.name);
    place->second = {table, rows, _overrides.Apply(table, rows), hash};
    if (!isNew || _loaded) _updated.Add(*table.Row().cpp);  // nobody has read anything before
}

void Config::SetOverrides(ConfigOverrides::Source source, ConfigOverrides::Patches patches) {
    if (source == ConfigOverrides::Source::Backend && _preferences) {
        _preferences->SetString(BrainCloudConfigOverridePrefKey,
                                base::ToJson(base::TypeOf<decltype(patches)>(), &patches).dump());
        _preferences->Save();
    }
    Override(source, std::move(patches));
}

void Config::Override(ConfigOverrides::Source source, ConfigOverrides::Patches patches) {
    _overrides.Set(source, std::move(patches));
    _overridesChanged = true;
}

void Config::TriggerOnConfigUpdated() {
    if (std::exchange(_overridesChanged, false)) {
        for (auto& [name, table] : _tables) {
            auto rows = _overrides.Apply(table.table, table.original);
            if (rows == table.rows) continue;  // neither was nor is changed
            table.rows = std::move(rows);
            _updated.Add(*table.table.Row().cpp);
        }
    }
    if (_updated.rows.empty()) return;
    ConfigUpdate update = std::exchange(_updated, {});
    OnConfigUpdated.Guarded(update);
}

std::shared_ptr<const void> Config::Find(const std::type_info& row, std::string_view name) const {
    const std::string* known = name.empty() ? _names.Find(std::type_index(row)) : nullptr;
    const Table* table = _tables.Find(known ? std::string_view(*known) : name);
    return table && *table->table.Row().cpp == row ? table->rows : nullptr;
}

std::string Config::NameOf(const std::type_info& row) const {
    const std::string* name = _names.Find(std::type_index(row));
    return name ? *name : "";
}

}  // namespace Zelk
