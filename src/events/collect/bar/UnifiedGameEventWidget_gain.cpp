/*
 * Plays the arrival of score at the bar. CurrenciesVisualizationStarted queues a Gain for each
 * event concerned, AnimateGains works through the queue as one coroutine, and
 * AnimateCollectionEvent fills the bar milestone by milestone and has each reward shown. Inner
 * waits go through Step, which records them in _steps for StopAnimating. There are two ways to cut
 * it short: Hurry sets _canceled and lets the coroutines finish with fewer waits, while
 * StopAnimating ends them and empties the queue.
 */
#include "events/collect/GameEventWithMilestones.h"
#include "events/collect/bar/UnifiedGameEventWidget.h"
#include "events/core/GameEventManager.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/amounts/NumberChanges.h"
#include "ui/widgets/progress/ProgressBar.h"

namespace Zelk {

static std::string ScoreCurrencyOf(const GameEventBase& event) {
    return std::string(InventoryItems::GetGameEventScoreUid(event.GameplayType()));
}

// Goes by the score currency, not by the event, so events of the same gameplay type get the same
// answer.
bool UnifiedGameEventWidget::IsOnItsWay(const GameEventBase& event) const {
    return _context->Resolve<IUIWalletManager>()->NotYetShown(ScoreCurrencyOf(event)) > 0;
}

void UnifiedGameEventWidget::CurrenciesVisualizationStarted(const CurrencyDictionary& currencies, float delay) {
    if (!IsOnItsScreen()) return;
    for (const auto& event : _events->GetEvents(&GameEventBase::IsUsedInUnifiedWidget)) {
        if (event->LastAddedScoreToShow < 1 || !currencies.contains(ScoreCurrencyOf(*event))) continue;
        _gains.push_back({event->Uid(), base::Clock::Time() + delay});
    }
    // A running animation is not started twice: its loop goes on until the queue is empty and so
    // picks up what was just added.
    if (!_gains.empty() && _animation.IsDone()) _animation = AnimateGains();
}

void UnifiedGameEventWidget::DebugAnimate(const std::string& eventUid) {
    // Set before the early return, so that a change without any gain still redraws the bar.
    _needsRefresh = true;
    const auto* event = _events->FindGameEventByUid<GameEventWithMilestones>(eventUid);
    if (!event || event->LastAddedScoreToShow < 1) return;
    Transaction shown;
    shown.Earn(ScoreCurrencyOf(*event), event->LastAddedScoreToShow).AddTag(TransactionTag::LevelReward);
    _context->Resolve<IWalletManager>()->MakeOnlyVisualTransaction(shown.SetDebug(true).SetExtraData(eventUid));
    _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::LevelReward);
}

void UnifiedGameEventWidget::Hurry() {
    // A flight under way counts even if the bar has not begun to animate, so the gain it brings is
    // hurried too. When neither is running the flag becomes false, and the next gain plays in
    // full.
    _canceled = !_animation.IsDone() || _context->Resolve<IUIWalletManager>()->IsVisualizing();
    _counting.Kill(true);
    _rewardController->Hurry();
}

// What was not shown flies by itself later.
void UnifiedGameEventWidget::StopAnimating() {
    const bool wasAnimating = !_animation.IsDone();
    _animation.Stop();
    // The list is moved out before its steps are stopped, so that nothing a stop sets off can
    // change it under the loop.
    for (auto& step : std::exchange(_steps, {})) step.Stop();
    _counting.Kill();
    _gains.clear();
    _canceled = false;
    _needsRefresh = true;
    if (wasAnimating) _rewardController->Refresh({});
}

base::Async<> UnifiedGameEventWidget::AnimateGains() {
    // A local of the coroutine, so the hold spans the whole queue and not just one gain.
    const base::Hold flowWaits = _hud->BlockBy(GenericHudManager::BLOCK_BY_UPB);
    while (!_gains.empty()) {
        const Gain gain = _gains.front();
        // Taken off before it is animated, because AnimateCollectionEvent reads _gains as the
        // gains that still follow.
        _gains.pop_front();
        co_await Step(AnimateCollectionEvent(gain));
    }
    _steps.clear();
    // Reset only after the whole queue, so one hurry covers all the gains waiting in it.
    _canceled = false;
    _needsRefresh = true;
}

base::Async<> UnifiedGameEventWidget::AnimateCollectionEvent(Gain gain) {
    const base::Ref<GameEventWithMilestones> event =
        _events->FindGameEventByUid<GameEventWithMilestones>(gain.eventUid);
    // An event can be queued twice before its first gain plays. The first then uses up the score
    // to show, and the second ends here.
    if (!event || event->LastAddedScoreToShow < 1) co_return;
    // Fixed before the wait, so score added meanwhile does not stretch this gain. A score of 12
    // with 5 to show gives a run from 7 to 12.
    const int to = event->CurrentScore(), from = to - event->LastAddedScoreToShow;
    const int last = event->GetLastMilestoneIndex(), reached = event->GetMilestoneIndexForScore(to);
    ShowAt(*event, from);
    _rewardController->ResetRewardPoints();
    while (!_canceled && base::Clock::Time() < gain.landingTime) co_await base::NextFrame();
    // Checked again because the event may have gone while the score was flying.
    if (!event) co_return;
    // Subtracts this gain instead of setting zero: if 5 to show became 8 during the wait, 3 are
    // left for the next gain. The min keeps it from going below zero.
    event->LastAddedScoreToShow -= std::min(event->LastAddedScoreToShow, to - from);

    // Each round fills one milestone and goes on if its end was reached. Say one with goal 10 ends
    // at 10 and the next with goal 15 at 25: a run from 7 to 12 fills 7 to 10, shows the reward,
    // then fills 0 to 2 and breaks. The event is tested in each round, since it may vanish during
    // the waits.
    for (int index = event->GetMilestoneIndexForScore(from); event && index <= reached; index++) {
        // The milestone, payment and next goal are copied, so the steps below don't depend on the
        // event outliving their waits.
        const GameEventMilestone milestone = event->GetMilestoneByIndex(index);
        const Transaction payment = event->PaymentOf(index);
        std::optional<GameEventMilestone> next;
        if (index < last) next = event->GetMilestoneByIndex(index + 1);
        co_await Step(AnimateProgressBarAndText(std::max(0, milestone.GetRelativeScore(from)),
                                                std::min(milestone.Goal, milestone.GetRelativeScore(to)),
                                                milestone.Goal));
        if (to < milestone.EndScore()) break;
        AudioProxy::PlaySound("GameEventProgressBar");
        const auto collecting =
            _cumulativeRewarding ? PuffOutReward(payment, milestone.Reward, next) : ShowcaseReward(payment, next);
        co_await Step(collecting);
    }
    // After a hurry, or where the counters were to wait for all milestones.
    if (!_gains.empty()) co_return;
    co_await Landed(_context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(
        TransactionTag::CollectionGameEventReward));
}

// At once for a player who has tapped something else meanwhile.
base::Async<> UnifiedGameEventWidget::Landed(base::Async<> flight) const {
    // The caller has already started the flight to pass it in, so the interruption comes after its
    // start and reaches it as well.
    if (_canceled) _context->Resolve<IUIWalletManager>()->Interrupt();
    return flight;
}

base::Async<> UnifiedGameEventWidget::AnimateProgressBarAndText(int previous, int current, int goal) {
    // Hurried, the bar jumps straight to its final value.
    _progressBar->SetupProgressBar(_canceled ? current : previous, goal);
    if (_canceled || current == previous) co_return;
    _simpleIncrementText->Show(current - previous);
    // The time follows the share of the goal gained, within limits. With the default speed 0.5,
    // gaining 5 of 10 takes 1 second, while 1 of 10 would take 0.2 and is raised to 0.5.
    const float duration = std::clamp(float(current - previous) / float(goal) / _progressBarAnimSpeed,
                                      _progressBarMinAnimDuration, _progressBarMaxAnimDuration);
    // Kept in a member so that Hurry and StopAnimating can end the count.
    _counting = _progressBar->SetupProgressBarWithAnimation(previous, current, goal, duration);
    co_await _counting.Done();
}

void UnifiedGameEventWidget::ShowGoalOf(const GameEventMilestone& next) {
    _progressBar->SetupProgressBar(0, next.Goal);
    // Without a goal name the icon stays as ShowAt set it.
    if (!next.GoalName.empty()) _scoreIcon->sprite = engine::Asset<engine::Sprite>(next.ScoreSpriteName());
}

base::Async<> UnifiedGameEventWidget::ShowcaseReward(Transaction payment, std::optional<GameEventMilestone> next) {
    const CurrencyDictionary& prizes = payment.Balance.EarnedDictionary;
    // Several prizes, or a card pack, open as a gift box even when hurried. A single prize is
    // skipped after a hurry and left to the visualization at the end of AnimateCollectionEvent.
    if (prizes.size() > 1 || prizes.contains("cardpack")) {
        co_await Step(_rewardController->OpenGiftBox(payment, _canceled));
    } else if (!prizes.empty() && !_canceled) {
        co_await Step(_rewardController->AnimateReachedSingleGoalShowcase());
        co_await Landed(_rewardController->GiveReward(payment));
    }
    if (!next) co_return;
    ShowGoalOf(*next);
    // Polled frame by frame instead of awaited, so that a hurry in the middle ends the wait at
    // once.
    const auto intro = Step(_rewardController->ShowcaseNextGoal(*next, _canceled));
    while (!_canceled && !intro.IsDone()) co_await base::NextFrame();
}

base::Async<> UnifiedGameEventWidget::PuffOutReward(Transaction payment, RewardDict reward,
                                                    std::optional<GameEventMilestone> next) {
    // Shows this payment right away; otherwise the counters wait for the call that ends
    // AnimateCollectionEvent.
    if (_rewardPerMilestone) _context->Resolve<IUIWalletManager>()->TriggerTransactionsWithTag(payment.Tag);
    // Not awaited by default, so the clouds may still be moving while the next milestone fills.
    const auto clouds = Step(_rewardController->MoveRewardToCloud(std::move(reward), _useCloudRewardAsInstance));
    if (!_doNotWaitForCloudRewards) co_await clouds;
    if (!next) co_return;
    ShowGoalOf(*next);
    const auto intro = Step(_rewardController->ShowcaseNextGoal(*next, true));
    if (_doNotWaitForNextGoalIntro) {
        // The next milestone starts after a fixed time, 0.5 seconds by default, whether or not the
        // intro has finished.
        co_await base::Seconds(_nextGoalFixedDelay);
    } else {
        co_await intro;
    }
}

}  // namespace Zelk
