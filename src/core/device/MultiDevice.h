#pragma once

#include "base/Text.h"
#include "core/device/Preferences.h"

namespace Zelk {

// The social login, as far as it knows who is playing.
class IRaveIdentity {
public:
    virtual ~IRaveIdentity() = default;
    virtual base::Text CurrentUserId() const = 0;  // absent until somebody has logged in
};

// Who is playing, on which device. Everything is kept in the preferences, so it survives a new start. A user id opens
// the player's account: never write a whole one into a log.
class MultiDevice : public base::Service {
public:
    explicit MultiDevice(std::shared_ptr<Preferences> preferences) : _preferences(std::move(preferences)) {}

    // The stored one, else that of the social login, else the device's.
    std::string GetUserId();
    bool HasUserId() const;  // a stored one
    void SetUserId(const std::string& userId);
    // The one before, while the player changes to another account.
    std::string GetOldUserId() const;
    void SetOldUserId(const std::string& userId);
    void ResetOldUserId();
    // Nobody has answered for the new account, so the player is who he was.
    void ReturnToOldUserId();

    bool HasDeviceId() const;
    std::string GetDeviceId();           // the same until all preferences are deleted
    std::string GetCountryCode() const;  // the stored one, else that of the system's settings

    // From now on its account counts: another one that is stored gives way.
    void SetRaveController(IRaveIdentity* controller);

private:
    std::shared_ptr<Preferences> _preferences;
    base::Ref<IRaveIdentity> _raveController;
};

}  // namespace Zelk
