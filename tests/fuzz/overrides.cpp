// The patch of one table, and the same text as all that a backend has sent.
#include "Tables.h"

#include "base/Json.h"
#include "config/ConfigOverrides.h"

#include <nlohmann/json.hpp>

using namespace Zelk;

std::vector<std::string> fuzz::Seeds() {
    std::vector<std::string> seeds;
    for (const ConfigTable& table : ConfigTables()) {
        // The leading char counts the seeds made so far, so the first table gets 0 and the second
        // 1. Feed picks its table out of these same bytes.
        seeds.push_back(char(seeds.size()) + base::ToJson(*table.rows, FilledRows(table).get()).dump());
    }
    seeds.push_back(R"(%{"a": {"GoodTileKindGoalsFb": [{"Key": "Red", "Value": 3.0}]}, "b": "{\"Name\": null}"})");
    // Two thousand arrays inside each other, for a reader that goes one call deeper with each
    // bracket.
    seeds.push_back("%" + std::string(2000, '[') + std::string(2000, ']'));
    return seeds;
}

void fuzz::Feed(std::string_view bytes) {
    const ConfigTable& table = TableOf(bytes, ConfigTables());
    const auto rows = FilledRows(table);
    // Taken before Apply, so that the comparison further down notices a patch written into the
    // shared rows instead of a copy.
    const std::string before = table.Write(rows.get());

    ConfigOverrides overrides;
    overrides.Set(ConfigOverrides::Source::Backend, {{table.name, std::string(bytes)}});
    const auto patched = overrides.Apply(table, rows);
    Expect(table.rows->count(patched.get()) >= 1, "no row is lost");
    table.rows->Each(patched.get(), [&](const void*, const void* row) {
        Expect(table.rows->element->get(row) != nullptr, "no row is null");
    });
    Expect(table.Write(rows.get()) == before, "the rows that were handed out stay as they are");

    const auto patches = ConfigOverrides::FromText(bytes);
    // Two parsed results are compared, not two texts, because spacing and order in the input need
    // not come back.
    Expect(ConfigOverrides::FromText(ConfigOverrides::ToText(patches)) == patches, "patches survive the preferences");
}
