/*
 * Runs the construction view as a small state machine: Hidden, Showing while the buttons appear,
 * Shown when taps count, and Building. A tap leads to Build, which pays and saves first, then lets
 * the stars fly and plays the tasks in the scene. After that it offers the remaining tasks again,
 * closes on request, or finishes the scene and raises SceneCompleted. Two holds on the HUD last
 * from opening to Close, across all the rounds in between.
 */
#include "meta/episodes/screen/EpisodeConstruction.h"

#include "base/Clock.h"
#include "config/tables/Map.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/FunnelEvents.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/flow/FlowController.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/modals/HudModals.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "player/IPlayerManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/effects/IFloatingTextManager.h"

#include <algorithm>

namespace Zelk {

// The scene's uid is taken once, so progress, payment and completion keep to the scene this view
// was opened for.
EpisodeConstruction::EpisodeConstruction(IContext& context, EpisodeScreenViewPresenter& view)
    : _context(context),
      _view(&view),
      _scenes(context.Resolve<EpisodicScenesManager>()),
      _tasks(context.Resolve<IEpisodeTaskManager>()),
      _hud(context.Resolve<GenericHudManager>()),
      _messages(context.Resolve<MessageDispatcher>()),
      _sceneUid(_scenes->CurrentScene()) {
    _messages->AddListener<EpisodicProgressBarAnimationFinishEvent>(
        this, [this](const EpisodicProgressBarAnimationFinishEvent&) { _progressBarFillReady = true; });
    view.BatchBuildButton().OnHammerClick({this, &EpisodeConstruction::OnBatchTapped});
    view.OnBackgroundClicked.Add(this, &EpisodeConstruction::Hide);
}

// --- Opening and closing ---

void EpisodeConstruction::Show() {
    if (IsOpen() || _scenes->ScreenMode != EpisodeScreenMode::Default) return;
    _noHud = _hud->Hide("construction");
    _view->Scene().PutBubblesBelow(true);
    Offer();
}

base::Async<> EpisodeConstruction::Offer() {
    // Set before the first wait, so a second Show finds the view open and does nothing.
    _state = State::Showing;
    _isHideRequested = false;
    _scenes->ScreenMode = EpisodeScreenMode::Construction;
    // Still held when Offer runs again after a build, so the bar and its delay come just once per
    // opening.
    if (!_starsBar) {
        co_await base::Seconds(_view->EditModeTopBarDelay);
        _starsBar = _hud->ShowStarsInEditMode();
    }
    OfferBatch();
    co_await base::Seconds(_view->DelayForBuildAllButton);

    const auto phase = _tasks->GetCurrentPhaseTasksOf(_sceneUid);
    std::vector<std::pair<size_t, BuildButton*>> offered;
    float delay = _view->PlusButtonsShowDelay;
    for (size_t task = 0; task < _view->Scene().Tasks().size(); task++) {
        BuildButton* button = OfferTask(task, phase);
        if (!button) continue;
        offered.emplace_back(task, button);
        if (std::ssize(offered) >= _view->OnScreenButtonsCount) break;
        co_await base::Seconds(delay);
        // The pause is multiplied after each button: from 0.2 with a factor of 0.5 the pauses
        // would be 0.2, 0.1, 0.05.
        delay *= _view->PlusButtonsAcceleration;
    }
    co_await base::Seconds(_view->DelayForInfo);
    for (const auto& [task, button] : offered) {
        button->SetClickLockState(false);
        IsPhoto(task) ? button->ShowCameraInfo() : button->ShowHammerInfo();
    }
    // A Hide that came while the buttons were appearing was only noted, and is carried out here.
    _state = State::Shown;
    _isHideRequested ? Close() : _view->ShowExitButton();
}

BuildButton* EpisodeConstruction::OfferTask(size_t task, const std::vector<std::string>& phase) {
    const EpisodeSceneView& scene = _view->Scene();
    BuildButton* button = scene.IsBuilt(task) ? nullptr : scene.ButtonOf(task);
    if (!button) return nullptr;
    const SceneTaskConfig& config = *scene.Tasks()[task];
    const bool isReady = std::ranges::count(phase, config.Uid) > 0;
    // Measured against this task's cost alone. With 3 stars, two tasks of 2 both look affordable,
    // though the stars pay for one.
    const bool isAffordable = _context.Resolve<IPlayerManager>()->StarCount() >= config.StarCost;
    button->SetStarCost(config.StarCost);
    IsPhoto(task) ? button->ShowCamera(isAffordable, isReady) : button->ShowHammer(isAffordable, isReady);
    button->OnHammerClick({this, [this, task] { OnTaskTapped(task); }});
    // The same button is offered again in later rounds, so the listener of an earlier round is
    // taken off first.
    button->NotEnoughStarsClicked.RemoveAll(this);
    button->NotEnoughStarsClicked.Add(this, [this] { TellNotEnoughStars(); });
    button->NotReadyTaskClicked.Add(this, &EpisodeConstruction::TellNotReady);
    return button;
}

// With nothing affordable it shows what the next task would cost.
void EpisodeConstruction::OfferBatch() {
    const SceneTasks& all = _view->Scene().Tasks();
    const auto indexOf = [&](const std::string& uid) {
        // A uid that is not in this scene gives all.size(), which the callers test for.
        return size_t(std::ranges::find(all, uid, &SceneTaskConfig::Uid) - all.begin());
    };
    _batch.clear();
    int cost = 0;
    for (const auto& task : _tasks->GetAvailableTasksToFinishOf(_sceneUid)) {
        // Stops at the first task the shown scene lacks, since Build needs an index into its
        // tasks.
        if (indexOf(task->Uid) == all.size()) break;
        _batch.push_back(indexOf(task->Uid));
        cost += task->StarCost;
    }
    const auto phase = _tasks->GetCurrentPhaseTasksOf(_sceneUid);
    if (_batch.empty() && !phase.empty() && indexOf(phase[0]) < all.size()) cost = all[indexOf(phase[0])]->StarCost;

    // With nothing affordable, the scene ends with the next task if all but one are done, such as
    // 8 of 9. Otherwise it does if the batch reaches the last task, the photograph.
    const bool endsScene =
        _batch.empty() ? all.size() == _tasks->GetProgressOf(_sceneUid).size() + 1 : IsPhoto(_batch.back());
    const auto mode = endsScene           ? BatchBuildMode::Scene
                      : _batch.size() > 1 ? BatchBuildMode::Moments
                                          : BatchBuildMode::Moment;
    _view->BatchBuildButton().SetStarCost(cost);
    _view->BatchBuildButton().ShowBatchHammer(!_batch.empty(), mode);
}

// While something is being built neither test holds, so the request is dropped; HideAfterThisTask
// is the one that counts then.
void EpisodeConstruction::Hide() {
    if (_state == State::Showing) _isHideRequested = true;
    if (_state == State::Shown) Close();
}

void EpisodeConstruction::Close() {
    _state = State::Hidden;
    _scenes->ScreenMode = EpisodeScreenMode::Default;
    _view->HideBuildButtons();
    _view->HideExitButton();
    _view->Scene().PutBubblesBelow(false);
    // Letting go also empties the hold, which is how the next Offer knows to bring the bar back.
    _starsBar.LetGo();
    _noHud.LetGo();
}

base::Async<> EpisodeConstruction::TellNotEnoughStars() {
    if (_state != State::Shown) co_return;
    LogInteraction("tap_on_hud", "edit_mode", "not_enough_stars");
    // Closed before the question is put, so that Show finds the state Hidden and can open the view
    // afresh.
    Close();
    const bool staysHere = co_await ShowNotEnoughStars(_context);
    if (staysHere) Show();
}

void EpisodeConstruction::TellNotReady(engine::SceneObject* anchor) {
    _context.Resolve<IFloatingTextManager>()->ShowFloatingText(anchor, _view->NotReadyTextId);
    LogInteraction("tap_on_hud", "edit_mode", "not_ready_task");
}

// --- Building ---

void EpisodeConstruction::OnTaskTapped(size_t task) {
    BuildButton* button = _view->Scene().ButtonOf(task);
    // A tap that is not acted on must give the button its lock back, or it would stay locked.
    if (_state != State::Shown) return button->ResetLock();
    LogInteraction("tap_on_hud", "edit_mode", IsPhoto(task) ? "camera_button" : "hammer_button");
    IsPhoto(task) ? button->AnimateCameraInteraction() : button->AnimateHammerInteraction();
    Build({task}, button);
}

void EpisodeConstruction::OnBatchTapped() {
    BuildButton& button = _view->BatchBuildButton();
    if (_state != State::Shown) return button.ResetLock();
    if (_batch.empty()) return void(TellNotEnoughStars());
    button.AnimateHammerInteraction();
    // Set before Build, so the tasks are completed in this mode. Offer or Close replaces it
    // afterwards.
    _scenes->ScreenMode = EpisodeScreenMode::AutoTask;
    Build(_batch, &button);
}

// Those of them that could be bought.
std::vector<size_t> EpisodeConstruction::Pay(const std::vector<size_t>& tasks) {
    // Held until the return, so that several purchases need not be saved one by one; Build forces
    // the save right after.
    const base::Hold oneSave = _context.Resolve<IPlayerManager>()->HoldSaves();
    std::vector<size_t> bought;
    for (const size_t task : tasks) {
        // Stops at the first refusal: of 3, 4 and 5, with 4 refused, only 3 is returned and shown
        // as built.
        if (!_scenes->CompleteTask(_view->Scene().Tasks()[task]->Uid)) break;
        Analytics::LogEvent(FunnelEvent("metagame", _sceneUid, std::to_string(task)));
        bought.push_back(task);
    }
    return bought;
}

base::Async<> EpisodeConstruction::Build(std::vector<size_t> tasks, base::Ref<BuildButton> button) {
    _state = State::Building;
    // Cleared before paying, so that a bar animation or a hide request coming from here on belongs
    // to this build.
    _progressBarFillReady = _isHideRequested = false;
    _view->PlaySoundAndHaptics();
    // Taken before Pay, so the counter does not drop until the stars have flown. FlyStars lets it
    // go.
    base::Hold starsOnCounter = _hud->HoldStarCount();
    tasks = Pay(tasks);
    if (tasks.empty()) co_return Close();  // the player or the table was replaced under the open view
    _context.Resolve<IPlayerManager>()->ForceSave();
    _view->HideBuildButtons(button.Get());
    _view->HideExitButton();

    // A single task begins with its first star, a batch with its last.
    const bool isBatch = button.Get() == &_view->BatchBuildButton();
    // For a single task the flight goes on while the scene is already building; the remaining
    // stars land meanwhile.
    const auto flight = FlyStars(button, std::move(starsOnCounter));
    while (!flight.IsDone() && (isBatch || _landedStars == 0)) co_await base::NextFrame();
    _view->HideBuildButtons();
    if (isBatch && (tasks.size() > 1 || IsPhoto(tasks.back()))) AudioProxy::PlaySound(_view->BatchBuildSoundId);

    for (size_t i = 0; i < tasks.size(); i++) {
        if (i > 0) co_await base::Seconds(_view->DelayBetweenTasks);
        // The photograph in a batch gets this pause on top of the usual one, so that the things
        // built just before it have time to appear.
        if (i > 0 && IsPhoto(tasks[i])) co_await base::Seconds(_view->Scene().SnapshotDelay);
        if (!IsPhoto(tasks[i])) AudioProxy::PlaySound(_view->SceneTaskCompleteSoundId);
        _view->Scene().Build(tasks[i]);
    }
    co_await base::Seconds(_view->BuildButtonsShowDelay);
    // There are three ways on. A finished scene stays in Building until FinishScene closes it, a
    // requested hide closes now, and otherwise the next tasks are offered.
    const bool isSceneDone = _tasks->IsSceneCompleted(_sceneUid), goesOn = !isSceneDone && !_isHideRequested;
    // Comes before Comment, because Close puts the bubbles back above the heads where the line is
    // then spoken.
    if (!isSceneDone && !goesOn) Close();
    if (tasks.size() == 1) Comment(tasks[0]);
    if (isSceneDone) FinishScene();
    if (goesOn) Offer();
}

base::Async<> EpisodeConstruction::Comment(size_t task) {
    // Held until the bubbles are done, so the flow knows that somebody is speaking.
    const base::Hold speaking = _context.Resolve<FlowController>()->Speak();
    co_await _view->Scene().ShowTaskSpeechBubbles(task);
}

base::Async<> EpisodeConstruction::FlyStars(base::Ref<BuildButton> button, base::Hold starsOnCounter) {
    _landedStars = 0;
    _hud->PlayStarAnimationOnTaskComplete();
    const auto onLeft = [messages = _messages] {
        if (messages) messages->TriggerEvent(StarFlyEvent{});
    };
    // The callbacks hold references of their own and test them, because a star may land when the
    // view or the button is gone.
    const auto onLanded = [self = base::Ref(this), button](int) {
        if (self) self->_landedStars++;
        if (button) button->AnimateBatchImpact();
    };
    const auto flight = _view->FlyStars(_hud->StarPosition(), *button, onLeft, onLanded);
    while (!flight.IsDone()) co_await base::NextFrame();
    starsOnCounter.LetGo();
}

base::Async<> EpisodeConstruction::FinishScene() {
    constexpr int longestWait = 15;
    const double end = base::Clock::Time() + longestWait;
    while (!_progressBarFillReady && base::Clock::Time() < end) co_await base::NextFrame();
    // Running out of time is logged but stops nothing: the view closes and the scene is still
    // reported as completed.
    if (!_progressBarFillReady) {
        BDebug::LogError(LogCat::Flow, "Still waiting for scene completion after {} seconds. Cancelling the request.",
                         longestWait);
    }
    // Closing first puts the screen mode back to Default before the listeners start the
    // celebration.
    Close();
    SceneCompleted(_sceneUid);
}

}  // namespace Zelk
