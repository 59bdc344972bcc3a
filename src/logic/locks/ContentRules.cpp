/*
 * Checks the table of locks as content, row by row, so that a mistake shows up before a lock is
 * evaluated in play. Each row must have known types, a uid that begins with those types, and a
 * first argument that suits its kind of condition.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/LockTypes.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/System.h"

#include <fmt/format.h>

#include <cctype>
#include <charconv>

namespace Zelk {

// The journey is laid out before all of its levels are there.
static bool IsLevelToCome(const IConfig& tables, const std::string& uid) {
    int number = 0;
    if (uid.starts_with("level")) std::from_chars(uid.data() + 5, uid.data() + uid.size(), number);
    // Writing the number back demands the exact form: "level07" reads as 7 and gives "level7", so
    // it is refused, as is "level12x". Without digits the number stays 0.
    return uid == fmt::format("level{}", number) && number > tables.GetDefault<SystemConfig>()->MaxProgressionLevel;
}

static void CheckLocks(TablesCheck& check) {
    check.Refers<LockItemConfig>(
        {{"ItemType", Named::OneOf<LockItemType>}, {"ConditionType", Named::OneOf<LockConditionType>}});
    check.Each<LockItemConfig>([&](const LockItemConfig& lock, RowCheck& row) {
        row.NeedSet({"ItemType", "ConditionType"});
        // Gives "booster_match3level" for a row like "booster_match3level_shovel";
        // ILockManager::CleanUid counts on these two words standing before the item.
        std::string prefix = lock.ItemType + "_" + lock.ConditionType;
        for (char& sign : prefix) sign = char(std::tolower(uint8_t(sign)));
        row.Demand(lock.Uid.starts_with(prefix), "", "{0} expected to have in the beginning {1}", prefix);

        const std::string& condition = lock.ConditionType;
        const std::string argument = lock.Args.empty() ? "" : lock.Args[0];
        // The outcome of these two kinds is fixed and does not depend on an argument.
        if (condition != "Building" && condition != "Location")
            row.Demand(!argument.empty(), "Args", "{0} has empty Args");
        if (condition == "Predicate") row.Names(Named::Condition, argument, "Args");
        if (condition == "POI") row.Names(Named::RowOf<POIEntityConfig>, argument, "Args");
        if (condition == "Match3Level") {
            // A level without a row is accepted only if its number lies beyond
            // MaxProgressionLevel.
            row.Demand(row.Exists<ProgressionLevelConfig>(argument) || IsLevelToCome(check.Tables(), argument), "Args",
                       "{0} has incorrect level uid as arg {1}", argument);
        }
        if (condition == "Placeable") {
            row.Demand(row.Exists<MapPlaceableConfig>(argument), "Args", "{0} has incorrect placeable uid as arg {1}",
                       argument);
        }
    });
}
CONTENT_RULE(CheckLocks);

}  // namespace Zelk
