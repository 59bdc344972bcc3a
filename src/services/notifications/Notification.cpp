/*
 * Writes notifications as JSON and reads them back. Payload makes the small text that travels
 * under "data" in a PushMessage, and NotificationReceived::From takes it apart once the message is
 * opened, so the keys "id" and "ty" must stay the same in both. SerializeToJson stands apart from
 * that path and writes a whole reminder as one object.
 */
#include "services/notifications/Notification.h"

#include "base/Error.h"
#include "base/JsonOrNull.h"

#include <nlohmann/json.hpp>
#include <strings.h>

namespace Zelk {

std::string Notification::SerializeToJson() const {
    // An unset text becomes null, which keeps it distinct from an empty one.
    const auto text = [](const base::Text& value) { return value ? base::Json(*value) : base::Json(); };
    base::Json custom;
    if (Custom) {
        // Made an object before the loop, so that an empty map is written as {} and only an absent
        // one as null.
        custom = base::Json::object();
        for (const auto& [key, value] : *Custom) custom[key] = value;
    }
    const base::Json json{{"id", text(Id)},
                          {"notif_type", text(NotifType)},
                          {"title", text(Title)},
                          {"message", text(Message)},
                          {"subtitle", text(Subtitle)},
                          {"time", Time},
                          {"action", text(LoadingAction)},
                          {"action_params", text(LoadingActionParams)},
                          {"custom", custom},
                          {"priority", Priority},
                          {"image", text(Image)},
                          {"sound", text(SoundName)},
                          {"category", text(Category)},
                          {"badge", BadgeNumber}};
    return json.dump();
}

std::string NotificationReceived::Payload(std::string_view id, std::string_view type) {
    return base::Json{{"id", id}, {"ty", type}}.dump();
}

NotificationReceived NotificationReceived::From(const PushMessage& message) {
    const std::string* data = message.Data.Find("data");
    // A message without this entry is not malformed: the result has all its fields empty, the
    // title and body too.
    if (!data) return {};
    const auto payload = base::ParseJsonOrNull(*data);
    if (!payload.is_object()) throw base::BadData("its data is no JSON object");
    const auto member = [&](const char* key, const char* fallback) -> std::string {
        if (!payload.contains(key)) return fallback;
        // A missing key takes the fallback, but one of another type is refused. So "is_local":
        // true without quotes throws, while "is_local": "true" is read.
        if (!payload[key].is_string()) throw base::BadData(std::string(key) + " is no text");
        return payload[key];
    };
    const std::string flag = member("is_local", "false");
    const bool isLocal = strcasecmp(flag.c_str(), "true") == 0;
    // Case does not matter, so "TRUE" counts as true. Anything else, such as "yes" or an empty
    // text, throws instead of passing for false.
    if (!isLocal && strcasecmp(flag.c_str(), "false") != 0) throw base::BadData("is_local is neither true nor false");
    return {message.MessageId, member("id", ""), member("ty", ""), isLocal, message.Title, message.Body};
}

}  // namespace Zelk
