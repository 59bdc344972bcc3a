#include "backend/account/AccountManager.h"
#include "core/context/Services.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/PreloadCommands.h"

namespace Zelk {

// Where the account meets the screens, which do not know each other: a change of screens is the time for the server's
// save and for a new session, and a change of accounts that fails says why.
class AccountScreens : public base::Service, public IPlayerUpdater, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _account = context.Resolve<AccountManager>();
        _account->FailedForWantOfServer.Add(
            this, [messages = context.Resolve<GenericModalFactory>()] { messages->ShowNoConnectionModal(); });
        const auto renewSession = [backend = context.Resolve<BrainCloudManager>()](ScreenType, ScreensController*) {
            backend->OnScreenChangeStarted();
        };
        context.Resolve<IScreensManager>()->OnScreenChangingStarted.Add(this, renewSession);
    }

    base::Async<> TryUpdatePlayer() override { return _account->TryUpdatePlayer(); }

private:
    base::Ref<AccountManager> _account;
};
SERVICE(AccountScreens, IPlayerUpdater).After("IAccountManager");

}  // namespace Zelk
