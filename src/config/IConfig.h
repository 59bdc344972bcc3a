#pragma once

#include "base/Event.h"
#include "config/ConfigDict.h"

#include <algorithm>
#include <typeindex>
#include <typeinfo>
#include <vector>

namespace Zelk {

// The tables that changed, named by their rows: if (update.Has<BoosterConfig>()) …
struct ConfigUpdate {
    std::vector<std::type_index> rows;

    template <class T>
    bool Has() const {
        return Has(typeid(T));
    }
    bool Has(const std::type_info& row) const { return std::find(rows.begin(), rows.end(), row) != rows.end(); }
    void Add(const std::type_info& row) {
        if (!Has(row)) rows.push_back(row);
    }
};

// All that the game can look up about itself. A table that is not there is empty.
class IConfig {
public:
    virtual ~IConfig() = default;

    // config.Get<BoosterConfig>()         all boosters …
    // config.Get<BoosterConfig>("bomb")   … or one of them; null if there is none
    template <class T>
    ConfigDict<T> Get() const {
        return GetTable<T>({});
    }
    template <class T>
    std::shared_ptr<const T> Get(std::string_view uid) const {
        return Get<T>().Get(uid);
    }
    // The same for a caller that cannot go on without the table: throws NotFound if it is a protobuf table whose file
    // could not be read.
    template <class T>
    std::shared_ptr<const T> GetFromDictionary(std::string_view uid) const {
        auto row = Get<T>(uid);
        if (!row) ThrowIfUnread(typeid(T), uid);
        return row;
    }
    // The one row by which a table of settings is read; null if there is none.
    template <class T>
    std::shared_ptr<const T> TryGetDefaultFromDictionary() const {
        auto rows = Get<T>();
        auto row = rows.Get("default");
        return row ? row : rows.Get("Default");
    }
    // The same, but never null: without such a row, nothing is set.
    template <class T>
    std::shared_ptr<const T> GetDefault() const {
        static const auto nothing = std::make_shared<const T>();
        auto row = TryGetDefaultFromDictionary<T>();
        return row ? row : nothing;
    }
    // Where several tables have the same rows, as the texts of all languages do:
    // GetTable<TextConfig>("FBTextConfig-EN").
    template <class T>
    ConfigDict<T> GetTable(std::string_view name) const {
        using Rows = typename ConfigDict<T>::Rows;
        return ConfigDict<T>(std::static_pointer_cast<const Rows>(Find(typeid(T), name)));
    }

    // Names the version of a table, for reports.
    virtual std::string GetHash(std::string_view table) const = 0;
    template <class T>
    std::string GetHash() const {
        return GetHash(NameOf(typeid(T)));
    }

    virtual bool Loaded() const = 0;

    // The backend's global properties, as each login brings them: the name of a table, and as JSON what changes in its
    // rows. They count from the next TriggerOnConfigUpdated on, and are kept for the next start.
    virtual void UpdateBrainCloudConfigOverrides(const base::OrderedMap<std::string, std::string>& /*properties*/) {}

    // Tells what changed since it was last called, so that no table changes in the middle of a screen.
    virtual void TriggerOnConfigUpdated() = 0;
    base::Event<const ConfigUpdate&> OnConfigUpdated;

protected:
    friend class TablesCheck;
    // The rows of the table with that name, or else of the first one with such rows; null if there is none.
    virtual std::shared_ptr<const void> Find(const std::type_info& row, std::string_view name) const = 0;
    virtual std::string NameOf(const std::type_info& row) const = 0;
    virtual void ThrowIfUnread(const std::type_info& /*row*/, std::string_view /*uid*/) const {}
};

}  // namespace Zelk
