#pragma once

#include "core/device/Preferences.h"
#include "services/notifications/NotificationTray.h"

namespace Zelk {

// Schedules reminders on this device, outside the quiet hours; keeps the push token; tells analytics what was opened.
class NotificationManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    void Schedule(const Notification& notification);
    // No notification centre of ours can draw a layout, so this shows nothing.
    void ScheduleCustomNotification(const std::string& /*id*/, const std::string& /*layout*/, int /*time*/) {}
    void RemoveAllPendingNotifications() { _tray->CancelAll(); }

    void SetNotificationToken(const std::string& token, const std::string& fcmToken);
    std::string GetNotificationToken() const;

    void SetPushNotificationEnabled(bool isEnabled);  // is only stored: the status is the system's
    bool IsSwitchedOn() const;                        // by the player, in the game's settings
    bool GetNotificationStatus() const;               // the system lets the game show them
    void TrackMessageReceived(const NotificationReceived& received) const;

private:
    int ValidateSchedulingTime(int time) const;
    void OnOpened(const NotificationTray::Item& item) const;

    base::Ref<IContext> _context;
    base::Ref<Preferences> _preferences;
    base::Ref<NotificationTray> _tray;
};

}  // namespace Zelk
