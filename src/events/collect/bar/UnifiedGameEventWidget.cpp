/*
 * Keeps the event bar in step with the events while nothing is being animated. Signals from the
 * events, the HUD and the wallet mostly just set _needsRefresh, and OnUpdate runs Refresh once the
 * bar is on its screen and _animation is done. Refresh picks an event and ShowAt fills the
 * widgets, holding back the score that has yet to fly in. _eventUid ties the parts together: the
 * panel, the countdown, the tap handler and the offer of another event all go by it.
 */
#include "events/collect/bar/UnifiedGameEventWidget.h"

#include "core/analytics/events/InteractionEvents.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "events/collect/GameEventWithMilestones.h"
#include "events/core/GameEventManager.h"
#include "events/core/family/GameEventResourceManager.h"
#include "events/core/flows/GameEventFlows.h"
#include "hud/badges/NotifierWidget.h"
#include "hud/flow/FlowMessages.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/frame/SlidingPanel.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/IUIWalletManager.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensManager.h"
#include "ui/widgets/amounts/NumberChanges.h"
#include "ui/widgets/clocks/ClockCountdownText.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

DESCRIBE(UnifiedGameEventWidget, BASE(engine::Component), FIELD(_panel), FIELD(_scoreIcon), FIELD(_personageIcon),
         FIELD(_progressBar), FIELD(_countdownText), FIELD(_button), FIELD(_otherButton), FIELD(_otherIcon),
         FIELD(_gameEventDebugPanel), FIELD(_rewardController), FIELD(_notifierWidget), FIELD(_currencyImpactReceiver),
         FIELD(_simpleIncrementText), FIELD(_progressBarAnimSpeed), FIELD(_progressBarMinAnimDuration),
         FIELD(_progressBarMaxAnimDuration), FIELD(_cumulativeRewarding), FIELD(_doNotWaitForCloudRewards),
         FIELD(_doNotWaitForNextGoalIntro), FIELD(_useCloudRewardAsInstance), FIELD(_rewardPerMilestone),
         FIELD(_nextGoalFixedDelay));

// Made after the GameEventManager, which InitializeByContext resolves and subscribes to.
SERVICE(UnifiedGameEventWidget).After("GameEventManager").MadeBy([](IContext&) {
    return engine::Asset<engine::Template>("collect/EventBar")->Instantiate().GetComponent<UnifiedGameEventWidget>();
});

void UnifiedGameEventWidget::InitializeByContext(IContext& context) {
    _context = &context;
    _events = context.Resolve<GameEventManager>();
    _hud = context.Resolve<GenericHudManager>();
    _rewardController->Init(context);
    _gameEventDebugPanel->Init(context);
    _button->Clicked.Add(this, &UnifiedGameEventWidget::ButtonHandler);
    _otherButton->Clicked.Add(this, &UnifiedGameEventWidget::TurnToOtherEvent);

    // Takes whatever arguments a signal has and only sets the flag. Several signals in one frame
    // thus cost one Refresh, and none of them redraws the bar in the middle of an animation.
    const auto refreshSoon = [this](auto&&...) { _needsRefresh = true; };
    _hud->HudShown.Add(this, refreshSoon);
    _events->Rebuilt.Add(this, refreshSoon);
    _events->OnGameEventLaunched.Add(this, refreshSoon);
    _events->OnGameEventExpired.Add(this, refreshSoon);
    _events->OnGameEventClaimedAfterAccomplish.Add(this, refreshSoon);
    _events->OnChangedByTester.Add(this, &UnifiedGameEventWidget::DebugAnimate);

    const auto uiWallet = context.Resolve<IUIWalletManager>();
    uiWallet->CurrenciesVisualizationStartedEvent.Add(this, &UnifiedGameEventWidget::CurrenciesVisualizationStarted);
    uiWallet->CurrenciesVisualizationEndedEvent.Add(this, refreshSoon);  // a gift may have brought score
    // Both score currencies are routed to the one receiver, since the same bar serves collection
    // and completion events.
    for (const char* score : {InventoryItems::GameEventScore, InventoryItems::CollectionGameEventScore}) {
        uiWallet->CurrenciesAnimator().RouteTo(score, *_currencyImpactReceiver);
    }
    // An interruption only hurries the animation, which still runs to its end; a screen change
    // cuts it off and leaves the bar to be redrawn.
    context.Resolve<MessageDispatcher>()->AddListener<LevelRewardInterruptionEvent>(this, [this](auto&) { Hurry(); });
    context.Resolve<IScreensManager>()->OnScreenChangingStarted.Add(this, [this](auto&&...) { StopAnimating(); });
}

void UnifiedGameEventWidget::OnUpdate() {
    if (!_events || !_hud) return;
    const bool isWanted = _hud->IsHudVisible() && IsOnItsScreen();
    // The order of the conditions matters: std::exchange clears the flag only when the bar is
    // wanted and idle. Otherwise the request stays set for a later frame.
    if (isWanted && _animation.IsDone() && std::exchange(_needsRefresh, false)) Refresh();
    // Comes after Refresh, so that the panel goes by the event just chosen and not by the previous
    // one.
    _panel->SetShown(isWanted && !_eventUid.empty());
}

bool UnifiedGameEventWidget::IsOnItsScreen() const {
    return HasAny(ScreenType::FullHudScreen, _context->Resolve<IScreensManager>()->TargetScreen());
}

void UnifiedGameEventWidget::Refresh() {
    // LastAddedScoreToShow is dropped where the wallet has no such score left to show, or the bar
    // would hold back points that no longer come. With a score of 12 and 5 last added, the bar
    // rests at 7 while the 5 are on their way and at 12 once they are not.
    for (const auto& event : _events->GetEvents(&GameEventBase::IsUsedInUnifiedWidget)) {
        if (!IsOnItsWay(*event)) event->LastAddedScoreToShow = 0;
    }
    // Emptied before the choice, so that the panel hides when ChooseEvent returns null.
    _eventUid.clear();
    if (auto* event = ChooseEvent()) ShowAt(*event, event->CurrentScore() - event->LastAddedScoreToShow);
}

// One whose score is about to arrive comes first, then the player's choice, and last one that has nothing more to give.
GameEventWithMilestones* UnifiedGameEventWidget::ChooseEvent() const {
    if (_events->AreWeeklyStoriesLocked()) return nullptr;
    if (auto* scoring = FindForemost([](auto& event) { return event.LastAddedScoreToShow > 0; })) return scoring;
    const auto isChosen = [this](auto& event) { return event.ShouldShowHudIcon() && event.Uid() == _chosenUid; };
    if (auto* chosen = FindForemost(isChosen)) return chosen;
    const auto hasMoreToGive = [](auto& event) {
        return event.ShouldShowHudIcon() && event.Status() != GameEventStatus::AccomplishmentRewardCollected;
    };
    if (auto* unfinished = FindForemost(hasMoreToGive)) return unfinished;
    return FindForemost(&GameEventBase::ShouldShowHudIcon);
}

// Asks for the highest-priority event that belongs to the bar, can show on the target screen and
// passes the test. The dynamic_cast gives null both when nothing passes and when the event found
// has no milestones, so one null check is enough for callers.
GameEventWithMilestones*
UnifiedGameEventWidget::FindForemost(const std::function<bool(const GameEventBase&)>& test) const {
    const ScreenType screen = _context->Resolve<IScreensManager>()->TargetScreen();
    return dynamic_cast<GameEventWithMilestones*>(_events->GetHighestPriorityEvent([&](const GameEventBase& event) {
        return event.IsUsedInUnifiedWidget() && event.CanShowInScreen(screen) && test(event);
    }));
}

// Draws the event as it stands at the given score, which may be lower than its current one. The
// milestone is looked up from that score, so a gain that crosses a milestone starts out from the
// old goal.
void UnifiedGameEventWidget::ShowAt(GameEventWithMilestones& event, int score) {
    _eventUid = event.Uid();
    const GameEventMilestone& milestone = event.GetMilestoneByIndex(event.GetMilestoneIndexForScore(score));
    const bool isCompletion = event.GameplayType() == GameEventGameplayType::Completion;
    _personageIcon->Owner().SetActive(isCompletion);
    _personageIcon->sprite = isCompletion ? _events->Resources().GetSprite(_eventUid, "hud_icon") : nullptr;
    _scoreIcon->sprite = isCompletion ? _events->Resources().GetSprite(_eventUid, "score_icon_outline")
                                      : engine::Asset<engine::Sprite>(milestone.ScoreSpriteName());
    // The bar counts within the milestone, not over the whole event.
    _progressBar->SetupProgressBar(milestone.GetRelativeScore(score), milestone.Goal);
    _rewardController->Refresh(milestone);
    if (score >= event.TotalScore()) _rewardController->HideReward();
    _notifierWidget->Init(event.GetNotifier());
    _gameEventDebugPanel->Refresh(_eventUid);
    // The clock keeps this callback, so it looks the event up by uid at each call instead of
    // holding the reference. An event that is gone or over reads as 0.
    _countdownText->Init([this] {
        const GameEventBase* shown = _events ? _events->FindGameEventByUid(_eventUid) : nullptr;
        return shown && !shown->IsOver() ? shown->GetTimeLeft() : 0;
    });
    // Needs the new _eventUid, which it leaves out of the search.
    OfferOtherEvent();
}

void UnifiedGameEventWidget::OfferOtherEvent() {
    const auto isAnother = [this](auto& event) { return event.ShouldShowHudIcon() && event.Uid() != _eventUid; };
    const GameEventWithMilestones* other = FindForemost(isAnother);
    // With no other event the uid is empty and the button hidden, so there is nothing to turn to.
    _otherUid = other ? other->Uid() : "";
    _otherButton->Owner().SetActive(other);
    if (!other) return;
    _otherIcon->sprite = other->GameplayType() == GameEventGameplayType::Completion
                             ? _events->Resources().GetSprite(_otherUid, "hud_icon")
                             : engine::Asset<engine::Sprite>(other->CurrentMilestone().ScoreSpriteName());
}

void UnifiedGameEventWidget::TurnToOtherEvent() {
    // During an animation the bar follows the gains, so a tap is dropped and not kept for later.
    if (!_animation.IsDone()) return;
    AudioProxy::PlaySound("GenericButtonTap");
    // The choice lasts beyond this refresh, but ChooseEvent still puts an event with score to show
    // before it.
    _chosenUid = _otherUid;
    _needsRefresh = true;
}

void UnifiedGameEventWidget::ButtonHandler() {
    AudioProxy::PlaySound("GameEventHudButton");
    GameEventBase* event = _events->FindGameEventByUid(_eventUid);
    if (!event || !event->ShouldShowHudIcon()) return;
    LogInteraction("tap_on_hud", "event", _eventUid, event->GetNotifier().GetStatus());
    // The uid is captured by value, as the bar may have turned to another event by the time the
    // callback runs.
    _hud->ThroughFlow(
        {this, [this, uid = _eventUid] { _context->Resolve<GameEventFlows>()->ShowEvent(uid, ShowMode::Delayed); }});
}

}  // namespace Zelk
