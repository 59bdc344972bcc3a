// The reminders that belong to no feature of their own.
#include "config/IConfig.h"
#include "config/tables/System.h"
#include "core/log/BDebug.h"
#include "player/ILivesManager.h"
#include "services/notifications/LocalNotificationsScheduler.h"

#include <limits>

namespace Zelk {

// A missing config entry and a value below 1 both fall back to 86400, so callers always multiply
// by at least 1. A short day speeds up the whole series: with 60, DAILY_D7 is due after 420
// seconds.
static int64_t SecondsInNotifDay(const IConfig& config) {
    const auto timing = config.Get<LocalPushNotificationsTimingConfig>("default");
    if (timing && timing->SecondsInNotifDay >= 1) return timing->SecondsInNotifDay;
    BDebug::LogError(LogCat::Notification, "Seconds in notif day is 0, 86400 is set instead");
    return 86400;
}

static void ScheduleDailyNotifications(IContext& context, LocalNotificationsScheduler& reminders) {
    const int64_t dayLength = SecondsInNotifDay(*context.Resolve<IConfig>());
    for (const int day : {1, 2, 3, 4, 5, 6, 7, 14, 15, 21, 30, 45, 60, 75, 90}) {
        // The product is 64-bit, so it is compared before the cast to int could cut it. The days
        // ascend, so the first one too large ends the series. With 86400, day 90 gives 7,776,000
        // and fits.
        if (day * dayLength > std::numeric_limits<int>::max()) return;
        reminders.ScheduleById(fmt::format("DAILY_D{}", day), "daily", int(day * dayLength), ReminderRoad::Server);
    }
}
REMINDER(ScheduleDailyNotifications, 10);

static void ScheduleLivesNotification(IContext& context, LocalNotificationsScheduler& reminders) {
    const int64_t seconds = context.Resolve<ILivesManager>()->TimeTillAllLivesRefill();
    // With 0 or 1 second left nothing is scheduled.
    if (seconds > 1) reminders.ScheduleById("LIFES_REFILLED", "lives", int(seconds), ReminderRoad::Device);
}
REMINDER(ScheduleLivesNotification, 20);

}  // namespace Zelk
