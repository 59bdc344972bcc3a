#include "app/ServiceSlots.h"
#include "core/context/GameHooks.h"

namespace Zelk {

// The stand-ins are ready as soon as they are made, so there is nothing to wait for.
static base::Async<> StartPlatform(IncrementalContext& game) {
    AddServices(ServiceStage::Platform, game, game);
    game.RegisterContext();
    co_return;
}
START_STEP("VantorInitializerCommand", StartPlatform);

}  // namespace Zelk
