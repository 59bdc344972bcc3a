#pragma once

#include "services/identity/VantorRave.h"

namespace Zelk {

// The saved games that an account knows of, by their keys.
struct AppDataKeyState {
    DESCRIBED;
    std::string selectedKey;
    std::vector<std::string> rejectedKeys;
    std::vector<std::string> unresolvedKeys;  // neither selected nor rejected
};

struct AppDataKeys {
    DESCRIBED;
    base::OrderedMap<std::string, AppDataKeyState> ofUsers;
};

// Whether the publisher's other games on the device may sign the player in to this one.
ENUM(RaveCALState, Enabled = 0, NoPermission = 1, OptedOut = 2, None = 3);

// Waits as a request to the social service does; throws Unavailable while offline.
base::Async<> ReachSocialService();

// What the social service offers about the current user beyond signing in. Requests throw Unavailable while offline.
class RaveSocial : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    // By their full names, such as "RaveSettings.General.ServerURL". One that was never set is empty.
    std::string GetSetting(std::string_view name) const;
    void SetSetting(const std::string& name, std::string value) { _settings[name] = std::move(value); }
    std::string ApplicationID() const { return GetSetting("RaveSettings.General.ApplicationID"); }

    base::Async<std::string> FetchAccessToken();  // never log it
    std::optional<RaveUser> GetUserById(std::string_view raveId) const;
    base::Async<bool> CheckAccountExists(std::string email);
    base::Async<> PushUserChanges(RaveUser changed);
    base::Async<> PushProfilePicture(std::string url);
    // Adds or removes a source with which the user signs in.
    base::Async<> ConnectTo(std::string pluginKeyName);
    base::Async<> DisconnectFrom(std::string pluginKeyName);
    bool IsPluginReady(const std::string& pluginKeyName) const;
    // The publisher has no other game here, so the check finds nobody.
    RaveCALState GetCALState() const { return RaveCALState::None; }
    base::Async<> CheckCrossAppLogin() { return ReachSocialService(); }
    // Is asked when a guest has signed in to an account. If it says yes, the account gets the guest's saved game as an
    // unresolved key.
    void SetMergePolicy(std::function<bool(const RaveUser& account)> policy) { _mergePolicy = std::move(policy); }
    // Shows the sign-in sheet in its place, and fails: that scene is no longer offered.
    base::Async<> ShowLoginScene();

    // An account begins with one key, its own id.
    std::string LastSelectedKey() const { return StateOf(_rave->currentRaveId()).selectedKey; }
    base::Async<AppDataKeyState> FetchCurrentState();
    base::Async<std::string> FetchSelected() { return FetchUserKey(_rave->currentRaveId()); }
    base::Async<std::string> FetchUserKey(std::string raveId);
    base::Async<std::vector<std::string>> FetchAvailable();  // all but the rejected ones
    base::Async<> SelectKey(std::string key);
    base::Async<> DeactivateKey(std::string key);
    base::Event<const AppDataKeyState&> KeyStateChanged;

private:
    AppDataKeyState StateOf(const std::string& raveId) const;
    AppDataKeyState StateWithout(const std::string& key) const;
    void OnSignedIn(const std::string&);
    void Store(const AppDataKeyState& state);

    base::Ref<VantorRave> _rave;
    base::OrderedMap<std::string, std::string> _settings;
    PlatformRecord<AppDataKeys> _keys;
    std::string _tokenSalt;
    std::function<bool(const RaveUser&)> _mergePolicy;
};

}  // namespace Zelk
