#pragma once

#include "base/OrderedMap.h"
#include "base/Text.h"

namespace Zelk {

// A reminder on this device.
struct Notification {
    base::Text Id, NotifType, Title, Message, Subtitle;
    int Time = 0;  // seconds from now
    base::Text LoadingAction, LoadingActionParams;
    std::optional<base::OrderedMap<std::string, std::string>> Custom;
    int Priority = 0;
    base::Text Image, SoundName, Category, LargeIcon;
    int BadgeNumber = 0;

    std::string SerializeToJson() const;
};

// What the messaging service brings. Its data may have "action" and "action_params", and under "data" the JSON text of
// "id", "ty" and "is_local".
struct PushMessage {
    std::string MessageId, Title, Body;
    base::OrderedMap<std::string, std::string> Data;
    bool NotificationOpened = false;
};

// A notification that the player has opened.
struct NotificationReceived {
    std::string Uuid, Id, Type;
    bool IsLocal = false;
    std::string Title, Body;

    // Throws BadData for a malformed payload.
    static NotificationReceived From(const PushMessage& message);
    // The text under "data" that names a notification.
    static std::string Payload(std::string_view id, std::string_view type);
};

}  // namespace Zelk
