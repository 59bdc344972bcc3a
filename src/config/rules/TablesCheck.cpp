#include "config/rules/TablesCheck.h"

#include "config/ConfigTable.h"
#include "config/tables/System.h"

#include <fmt/format.h>

namespace Zelk {

constinit const Named Named::Text{.row = &typeid(TextConfig)}, Named::Sprite{"sprite"}, Named::Sound{"sound"},
    Named::View{"view"}, Named::Motion{"motion"}, Named::Settings{"settings"}, Named::Board{"level"};

namespace {

// The tables that the game reads by their row "default".
const std::set<std::string_view> tablesOfSettings = {
    "AssistSystemConfig",   "CollectionConfig",        "DefaultNamesConfig", "FurryPalsMetaConfig",
    "GameEventMetaConfig",  "GoalScoreConfig",         "HintSystemConfig",   "LevelAdsConfig",
    "MiscConfig",           "NotificationsMetaConfig", "PlayerSkillConfig",  "SocialConfig",
    "StealsConfig",         "SuperBoostConfig",        "SystemConfig",       "ThemeMetaConfig",
    "VIPProductsMetaConfg", "WeeklyLeaderboardConfig"};

// Texts are checked in English, which stands in for what another language lacks.
ConfigTable TableWith(const std::type_info& row) {
    const auto table = FindConfigTable(row == typeid(TextConfig) ? "FBTextConfig-EN" : GetKey(row));
    if (!table) throw base::BadCall(base::TypeName(row) + " is the row of no table");
    return *table;
}

using FoundName = std::function<void(const std::string& name, const std::string& path, const std::string& place)>;

std::string Below(const std::string& path, const std::string& name) { return path.empty() ? name : path + "." + name; }

// The path has only the names of fields; the place also has the positions in lists.
void FindNames(const base::Type& type, const void* value, const std::string& path, const std::string& place,
               const FoundName& found) {
    switch (type.kind) {
    case base::Kind::String:
        return found(*static_cast<const std::string*>(value), path, place);
    case base::Kind::Optional:
    case base::Kind::Pointer:
        if (const void* held = type.get(value)) FindNames(*type.element, held, path, place, found);
        return;
    case base::Kind::Class:
        for (const base::Member& member : type.described().Members()) {
            if (member.what != base::Member::What::Field) continue;
            FindNames(*member.type, member.At(value), Below(path, member.name), Below(place, member.name), found);
        }
        return;
    case base::Kind::List: {
        int i = 0;
        return type.Each(value, [&](const void*, const void* element) {
            FindNames(*type.element, element, path, fmt::format("{}[{}]", place, i++), found);
        });
    }
    case base::Kind::Map:
        return type.Each(value, [&](const void* key, const void*) {
            if (type.key->kind != base::Kind::String) return;
            const auto& name = *static_cast<const std::string*>(key);
            found(name, path, Below(place, name));
        });
    default:
        return;
    }
}

bool HasField(const base::Type& type, std::string_view path) {
    if (path.empty()) return true;
    if (type.kind != base::Kind::Class)
        return type.element && type.kind != base::Kind::Map && HasField(*type.element, path);
    const size_t dot = std::min(path.find('.'), path.size());
    const base::Member* member = type.described().Find(path.substr(0, dot));
    return member && HasField(*member->type, path.substr(std::min(dot + 1, path.size())));
}

}  // namespace

std::string RowCheck::PlaceOf(std::string_view field) const {
    return field.empty() ? _uid : fmt::format("{}.{}", _uid, field);
}

void RowCheck::Need(bool holds, std::string_view field, std::string_view text) {
    if (!holds) _check._findings.push_back({&_row, PlaceOf(field), fmt::format("{}: {}", PlaceOf(field), text)});
}

void RowCheck::NeedOneOf(std::string_view value, std::string_view field,
                         std::initializer_list<std::string_view> names) {
    Need(std::ranges::count(names, value) > 0, field, fmt::format("needs one of {}", fmt::join(names, ", ")));
}

void RowCheck::NeedUnique(const std::string& value, std::string_view field) {
    const auto [first, isNew] = _taken.try_emplace({std::string(field), value}, _uid);
    Need(isNew, field, fmt::format("'{}' has the same", first->second));
}

void RowCheck::Names(const Named& kind, const std::string& name, std::string_view field) {
    const auto lacks = [&](std::string_view whole) {
        _check._findings.push_back({&_row, PlaceOf(field), fmt::format("{} has no '{}'", whole, name)});
    };
    if (name.empty()) return;
    if (kind.asset) _check._findings.push_back({&_row, PlaceOf(field), name, kind.asset});
    if (kind.words && !kind.words().ValueOf(name)) lacks(kind.words().Name());
    if (kind.row && !_check.HasRow(*kind.row, name)) lacks(TableWith(*kind.row).name);
}

std::vector<Finding> TablesCheck::Run(const IConfig& tables) {
    TablesCheck check(tables);
    check.CheckEveryTable();
    for (const auto& rule : base::Registry<ContentRule>::All()) rule.entry.check(check);
    return std::move(check._findings);
}

void TablesCheck::EachRow(const std::type_info& row, const std::function<void(const void*, RowCheck&)>& checkRow) {
    const ConfigTable table = TableWith(row);
    const auto rows = _tables.Find(row, table.name);
    if (!rows) return;
    RowCheck check(*this, row);
    table.rows->Each(rows.get(), [&](const void* uid, const void* held) {
        check._uid = *static_cast<const std::string*>(uid);
        checkRow(table.rows->element->get(held), check);
    });
}

bool TablesCheck::HasRow(const std::type_info& row, const std::string& uid) {
    const auto [uids, isNew] = _uids.try_emplace(row);
    if (isNew) EachRow(row, [&known = uids->second](const void*, RowCheck& check) { known.insert(check._uid); });
    return uids->second.contains(uid);
}

void TablesCheck::Refers(const std::type_info& row, const References& fields) {
    const base::Type& type = TableWith(row).Row();
    for (const auto& [path, kind] : fields) {
        if (!HasField(type, path)) throw base::BadCall(base::TypeName(row) + " has no field " + path);
    }
    EachRow(row, [&](const void* object, RowCheck& check) {
        FindNames(type, object, "", "",
                  [&](const std::string& name, const std::string& path, const std::string& place) {
                      if (const auto field = fields.find(path); field != fields.end())
                          check.Names(field->second, name, place);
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
        });
        if (hasRows && tablesOfSettings.contains(described.Name()) && !HasRow(type, "default")) {
            _findings.push_back({&type, "", "the game reads the row 'default', and there is none"});
        }
    };
    for (const ConfigTable& table : ConfigTables()) checkTable(table);
    checkTable(TableWith(typeid(TextConfig)));
}

}  // namespace Zelk
