/*
 * Runs the episode screen's flow buttons, the bars that show how much of a scene is paid for, and
 * two story badges. Setup picks between the level button and the end-of-content one; OnUpdate
 * repeats it when the connection comes or goes, and recounts the badges when the stars change. A
 * completed task starts Fill, a coroutine that moves the bars over several frames, and while it
 * runs Setup leaves them alone. _progressBarValue holds the share on screen and links one fill to
 * the next. Init has to come before Setup, which needs the context.
 */
#include "hud/bottom/MapScreenCombinedFlowButtonsController.h"

#include "base/Clock.h"
#include "config/tables/Map.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/events/EngagementEvents.h"
#include "core/analytics/events/InteractionEvents.h"
#include "core/device/Connectivity.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/bottom/LevelFlowButton.h"
#include "hud/bottom/SceneProgressBar.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/GenericHudManager.h"
#include "player/IEpisodes.h"
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/IModalsManager.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

using CombinedFlowButtons = MapScreenCombinedFlowButtonsController;

DESCRIBE(MapScreenCombinedFlowButtonsController, BASE(engine::Component), FIELD(_levelFlowButton), FIELD(_storyButton),
         FIELD(_endOfContentButton), FIELD(_storyButtonTitle), FIELD(_endOfContentText), FIELD(_progressBars),
         FIELD(_progressBarAnimationLength), FIELD(_progressBarAnimationDelay));

// Gives nullopt both without an IHudEvents in the context and without such an event, so that
// callers have one case to test.
static std::optional<HudMapEvent> EndOfContentEventOf(const IContext& context) {
    const auto events = context.Find<IHudEvents>();
    return events ? events->GetEndOfContentEvent() : std::nullopt;
}

void CombinedFlowButtons::Init(IContext& context) {
    _context = &context;
    // Looked up with Find because either manager may be absent; RefreshProgressBar and
    // UpdateNotifiers then return early.
    _scenes = context.Find<IEpisodicScenesManager>();
    _tasks = context.Find<IEpisodeTaskManager>();
    _levelFlowButton->Init(context);
    _storyButton->Clicked.Add(this, &CombinedFlowButtons::OnStoryTap);
    _endOfContentButton->Clicked.Add(this, &CombinedFlowButtons::OnEndOfContentTap);
    for (const auto& bar : _progressBars) {
        if (bar->Button) bar->Button->Clicked.Add(this, &CombinedFlowButtons::OnProgressBarTap);
    }
    context.Resolve<MessageDispatcher>()->AddListener(this, &CombinedFlowButtons::AnimateProgress);
}

void CombinedFlowButtons::Setup() {
    _wasReachable = Connectivity::Reachable;
    const auto event = EndOfContentEventOf(*_context);
    // Until its introduction has been shown, an event does not take the level button away; then
    // only a completed location does.
    const bool isInEvent = event && event->status != HudMapEvent::Status::Other && event->introductionAlreadyShown;
    const bool isAtEnd = isInEvent || _context->Resolve<IPlayerManager>()->CurrentLocation()->IsCompleted();
    _levelFlowButton->Owner().SetActive(!isAtEnd);
    _endOfContentButton->Owner().SetActive(isAtEnd);
    isAtEnd ? SetupEndOfContent() : _levelFlowButton->ShowNextLevel();
    // A running Fill sets the bars in each frame and refreshes them itself when it ends. A refresh
    // here would make them jump to the final value halfway.
    if (_filling.IsDone()) RefreshProgressBar();
}

// The stars are asked for in every frame, because the player can be replaced.
void CombinedFlowButtons::OnUpdate() {
    if (!_context) return;
    // Setup stores the new state, so one change of the connection leads to one Setup, not one per
    // frame.
    if (_wasReachable != Connectivity::Reachable) Setup();
    if (_knownStars != _context->Resolve<IPlayerManager>()->StarCount()) UpdateNotifiers();
}

void CombinedFlowButtons::SetupEndOfContent() {
    const auto event = EndOfContentEventOf(*_context);
    // Offline, an event counts as Other whatever its status, so even an ended one gets the lounge
    // text and a grey button.
    const auto status = event && Connectivity::Reachable ? event->status : HudMapEvent::Status::Other;
    _endOfContentText->SetTextId(status != HudMapEvent::Status::Ended ? "ENTER_VIP_LOUNGE"
                                 : event->hasEndReward                ? "GENERIC_COLLECT"
                                                                      : "GE_RESULTS");
    // Grey is only a look here: a tap still reaches GoOnAfterLastLevel, which tells the player why
    // he can't go on.
    _endOfContentButton->GetComponent<engine::CanvasGroup>()->grey = status == HudMapEvent::Status::Other ? 1 : 0;
}

// --- The story ---

CombinedFlowButtons::Balance CombinedFlowButtons::BalanceOfScene() const {
    const std::string scene = _scenes->UICurrentSceneUid();
    const auto done = _tasks->GetProgressOf(scene);
    Balance balance;
    for (const auto& task : _tasks->GetOrCreateConfigsOf(scene)) {
        // With tasks of 1, 2 and 3 stars, the first two done, total is 6, current is 3 and Share()
        // is 0.5.
        balance.total += task->StarCost;
        if (std::ranges::count(done, task->Uid) > 0) balance.current += task->StarCost;
    }
    return balance;
}

void CombinedFlowButtons::RefreshProgressBar() {
    if (!_scenes || !_tasks) return;
    const std::string scene = _scenes->UICurrentSceneUid();
    for (const auto& bar : _progressBars) {
        bar->SetScene(_scenes->ConfigOf(scene)->SceneName, _scenes->RewardOf(scene));
        bar->SetFilling(false);
    }
    const Balance balance = BalanceOfScene();
    SetBars(balance.Share(), balance.total);
    // The bars above follow the scene that the UI shows, while the title and the story badge
    // follow CurrentScene(). The two are asked for separately, so don't swap one for the other.
    const std::string current = _scenes->CurrentScene();
    // While the last scene is cheered, its bar stays full.
    const bool isStoryOver = _scenes->ScreenMode == EpisodeScreenMode::Default && _tasks->IsSceneCompleted(current);
    for (const auto& bar : _progressBars) bar->Owner().SetActive(!isStoryOver);
    if (isStoryOver) {
        _storyButtonTitle->SetTextId("END_OF_CONTENT_INFO_TITLE");
    } else {
        // OrderOf counts from 0, so the scene of order 0 is titled 1.
        _storyButtonTitle->SetTextId("HUD_STORY_BUTTON_TITLE", {std::to_string(_scenes->OrderOf(current) + 1)});
    }
    UpdateNotifiers();
}

void CombinedFlowButtons::SetBars(float share, int total) {
    // Kept so that the next Fill can start from what the player sees.
    _progressBarValue = share;
    for (const auto& bar : _progressBars) bar->SetProgress(share, total);
}

// Pays greedily in the order given, so that order matters. 5 stars against {3, 4, 2} pay 3, pass
// over 4 with 2 left, then pay 2: the result is 2. Against {5, 1, 1} the first cost takes all the
// stars and the result is 1.
int CombinedFlowButtons::CountAffordableScenes(int stars, const std::vector<int>& remainingCosts) {
    int count = 0;
    for (const int cost : remainingCosts) {
        if (stars < 1) break;
        if (stars < cost) continue;
        stars -= cost;
        count++;
    }
    return count;
}

void CombinedFlowButtons::UpdateNotifiers() {
    // Noted before the early return: otherwise OnUpdate would see a difference, and call this, in
    // every frame of a screen without scenes.
    _knownStars = _context->Resolve<IPlayerManager>()->StarCount();
    if (!_scenes || !_tasks) return;
    std::vector<int> costs;
    for (const auto& scene : _scenes->OrderedScenes()) {
        if (!_tasks->IsSceneCompleted(scene->Uid)) costs.push_back(_tasks->GetRemainingSceneCost(scene->Uid));
    }
    const auto badges = _context->Resolve<GameNotificationManager>();
    badges->Leaf(NotifierType::StoryNotifier)
        .SetNotifier(int(_tasks->GetAvailableTasksToFinishOf(_scenes->CurrentScene()).size()));
    badges->Leaf(NotifierType::ScenesNotifier).SetNotifier(CountAffordableScenes(_knownStars, costs));
}

// A second task takes over from where the first has got to.
void CombinedFlowButtons::AnimateProgress(const EpisodicTaskCompletedEvent&) {
    // Stopped first, because two fills at once would both write the bars and _progressBarValue.
    _filling.Stop();
    _filling = Fill(BalanceOfScene());
}

// Waits, highlights the bars, eases them from the share on screen to that of the balance, then
// refreshes and reports the end. The balance is taken by value because the caller passes a
// temporary, which is gone by the time the coroutine resumes.
base::Async<> CombinedFlowButtons::Fill(Balance balance) {
    co_await base::Seconds(_progressBarAnimationDelay);
    for (const auto& bar : _progressBars) {
        bar->SetFilling(true);
        bar->PlayHighlight(balance.current >= balance.total);
    }
    // Read after the delay, so that the motion starts from what the bars show at that moment.
    const float from = _progressBarValue;
    // The loop ends before time reaches 1, so the last step falls a little short and the refresh
    // below sets the exact value. With a length of 0 the body is skipped, and so is the division
    // by it.
    for (const double start = base::Clock::Time(); base::Clock::Time() < start + _progressBarAnimationLength;) {
        const float time = float(base::Clock::Time() - start) / _progressBarAnimationLength;
        SetBars(engine::Lerp(from, balance.Share(), engine::Eased(engine::Ease::OutQuad, time)), balance.total);
        co_await base::NextFrame();
    }
    // Also switches the filling highlight off and, if the story is now over, hides the bars.
    RefreshProgressBar();
    _context->Resolve<MessageDispatcher>()->TriggerEvent(EpisodicProgressBarAnimationFinishEvent{});
}

// --- Taps ---

void CombinedFlowButtons::OnStoryTap() {
    LogInteraction("tap_on_hud", "story");
    Analytics::LogEvent(StoryEngagementEvent());
    // The modal check sits inside the callback, so it is made when the flow runs it and not at the
    // moment of the tap.
    _context->Resolve<GenericHudManager>()->ThroughFlow(
        {this, [this] {
             if (_context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
             _context->Resolve<MessageDispatcher>()->TriggerEvent(BuildEpisodicSceneEvent{});
         }});
}

void CombinedFlowButtons::OnProgressBarTap() {
    _context->Resolve<GenericHudManager>()->ThroughFlow(
        {this, [this] {
             if (_context->Resolve<IModalsManager>()->IsShowingAModal(true)) return;
             _context->Resolve<MessageDispatcher>()->TriggerEvent(EpisodicProgressBarClickEvent{});
         }});
}

void CombinedFlowButtons::OnEndOfContentTap() {
    engine::SceneObject* button = &_endOfContentButton->Owner();
    // Offline there is nowhere to lead, so the tap skips the flow and goes straight to the
    // floating text. GoOnAfterLastLevel checks again, which covers a connection lost while the
    // flow was under way.
    if (!Connectivity::Reachable) return GoOnAfterLastLevel(*_context, button);
    _context->Resolve<GenericHudManager>()->ThroughFlow(
        {this, [this, button] { GoOnAfterLastLevel(*_context, button); }});
}

void GoOnAfterLastLevel(const IContext& context, engine::SceneObject* button) {
    const auto event = EndOfContentEventOf(context);
    if (!Connectivity::Reachable) {
        // An event he has yet to qualify for gets the text about starting it; one he is ready for,
        // or no event, gets the general connection text.
        const bool isNew = event && !event->isReadyToQualify;
        context.Resolve<IFloatingTextManager>()->ShowFloatingText(
            button, isNew ? "OFFLINE_EVENT_START" : "OFFLINE_CONNECTION_PROBLEM", {event ? event->name : ""});
        return;
    }
    const auto status = event ? event->status : HudMapEvent::Status::Other;
    // Active and Ended can only come from an event that IHudEvents gave, so Resolve is sure to
    // have one to find. No event counts as Other and falls through to the last text.
    if (status == HudMapEvent::Status::Active) return context.Resolve<IHudEvents>()->EnterEndOfContentEvent();
    if (status == HudMapEvent::Status::Ended) return context.Resolve<IHudEvents>()->ShowLeaderboardModal(event->uid);
    context.Resolve<IFloatingTextManager>()->ShowFloatingText(button, "END_OF_CONTENT_MORE_SOON");
}

}  // namespace Zelk
