/*
 * Searches the rows of the tables that ConfigTables() lists for texts that name an asset, and
 * writes one line per row that has any. TablesCheck::EachRow supplies the rows and WalkFields
 * their fields, so nested records, list elements and text keys of maps are searched too.
 */
#include "config/rules/ConfigChecker.h"

#include "config/ConfigTable.h"
#include "config/rules/FieldWalk.h"
#include "config/rules/TablesCheck.h"

#include <fmt/format.h>

namespace Zelk {

static std::string FieldsThatName(const base::Type& type, const void* row, std::string_view name) {
    // The slash is part of the ending: for "icon_coin", "ui/icon_coin" matches and "big_icon_coin"
    // does not.
    const std::string inFolder = fmt::format("/{}", name);
    std::string fields;
    WalkFields(type, row, [&](const WalkedField& field) {
        const std::string* text = field.Text();
        if (!text || text->empty() || (*text != name && !text->ends_with(inFolder))) return;
        fields += fmt::format("Class {} property {} ", field.owner, field.Name());
    });
    return fields;
}

bool ConfigChecker::ContainsString(const IConfig& tables, std::string_view name, std::string& uses) {
    uses.clear();
    TablesCheck walk(tables);
    for (const ConfigTable& table : ConfigTables()) {
        const base::Class& described = table.Row().described();
        walk.EachRow(*table.Row().cpp, [&](const void* row, RowCheck&) {
            const std::string fields = FieldsThatName(table.Row(), row, name);
            // Needs a text field Uid in the row type of each listed table.
            const auto& uid = *static_cast<const std::string*>(described.Find("Uid")->At(row));
            if (!fields.empty()) uses += fmt::format("{}(Config {} Uid {})\n", fields, described.Name(), uid);
        });
    }
    return !uses.empty();
}

}  // namespace Zelk
