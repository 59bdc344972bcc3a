#pragma once

#include "base/Async.h"
#include "base/Describe.h"
#include "core/context/IContext.h"
#include "core/device/Preferences.h"

namespace Zelk {

class RpcCommandManager;

ENUM(AccountType, None, GameCenter, Google, Facebook, Line, Apple)

// What the platform tells of its user, at the first sign-in only. So it is kept on the device and on the game server.
struct AppleData {
    DESCRIBED;
    std::string AppleIdToken;  // a secret: it stays in memory
    std::string AppleGivenName, AppleFamilyName, AppleEmail;
};

// Signs in with the identity of a phone's system. A desktop has no such service, so a made-up user stands in.
class AppleSignInManager : public base::Object {
public:
    static constexpr Zelk::AccountType AccountType = Zelk::AccountType::Apple;

    explicit AppleSignInManager(IContext& context);

    bool IsLoggedIn() const { return !_appleUid.empty(); }
    const std::string& UserId() const { return _appleUid; }
    base::Text GetPlatformToken() const;

    base::Async<bool> TryAutoLogin();  // as whoever signed in last
    std::string Login();               // returns the user's id
    void Logout();
    // Copies the user's data into the player's profile.
    bool TryLoadProfileInfo();

private:
    base::Async<AppleData> LoadAppleData();
    void Store(const AppleData& data);
    base::Async<> Upload(AppleData data);

    base::Ref<IContext> _context;
    base::Ref<Preferences> _preferences;
    base::Ref<RpcCommandManager> _commands;
    std::string _appleUid;
    std::optional<AppleData> _appleData;
};

}  // namespace Zelk
