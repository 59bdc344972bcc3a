/*
 * Joins the screens' resource managers once a player's context exists, and then remembers the
 * location at each reload.
 */
#include "debug/data/LocalConfig.h"

#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "player/IPlayerManager.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

SERVICE(LocalConfig).After("MainProgressionResourceManager");

static void JoinLocalConfig(IContext& context) { context.Resolve<LocalConfig>()->Init(context); }
GAME_HOOK(PlayerServicesMade, Features, JoinLocalConfig);

void LocalConfig::Init(IContext& playerContext) {
    // Added to the manager just while no context is held; a further call merely swaps the context.
    if (!_context) playerContext.Resolve<ScreensManager>()->AddResourceManager(this);
    _context = &playerContext;
}

base::Async<> LocalConfig::TryReload(std::string, ScreenType) {
    if (!_context) co_return;
    const std::string location = _context->Resolve<IPlayerManager>()->CurrentLocationUid();
    // A blank uid keeps the last known location.
    if (location.find_first_not_of(" \t\r\n") != location.npos) _loadedLocationUid = location;
}

}  // namespace Zelk
