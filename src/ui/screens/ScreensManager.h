#pragma once

#include "config/IConfig.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"
#include "ui/screens/ISpecializedResourceManager.h"
#include "ui/screens/TransitionManager.h"
#include "ui/views/BaseViewsManager.h"

namespace Zelk {

class ILoadingProcessTracker;
class IRestartable;

// Shows one full screen at a time. A switch closes the curtain, runs the commands that come with it, makes the new
// screen, opens the curtain and lets the old screen go. Whatever fails on the way, the curtain opens again and the old
// screen is still there.
class ScreensManager : public BaseViewsManager,
                       public IScreensManager,
                       public IScreensBuilder,
                       public IContextInitializable {
public:
    DESCRIBED;
    ScreensManager() { _folder = "screens/"; }

    // --- For the start of the game ---
    void InitializeByContext(IContext& context) override;
    void SetDefaultContext(IContext& context) { _context = &context; }  // for screens made from now on
    // Something to finish before any screen is made; if it fails, so does the switch.
    void AddPreparation(std::function<base::Async<>()> preparation) { _preparations.push_back(std::move(preparation)); }
    void AddResourceManager(ISpecializedResourceManager* manager) { _resourceManagers.push_back(manager); }
    void Restart();  // lets all screens go

    // --- IScreensBuilder ---
    void Show(ScreenRequest request) override;
    bool ShowPreviousScreen() override;
    void ShowPreviousIfAnyOf(std::function<void()> otherwise, const std::vector<ScreenType>& types) override;
    void ReloadScreen(base::Delegate<ScreenType> onReloadComplete) override;

    // --- IScreensManager ---
    ScreenType ShownScreen() const override { return _shown; }
    ScreenType TargetScreen() const override { return _isSwitching ? _target : _shown; }
    ScreenType LeftScreen() const override { return _left; }
    ScreensController* ShownController() const override;
    std::string GetTransitionSource() const override { return _source; }
    bool IsTransitionInProgress() const override { return _isSwitching; }
    float TransitionProgress() const override { return _progress; }
    int GetVisitsCountPerSession(ScreenType type) const override;
    std::string GetTrackingPreviousScreenType() const override;
    void RequestRestart() override { _restartRequested = true; }

    bool IsScreenCached(ScreenType type) const { return ControllerViewMap.contains(int(type)); }

protected:
    void OnCreate() override;

private:
    enum class Step {
        None = -1,
        ExecuteCommands,
        ReloadResources,
        ControllerViewReady,
        ControllerReady,
        CacheViewResources,
        ShowScreenView,
        ViewReady,
        COUNT
    };

    // A switch, in its order.
    base::Async<> Switch(ScreenRequest request);
    base::Async<> Open(ScreenRequest request);
    base::Async<> Create(ScreenRequest request);
    std::shared_ptr<CommandBase> CreateTransitionCommand(const ScreenRequest& request);
    base::Async<> ReloadResources(ScreenType type);
    base::Async<> Appear(ScreenRequest request);
    base::Async<> LeaveFormer(ScreenFadeOutParams fading);
    void Abandon(ScreenType type);
    base::Async<> WaitFor(std::function<bool()> test, std::string what);
    base::Async<> Settled(base::Async<> part);

    std::shared_ptr<ScreensController> Make(ScreenType type);
    ControllerView* Shown();  // null before the first one
    void Track(const char* step);
    void SetProgress(Step step, float fraction = 1);
    void ForgetOneShots();

    // The cache.
    void HideAndDispose(ControllerView& entry, bool force);
    void DisposeScreen(ControllerView& entry);
    void SetConfig(const ConfigUpdate& update);
    bool IsKept(ScreenType type);
    void OnLowMemoryHandler();
    bool IsNeeded(const ControllerView& entry) const;

    base::Ref<TransitionManager> _transitions;
    base::Ref<IContext> _context;
    base::Ref<IConfig> _config;
    base::Ref<IRestartable> _restarter;
    base::Ref<ILoadingProcessTracker> _tracker;
    std::vector<std::function<base::Async<>()>> _preparations;
    std::vector<base::Ref<ISpecializedResourceManager>> _resourceManagers;

    ScreenType _shown = ScreenType::None, _target = ScreenType::None, _left = ScreenType::None;
    ScreenType _fallbackScreen = ScreenType::None;
    std::string _source;
    bool _isSwitching = false, _restartRequested = false;
    float _progress = 0;
    std::vector<std::string> _enableCachingForScreens;  // the last list that the tables gave
    base::OrderedMap<ScreenType, int> _visitsCount;
};

}  // namespace Zelk
