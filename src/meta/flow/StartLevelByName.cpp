#include "hud/actions/OpenGenericModal.h"
#include "hud/flow/FlowController.h"
#include "player/IPlayerManager.h"
#include "player/LevelSelectionHelper.h"

namespace Zelk {

// A link names no level, so it means the next one.
static void OfferNextLevelForLink(IContext& context) {
    auto* screen = IFlowActionsScreenController::Current(context);
    const auto next =
        LevelSelectionHelper::GetNextLevelInLevelFlow(*context.Resolve<IPlayerManager>()->CurrentLocation());
    if (screen && next) screen->TryToOpenStartLevelModal(std::string(next->SourceUid.View()));
}
MODAL_BY_NAME(LevelStart, OfferNextLevelForLink);

}  // namespace Zelk
