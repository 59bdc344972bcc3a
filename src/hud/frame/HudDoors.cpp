#include "hud/frame/HudDoors.h"

#include "hud/bottom/HudTab.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

base::Async<> VisitStore(IContext& context, StoreVisit visit) {
    if (const auto store = context.Find<IStoreOpener>()) {
        co_await store->OpenStore(std::move(visit));
    } else {
        co_await context.Resolve<IModalsBuilder>()->Open(ModalsType::Store, visit.mode);
    }
}

base::Async<> VisitTeam(IContext& context) {
    const HudTab* tab = base::Registry<HudTab>::Find(base::ToText(ButtonType::Social));
    if (tab && tab->open) {
        co_await tab->open(context);
    } else {
        co_await context.Resolve<IModalsBuilder>()->Open(ModalsType::Social);
    }
}

}  // namespace Zelk
