/*
 * Sends a visit to the store opener if there is one; the plain modal learns only the visit's mode.
 */
#include "hud/frame/HudDoors.h"

#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

base::Async<> VisitStore(IContext& context, StoreVisit visit) {
    if (const auto store = context.Find<IStoreOpener>()) {
        co_await store->OpenStore(std::move(visit));
    } else {
        co_await context.Resolve<IModalsBuilder>()->Open(ModalsType::Store, visit.mode);
    }
}

}  // namespace Zelk
