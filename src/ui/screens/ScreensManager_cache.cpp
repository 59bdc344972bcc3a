#include "config/tables/System.h"
#include "engine/assets/Assets.h"
#include "ui/screens/ScreensController.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

// Whether it stays when it is left, so that coming back is quick.
bool ScreensManager::IsKept(ScreenType type) const {
    constexpr ScreenType usual = ScreenType::EpisodeScreen | ScreenType::Levels | ScreenType::SideMapScreen |
                                 ScreenType::MayorScreen | ScreenType::PopupCityScreen;
    if (_config) {
        const auto system = _config->GetDefault<SystemConfig>();
        const auto& kept = system->EnableCachingForScreens;
        if (!kept.empty()) return std::find(kept.begin(), kept.end(), base::NameOf(type)) != kept.end();
    }
    return HasAny(usual, type);
}

void ScreensManager::HideAndDispose(ControllerView& entry, bool force) {
    base::Guard([&] { entry.controller->Hide(); });
    if (force || !IsKept(ScreenType(entry.type))) DisposeScreen(entry);
}

void ScreensManager::DisposeScreen(ControllerView& entry) {
    auto* view = IsShared(entry) ? nullptr : entry.controller->GetView();
    base::Guard([&] {
        if (view) view->DisposeResources();
        if (view) view->DisposeContext();
        entry.controller->DisposeContext();
    });
    DestroyView(entry);
    ControllerViewMap.erase(entry.type);
}

bool ScreensManager::IsNeeded(const ControllerView& entry) const {
    if (entry.object && entry.object->IsActive()) return true;
    auto& controller = static_cast<ScreensController&>(*entry.controller);
    auto isWith = [&](ScreenType type) { return entry.type == int(type) || controller.IsInSameGroup(type); };
    return isWith(_shown) || (_isSwitching && (isWith(_nextScreen) || isWith(_previousScreenType)));
}

void ScreensManager::OnLowMemoryHandler() {
    std::vector<int> types;
    for (const auto& [type, entry] : ControllerViewMap) {
        if (!IsNeeded(entry)) types.push_back(type);
    }
    for (int type : types) DisposeScreen(ControllerViewMap.at(type));
    engine::Assets::FreeUnused();
}

void ScreensManager::Restart() {
    StopAll();
    _isSwitching = false;
    _transitions->EndTransition();
    while (!ControllerViewMap.empty()) HideAndDispose(ControllerViewMap.begin()->second, true);
    _shown = _currenScreenType = _formerScreenType = _previousScreenType = ScreenType::None;
}

}  // namespace Zelk
