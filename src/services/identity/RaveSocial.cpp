/*
 * Serves settings, an access token, look-ups and edits of the current user, and the keys of the
 * saved games that an account knows of. The users belong to VantorRave; edits are made on a copy
 * and handed back through ChangeCurrent. A key change takes the state from StateWithout, puts the
 * key in its new place and passes the state to Store, which saves it and raises KeyStateChanged.
 * When a guest signs in to an account, OnSignedIn may add the guest's key.
 */
#include "services/identity/RaveSocial.h"

#include "base/Hash.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/Guid.h"
#include "services/platform/PlatformSettings.h"

namespace Zelk {

DESCRIBE(AppDataKeyState, FIELD(selectedKey), FIELD(rejectedKeys), FIELD(unresolvedKeys));
DESCRIBE(AppDataKeys, FIELD(ofUsers));
SERVICE(RaveSocial).After("VantorRave");

base::Async<> ReachSocialService() {
    // Waits a frame even when offline, so a request does not fail within the very call that began
    // it.
    co_await base::NextFrame();
    if (!Connectivity::Reachable) throw base::Unavailable("the social service cannot be reached");
}

void RaveSocial::InitializeByContext(IContext& context) {
    _rave = context.Resolve<VantorRave>();
    _keys.Load(context, "app-data-keys");
    // Made anew at each start and not stored, so a user's token stays the same until the service
    // is initialized again.
    _tokenSalt = NewGuid();
    SetSetting("RaveSettings.General.ApplicationID", PlatformSettings::Read().applicationId);
    context.Resolve<NotificationCenter>()->AddObserver({this, &RaveSocial::OnSignedIn},
                                                       vantorCommon::Vantor_RAVE_SIGN_IN_SUCCEEDED);
}

void RaveSocial::OnSignedIn(const std::string&) {
    // Without a policy nothing is merged; with one, it is asked only if the user before was a
    // guest.
    if (!_mergePolicy || !_rave->isLastGuest() || !_mergePolicy(_rave->Current())) return;
    // The guest is already the last user by now. If guest g signs in to account a and neither has
    // a stored state, a ends with a selected and g unresolved.
    const std::string guestsKey = StateOf(_rave->lastRaveId()).selectedKey;
    AppDataKeyState state = StateWithout(guestsKey);
    state.unresolvedKeys.push_back(guestsKey);
    Store(state);
}

std::string RaveSocial::GetSetting(std::string_view name) const {
    const auto* value = _settings.Find(name);
    return value ? *value : "";
}

base::Async<std::string> RaveSocial::FetchAccessToken() {
    co_await ReachSocialService();
    co_return base::Hash(_tokenSalt + _rave->currentRaveId());
}

std::optional<RaveUser> RaveSocial::GetUserById(std::string_view raveId) const {
    // A guest is not among the accounts, so the current user is looked at first.
    if (raveId == _rave->currentRaveId()) return _rave->Current();
    for (const RaveUser& account : _rave->Accounts()) {
        if (account.raveId == raveId) return account;
    }
    return std::nullopt;
}

base::Async<bool> RaveSocial::CheckAccountExists(std::string email) {
    co_await ReachSocialService();
    co_return std::ranges::count(_rave->Accounts(), email, &RaveUser::email) > 0;
}

base::Async<> RaveSocial::PushUserChanges(RaveUser changed) {
    co_await ReachSocialService();
    _rave->ChangeCurrent(changed);
}

base::Async<> RaveSocial::PushProfilePicture(std::string url) {
    // The whole user is copied, since ChangeCurrent replaces everything but the id and the guest
    // flag.
    RaveUser user = _rave->Current();
    user.pictureURL = std::move(url);
    return PushUserChanges(std::move(user));
}

bool RaveSocial::IsPluginReady(const std::string& pluginKeyName) const {
    return std::ranges::count(_rave->getAllAuthSources(), pluginKeyName) > 0;
}

base::Async<> RaveSocial::ConnectTo(std::string pluginKeyName) {
    RaveUser user = _rave->Current();
    if (std::ranges::count(user.sources, pluginKeyName) == 0) user.sources.push_back(pluginKeyName);
    return PushUserChanges(std::move(user));
}

base::Async<> RaveSocial::DisconnectFrom(std::string pluginKeyName) {
    RaveUser user = _rave->Current();
    std::erase(user.sources, pluginKeyName);
    return PushUserChanges(std::move(user));
}

base::Async<> RaveSocial::ShowLoginScene() {
    co_await _rave->presentSignIn();
    throw base::Unavailable("the sign-up scenes are deprecated; presentSignIn was used instead");
}

AppDataKeyState RaveSocial::StateOf(const std::string& raveId) const {
    const auto* state = _keys->ofUsers.Find(raveId);
    return state ? *state : AppDataKeyState{.selectedKey = raveId};
}

AppDataKeyState RaveSocial::StateWithout(const std::string& key) const {
    // Takes the key out of all three places, so that a caller who adds it again leaves it in just
    // one.
    AppDataKeyState state = StateOf(_rave->currentRaveId());
    std::erase(state.rejectedKeys, key);
    std::erase(state.unresolvedKeys, key);
    if (state.selectedKey == key) state.selectedKey.clear();
    return state;
}

void RaveSocial::Store(const AppDataKeyState& state) {
    _keys->ofUsers[_rave->currentRaveId()] = state;
    _keys.Save();
    KeyStateChanged(state);
}

base::Async<AppDataKeyState> RaveSocial::FetchCurrentState() {
    co_await ReachSocialService();
    co_return StateOf(_rave->currentRaveId());
}

base::Async<std::string> RaveSocial::FetchUserKey(std::string raveId) {
    co_await ReachSocialService();
    co_return StateOf(raveId).selectedKey;
}

base::Async<std::vector<std::string>> RaveSocial::FetchAvailable() {
    AppDataKeyState state = co_await FetchCurrentState();
    if (!state.selectedKey.empty()) state.unresolvedKeys.insert(state.unresolvedKeys.begin(), state.selectedKey);
    co_return state.unresolvedKeys;
}

base::Async<> RaveSocial::SelectKey(std::string key) {
    co_await ReachSocialService();
    AppDataKeyState state = StateWithout(key);
    // With a selected and b unresolved, choosing b leaves a unresolved. Choosing a again does not
    // list it as unresolved, since StateWithout has already cleared it.
    if (!state.selectedKey.empty()) state.unresolvedKeys.push_back(state.selectedKey);
    state.selectedKey = key;
    Store(state);
}

base::Async<> RaveSocial::DeactivateKey(std::string key) {
    co_await ReachSocialService();
    // If this was the selected key, none is selected afterwards; no other takes its place.
    AppDataKeyState state = StateWithout(key);
    state.rejectedKeys.push_back(key);
    Store(state);
}

}  // namespace Zelk
