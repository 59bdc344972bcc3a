#pragma once

#include "config/ConfigOverrides.h"
#include "config/ConfigTable.h"
#include "config/IConfig.h"
#include "core/context/IContext.h"

namespace Zelk {

class Preferences;

// Holds the tables and hands them out. A ConfigsLoader fills it; so does a test:
//
//     auto bomb = std::make_shared<BoosterConfig>();
//     bomb->Uid = "bomb";
//     config.SetRows<BoosterConfig>({{"bomb", bomb}});
class Config : public base::Service, public IConfig, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Whether the table was asked for, with whatever result.
    bool HasConfig(std::string_view name) const { return _tables.contains(name); }
    std::string GetHash(std::string_view table) const override;
    bool Loaded() const override { return _loaded; }
    void SetLoaded() { _loaded = true; }
    void UpdateBrainCloudConfigOverrides(const ConfigOverrides::Patches& properties) override;
    void TriggerOnConfigUpdated() override;
    using IConfig::GetHash;

    // Takes the table's rows, with what overrides change in them. No rows: its file could not be read.
    void SetTable(const ConfigTable& table, std::shared_ptr<const void> rows, const std::string& hash);
    template <class T>
    void SetRows(typename ConfigDict<T>::Rows rows) {
        using Rows = typename ConfigDict<T>::Rows;
        std::string name = NameOf(typeid(T));
        if (name.empty()) name = base::TypeOf<T>().Name();
        SetTable({name, {}, &base::TypeOf<Rows>()}, std::make_shared<const Rows>(std::move(rows)), {});
    }

    // Changes single rows, from the next TriggerOnConfigUpdated on. Those of the backend are kept for the next start.
    void SetOverrides(ConfigOverrides::Source source, ConfigOverrides::Patches patches);

private:
    struct Table {
        ConfigTable table;
        std::shared_ptr<const void> original, rows;  // the same where nothing is overridden
        std::string hash;
    };

    const Table* TableOf(const std::type_info& row) const;
    std::shared_ptr<const void> Find(const std::type_info& row, std::string_view name) const override;
    std::string NameOf(const std::type_info& row) const override;
    void ThrowIfUnread(const std::type_info& row, std::string_view uid) const override;

    base::OrderedMap<std::string, Table> _tables;
    base::OrderedMap<std::type_index, const Table*> _byRow;  // the first with such rows that is not a local one
    ConfigOverrides _overrides;
    bool _overridesChanged = false;
    ConfigUpdate _updated;
    bool _loaded = false;
    base::Ref<Preferences> _preferences;
};

}  // namespace Zelk
