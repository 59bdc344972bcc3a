/*
 * Collects the reminders that are to come after the player leaves, and hands them out along two
 * roads. The GoingToBackground hook runs Schedule, which empties both roads and then lets each
 * registered kind call ScheduleById. A device reminder goes straight to NotificationManager, while
 * a server one is only appended to _notificationsDTO, which Schedule sends as one list at its end.
 * ScheduleById for the server therefore has an effect only from within Schedule: an entry added at
 * another time is cleared by the next run before anything is sent. The CameBack hook clears the
 * device road alone.
 */
#include "services/notifications/LocalNotificationsScheduler.h"

#include "config/tables/Dialogs.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/PlatformUtil.h"
#include "core/log/BDebug.h"
#include "core/text/ILocalizationManager.h"
#include "services/notifications/INotificationServer.h"
#include "services/notifications/QuietHours.h"

namespace Zelk {

SERVICE(LocalNotificationsScheduler).After("VideoAdsPlayer");

void LocalNotificationsScheduler::InitializeByContext(IContext& context) {
    _context = &context;
    _notificationManager = context.Resolve<NotificationManager>();
    // Reminders of this device are for the time away, so a start of the game clears them as a
    // return to it does.
    _notificationManager->RemoveAllPendingNotifications();
}

void LocalNotificationsScheduler::Schedule() {
    _notificationManager->RemoveAllPendingNotifications();
    // Without this the kinds would append to the list of the last run, and the server would get
    // each reminder twice.
    _notificationsDTO.clear();
    // With the switch off the list is empty, and so takes back the one of the last time.
    if (_notificationManager->IsSwitchedOn()) {
        for (const auto& kind : base::Registry<ReminderKind>::All()) {
            // Entries that a kind has added before it throws stay in the list.
            base::Guard([&] { kind.entry.schedule(*_context, *this); });
        }
    }
    // Sent even when empty, since the server replaces its old list with this one. Where no server
    // is registered, the list can still be read through ServerList.
    if (const auto server = _context->Find<INotificationServer>()) server->ScheduleNotifications(_notificationsDTO);
}

void LocalNotificationsScheduler::ScheduleById(const std::string& id, const std::string& type, int time,
                                               ReminderRoad road) {
    if (road == ReminderRoad::Server) {
        // This road does not pass through NotificationManager, which moves device reminders
        // itself, so the quiet hours have to be applied here.
        const int due = OutsideQuietHours(*_context->Resolve<IConfig>(), time);
        // Only the id and the time are sent, with the mark that the rest comes from the config.
        // The row is not looked up here, so a missing one is not noticed on this road.
        return _notificationsDTO.push_back({.Id = id, .Time = due, .ParamsConfigBased = true});
    }
    const auto row = _context->Resolve<IConfig>()->Get<LocalNotificationsConfig>(id);
    if (!row) {
        return BDebug::LogError(LogCat::Notification, "ScheduleByID :{}  local notification config not found", id);
    }
    // Only device reminders get this far. largeIcon stays unset, which ends in the generic picture
    // in NotificationTray::IconFile.
    ScheduleById(id, type, time,
                 {.title = TextOf(row->Title),
                  .subtitle = row->Subtitle,
                  .message = TextOf(row->Message),
                  .action = row->Action,
                  .actionParams = row->ActionParams},
                 road);
}

void LocalNotificationsScheduler::ScheduleById(const std::string& id, const std::string& type, int time,
                                               const ReminderTexts& texts, ReminderRoad road) {
    if (road == ReminderRoad::Server) {
        _notificationsDTO.push_back({.Id = id,
                                     .Time = OutsideQuietHours(*_context->Resolve<IConfig>(), time),
                                     .CustomTitle = texts.title,
                                     .CustomSubtitle = texts.subtitle,
                                     .CustomMessage = texts.message,
                                     .CustomIcon = texts.largeIcon,
                                     .CustomAction = texts.action,
                                     .CustomActionParams = texts.actionParams});
    } else if (time > 0) {
        // A time of 0 or less gets no reminder. The time is passed on unmoved, because
        // NotificationManager::Schedule applies the quiet hours.
        _notificationManager->Schedule({.Id = id,
                                        .NotifType = type,
                                        .Title = texts.title,
                                        .Message = texts.message,
                                        .Subtitle = texts.subtitle,
                                        .Time = time,
                                        .LoadingAction = texts.action,
                                        .LoadingActionParams = texts.actionParams,
                                        .Image = "",
                                        .LargeIcon = texts.largeIcon,
                                        .BadgeNumber = 1});
    }
}

std::string LocalNotificationsScheduler::TextOf(const std::string& textId,
                                                const std::vector<base::FormatArgument>& arguments) const {
    const auto texts = _context->Resolve<ILocalizationManager>();
    // For the id "jar_full" on iOS, "jar_full_IOS" is taken if the table has it, and "jar_full"
    // otherwise. Other platforms do not look for the suffix.
    const bool hasOwn = PlatformUtil::Facts().platform == "iOS" && texts->ContainsLocalizableText(textId + "_IOS");
    const std::string id = hasOwn ? textId + "_IOS" : textId;
    return arguments.empty() ? texts->getLocalizedText(id) : texts->getLocalizedTextWithArgs(id, arguments);
}

static void ScheduleReminders(IContext& context) {
    if (const auto scheduler = context.Find<LocalNotificationsScheduler>()) scheduler->Schedule();
}
GAME_HOOK(GoingToBackground, Features, ScheduleReminders);

static void CancelReminders(IContext& context) {
    // Goes to the manager and not through Schedule, which would build the reminders anew. The list
    // that the server has is left as it is.
    if (const auto manager = context.Find<NotificationManager>()) manager->RemoveAllPendingNotifications();
}
GAME_HOOK(CameBack, Features, CancelReminders);

}  // namespace Zelk
