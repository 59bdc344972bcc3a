#include "services/identity/VantorRave.h"

#include "base/Hash.h"
#include "base/Json.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/Guid.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"
#include "services/platform/PlatformSettings.h"

#include <nlohmann/json.hpp>

namespace Zelk {

DESCRIBE(RaveUser, FIELD(isGuest), FIELD(raveId), FIELD(displayName), FIELD(realName), FIELD(username), FIELD(email),
         FIELD(birthdate), FIELD(gender), FIELD(pictureURL), FIELD(sources));
DESCRIBE(RaveUsers, FIELD(current), FIELD(last), FIELD(changedAccounts));
SERVICE(VantorRave);

namespace {

constexpr const char* noConnection = "There is no connection";

// The servers take no hyphen in an id.
RaveUser GuestFrom(std::string id) {
    std::erase(id, '-');
    return {.raveId = std::move(id)};
}

}  // namespace

void VantorRave::InitializeByContext(IContext& context) {
    _context = &context;
    _center = context.Resolve<NotificationCenter>();
    _standIns = context.Resolve<StandIns>();
    _users.Load(context, "identity");
    const auto device = context.Resolve<MultiDevice>();
    device->ReturnToOldUserId();  // the game has ended in the middle of a sign-in
    FollowStoredUserId(*device);
}

// Whoever plays on this device goes on playing: a player from before there were guests, or one whose id a developer
// has typed.
void VantorRave::FollowStoredUserId(MultiDevice& device) {
    if (isRaveInitialized() && !device.HasUserId()) return;
    const std::string id = device.GetUserId();
    if (id == currentRaveId()) return;
    const auto accounts = Accounts();
    if (const auto account = std::ranges::find(accounts, id, &RaveUser::raveId); account != accounts.end()) {
        return Become(*account);
    }
    Become(device.HasUserId() ? RaveUser{.raveId = id} : GuestFrom(id));
}

std::vector<RaveUser> VantorRave::Accounts() const {
    std::vector<RaveUser> accounts;
    for (const TestAccount& account : PlatformSettings::Read().testAccounts) {
        const std::string id = base::Hash(account.email);
        const auto changed = std::ranges::find(_users->changedAccounts, id, &RaveUser::raveId);
        if (changed != _users->changedAccounts.end()) {
            accounts.push_back(*changed);
            continue;
        }
        accounts.push_back({.isGuest = false,
                            .raveId = id,
                            .displayName = account.name,
                            .email = account.email,
                            .pictureURL = account.picture,
                            .sources = account.sources});
    }
    return accounts;
}

void VantorRave::Become(RaveUser user) {
    BDebug::Log(LogCat::VantorRave, "{} {} is current", user.isGuest ? "the guest" : "the account",
                ShortId(user.raveId));
    _users->last = std::exchange(_users->current, std::move(user));
    _users.Save();
    _center->Post(vantorCommon::Vantor_RAVE_ID_CHANGED);
    CurrentUserChanged();
}

void VantorRave::ChangeCurrent(const RaveUser& changed) {
    RaveUser user = changed;
    user.raveId = currentRaveId();
    user.isGuest = isCurrentGuest();
    std::erase_if(_users->changedAccounts, [&](const RaveUser& account) { return account.raveId == user.raveId; });
    if (!user.isGuest) _users->changedAccounts.push_back(user);
    _users->current = std::move(user);
    _users.Save();
    CurrentUserChanged();
}

void VantorRave::PostError(const char* name, const std::string& error) {
    _center->Post(name, base::Json{{"error", error}}.dump());
}

base::Async<> VantorRave::presentSignIn() {
    constexpr const char* failed = vantorCommon::Vantor_RAVE_SIGN_IN_FAILED_WITH_ERROR;
    if (!Connectivity::Reachable) co_return PostError(failed, noConnection);
    if (std::exchange(_isSigningIn, true)) co_return PostError(failed, "A sign-in is under way");

    const auto accounts = Accounts();
    Sheet sheet{.kind = StandIn::SignIn};
    for (const RaveUser& user : accounts) sheet.choices.push_back({user.pictureURL, user.displayName, user.email});
    const Answer answer = co_await _standIns->Ask(sheet);
    _isSigningIn = false;

    if (answer.outcome == Outcome::Decline) co_return _center->Post(vantorCommon::Vantor_RAVE_SIGN_IN_CANCELLED);
    if (!Connectivity::Reachable) co_return PostError(failed, noConnection);
    if (answer.outcome != Outcome::Accept || size_t(answer.choice) >= accounts.size()) {
        co_return PostError(failed, "The account could not be signed in");
    }
    Become(accounts[answer.choice]);
    _center->Post(vantorCommon::Vantor_RAVE_SIGN_IN_SUCCEEDED);
    _center->Post(vantorCommon::Vantor_RAVE_USER_DID_LOGIN);
}

base::Async<> VantorRave::presentProfile() {
    Sheet sheet{.kind = StandIn::Profile, .picture = Current().pictureURL};
    if (isAuthenticated()) {
        sheet.texts = {{"Name", currentRaveDisplayName()}, {"Email", currentRaveEmail()}};
    } else {
        sheet.textIds = {{"Name", "SHEET_GUEST"}, {"Email", "SHEET_NOT_SIGNED_IN"}};
    }
    const Answer answer = co_await _standIns->Ask(sheet);
    if (answer.outcome == Outcome::Accept) co_return _center->Post(vantorCommon::Vantor_RAVE_PROFILE_SUCCEEDED);
    if (answer.outcome == Outcome::Decline) co_return _center->Post(vantorCommon::Vantor_RAVE_PROFILE_CANCELLED);
    PostError(vantorCommon::Vantor_RAVE_PROFILE_FAILED_WITH_ERROR, "The profile could not be shown");
}

void VantorRave::logoutCurrentUser() {
    _center->Post(vantorCommon::Vantor_RAVE_USER_DID_LOGOUT);
    Become(GuestFrom(NewGuid()));
    _center->Post(vantorCommon::Vantor_RAVE_USER_DID_LOGIN);
}

void VantorRave::changeRaveDisplayName(const std::string& displayName) {
    if (!Connectivity::Reachable) {
        return PostError(vantorCommon::Vantor_RAVE_CHANGE_DISPLAY_NAME_DID_FAIL_WITH_ERROR, noConnection);
    }
    RaveUser user = Current();
    user.displayName = displayName;
    ChangeCurrent(user);
    _center->Post(vantorCommon::Vantor_RAVE_CHANGE_DISPLAY_NAME_DID_SUCCEED);
}

base::Async<> VantorRave::requestAccountDeletion() {
    const auto result = co_await DeleteAtServers();
    if (result != AccountDeletionRequestResult::Success) {
        _center->Post(vantorCommon::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_FAILED,
                      base::Json{{"result", int(result)}}.dump());
        co_return;
    }
    std::erase_if(_users->changedAccounts, [this](const RaveUser& user) { return user.raveId == currentRaveId(); });
    _users->current = {};  // nothing of it stays behind as the last user
    Become(GuestFrom(NewGuid()));
    _center->Post(vantorCommon::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_SUCCEEDED);
}

base::Async<AccountDeletionRequestResult> VantorRave::DeleteAtServers() {
    using Result = AccountDeletionRequestResult;
    if (!Connectivity::Reachable) co_return Result::NetworkUnavailable;
    if (StandIns::OutcomeOf(StandIn::Deletion) == Outcome::Decline) co_return Result::FailedForAuth;
    if (!StandIns::Succeeds(StandIn::Deletion)) co_return Result::FailedToSend;
    try {
        const auto servers = _context->Find<IAccountDeletion>();
        const bool isAnswered = !servers || co_await servers->DeleteAccount();
        if (!isAnswered) co_return Result::NetworkUnavailable;
    } catch (const std::exception& error) {
        BDebug::LogWarning(LogCat::VantorRave, "the account is not deleted: {}", error.what());
        co_return Result::FailedToSend;
    }
    co_return Result::Success;
}

}  // namespace Zelk
