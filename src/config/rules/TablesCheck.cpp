/*
 * Walks the rows of config tables and gathers all findings of a run in one list. Run first checks
 * the tables in general and then calls each registered ContentRule, which comes back through Each
 * or Refers. Both lead to EachRow, which makes one RowCheck per walk and moves it from row to row.
 * The sets of uids are built when first asked for and kept until the run ends, so the tables must
 * stay unchanged meanwhile.
 */
#include "config/rules/TablesCheck.h"

#include "config/ConfigTable.h"
#include "config/rules/FieldWalk.h"
#include "config/tables/System.h"
#include "core/device/IServerPictures.h"

#include <fmt/format.h>

namespace Zelk {

namespace {

// The tables that the game reads by their row "default".
const std::set<std::string_view> tablesOfSettings = {
    "AssistSystemConfig",   "CollectionConfig",        "DefaultNamesConfig", "FurryPalsMetaConfig",
    "GameEventMetaConfig",  "GoalScoreConfig",         "HintSystemConfig",   "LevelAdsConfig",
    "MiscConfig",           "NotificationsMetaConfig", "PlayerSkillConfig",  "SocialConfig",
    "StealsConfig",         "SuperBoostConfig",        "SystemConfig",       "ThemeMetaConfig",
    "VIPProductsMetaConfg", "WeeklyLeaderboardConfig"};

// Follows a dotted path through the types alone, so it needs no row. Lists and optionals are
// stepped through without using up a part of the path, which is why "Packs.Price" needs no
// position. A path may end at a map but not go on below it.
bool HasField(const base::Type& type, std::string_view path) {
    if (path.empty()) return true;
    if (type.kind != base::Kind::Class)
        return type.element && type.kind != base::Kind::Map && HasField(*type.element, path);
    const size_t dot = std::min(path.find('.'), path.size());
    const base::Member* member = type.described().Find(path.substr(0, dot));
    // At the last name dot is the length of the path, and substr would throw at dot + 1. The limit
    // gives an empty rest instead, which ends the recursion with true.
    return member && HasField(*member->type, path.substr(std::min(dot + 1, path.size())));
}

}  // namespace

// Texts are checked in English, which stands in for what another language lacks. A device may have only the player's.
ConfigTable TablesCheck::TableWith(const std::type_info& row) {
    const auto table = FindConfigTable(row == typeid(TextConfig) ? "FBTextConfig-EN" : GetKey(row));
    if (!table) throw base::BadCall(base::TypeName(row) + " is the row of no table");
    return *table;
}

void TablesCheck::NeedField(const base::Type& row, std::string_view path) {
    if (!HasField(row, path)) throw base::BadCall(fmt::format("{} has no field {}", row.Name(), path));
}

std::vector<Finding> TablesCheck::Run(const IConfig& tables) {
    TablesCheck check(tables);
    check.CheckEveryTable();
    for (const auto& rule : base::Registry<ContentRule>::All()) rule.entry.check(check);
    // The list is a member of a local object, so without the move it would be copied.
    return std::move(check._findings);
}

void TablesCheck::EachRow(const std::type_info& row, const std::function<void(const void*, RowCheck&)>& checkRow) {
    const ConfigTable table = TableWith(row);
    auto rows = _tables.Find(row, table.name);
    if (!rows && row == typeid(TextConfig)) rows = _tables.Find(row, {});
    // A missing table is passed over like an empty one, without a finding.
    if (!rows) return;
    RowCheck check(*this, row);
    table.rows->Each(rows.get(), [&](const void* uid, const void* held) {
        // This uid is the key that the row is stored under, not its field Uid; CheckEveryTable
        // compares the two.
        check._uid = *static_cast<const std::string*>(uid);
        check._object = table.rows->element->get(held);
        checkRow(check._object, check);
    });
}

bool TablesCheck::HasRow(const std::type_info& row, const std::string& uid) {
    const auto [uids, isNew] = _uids.try_emplace(row);
    // Walks with a RowCheck of its own, so a rule can ask for another table, or its own, in the
    // middle of a walk without disturbing the current row.
    if (isNew) EachRow(row, [&known = uids->second](const void*, RowCheck& check) { known.insert(check._uid); });
    return uids->second.contains(uid);
}

void TablesCheck::Refers(const std::type_info& row, const References& fields) {
    const base::Type& type = TableWith(row).Row();
    // Done before the walk, so that a wrong path throws even when the table has no rows.
    for (const auto& [path, kind] : fields) NeedField(type, path);
    EachRow(row, [&](const void* object, RowCheck& check) {
        WalkFields(type, object, [&](const WalkedField& walked) {
            const auto field = fields.find(walked.path);
            // A list is visited under the same path as its elements but is no text, so only the
            // elements reach Names.
            if (field != fields.end() && walked.Text()) check.Names(field->second, *walked.Text(), walked.place);
        });
    });
}

void TablesCheck::CheckEveryTable() {
    const auto checkTable = [this](const ConfigTable& table) {
        const base::Class& described = table.Row().described();
        const std::type_info& type = *table.Row().cpp;
        bool hasRows = false;
        EachRow(type, [&](const void* row, RowCheck& check) {
            hasRows = true;
            const auto& uid = *static_cast<const std::string*>(described.Find("Uid")->At(row));
            check.Need(uid == check._uid, "Uid", "differs from the name of the row");
            // Files are sorted by the bytes of their keys, and readers agree on that order only for ASCII.
            check.Need(std::ranges::all_of(check._uid, [](char sign) { return sign >= ' ' && sign <= '~'; }), "",
                       "is not plain ASCII");
            WalkFields(table.Row(), row, [&check](const WalkedField& field) {
                // Looks at every text that the walk reaches, whatever its field, and leaves the
                // verdict on the picture to the game.
                if (field.Text() && IServerPictures::IsOwn(*field.Text()))
                    check.Names({.ofGame = "picture"}, *field.Text(), field.place);
            });
        });
        // A settings table without any rows is let through; one that has rows must have "default"
        // among them.
        if (hasRows && tablesOfSettings.contains(described.Name()) && !HasRow(type, "default")) {
            _findings.push_back({&type, "", "the game reads the row 'default', and there is none"});
        }
    };
    for (const ConfigTable& table : ConfigTables()) checkTable(table);
    // Goes through TableWith, which picks the English texts.
    checkTable(TableWith(typeid(TextConfig)));
}

}  // namespace Zelk
