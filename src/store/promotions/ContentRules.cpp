/*
 * Checks the rows of UnifiedPromotionConfig before the game relies on them. It first declares what
 * the names in the columns must refer to, then tests the values of a row, where a failed test is
 * reported under the name of its column.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Match3.h"
#include "config/tables/Store.h"

#include <chrono>

namespace Zelk {

static bool IsRealDate(const std::optional<FBConfig::DayMonthYear>& date) {
    if (!date) return false;
    // The date is put together first and then tested as a whole, so February 30 fails although
    // both numbers are in range by themselves.
    return (std::chrono::year(date->Year) / date->Month / date->Day).ok() && date->Year >= 1970;
}

static void CheckPromotions(TablesCheck& check) {
    check.Refers<UnifiedPromotionConfig>({{"StartCondition", Named::Condition},
                                          {"EndCondition", Named::Condition},
                                          {"AutoshowCondition", Named::Condition},
                                          {"ActivationCall", Named::Statements},
                                          {"AutoshowActions.Action", Named::Action},
                                          {"HudActions.Action", Named::Action},
                                          {"BannerActions.Action", Named::Action},
                                          {"StartLevelCondition", Named::RowOf<ProgressionLevelConfig>},
                                          {"HudPrefab", Named::View},
                                          {"ModalPrefab", Named::View},
                                          {"BannerPrefab", Named::View},
                                          {"IapPrefab", Named::View}});
    check.Each<UnifiedPromotionConfig>([](const UnifiedPromotionConfig& promotion, RowCheck& row) {
        row.NeedSet({"CategoryParams", "CategoryParams.Category"});
        // An empty HudPrefab passes, since a promotion may do without an icon.
        row.Need(promotion.HudPrefab.empty() || promotion.HudPrefab.starts_with("hud/"), "HudPrefab",
                 "needs a view in hud/");
        row.Need(IsRealDate(promotion.StartTime), "StartTime", "needs a day of the calendar");
        row.Need(IsRealDate(promotion.EndTime), "EndTime", "needs a day of the calendar");
        // Both dates must be present and carry the flag. With local time at the start alone,
        // isLocal is false, and a row with a WeeklySchedule is reported; one without a schedule
        // passes either way.
        const bool isLocal = promotion.StartTime && promotion.StartTime->UseLocalTime && promotion.EndTime &&
                             promotion.EndTime->UseLocalTime;
        row.Need(promotion.WeeklySchedule.empty() || isLocal, "WeeklySchedule",
                 "needs UseLocalTime at both ends, for a weekend is the player's");
    });
}
CONTENT_RULE(CheckPromotions);

}  // namespace Zelk
