/*
 * Decides how long screens stay in memory once they are left. HideAndDispose hides a screen and
 * disposes it unless IsKept says that it stays; low memory removes the kept ones that IsNeeded
 * does not claim, and Restart removes them all. Each of these ends in DisposeScreen, which takes
 * the entry out of the map.
 */
#include "config/tables/System.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/FunnelTracker.h"
#include "core/log/BDebug.h"
#include "engine/assets/Assets.h"
#include "ui/screens/ScreensController.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

void ScreensManager::SetConfig(const ConfigUpdate& update) {
    // Only an update that brings the system table with an empty caching list gets as far as the
    // warning.
    if (!update.Has<SystemConfig>() || !_config->GetDefault<SystemConfig>()->EnableCachingForScreens.empty()) return;
    BDebug::LogWarning(LogCat::Config, "EnableCachingForScreens is not found: {} ",
                       _config->Get<SystemConfig>().empty() ? "systemConfig is null"
                                                            : "EnableCachingForScreens is null");
}

// Whether it stays when it is left, so that coming back is quick.
bool ScreensManager::IsKept(ScreenType type) {
    constexpr ScreenType usual = ScreenType::EpisodeScreen | ScreenType::Levels | ScreenType::SideMapScreen |
                                 ScreenType::MayorScreen | ScreenType::PopupCityScreen;
    if (_config) {
        const auto system = _config->GetDefault<SystemConfig>();
        // An empty list does not replace the last good one. The usual screens count only while no
        // list has ever been given.
        if (!system->EnableCachingForScreens.empty()) _enableCachingForScreens = system->EnableCachingForScreens;
    }
    if (_enableCachingForScreens.empty()) return HasAny(usual, type);
    return std::ranges::count(_enableCachingForScreens, base::NameOf(type)) > 0;
}

void ScreensManager::HideAndDispose(ControllerView& entry, bool force) {
    CrashLoggerService::Log("HideScreen " + base::ToText(ScreenType(entry.type)));
    try {
        // An error while hiding is logged and goes no further, so the disposal below still takes
        // place.
        if (entry.controller->GetView()) entry.controller->Hide();  // the game may end before the view is there
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::Resources, "HIDE SCREEN EXCEPTION : {} on {}", error.what(), entry.prefab);
    }
    if (force || !IsKept(ScreenType(entry.type))) DisposeScreen(entry);
}

void ScreensManager::DisposeScreen(ControllerView& entry) {
    CrashLoggerService::Log("Dispose screen: " + base::ToText(ScreenType(entry.type)));
    // A shared view is not disposed here; only the controller's context is.
    auto* view = IsShared(entry) ? nullptr : entry.controller->GetView();
    try {
        if (view) view->DisposeResources();
        if (view) view->DisposeContext();
        entry.controller->DisposeContext();
    } catch (const std::exception& error) {
        BDebug::LogError(LogCat::Resources, "DISPOSE SCREEN EXCEPTION : {} on {}", error.what(), entry.prefab);
    }
    // Outside the try, so the entry goes even after a logged error. The erase comes last because
    // it ends the life of the entry that the reference names; callers must not use it afterwards.
    DestroyView(entry);
    ControllerViewMap.erase(entry.type);
}

bool ScreensManager::IsNeeded(const ControllerView& entry) const {
    if (entry.object && entry.object->IsActive()) return true;
    auto& controller = static_cast<ScreensController&>(*entry.controller);
    auto isWith = [&](ScreenType type) { return entry.type == int(type) || controller.IsInSameGroup(type); };
    // During a switch the target and the left screen count as well, with their groups, since
    // either may be on display when it ends.
    return isWith(_shown) || (_isSwitching && (isWith(_target) || isWith(_left)));
}

void ScreensManager::OnLowMemoryHandler() {
    // The types are gathered first because DisposeScreen erases from the map, which must not
    // happen while the loop walks it.
    std::vector<int> types;
    for (const auto& [type, entry] : ControllerViewMap) {
        if (!IsNeeded(entry)) types.push_back(type);
    }
    for (int type : types) DisposeScreen(ControllerViewMap.at(type));
    // Comes after the disposals, so that assets which only those screens held can go too.
    engine::Assets::FreeUnused();
}

void ScreensManager::Restart() {
    StopAll();
    // A change of screens that a restart or the end of the game cuts short is not stuck.
    if (const auto funnels = _context ? _context->Find<FunnelTracker>() : nullptr)
        funnels->EndFunnel(Funnel::LoadingScreens);
    // Left true, this would make Show refuse every later request.
    _isSwitching = false;
    _transitions->EndTransition();
    while (!ControllerViewMap.empty()) HideAndDispose(ControllerViewMap.begin()->second, true);
    // The loop above takes begin() afresh each time, as every pass erases an entry. It passes
    // force because a kept screen would otherwise stay in the map and the loop would not end.
    _shown = _target = _left = ScreenType::None;
}

}  // namespace Zelk
