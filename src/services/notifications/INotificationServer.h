#pragma once

#include "protocol/rpc/Core.h"

namespace Zelk {

// The game server's part in notifications. Both are sent at once, and nobody waits for their answers.
class INotificationServer {
public:
    virtual ~INotificationServer() = default;
    virtual void SaveNotificationToken(const std::string& token, const std::string& fcmToken) = 0;
    // Replaces the player's last list.
    virtual void ScheduleNotifications(std::vector<RPC::NotificationData> notifications) = 0;
};

}  // namespace Zelk
