#include "hud/flow/FlowController.h"
#include "hud/frame/WindowDoor.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"

namespace Zelk {

// A link names no level, so it means the next one.
static base::Async<> OfferNextLevel(IContext& context) {
    auto* screen = IFlowActionsScreenController::Current(context);
    const auto next =
        LevelSelectionHelper::GetNextLevelInLevelFlow(*context.Resolve<IPlayerManager>()->CurrentLocation());
    if (screen && next) screen->TryToOpenStartLevelModal(std::string(next->SourceUid.View()));
    co_return;
}
WINDOW_DOOR(LevelStart, {.open = OfferNextLevel});

}  // namespace Zelk
