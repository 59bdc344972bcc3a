/*
 * Keeps each table as it was loaded and also with the overrides laid over it, and hands out the
 * second. SetTable puts rows in place at once, while SetOverrides only marks that something
 * changed. TriggerOnConfigUpdated then works the new overrides into the tables and sends one
 * update for all that has gathered since the last. Overrides of the backend also go to the
 * preferences, from where InitializeByContext brings them back at the next start.
 */
#include "config/Config.h"

#include "core/device/Preferences.h"
#include "core/log/BDebug.h"

#include <algorithm>

namespace Zelk {

namespace {

constexpr const char* BrainCloudConfigOverridePrefKey = "BC/Config_Overrides";

bool IsLocal(const ConfigTable& table) {
    return std::ranges::count(LocalConfigTables(), table.name, &ConfigTable::name) > 0;
}

}  // namespace

void Config::InitializeByContext(IContext& context) {
    _preferences = context.Find<Preferences>();
    if (!_preferences) return;
    std::string stored = _preferences->GetString(BrainCloudConfigOverridePrefKey);
    if (stored.empty()) return;
    try {
        // The flag makes the next TriggerOnConfigUpdated patch tables that were set before this
        // ran; those set later are patched in SetTable.
        _overridesChanged |= _overrides.Set(ConfigOverrides::Source::Backend, ConfigOverrides::FromText(stored));
    } catch (const base::BadData& error) {
        BDebug::LogError(LogCat::Config, "the stored overrides are no use: {}", error.what());
        // Otherwise the same text would fail again at each start.
        _preferences->DeleteKey(BrainCloudConfigOverridePrefKey);
    }
}

std::string Config::GetHash(std::string_view name) const {
    const Table* table = _tables.Find(name);
    return table ? table->hash : "";
}

void Config::SetTable(const ConfigTable& table, std::shared_ptr<const void> rows, const std::string& hash) {
    // A flat table without rows becomes an empty one. Other formats keep the null, which
    // ThrowIfUnread reports to whoever asks for a row.
    if (!rows && table.format == ConfigTable::Format::Flat) rows = table.MakeRows();
    auto [place, isNew] = _tables.try_emplace(table.name);
    // Written into the existing entry, since _byRow holds a pointer to it from the first time on.
    place->second = {table, rows, _overrides.Apply(table, rows), hash};
    if (isNew && !IsLocal(table)) _byRow.try_emplace(std::type_index(*table.Row().cpp), &place->second);
    if (!isNew || _loaded) _updated.Add(*table.Row().cpp);  // nobody has read anything before
}

void Config::UpdateBrainCloudConfigOverrides(const ConfigOverrides::Patches& properties) {
    SetOverrides(ConfigOverrides::Source::Backend, properties);
}

void Config::SetOverrides(ConfigOverrides::Source source, ConfigOverrides::Patches patches) {
    // Most logins bring what the last one brought; then no table changes and nothing is written.
    if (!_overrides.Set(source, patches)) return;
    _overridesChanged = true;
    // Without preferences the overrides still count, but only until the game ends.
    if (source != ConfigOverrides::Source::Backend || !_preferences) return;
    _preferences->SetString(BrainCloudConfigOverridePrefKey, ConfigOverrides::ToText(patches));
    _preferences->Save();
}

void Config::TriggerOnConfigUpdated() {
    if (std::exchange(_overridesChanged, false)) {
        for (auto& [name, table] : _tables) {
            // Starts from the original rows and not from the patched ones, so a change that is no
            // longer sent disappears: a 3 that was overridden with 5 is 3 again.
            auto rows = _overrides.Apply(table.table, table.original);
            // Apply returns the pointer it was given if no patch touched the table, and new rows
            // otherwise. A table that is patched both before and after is therefore announced even
            // if its values came out the same.
            if (rows == table.rows) continue;  // neither was nor is changed
            table.rows = std::move(rows);
            _updated.Add(*table.table.Row().cpp);
        }
    }
    if (_updated.rows.empty()) return;
    // Emptied before the listeners run, so tables that they set themselves wait for the next
    // trigger and are not lost.
    ConfigUpdate update = std::exchange(_updated, {});
    OnConfigUpdated.Guarded(update);
}

const Config::Table* Config::TableOf(const std::type_info& row) const {
    const auto* table = _byRow.Find(std::type_index(row));
    return table ? *table : nullptr;
}

std::shared_ptr<const void> Config::Find(const std::type_info& row, std::string_view name) const {
    const Table* table = name.empty() ? TableOf(row) : _tables.Find(name);
    // The rows are handed out as void, so the type is compared first: a name whose table has other
    // rows gives null and no wrong cast.
    return table && *table->table.Row().cpp == row ? table->rows : nullptr;
}

std::string Config::NameOf(const std::type_info& row) const {
    const Table* table = TableOf(row);
    return table ? table->table.name : "";
}

void Config::ThrowIfUnread(const std::type_info& row, std::string_view uid) const {
    const Table* table = TableOf(row);
    // Silent for a row type that no table has; only a table that was set without rows throws.
    if (!table || table->rows) return;
    throw base::NotFound(fmt::format("{} is null while trying to get {} from it", table->table.name, uid));
}

}  // namespace Zelk
