#pragma once

#include "base/Async.h"

namespace Zelk {

// Sent by whoever expects mail: the inbox is looked at within half a second.
struct GetAllMessagesTimerResetEvent {};

// What others have sent to the player. Once a service answers for this, it is asked every two minutes.
class IInbox {
public:
    virtual ~IInbox() = default;

    virtual bool IsAllowedUpdateInboxFromServer() const = 0;
    virtual base::Async<> GetAllMessages() = 0;
};

}  // namespace Zelk
