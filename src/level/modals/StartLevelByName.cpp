/*
 * Opens the start window for the player's last unlocked level when this modal is asked for by its
 * name.
 */
#include "hud/actions/OpenGenericModal.h"
#include "level/modals/StartLevelController.h"
#include "player/Location.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

static void OfferNextLevel(IContext& context) {
    // Away from a map the request is dropped, and nothing opens later in its place.
    if (!HasAny(ScreenType::Map, context.Resolve<IScreensBuilder>()->CurrenScreenType())) return;
    const std::string level = context.Resolve<IPlayerManager>()->CurrentLocation()->GetLastUnlockedLevel();
    context.Resolve<IModalsBuilder>()->Open<StartLevelController>(
        [level](auto& start) { start.SetupAsStartLevel(level); }, {.mode = ShowMode::Delayed});
}
MODAL_BY_NAME(LevelStart, OfferNextLevel);

}  // namespace Zelk
