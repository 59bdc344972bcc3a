#pragma once

#include "base/Describe.h"

#include <string>
#include <vector>

namespace Zelk {

// Where a device that is not playing asks for its push messages. The body of the post is its push token.
inline constexpr const char* DuePushMessagesPath = "/push/due";

struct DuePushMessage {
    DESCRIBED;
    std::string id, title, body;
    bool hasTextIds = false;  // title and body name texts of the game, which the device shows in its own language
    std::string action, actionParams;
};

struct DuePushMessages {
    DESCRIBED;
    std::vector<DuePushMessage> messages;
};

}  // namespace Zelk
