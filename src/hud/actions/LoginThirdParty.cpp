/*
 * Starts the login to the platforms, unless the player is logged in to one already. The visit is
 * marked and saved before the connection is checked, so it is recorded even when the player just
 * gets the modal about the missing connection.
 */
#include "core/device/Connectivity.h"
#include "logic/actions/SimpleAction.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

static base::Async<> LoginThirdParty(IContext& context, ActionParams) {
    const auto account = context.Resolve<IAccountManager>();
    if (account->IsAnyPlatformLoggedIn()) co_return;
    const auto playerManager = context.Resolve<IPlayerManager>();
    playerManager->Player()->MarkAsVisited("LoginThirdParty");
    playerManager->Save();
    if (Connectivity::Reachable) {
        account->LoginToPlatforms();
    } else {
        context.Resolve<GenericModalFactory>()->ShowNoConnectionModal();
    }
}
NAMED_ACTION("login_third_party", LoginThirdParty);

}  // namespace Zelk
