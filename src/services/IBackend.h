#pragma once

#include "base/Async.h"
#include "base/Clock.h"

#include <string>

namespace Zelk {

// What the keeper of the accounts answers to a login.
struct LoginReply {
    std::string ProfileId;
    bool IsNewUser = false;
};

// Keeps the players' accounts and tells the time. Throws Unavailable while it cannot be reached.
class IBackend {
public:
    virtual ~IBackend() = default;
    // The player of this device, and how far that one has come.
    virtual base::Async<LoginReply> RequestAuthentication(int maxLevel) = 0;
    virtual base::Async<base::Moment> ReadServerTime() = 0;
    // After a pause in which the session may have ended. Whether it works shows in IsAuthenticated.
    virtual void Reconnect() = 0;
    virtual bool IsAuthenticated() const = 0;
};

}  // namespace Zelk
