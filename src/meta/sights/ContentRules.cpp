/*
 * Checks the tables behind the sights: the sights themselves with their locks, daily events,
 * posts, locations and citations. CheckSights declares which columns must refer to texts, sprites
 * or other rows, and adds row by row what depends on several columns. In the messages {0} stands
 * for the row's own uid and {1} for the extra argument.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Events.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "config/tables/Sights.h"

namespace Zelk {

static void CheckLockOfSight(const IConfig& tables, const POIEntityConfig& sight, RowCheck& row) {
    const auto city = tables.Get<LocationConfig>(sight.PoiLocationUid);
    // Only sights of a released city need a level's lock. A city that isn't found ends the check
    // here without a complaint.
    if (sight.Category == "DailyEvent" || sight.Category == "WeeklyStory" || !city || city->IsComingSoon) return;
    const auto lock = tables.Get<LockItemConfig>("poi_match3level_" + sight.Uid);
    row.Demand(lock != nullptr, "", "Couldn't find poi_match3level_{0} in LockItemConfig");
    // The lock's first argument is taken as the uid of a level. Without a lock, an argument or
    // such a level there is nothing to compare, so the last demand is skipped.
    const auto marker = lock && !lock->Args.empty() ? tables.Get<LevelViewConfig>(lock->Args[0]) : nullptr;
    if (!marker) return;
    row.Demand(marker->PoiEntityUid == sight.Uid, "", "LevelConfig {1} expected to have POIEntityUid {0}", marker->Uid);
}

static void CheckSights(TablesCheck& check) {
    check.Refers<POIEntityConfig>({{"Name", Named::Text}, {"SubName", Named::Text}, {"Icon", Named::Sprite}});
    check.Each<POIEntityConfig>([&](const POIEntityConfig& sight, RowCheck& row) {
        // These numbers equal those of POIEntityType, but they are compared with the Type column,
        // while POIEntity takes its type from Category.
        constexpr int wonder = 1, people = 2, landMark = 3;
        row.Demand(!sight.Name.empty(), "Name", "For POIEntityConfig {0} name is null or empty");
        row.Demand(!sight.Category.empty(), "Category", "For POIEntityConfig {0} category is null or empty");
        row.Demand(sight.Type != 0, "Type", "For POIEntityConfig {0} type is zero");
        row.Demand(sight.Type != people || !sight.SubName.empty(), "SubName",
                   "For POIEntityConfig {0} SubName is null or empty");
        // Type 0 is left out because it has its own complaint above. So a row of type 5 needs an
        // icon, while one of type 1 or 3, or with "GameEvent" in its uid, does not.
        const bool needsIcon = sight.Type != 0 && sight.Type != wonder && sight.Type != landMark &&
                               sight.Uid.find("GameEvent") == std::string::npos;
        row.Demand(!needsIcon || !sight.Icon.empty(), "Icon", "For POIEntityConfig {0} icon is null or empty");
        CheckLockOfSight(check.Tables(), sight, row);
    });

    check.Each<DailyEventConfig>([](const DailyEventConfig& event, RowCheck& row) {
        row.Demand(row.Exists<POIEntityConfig>(event.POIUid), "POIUid",
                   "Couldn't find POI Entity {1} for daily event {0}", event.POIUid);
    });
    check.Refers<POIContentConfig>(
        {{"PoiEntityUid", Named::RowOf<POIEntityConfig>}, {"TextUrl", Named::Text}, {"TitleText", Named::Text}});
    check.Each<POIContentConfig>([](const POIContentConfig& content, RowCheck& row) {
        // The same four names, in the same letter case, that POIContent::Create accepts; a row
        // with another would give no post.
        row.NeedOneOf(content.Category, "Category", {"Text", "Image", "Video", "ArtSelfie"});
        row.NeedSet({"PoiEntityUid"});
        row.NeedPositive({"AspectRatio"});
    });

    check.Refers<POILocationConfig>({{"Name", Named::Text}, {"TextUid", Named::RowOf<POITextConfig>}});
    check.Refers<POITextConfig>({{"Citation", Named::Text}, {"Author", Named::Text}});
}
CONTENT_RULE(CheckSights);

}  // namespace Zelk
