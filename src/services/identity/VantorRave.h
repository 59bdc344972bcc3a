#pragma once

#include "core/device/MultiDevice.h"
#include "protocol/backend/NamedUser.h"
#include "services/platform/NotificationCenter.h"
#include "services/platform/PlatformRecord.h"
#include "services/platform/StandIns.h"

namespace Zelk {

ENUM(AccountDeletionRequestResult, Success = 0, FailedForAuth = 1, NetworkUnavailable = 2, FailedToSend = 3);

struct RaveUser {
    DESCRIBED;
    bool isGuest = true;
    std::string raveId;  // opens the player's account: never log a whole one
    std::string displayName, realName, username, email, birthdate, gender;
    std::string pictureURL;            // an address, or the name of one of the game's own avatars
    std::vector<std::string> sources;  // with what the user signs in
};

struct RaveUsers {
    DESCRIBED;
    RaveUser current, last;
    std::vector<RaveUser> accounts;  // that have been signed in here, and not out again
};

// The servers' part in the accounts.
class IAccountServers {
public:
    virtual ~IAccountServers() = default;
    // Whether there is one with that user id. Throws BackendError if somebody else has its name.
    virtual base::Async<bool> HasAccount(std::string userId) = 0;
    // Of the player who is signed in. False if the servers have not answered, so that nobody knows; throws if they
    // refuse.
    virtual base::Async<bool> DeleteAccount() = 0;
};

// Who is signed in to the publisher's social service: a guest from the first start on, or whoever has given a name and
// a password. Each request ends in exactly one of its notifications.
class VantorRave : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool isRaveInitialized() const { return !Current().raveId.empty(); }
    const RaveUser& Current() const { return _users->current; }
    const std::string& currentRaveId() const { return Current().raveId; }
    const std::string& currentRaveEmail() const { return Current().email; }
    const std::string& currentRaveDisplayName() const { return Current().displayName; }
    bool isAuthenticated() const { return !Current().isGuest; }
    bool isCurrentGuest() const { return Current().isGuest; }
    // Not in one of the accounts that the first releases offered to everybody. Nobody can come back to such a one.
    bool HasPassword() const { return !NameInUserId(currentRaveId()).empty(); }
    bool isCurrentPersonalized() const { return !Current().displayName.empty(); }
    const std::string& lastRaveId() const { return _users->last.raveId; }
    bool isLastGuest() const { return _users->last.isGuest; }
    const std::vector<std::string>& getAllAuthSources() const { return Current().sources; }
    std::string getAuthSource() const { return Current().sources.empty() ? "" : Current().sources.front(); }

    // SIGN_IN_SUCCEEDED, followed by USER_DID_LOGIN; or SIGN_IN_CANCELLED; or SIGN_IN_FAILED_WITH_ERROR.
    base::Async<> presentSignIn();
    // PROFILE_SUCCEEDED, PROFILE_CANCELLED or PROFILE_FAILED_WITH_ERROR.
    base::Async<> presentProfile();
    // A page that tells that the stand-in sends no mail.
    void presentNewsletterSignup() { _standIns->Ask(Sheet::PageOf("NEWSLETTER")); }
    // The game could not follow the last sign-in: whoever was current before is so again.
    void TakeBackSignIn() { LeaveFor(RaveUser(_users->last)); }
    // A new guest is current at once, and this device forgets the account; USER_DID_LOGOUT and USER_DID_LOGIN follow.
    void logoutCurrentUser();
    // ACCOUNT_DELETION_REQUEST_SUCCEEDED, by when a new guest is current; or …_FAILED.
    base::Async<> requestAccountDeletion();
    // CHANGE_DISPLAY_NAME_DID_SUCCEED or …_DID_FAIL_WITH_ERROR.
    void changeRaveDisplayName(const std::string& displayName);

    const std::vector<RaveUser>& Accounts() const { return _users->accounts; }
    // Takes all but the id and the kind of user.
    void ChangeCurrent(const RaveUser& changed);
    base::Event<> CurrentUserChanged;

private:
    void FollowStoredUserId(MultiDevice& device);
    void Become(RaveUser user);
    void LeaveFor(RaveUser next);
    base::Async<RaveUser> AccountOf(std::string name, std::string password);
    base::Async<Objection> Check(TypedTexts typed);
    base::Async<> PresetSignIn(size_t account);
    void PostError(const char* name, const std::string& error);
    base::Async<AccountDeletionRequestResult> DeleteAtServers();

    base::Ref<IContext> _context;
    base::Ref<NotificationCenter> _center;
    base::Ref<StandIns> _standIns;
    PlatformRecord<RaveUsers> _users;
    RaveUser _wanted;  // who the player says that he is
    bool _isSigningIn = false;
};

}  // namespace Zelk
