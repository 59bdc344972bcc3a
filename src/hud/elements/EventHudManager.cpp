/*
 * Once a second, while the HUD is visible and no modal shows, asks the rule of each table row
 * which view it needs now and makes those not yet made. Listeners of Refreshing may then add their
 * own, before the living elements decide anew whether to show. Elements made here share one list,
 * which the refresh and a change of the connection both walk.
 */
#include "hud/elements/EventHudManager.h"

#include "base/Clock.h"
#include "config/IConfig.h"
#include "config/tables/Hud.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "hud/frame/GenericHudManager.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

DESCRIBE(EventHudManager, BASE(engine::Component), FIELD(_container));

void EventHudManager::Init(IContext& context) { _context = &context; }

void EventHudManager::Refresh() {
    _nextRefresh = base::Clock::Time() + 1;
    MakeNewcomers();
    Refreshing.Guarded();
    std::erase(_all, nullptr);
    // A copy, since the hooks of an element may call Make, which appends to _all.
    for (const auto& element : std::vector(_all)) {
        if (element) base::Guard([&] { element->RefreshVisibility(); });
    }
}

void EventHudManager::MakeNewcomers() {
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<HudAssetReferenceConfig>()) {
        const auto* reference = base::Registry<HudAssetReference>::Find(row->Handler);
        if (!reference) continue;
        base::Guard([&, &row = row] {
            const std::string view = reference->neededView(*_context, *row);
            if (view.empty() || _instantiatedHudElements.contains(view)) return;
            // The null of a failed Make is kept as well, so a missing view is logged once and not
            // every second.
            _instantiatedHudElements[view] = Make(view);
        });
    }
}

GenericHudDrivenHudComponent* EventHudManager::Make(const std::string& viewName) {
    const std::string path = "hud/" + viewName;
    const engine::Asset<engine::Template> view = engine::Assets::Has<engine::Template>(path)
                                                     ? engine::Asset<engine::Template>(path)
                                                     : engine::Asset<engine::Template>();
    if (!view || !view->Model().GetComponent<GenericHudDrivenHudComponent>()) {
        BDebug::LogError(LogCat::Hud, "Can't find hud element for : {}", viewName);
        return nullptr;
    }
    auto* element = view->Instantiate(_container.Get()).GetComponent<GenericHudDrivenHudComponent>();
    element->Init(*_context);
    _all.emplace_back(element);
    return element;
}

bool EventHudManager::IsAtRest() const {
    return _context && _context->Resolve<GenericHudManager>()->IsHudVisible() &&
           !_context->Resolve<IModalsManager>()->IsShowingAModal();
}

void EventHudManager::OnUpdate() {
    if (IsAtRest() && base::Clock::Time() >= _nextRefresh) Refresh();
    // Goes on only when the connection has changed since the last update. As _wasReachable begins
    // as true, a start without a connection counts as a change.
    if (std::exchange(_wasReachable, Connectivity::Reachable) == Connectivity::Reachable) return;
    for (const auto& element : std::vector(_all)) {
        if (element) element->ConnectionStatusChangedHandler(Connectivity::Reachable);
    }
}

}  // namespace Zelk
