/*
 * Checks that notifications refer to existing texts and that the push hours fit the night shift.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Dialogs.h"
#include "config/tables/System.h"

namespace Zelk {

static void CheckNotifications(TablesCheck& check) {
    check.Refers<LocalNotificationsConfig>({{"Message", Named::Text}, {"Title", Named::Text}});
    check.Each<LocalPushNotificationsTimingConfig>([](const LocalPushNotificationsTimingConfig& timing, RowCheck& row) {
        const int allowedHours = timing.MaxHour - timing.MinHour;
        row.Need(allowedHours > 0, "MaxHour", "must be after MinHour");
        // With MinHour 9 and MaxHour 21, 12 hours are allowed and the night has 24 - 12 = 12, so
        // an offset of 11 is refused.
        row.Need(timing.NightShiftOffset >= 24 - allowedHours, "NightShiftOffset",
                 "is added once, so it must be at least as many hours as the night has");
    });
}
CONTENT_RULE(CheckNotifications);

}  // namespace Zelk
