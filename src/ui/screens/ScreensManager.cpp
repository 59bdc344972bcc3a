/*
 * Takes in requests for screens and answers questions about the current one. The other ways of
 * asking for a screen all end in Show, which either restarts the game, refuses because a switch is
 * running, or starts the Switch coroutine. The shown, target and left types are the shared state
 * behind the answers, and the controllers themselves are looked up in the map of the base class.
 */
#include "ui/screens/ScreensManager.h"

#include "core/analytics/CrashLoggerService.h"
#include "core/device/IRestartable.h"
#include "core/log/BDebug.h"
#include "core/log/ILoadingProcessTracker.h"
#include "engine/app/Application.h"
#include "ui/screens/ScreensController.h"
#include "ui/views/ViewsResources.h"

namespace Zelk {

DESCRIBE(ScreensManager, BASE(BaseViewsManager), FIELD(_transitions));

void ScreensManager::OnCreate() { engine::Application::LowMemory.Add(this, &ScreensManager::OnLowMemoryHandler); }

void ScreensManager::InitializeByContext(IContext& context) {
    _context = &context;
    _restarter = context.Find<IRestartable>();
    _tracker = context.Find<ILoadingProcessTracker>();
    _config = context.Find<IConfig>();
    if (_config) _config->OnConfigUpdated.Add(this, &ScreensManager::SetConfig);
    _visitsCount.clear();
}

void ScreensManager::Show(ScreenRequest request) {
    // The exchange uses the request up, so it works for one call only. Without a restarter the
    // switch goes ahead as usual.
    if (std::exchange(_restartRequested, false)) {
        ForgetOneShots();
        if (_restarter) return _restarter->Restart();
    }
    if (_isSwitching) {
        const std::string refusal = fmt::format(
            "Screen '{}' loading failed. ShowScreenRoutine is still in progress (or not finished correctly).",
            base::ToText(request.type));
        BDebug::LogWarning(LogCat::Resources, "{}", refusal);
        CrashLoggerService::Log(refusal);
        return ForgetOneShots();
    }
    // Copied out before the request is moved into Switch below, which leaves it without usable
    // contents.
    _fallbackScreen = request.fallbackScreen;
    _source = request.source;
    OnCurrentScreenTransitionComplete.Add(request.onScreenChange);
    Start(Switch(std::move(request)));
}

bool ScreensManager::ShowPreviousScreen() {
    if (_left == ScreenType::None) return false;
    ShowScreen(_left);
    return true;
}

void ScreensManager::ShowPreviousIfAnyOf(std::function<void()> otherwise, const std::vector<ScreenType>& types) {
    if (std::find(types.begin(), types.end(), _left) != types.end()) {
        Show({.type = _left, .source = "ShowPreviousIfAnyOf"});
    } else if (otherwise) {
        otherwise();
    }
}

void ScreensManager::ReloadScreen(base::Delegate<ScreenType> onReloadComplete) {
    // Goes through Show like any other request, so during a switch it is refused.
    ShowScreen(TargetScreen(), std::move(onReloadComplete));
}

std::shared_ptr<ScreensController> ScreensManager::Make(ScreenType type) {
    const auto* maker = base::Registry<ScreenMaker>::Find(base::ToText(type));
    // A type without a SCREEN registration gets a plain ScreensController. The type is set only
    // after construction, so a controller's constructor still sees None.
    auto made = maker ? maker->make() : std::make_shared<ScreensController>();
    made->_type = type;
    return made;
}

BaseViewsManager::ControllerView* ScreensManager::Shown() {
    return _shown == ScreenType::None ? nullptr : ControllerViewMap.Find(int(_shown));
}

ScreensController* ScreensManager::ShownController() const {
    // The const_cast only lets this share the lookup with the non-const Shown(). The static cast
    // below relies on the map holding ScreensControllers, which is what Make returns.
    auto* shown = const_cast<ScreensManager*>(this)->Shown();
    return shown ? static_cast<ScreensController*>(shown->controller.get()) : nullptr;
}

int ScreensManager::GetVisitsCountPerSession(ScreenType type) const {
    auto* count = _visitsCount.Find(type);
    return count ? *count : 0;
}

std::string ScreensManager::GetTrackingPreviousScreenType() const {
    // During a switch the answer is the screen that is left, otherwise the one on display. With
    // None there, as before the first screen, it is "Splash".
    const ScreenType former = _isSwitching ? _left : _shown;
    return former == ScreenType::None ? "Splash" : base::ToText(former);
}

void ScreensManager::ForgetOneShots() {
    OnCurrentScreenTransitionComplete.Clear();
    OnSuccessedScreenTransition.Clear();
}

}  // namespace Zelk
