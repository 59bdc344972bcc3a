#pragma once

#include "base/Json.h"
#include "config/Config.h"

#include <nlohmann/json.hpp>

namespace Zelk {

// Puts these rows in place of the table's. Each is given the Uid of its key.
inline void SetTableFromJson(Config& config, const std::string& name, const std::string& json) {
    const ConfigTable table = FindConfigTable(name).value();
    base::Json named = base::ParseJson(json);
    for (auto& [uid, row] : named.items()) row.emplace("Uid", uid);
    const auto rows = table.MakeRows();
    base::JsonReader reader;
    reader.Read(named, *table.rows, rows.get());
    base::ThrowIfAny(reader.Errors());
    config.SetTable(table, rows, "test");
    config.TriggerOnConfigUpdated();
}

}  // namespace Zelk
