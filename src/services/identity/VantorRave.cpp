/*
 * Holds who plays on this device: the current user, the one before and the accounts that have been
 * current here, stored together. A change of user ends in Become, which saves it and then tells
 * observers; ChangeCurrent edits the details of the same user. Signing in goes from presentSignIn
 * to a sheet whose texts Check turns into an account, kept in _wanted until the sheet has closed.
 * Logging out and deleting the account both go through LeaveFor to a new guest. Outcomes are
 * posted to the notification center.
 */
#include "services/identity/VantorRave.h"

#include "base/Json.h"
#include "base/Trimmed.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/device/Guid.h"
#include "core/log/BDebug.h"
#include "core/log/ShortId.h"
#include "core/states/Finally.h"
#include "protocol/backend/Envelope.h"
#include "services/identity/Password.h"
#include "services/platform/PlatformSettings.h"

#include <nlohmann/json.hpp>

namespace Zelk {

DESCRIBE(RaveUser, FIELD(isGuest), FIELD(raveId), FIELD(displayName), FIELD(realName), FIELD(username), FIELD(email),
         FIELD(birthdate), FIELD(gender), FIELD(pictureURL), FIELD(sources));
DESCRIBE(RaveUsers, FIELD(current), FIELD(last), FIELD(accounts).Named("changedAccounts"));
SERVICE(VantorRave);

namespace {

constexpr const char* noConnection = "There is no connection";
constexpr size_t shortestName = 4, shortestPassword = 8;  // in letters

// Counts code points and not bytes, so "Zoës" has four letters though it takes five bytes.
size_t LettersOf(std::string_view text) { return base::FromUtf8(text).size(); }

Objection ObjectionOf(const BackendError& error) {
    // A name that is taken is shown as a wrong password: the same name with another password gives
    // an id with the same first part and a different rest.
    if (error.Is(BrainCloudError::NameIsTaken)) return {"SHEET_SIGN_IN_WRONG", "Password"};
    if (error.Is(BrainCloudError::TooManyTries)) return {"SHEET_SIGN_IN_TOO_OFTEN", "Password"};
    return {"SHEET_OFFLINE_TEXT"};
}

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
    // Has to come before FollowStoredUserId, which goes by the id that the device holds.
    device->ReturnToOldUserId();  // the game has ended in the middle of a sign-in
    FollowStoredUserId(*device);
}

// Whoever plays on this device goes on playing: a player from before there were guests, or one whose id a developer
// has typed.
void VantorRave::FollowStoredUserId(MultiDevice& device) {
    if (isRaveInitialized() && !device.HasUserId()) return;
    const std::string id = device.GetUserId();
    if (id == currentRaveId()) return;
    const auto account = std::ranges::find(Accounts(), id, &RaveUser::raveId);
    // A known account comes back with its saved details instead of as an empty user with that id.
    if (account != Accounts().end()) return Become(*account);
    // A stored id is kept as it stands, and makes a guest if no name is found in it. Otherwise the
    // id loses its hyphens.
    Become(device.HasUserId() ? RaveUser{.isGuest = NameInUserId(id).empty(), .raveId = id} : GuestFrom(id));
}

void VantorRave::Become(RaveUser user) {
    BDebug::Log(LogCat::VantorRave, "{} {} is current", user.isGuest ? "the guest" : "the account",
                ShortId(user.raveId));
    // Guests are not listed, and an account is added only once.
    const bool isNew = !user.isGuest && std::ranges::count(Accounts(), user.raveId, &RaveUser::raveId) == 0;
    if (isNew) _users->accounts.push_back(user);
    // Going from guest g to account a leaves g as the last user, which RaveSocial reads to find
    // the guest's key. Saving comes before the post, so observers find the new user in place.
    _users->last = std::exchange(_users->current, std::move(user));
    _users.Save();
    _center->Post(vantorCommon::Vantor_RAVE_ID_CHANGED);
    CurrentUserChanged();
}

// Nothing of the account stays behind, also not as the last user.
void VantorRave::LeaveFor(RaveUser next) {
    // Has to run while the current user is still set, as it goes by his id. Clearing him
    // afterwards makes Become move an empty user to last.
    std::erase_if(_users->accounts, [this](const RaveUser& user) { return user.raveId == currentRaveId(); });
    _users->current = {};
    Become(std::move(next));
}

void VantorRave::ChangeCurrent(const RaveUser& changed) {
    RaveUser user = changed;
    // Whatever the caller passes, the id and the guest flag stay those of the current user, so an
    // edit cannot become a change of user.
    user.raveId = currentRaveId();
    user.isGuest = isCurrentGuest();
    for (RaveUser& account : _users->accounts) {
        if (account.raveId == user.raveId) account = user;
    }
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
    // A second call fails here and leaves the first alone: the clean-up below is set up only by
    // the call that raised the flag.
    if (std::exchange(_isSigningIn, true)) co_return PostError(failed, "A sign-in is under way");

    const Finally end([this] {
        _isSigningIn = false;
        _wanted = {};
    });
    const bool isPreset = StandIns::OutcomeOf(StandIn::SignIn) == Outcome::Accept;
    auto asking = _standIns->Ask(
        {.kind = StandIn::SignIn, .check = [this](TypedTexts typed) { return Check(std::move(typed)); }});
    const Answer answer = co_await asking;
    if (answer.outcome == Outcome::Decline) co_return _center->Post(vantorCommon::Vantor_RAVE_SIGN_IN_CANCELLED);
    if (isPreset) co_await PresetSignIn(size_t(answer.choice));
    // The connection may have gone while the sheet was open.
    if (!Connectivity::Reachable) co_return PostError(failed, noConnection);
    if (answer.outcome != Outcome::Accept || _wanted.raveId.empty())
        co_return PostError(failed, "The account could not be signed in");
    // Comes before the posts, since RaveSocial asks on success who is current and who was last.
    Become(_wanted);
    _center->Post(vantorCommon::Vantor_RAVE_SIGN_IN_SUCCEEDED);
    _center->Post(vantorCommon::Vantor_RAVE_USER_DID_LOGIN);
}

base::Async<RaveUser> VantorRave::AccountOf(std::string name, std::string password) {
    auto making = base::Work([name, password] { return UserIdOf(name, password); });
    const std::string id = co_await making;
    if (!_context) throw base::Cancelled();  // the game has ended meanwhile
    co_return RaveUser{.isGuest = false, .raveId = id, .displayName = name, .sources = {"Password"}};
}

base::Async<Objection> VantorRave::Check(TypedTexts typed) {
    const std::string name(base::Trimmed(typed["Name"])), password = typed["Password"];
    if (LettersOf(name) < shortestName) co_return Objection{"CHANGE_NAME_LENGTH", "Name"};
    if (LettersOf(password) < shortestPassword) co_return Objection{"SHEET_SIGN_IN_SHORT", "Password"};

    auto making = AccountOf(name, password);
    const RaveUser user = co_await making;
    // Without account servers an account counts as known, and nobody is asked to confirm.
    bool isKnown = true;
    try {
        const auto servers = _context->Find<IAccountServers>();
        if (servers) isKnown = co_await servers->HasAccount(user.raveId);
    } catch (const BackendError& error) {
        co_return ObjectionOf(error);
    }
    // A slip of the finger must not begin another account.
    const std::string before = std::exchange(_wanted, user).raveId;
    // An unknown account is refused the first time but remembered in _wanted; the same texts sent
    // again give the same id and pass. Other texts in between start this over.
    if (!isKnown && before != user.raveId) co_return Objection{"SHEET_SIGN_IN_NEW", "Password"};
    co_return Objection{};
}

// As a script has said.
base::Async<> VantorRave::PresetSignIn(size_t account) {
    const auto accounts = PlatformSettings::Read().testAccounts;
    // A choice outside the list, also a negative one that has become a huge size_t, leaves _wanted
    // as it was; if that is empty, the sign-in ends as failed.
    if (account >= accounts.size()) co_return;
    auto making = AccountOf(accounts[account].name, accounts[account].password);
    _wanted = co_await making;
}

base::Async<> VantorRave::presentProfile() {
    Sheet sheet{.kind = StandIn::Profile, .picture = Current().pictureURL};
    if (isAuthenticated()) {
        sheet.texts = {{"Name", currentRaveDisplayName()}};
        sheet.textIds = {{"Email", "SHEET_SIGNED_IN"}};
    } else {
        sheet.textIds = {{"Name", "SHEET_GUEST"}, {"Email", "SHEET_NOT_SIGNED_IN"}};
    }
    const Answer answer = co_await _standIns->Ask(sheet);
    if (answer.outcome == Outcome::Accept) co_return _center->Post(vantorCommon::Vantor_RAVE_PROFILE_SUCCEEDED);
    if (answer.outcome == Outcome::Decline) co_return _center->Post(vantorCommon::Vantor_RAVE_PROFILE_CANCELLED);
    PostError(vantorCommon::Vantor_RAVE_PROFILE_FAILED_WITH_ERROR, "The profile could not be shown");
}

void VantorRave::logoutCurrentUser() {
    // Posted while the old user is still current; the login post follows once the new guest is in
    // place.
    _center->Post(vantorCommon::Vantor_RAVE_USER_DID_LOGOUT);
    LeaveFor(GuestFrom(NewGuid()));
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
    // Reached only after a success, so a failure leaves the user as he was. Observers of the post
    // below already find the guest.
    LeaveFor(GuestFrom(NewGuid()));
    _center->Post(vantorCommon::Vantor_RAVE_ACCOUNT_DELETION_REQUEST_SUCCEEDED);
}

base::Async<AccountDeletionRequestResult> VantorRave::DeleteAtServers() {
    using Result = AccountDeletionRequestResult;
    if (!Connectivity::Reachable) co_return Result::NetworkUnavailable;
    if (StandIns::OutcomeOf(StandIn::Deletion) == Outcome::Decline) co_return Result::FailedForAuth;
    if (!StandIns::Succeeds(StandIn::Deletion)) co_return Result::FailedToSend;
    try {
        const auto servers = _context->Find<IAccountServers>();
        // Without account servers there is nobody to ask, and the deletion goes ahead on the
        // device. An answer of false is reported as a missing network, an exception as a failure
        // to send.
        const bool isAnswered = !servers || co_await servers->DeleteAccount();
        if (!isAnswered) co_return Result::NetworkUnavailable;
    } catch (const std::exception& error) {
        BDebug::LogWarning(LogCat::VantorRave, "the account is not deleted: {}", error.what());
        co_return Result::FailedToSend;
    }
    co_return Result::Success;
}

}  // namespace Zelk
