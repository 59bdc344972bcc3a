/*
 * Turns a reminder into a tray item with a fixed moment, and reports to analytics what the player
 * opens. Schedule moves the time out of the quiet hours and packs id and type into the item's
 * payload; when the tray raises Opened, OnOpened reads them back from there. The push token and
 * the player's switches are kept in Preferences.
 */
#include "services/notifications/NotificationManager.h"

#include "base/Days.h"
#include "config/tables/System.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/SessionEvents.h"
#include "core/context/Services.h"
#include "core/device/Setting.h"
#include "services/device/AndroidPermissionsController.h"
#include "services/notifications/INotificationServer.h"
#include "services/notifications/QuietHours.h"

namespace Zelk {

SERVICE(NotificationManager);

constexpr const char* notificationTokenKey = "notification/token";

void NotificationManager::InitializeByContext(IContext& context) {
    _context = &context;
    _preferences = context.Resolve<Preferences>();
    _tray = context.Resolve<NotificationTray>();
    _tray->Opened.Add(this, &NotificationManager::OnOpened);
}

void NotificationManager::Schedule(const Notification& notification) {
    // The message id stays blank here, as the tray gives its own. The reminder's id travels in the
    // payload below instead.
    PushMessage message{.Title = notification.Title.value_or(""), .Body = notification.Message.value_or("")};
    message.Data["data"] = NotificationReceived::Payload(notification.Id.View(), notification.NotifType.View());
    _tray->Schedule({.message = std::move(message),
                     .due = base::Clock::Now() + std::chrono::seconds(ValidateSchedulingTime(notification.Time)),
                     .largeIcon = notification.LargeIcon.value_or("")});
}

// Moves a time that falls into the quiet hours by NightShiftOffset hours, later if that stays
// below tooLate and else earlier. Say the hours are 9 to 21, the offset is 12, and 50000 seconds
// from now it is 23:30. The shift is 43200, so later is 93200: with a tooLate of 100000 the
// reminder comes at 11:30 the next day, with one of 90000 after 6800 seconds, at 11:30 the same
// day.
int OutsideQuietHours(const IConfig& config, int seconds, int tooLate) {
    const auto timing = config.Get<LocalPushNotificationsTimingConfig>("default");
    // Without the "default" row there are no quiet hours.
    if (!timing) return seconds;
    const base::Moment due = base::Clock::Now() + std::chrono::seconds(seconds);
    const auto hour = std::chrono::floor<std::chrono::hours>(base::LocalTimeOfDay(due)).count();
    // MinHour is included and MaxHour is not: with 9 and 21, both 9:00 and 20:59 pass, and 21:00
    // is moved. MinHour must be the smaller one, or no hour would pass.
    if (hour >= timing->MinHour && hour < timing->MaxHour) return seconds;
    // Added in 64 bits, so that a far time plus the shift cannot overflow before it is compared.
    const int64_t shift = int64_t(timing->NightShiftOffset * 3600), later = seconds + shift;
    return int(later < tooLate ? later : seconds - shift);
}

int NotificationManager::ValidateSchedulingTime(int time) const {
    return OutsideQuietHours(*_context->Resolve<IConfig>(), time);
}

void NotificationManager::SetNotificationToken(const std::string& token, const std::string& fcmToken) {
    // Stored first, so GetNotificationToken has it even where no server is registered. The
    // messaging token goes to the server alone.
    StringSetting(*_preferences, notificationTokenKey).Set(token);
    if (const auto server = _context->Find<INotificationServer>()) server->SaveNotificationToken(token, fcmToken);
}

std::string NotificationManager::GetNotificationToken() const { return _preferences->GetString(notificationTokenKey); }

void NotificationManager::SetPushNotificationEnabled(bool isEnabled) {
    _preferences->SetInt("NOTIFICATIONS_PERMISSIONS", isEnabled);
    _preferences->Save();
}

// On until the player decides otherwise; any stored value but 1 counts as off.
bool NotificationManager::IsSwitchedOn() const { return _preferences->GetInt("NotificationsOn", 1) == 1; }

bool NotificationManager::GetNotificationStatus() const {
    return !_context->Resolve<AndroidPermissionsController>()->IsRefused(Permission::PostNotifications);
}

void NotificationManager::OnOpened(const NotificationTray::Item& item) const {
    // Opened pushes reach TrackMessageReceived through NotificationService and PushRouting.
    // Without this test they would be counted twice.
    if (item.isLocal) TrackMessageReceived(NotificationReceived::From(item.message));
}

void NotificationManager::TrackMessageReceived(const NotificationReceived& received) const {
    const bool isEnabled = IsSwitchedOn() && GetNotificationStatus();
    Analytics::LogEvent(NotificationEvent(received.Id, received.Type, received.Title, received.Body, isEnabled));
}

}  // namespace Zelk
