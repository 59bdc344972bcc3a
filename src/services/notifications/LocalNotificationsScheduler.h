#pragma once

#include "base/Registry.h"
#include "core/text/ILocalizationManager.h"
#include "protocol/rpc/Core.h"
#include "services/notifications/NotificationManager.h"

// A kind of reminder, beside its feature. It is asked each time the player leaves the game:
//
//     static void RemindOfJar(IContext& context, LocalNotificationsScheduler& reminders) { reminders.ScheduleById(…); }
//     REMINDER(RemindOfJar, 80);
//
// The orders: daily 10, lives 20, free spin 30, pals 40, events' starts 50, the week's end 60, events' ends 70,
// tip jar 80, trivia 90.
#define REMINDER(Function, order) REGISTER(::Zelk::ReminderKind, #Function, {Function}, order)

namespace Zelk {

ENUM(ReminderRoad,
     Device,   // both wait out the quiet hours; one that is due already is dropped
     Server);  // comes as a push message

struct ReminderTexts {
    base::Text title, subtitle, message;  // in the player's language
    base::Text largeIcon, action, actionParams;
};

// Builds the reminders when the game goes to the background, and cancels those of the device when it comes back.
class LocalNotificationsScheduler : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // Of all kinds, unless the player has switched notifications off. A kind that throws keeps no other one out.
    void Schedule();

    // With the texts of that row of LocalNotificationsConfig. The time is in seconds from now.
    void ScheduleById(const std::string& id, const std::string& type, int time, ReminderRoad road);
    void ScheduleById(const std::string& id, const std::string& type, int time, const ReminderTexts& texts,
                      ReminderRoad road);

    // A reminder's text in the player's language. On iOS that of the id with "_IOS", where there is one.
    std::string TextOf(const std::string& textId, const std::vector<base::FormatArgument>& arguments = {}) const;

    // What the last Schedule has sent to the server.
    const std::vector<RPC::NotificationData>& ServerList() const { return _notificationsDTO; }

private:
    base::Ref<IContext> _context;
    base::Ref<NotificationManager> _notificationManager;
    std::vector<RPC::NotificationData> _notificationsDTO;
};

struct ReminderKind {
    void (*schedule)(IContext& context, LocalNotificationsScheduler& reminders);
};

}  // namespace Zelk
