#pragma once

#include "services/identity/RaveSocial.h"

namespace Zelk {

// The game's front of the publisher's social service: who is signed in, and its sheets as things to wait for. Tokens
// and keys are RaveSocial's. When the account has been deleted, it wipes the player from this device.
class RaveController : public base::Service,
                       public IRaveIdentity,
                       public IAccountServers,
                       public IContextInitializable {
public:
    struct SignInResult {
        bool isSignedIn = false;
        std::string error;  // empty where the player has cancelled
    };

    void InitializeByContext(IContext& context) override;

    bool IsInitialized() const { return _rave->isRaveInitialized(); }
    bool IsLoggedIn() const { return _rave->isAuthenticated(); }
    bool IsGuest() const { return !IsLoggedIn(); }
    bool HasPassword() const { return _rave->HasPassword(); }
    std::string CurrentRaveId() const;  // opens the account: never into a log
    std::string CurrentRaveDisplayName() const { return _rave->currentRaveDisplayName(); }
    std::string CurrentRaveAvatar() const { return _rave->Current().pictureURL; }
    std::string CurrentEmail() const { return _rave->currentRaveEmail(); }
    std::vector<std::string> GetAuthSources() const { return _rave->getAllAuthSources(); }

    base::Async<SignInResult> LogIn();
    void TakeBackLogIn() { _rave->TakeBackSignIn(); }
    // Ends when a new guest has been announced. False for a guest, who cannot log out.
    base::Async<bool> LogOut();
    // Ends when the profile's sheet has closed, in whatever way.
    base::Async<> ManageProfile();

    base::Text CurrentUserId() const override { return CurrentRaveId(); }
    base::Async<bool> HasAccount(std::string userId) override;
    base::Async<bool> DeleteAccount() override;

private:
    struct Notification {
        std::string name, argument;
    };
    base::Async<Notification> FirstOf(std::vector<std::string> names);
    void OnAccountDeletionSucceed(const std::string&);

    base::Ref<IContext> _context;
    base::Ref<VantorRave> _rave;
    base::Ref<NotificationCenter> _center;
    bool _mayBeDeleted = false;  // the server was asked for it, and has not answered
};

}  // namespace Zelk
