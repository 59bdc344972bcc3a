/*
 * Carries out one change of screens from start to finish. Switch closes the curtain, if there is
 * one, runs Open behind it and opens it again; after a success LeaveFormer takes away the old
 * screen, after a failure Abandon takes away the new one. Open goes through commands, controller,
 * assets and view in that order, and a throw in any of them ends in the catch of Switch. The parts
 * share _left, which Switch sets at its start, and _shown, which moves to the new screen in Appear
 * and back in Abandon.
 */
#include "base/Clock.h"
#include "base/Patience.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/analytics/FunnelTracker.h"
#include "core/commands/CommandsBatch.h"
#include "core/commands/CommandsSequence.h"
#include "core/device/IRestartable.h"
#include "core/device/MemoryTracker.h"
#include "core/log/BDebug.h"
#include "core/log/ClassName.h"
#include "core/log/ILoadingProcessTracker.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Backdrops.h"
#include "engine/assets/LatePictures.h"
#include "ui/culling/CullingManager.h"
#include "ui/screens/PreloadCommands.h"
#include "ui/screens/ScreensController.h"
#include "ui/screens/ScreensManager.h"
#include "ui/views/ViewsResources.h"

namespace Zelk {

namespace {

constexpr double longestWait = 60;            // for a view; after that the switch has failed
constexpr double longestWaitForPictures = 5;  // the curtain hides what comes late
constexpr double loadingBarTime = 0.25;

// Lets an async function stand in a command sequence. The function is called when the command
// starts, not when it is added. Create builds new commands for its second attempt, so a
// preparation may run twice in one switch.
class PreparationCommand : public CommandBase {
public:
    explicit PreparationCommand(std::function<base::Async<>()> prepare) : _prepare(std::move(prepare)) {}

protected:
    void CommandExecutionStart(IContext&) override { FinishWith(_prepare()); }

private:
    std::function<base::Async<>()> _prepare;
};

// Its controllers move through the city, whose coins the HUD shows when it likes.
constexpr ScreenType screensWithWallets =
    ScreenType::EpisodeScreen | ScreenType::WorldCityScreen | ScreenType::FullHudScreen | ScreenType::PopupCityScreen;

// The curtain keeps fingers away; this does the same for the back key.
void SetReacting(ScreensController* screen, bool reacting) {
    // Null screens and controllers without a view are passed over, so callers need not check.
    if (screen && screen->GetView()) screen->GetView()->SetReacting(reacting);
}

}  // namespace

// All parts are started, so that a restart can stop them together.
base::Async<> ScreensManager::Switch(ScreenRequest request) {
    const ScreenType type = request.type;
    _isSwitching = true;
    _target = type;
    // _shown changes in Appear, so the screen that is left is kept apart: Appear, Abandon and
    // LeaveFormer need to know it later.
    _left = _shown;
    _progress = 0;
    const auto funnels = _context->Find<FunnelTracker>();
    if (funnels) funnels->StartFunnel(Funnel::LoadingScreens, base::ToText(_shown) + "->" + base::ToText(type));
    Track("LoadingScreens");
    auto* left = ShownController();
    if (left) base::Guard([&] { left->TransitionStarted(); });
    SetReacting(left, false);
    OnScreenChangingStarted.Guarded(_left, left);
    Track("LoadingScreens_Config");
    // Tables change now or after the switch, never in the middle of it.
    if (_config) base::Guard([&] { _config->TriggerOnConfigUpdated(); });
    co_await base::NextFrame();

    const double begun = base::Clock::RealTime();
    CrashLoggerService::Log("Begin transition to screen " + base::ToText(type));
    Track("LoadingScreens_TransitionRoutines");
    ScreenFadeOutParams fading;
    bool succeeded = false;
    try {
        fading = co_await _transitions->BeginTransition(type, _left, *_context);
        co_await Start(Open(std::move(request)));
        succeeded = true;
    } catch (...) {
        base::LogException(std::current_exception(), "the screen " + base::ToText(type));
    }
    // Comes before the curtain opens, so that the old screen is in place again when it can be
    // seen. It also puts _shown back, so that the steps below speak of the old screen.
    if (!succeeded) Abandon(type);

    if (!_transitions->IsGone()) engine::Backdrops::TidyHeap();
    Track("LoadingScreens_OnTransitionSuccess_EndTransition");
    // EndTransition returns when the curtain starts to open, not when it is gone; the loop on
    // IsGone further down waits for the rest. Settled keeps an error here from skipping the
    // cleanup and the handlers that follow.
    co_await Settled(_transitions->EndTransition());
    if (succeeded) {
        co_await Settled(Start(LeaveFormer(fading)));
        ScreenCreated.Guarded(type, ShownController());
    }
    Track("LoadingScreens_PostFinish");
    while (!_transitions->IsGone()) co_await base::NextFrame();
    // Freed this late because the pictures of the old screen and of the curtain may be in use
    // until LeaveFormer is through and the curtain is gone.
    engine::Assets::FreeUnused();
    engine::Backdrops::FreeHidden();

    Track("LoadingScreens_FinalizeTransition");
    CrashLoggerService::Log(
        fmt::format("Finishing transition to screen {}, success={}", base::ToText(type), succeeded ? "True" : "False"));
    if (succeeded) Analytics::SetScreen(base::ToText(type), float(base::Clock::RealTime() - begun));
    // After a failure this is the old screen again. It gets back its reactions, which were
    // switched off at the start, and OnScreenChanged is sent for it too, but TransitionCompleted
    // is not.
    if (auto* shown = ShownController()) {
        SetReacting(shown, true);
        if (succeeded) base::Guard([&] { shown->TransitionCompleted(); });
        OnScreenChanged.Guarded(_shown, shown);
    }
    if (funnels) funnels->EndFunnel(Funnel::LoadingScreens);
    // Cleared before the handlers of success or failure are called, so that the test before the
    // fallback can tell whether one of them has begun another switch.
    _isSwitching = false;

    // Whoever hears of the end may ask for the next screen, with handlers of its own.
    auto tellSuccess = std::exchange(OnSuccessedScreenTransition, {});
    ForgetOneShots();
    if (succeeded) {
        tellSuccess.Guarded(type);
        co_return;
    }
    OnFailedScreenTransition.Guarded(type);
    // Emptied before it is used, so a fallback that fails as well does not lead to itself again
    // unless it is set anew. If a failure handler has already started another switch, the fallback
    // is dropped.
    auto fallback = std::exchange(_fallbackScreen, ScreenType::None);
    if (fallback != ScreenType::None && !_isSwitching) Show({.type = fallback, .source = "OnFailedScreen"});
}

// All that happens behind the closed curtain. Throws if it fails.
base::Async<> ScreensManager::Open(ScreenRequest request) {
    const ScreenType type = request.type;
    const std::string prefab = ViewsResources::GetPrefabName(type).Or("");

    base::Hold culled = _transitions->IsGone() ? base::Hold() : CullingManager::Start();
    // Create gets a copy, as the request is needed once more for Appear, which then takes it over.
    // It comes first: if its commands fail, no controller has been made yet for a new screen.
    co_await Start(Create(request));
    // A screen that is still cached keeps its entry and its controller, but Init and
    // OnScreenCreated are called on that controller again at each visit.
    if (!IsScreenCached(type)) ControllerViewMap[int(type)] = {int(type), prefab, Make(type), {}, {}};
    auto& entry = ControllerViewMap.at(int(type));
    auto& controller = static_cast<ScreensController&>(*entry.controller);
    controller.Init(*_context);
    controller.SetWalletWidgetState(HasAny(screensWithWallets, type) ? WalletWidgetState::HudDriven
                                                                     : WalletWidgetState::AlwaysHidden);
    PreloadView(entry);
    if (controller.GetView() && !controller.OwnsView()) Bind(entry, entry.object.Get());
    Track("LoadingScreens_CreateScreen_OnScreenCreated");
    controller.OnScreenCreated();
    // Counted before assets and view are ready, so a visit that fails after this point is in the
    // count as well.
    _visitsCount[type]++;

    co_await Start(ReloadResources(type));
    culled.LetGo();
    co_await Start(Appear(std::move(request)));
}

// Puts together what must succeed before a controller is made: the update of the player first,
// then the preparations, then the commands of the request.
std::shared_ptr<CommandBase> ScreensManager::CreateTransitionCommand(const ScreenRequest& request) {
    auto commands = std::make_shared<CommandsSequence>();
    commands->AddCommand(std::make_shared<UpdatePlayerCommand>());
    for (auto& prepare : _preparations) commands->AddCommand(std::make_shared<PreparationCommand>(prepare));
    if (!request.transitionCommands) return commands;
    const std::string prefab = ViewsResources::GetPrefabName(request.type).Or("");
    // A prefab that has yet to be loaded shares a batch with the request's commands, so that
    // neither waits for the other. For a cached screen, or one without a prefab name, there is
    // nothing to load and the commands go in alone.
    if (IsScreenCached(request.type) || prefab.empty()) {
        commands->AddCommand(request.transitionCommands);
    } else {
        auto together = std::make_shared<CommandsBatch>();
        together->AddCommand(std::make_shared<PreloadPrefabCommand>(TemplateOf(prefab)));
        together->AddCommand(request.transitionCommands);
        commands->AddCommand(together);
    }
    return commands;
}

// Polls the commands once a frame and gives them a second try in a new sequence. After two
// failures it asks for a restart if there is a restarter; if the scene lives on, the exception
// makes Switch abandon the screen.
base::Async<> ScreensManager::Create(ScreenRequest request) {
    Track("LoadingScreens_CreateScreen");
    for (int attempt = 1; attempt <= 2; attempt++) {
        const auto commands = CreateTransitionCommand(request);
        while (!commands->IsFinished()) {
            commands->Execute(*_context);
            SetProgress(Step::ExecuteCommands, commands->Progress());
            // Commands that finish in their first Execute cost no frame.
            if (!commands->IsFinished()) co_await base::NextFrame();
        }
        if (commands->CurrentStatus() == CommandStatus::Success) co_return;
        BDebug::LogError(LogCat::Resources, "Failed to prepare the screen {}, attempt {}: {}",
                         base::ToText(request.type), attempt, commands->StatusMessage());
    }
    if (_restarter) {
        CrashLoggerService::Log("Couldn't load screen and game restart was triggered.");
        Track("LoadingScreens_CreateScreen_RestartGame");
        _restarter->Restart();
        co_await base::RealSeconds(5);  // it ends this scene, or else we go on without it
    }
    throw base::Unavailable("its commands fail");
}

base::Async<> ScreensManager::ReloadResources(ScreenType type) {
    Track("LoadingScreens_HandleResources");
    bool failed = false;
    // Each manager has an equal part of this step, empty slots included. With 4 managers, the
    // second (i = 1) at half gives (1 + 0.5) * 0.25 = 0.375. The max keeps an empty list from
    // dividing by zero.
    const float share = 1.0f / std::max<size_t>(1, _resourceManagers.size());
    for (size_t i = 0; i < _resourceManagers.size(); i++) {
        if (!_resourceManagers[i]) continue;
        auto reload = _resourceManagers[i]->TryReload(base::ToText(type), type);
        while (!reload.IsDone()) {
            SetProgress(Step::ReloadResources, (i + reload.GetProgress()) * share);
            co_await base::NextFrame();
        }
        if (reload.Succeeded()) continue;
        base::LogException(reload.Error(), "the assets of " + base::ToText(type));
        // Tested again, since the manager may have gone during the waits above. If it is not
        // required, its failure is only logged. A required one sets the flag, yet the remaining
        // managers still get their turn before the throw.
        if (!_resourceManagers[i] || !_resourceManagers[i]->IsRequired()) continue;
        base::LogError("ShowScreenRoutine: {} failure handled, canceling transition",
                       ClassName(typeid(*_resourceManagers[i].Get())));
        failed = true;
    }
    SetProgress(Step::ReloadResources);
    if (failed) throw base::Unavailable("its assets cannot be had");
}

base::Async<> ScreensManager::Appear(ScreenRequest request) {
    auto& entry = ControllerViewMap.at(int(request.type));
    auto& controller = static_cast<ScreensController&>(*entry.controller);
    Track("LoadingScreens_OnTransitionSuccess");
    // hasFailed ends the wait too, so a missing view is reported at once and not after the full 60
    // seconds.
    co_await Start(WaitFor([&] { return entry.hasFailed || controller.IsReady(); }, "controller"));
    if (entry.hasFailed) throw base::NotFound("it has no view");
    SetProgress(Step::ControllerReady);
    if (request.setup) request.setup(controller);

    Track("LoadingScreens_OnTransitionSuccess_CacheResources");
    auto caching = controller.GetView()->CacheResources();
    while (!caching.IsDone()) {
        SetProgress(Step::CacheViewResources, caching.GetProgress());
        co_await base::NextFrame();
    }
    // Unlike the failure of a required manager, this one does not end the switch.
    if (!caching.Succeeded()) base::LogException(caching.Error(), "the resources of " + entry.prefab);

    // Where no curtain hides the new screen, the old one does.
    if (auto* shown = Shown(); shown && shown->controller->GetView()) {
        shown->controller->GetView()->Owner().MoveToFront();
    }
    // From here on the new screen counts as the shown one. If the wait for its view fails, Abandon
    // sets this back to _left.
    _shown = request.type;
    controller.Show();
    // The new view must not react while the curtain may still cover it; Switch turns it on once
    // the curtain is gone.
    SetReacting(&controller, false);
    SetProgress(Step::ShowScreenView);
    Track("LoadingScreens_OnTransitionSuccess_ViewReady");
    co_await Start(WaitFor([&] { return controller.GetView() && controller.GetView()->IsReady(); }, "view"));
    SetProgress(Step::ViewReady);
    co_await base::NextFrame();
    base::Patience patience("the pictures of " + base::ToText(request.type), longestWaitForPictures);
    while (engine::LatePictures::AreUnderWay() && patience.Lasts()) co_await base::NextFrame();
    OnScreenTransitionComplete.Guarded(request.type);
    // The event above keeps its handlers, but this one is emptied before it is told, so its
    // handlers hear of one switch only.
    auto tell = std::exchange(OnCurrentScreenTransitionComplete, {});
    tell.Guarded(request.type);
    Track("LoadingScreens_OnTransitionSuccess_WaitBar");
    // A bar that one has watched is seen to the end.
    if (_left == ScreenType::LoadingScreen) {
        // After the loading screen there is no curtain, so CanShowProgressBar would be false and
        // give no time to fill the bar.
        co_await base::RealSeconds(loadingBarTime);
    } else if (_transitions->CanShowProgressBar()) {
        co_await base::RealSeconds(_transitions->ProgressFillDuration());
    }
}

// Throws after 60 seconds of real time, which ends in the catch of Switch. The test comes before
// the clock, so something that is ready already costs no frame. The parameters are values because
// they must outlive the waits.
base::Async<> ScreensManager::WaitFor(std::function<bool()> test, std::string what) {
    const double end = base::Clock::RealTime() + longestWait;
    while (!test()) {
        if (base::Clock::RealTime() > end) throw base::Unavailable("its " + what + " is never ready");
        co_await base::NextFrame();
    }
}

// An error in it is logged, but stops nobody.
base::Async<> ScreensManager::Settled(base::Async<> part) {
    while (!part.IsDone()) co_await base::NextFrame();
}

// The old screen is still there, only covered.
void ScreensManager::Abandon(ScreenType type) {
    _shown = _target = _left;
    auto* failed = ControllerViewMap.Find(int(type));
    // When a screen is opened again over itself, the failed one is also the shown one and must not
    // be disposed of.
    if (!failed || type == _shown) return;
    if (auto* view = failed->controller->GetView(); view && !view->IsReady()) view->ReportWhyNotReady();
    HideAndDispose(*failed, true);
    auto* shown = Shown();
    // The old screen needs no help if it is still active and its controller owns the view.
    // Otherwise the controller gets the view back, and shows it if it is inactive.
    if (!shown || !shown->object || (shown->object->Active() && shown->controller->OwnsView())) return;
    // They share the view, and the failed one had it already.
    base::Guard([&] {
        shown->controller->SetView(shown->object.Get());
        if (!shown->object->Active()) shown->controller->Show();
    });
}

base::Async<> ScreensManager::LeaveFormer(ScreenFadeOutParams fading) {
    auto* former = ControllerViewMap.Find(int(_left));
    if (!former || _left == _shown) co_return;
    if (auto* view = former->controller->GetView(); view && fading.FadeOutTime > 0) {
        view->Owner().MoveToFront();
        co_await base::Seconds(fading.PreFadePauseTime);
        // Goes from opaque to clear: with a FadeOutTime of 0.5, as after the loading screen, 0.125
        // seconds in gives 1 - 0.25 = 0.75. The view is asked for again after each frame, since it
        // may be gone by then, which ends the fade.
        for (float time = 0; time < fading.FadeOutTime && view; time += base::Clock::Delta()) {
            view->SetTransparency(1 - time / fading.FadeOutTime);
            co_await base::NextFrame();
            view = former->controller->GetView();
        }
    }
    const auto memory = _context->Find<MemoryTracker>();
    HideAndDispose(*former, memory && memory->IsShouldDisposeUnusedAssets());
}

void ScreensManager::SetProgress(Step step, float fraction) {
    // Each step has an equal share of the bar, however long it takes. If there were 8 steps, step
    // 3 at half would give 3.5 / 8 = 0.4375.
    _progress = (fraction + int(step)) / int(Step::COUNT);
    _transitions->SetProgressValue(_progress);
}

void ScreensManager::Track(const char* step) {
    if (const auto funnels = _context->Find<FunnelTracker>()) funnels->UpdateFunnel(Funnel::LoadingScreens, step);
    // The tracker is optional, and an error in it must not break the switch.
    if (_tracker) base::Guard([&] { _tracker->LogStep(step); });
}

}  // namespace Zelk
