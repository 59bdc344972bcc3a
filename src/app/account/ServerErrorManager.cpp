#include "backend/rpc/ServerDemands.h"
#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/device/IRestartable.h"
#include "core/messages/MessageDispatcher.h"
#include "player/IAccountManager.h"
#include "ui/modals/GenericModalFactory.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// When the game server has ended the session, the game stands still under a message whose button restarts it.
class ServerErrorManager : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override {
        _context = &context;
        context.Resolve<MessageDispatcher>()->AddListener<ServerSyncRequiredEvent>(
            this, [this](const ServerSyncRequiredEvent& demand) { HandleServerSyncRequired(demand); });
    }

private:
    base::Async<> HandleServerSyncRequired(ServerSyncRequiredEvent demand) {
        // A change of screens would sweep the message away and leave the game frozen.
        const auto screens = _context->Resolve<IScreensManager>();
        const auto account = _context->Resolve<IAccountManager>();
        while (!account->IsLoggedIn() || screens->IsTransitionInProgress()) co_await base::NextFrame();

        const auto texts = _context->Resolve<ILocalizationManager>();
        const auto restart = [demand, game = _context->Resolve<IRestartable>()](GenericModalButton) {
            demand.confirmed();
            base::Clock::SetScale(1);
            game->Restart();
        };
        _context->Resolve<GenericModalFactory>()->ShowWithOkButton(texts->getLocalizedText("FORCE_SYNC_TITLE"),
                                                                   texts->getLocalizedText("FORCE_SYNC_DESC"), restart);
        base::Clock::SetScale(0);
    }

    base::Ref<IContext> _context;
};
SERVICE(ServerErrorManager);

}  // namespace Zelk
