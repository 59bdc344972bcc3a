#include "hud/elements/EventHudManager.h"

#include "base/Clock.h"
#include "config/IConfig.h"
#include "config/tables/Hud.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Template.h"
#include "hud/frame/GenericHudManager.h"

namespace Zelk {

DESCRIBE(EventHudManager, BASE(engine::Component), FIELD(_container));

void EventHudManager::Init(IContext& context) { _context = &context; }

void EventHudManager::Refresh() {
    LookForNewcomers();
    Refreshing.Guarded();
    std::erase(_all, nullptr);
    for (const auto& element : std::vector(_all)) {
        if (element) base::Guard([&] { element->RefreshVisibility(); });
    }
}

void EventHudManager::LookForNewcomers() {
    _nextLook = base::Clock::Time() + 1;
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<HudAssetReferenceConfig>()) {
        const auto* reference = base::Registry<HudAssetReference>::Find(row->Handler);
        if (!reference) continue;
        base::Guard([&, &row = row] {
            const std::string view = reference->neededView(*_context, *row);
            if (view.empty() || _instantiatedHudElements.contains(view)) return;
            _instantiatedHudElements[view] = Make(view);
        });
    }
    for (const auto& element : std::vector(_all)) {
        if (element && !element->IsShown()) base::Guard([&] { element->TryToShow(); });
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

void EventHudManager::OnUpdate() {
    // An event may begin while the player is looking.
    const bool isInSight = _context && _context->Resolve<GenericHudManager>()->IsHudVisible();
    if (isInSight && base::Clock::Time() >= _nextLook) LookForNewcomers();
    if (std::exchange(_wasReachable, Connectivity::Reachable) == Connectivity::Reachable) return;
    for (const auto& element : std::vector(_all)) {
        if (element) element->ConnectionStatusChangedHandler(Connectivity::Reachable);
    }
}

}  // namespace Zelk
