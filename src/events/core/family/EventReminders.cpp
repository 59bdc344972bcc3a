/*
 * Plans the notifications for events, one function for starts and one for ends, both registered
 * through REMINDER. Starts are taken from all families of events, ends only from the
 * GameEventManager. Both leave out events the player's highest passed level does not open, compute
 * a delay in whole seconds from server time, and schedule under an id made from prefix and uid.
 */
#include "events/core/GameEventManager.h"
#include "events/core/family/EventFamilies.h"
#include "services/notifications/LocalNotificationsScheduler.h"
#include "services/notifications/QuietHours.h"

namespace Zelk {

static std::string ReminderIdOf(const std::string& prefix, const TimedEvent& event) {
    std::string id = prefix + event.Uid();
    // The letters pass through unsigned char because std::toupper is undefined for negative
    // values. A uid "race7" ends up as "GAME_EVENT_START_NOTIFICATION_RACE7".
    std::ranges::transform(id, id.begin(), [](unsigned char letter) { return char(std::toupper(letter)); });
    return id;
}

static int SecondsUntil(base::Moment moment) {
    // Rounds down, so 0.4 seconds ahead gives 0 and 0.4 seconds ago gives -1. A result of at least
    // 1 therefore means a full second is left.
    return int(std::chrono::floor<std::chrono::seconds>(moment - base::Clock::ServerNow()).count());
}

// Nobody is reminded of what he has not reached yet.
static void ScheduleGameEventStartNotifications(IContext& context, LocalNotificationsScheduler& reminders) {
    const auto families = context.Find<EventFamilies>();
    if (!families) return;
    for (const auto& family : families->All()) {
        for (const auto& event : family->TimedEvents()) {
            const base::Moment start = event->GetNextStartTime();
            if (start <= base::Clock::ServerNow() || !event->AvailableForHighestPassedLevel()) continue;
            ReminderTexts texts;
            texts.title = event->GetStartNotificationTitle();
            // The start may still be ahead and yet less than a second away, which passes the test
            // above but would give a delay of 0. An empty title means no reminder for this event.
            if (texts.title.IsEmpty() || SecondsUntil(start) < 1) continue;
            texts.message = event->GetStartNotificationMessage();
            reminders.ScheduleById(ReminderIdOf("GAME_EVENT_START_NOTIFICATION_", *event), "event", SecondsUntil(start),
                                   texts, ReminderRoad::Server);
        }
    }
}
REMINDER(ScheduleGameEventStartNotifications, 50);

static void ScheduleGameEventEndNotifications(IContext& context, LocalNotificationsScheduler& reminders) {
    const auto events = context.Find<GameEventManager>();
    if (!events) return;
    const std::chrono::seconds lead(events->GetMetaConfig().TimeBeforeEventEndNotification);
    for (const auto& event : events->GetEvents(&TimedEvent::AvailableForHighestPassedLevel)) {
        if (event->IsLaunched() && !event->TakesScore()) continue;  // there is nothing left to win
        const base::Moment end = event->GetNextEndTime();
        const int due = OutsideQuietHours(*context.Resolve<IConfig>(), SecondsUntil(end - lead), SecondsUntil(end));
        // With a lead of 3600 seconds and an end 1800 seconds away, the planned moment is already
        // 1800 seconds past, so no reminder is made, whatever the quiet hours yield.
        if (end - lead <= base::Clock::ServerNow() || due < 1) continue;  // the player has only just left
        ReminderTexts texts;
        texts.title = reminders.TextOf("GAME_EVENT_END_NOTIFICATION_TITLE");
        texts.message = event->GetEndNotificationMessage();
        reminders.ScheduleById(ReminderIdOf("GAME_EVENT_END_NOTIFICATION_", *event), "event", due, texts,
                               ReminderRoad::Server);
    }
}
REMINDER(ScheduleGameEventEndNotifications, 70);

}  // namespace Zelk
