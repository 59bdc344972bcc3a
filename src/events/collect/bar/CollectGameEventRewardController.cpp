/*
 * Plays the steps by which a milestone's reward leaves the event's bar and the next one takes its
 * place. Init has to come first, as the later steps resolve their services from its context. In
 * the showcase the reward object moves from _home to _stage, is hidden by GiveReward or
 * OpenGiftBox, and is brought back by Refresh, with which ShowcaseNextGoal begins.
 * MoveRewardToCloud works on clones instead and leaves the reward object alone. The waits of the
 * showcase share _isHurried, which a tap sets through Hurry.
 */
#include "events/collect/bar/CollectGameEventRewardController.h"

#include "base/Clock.h"
#include "engine/motion/Tween.h"
#include "hud/rewards/IRewardPresenter.h"
#include "hud/wallet/IUIWalletManager.h"
#include "hud/wallet/VisualizeShare.h"
#include "ui/audio/AudioProxy.h"
#include "ui/views/InvokeButtonClickOnBackButtonPress.h"

namespace Zelk {

DESCRIBE(CollectGameEventRewardController, BASE(engine::Component), FIELD(_reward), FIELD(_cloudRewardTemplate),
         FIELD(_home), FIELD(_stage), FIELD(_showcasePoint), FIELD(_showcaseDecoration), FIELD(_collectRewardButton),
         FIELD(_cloudPoints), FIELD(_delayBeforeStartImpact), FIELD(_reachedGoalFlyDuration), FIELD(_maxTimeToTap),
         FIELD(_delayBeforeStartGiftBoxFly), FIELD(_nextGalFlyDuration), FIELD(_showcaseScale),
         FIELD(_cloudRewardFlyDuration), FIELD(_cloudRewardDelay), FIELD(_cloudRewardLifetime));

void CollectGameEventRewardController::Init(IContext& context) {
    _context = &context;
    _collectRewardButton->Clicked.Add(this, &CollectGameEventRewardController::Hurry);
}

void CollectGameEventRewardController::Refresh(const GameEventMilestone& milestone) {
    engine::SceneObject& reward = _reward->Owner();
    // A tween still running would go on to overwrite the position and scale set below.
    engine::Tween::KillAll(reward);
    // The parent changes before the local values, which are meant relative to _home.
    reward.SetParent(_home.Get());
    reward.SetLocalPosition({});
    reward.SetLocalScale({1, 1, 1});
    // Also undoes HideReward; a milestone that pays nothing shows no reward.
    reward.SetActive(!milestone.Reward.empty());
    _reward->Show(milestone);
    _showcaseDecoration->SetActive(false);
    FadeScrim(false);
}

void CollectGameEventRewardController::LetCollect(bool isOpen) {
    // The touch area and the back key open and close together, so neither can collect while the
    // other is blocked.
    _collectRewardButton->GetComponent<engine::CanvasGroup>()->catchesTouches = isOpen;
    _collectRewardButton->GetComponent<InvokeButtonClickOnBackButtonPress>()->SetEnabled(isOpen);
}

void CollectGameEventRewardController::FadeScrim(bool shown) {
    engine::SceneObject& scrim = _collectRewardButton->Owner();
    // Taps are closed whichever way the shade fades. Only AnimateReachedSingleGoalShowcase opens
    // them again, once the reward has arrived.
    LetCollect(false);
    engine::Tween::KillAll(scrim);
    engine::Tween::Fade(scrim, shown ? 1 : 0, shown ? 0.3f : 0.15f).SetEase(engine::Ease::OutQuad);
}

base::Async<> CollectGameEventRewardController::UnlessHurried(float seconds) {
    // Looks at the flag once a frame, and returns at once if it is already set. A caller can't
    // tell a tap from the end of the time by the return, and has to test _isHurried itself.
    const double end = base::Clock::Time() + seconds;
    while (!_isHurried && base::Clock::Time() < end) co_await base::NextFrame();
}

base::Async<> CollectGameEventRewardController::AnimateReachedSingleGoalShowcase() {
    using engine::Tween;
    engine::SceneObject& reward = _reward->Owner();
    // A tap left from the showcase before would otherwise cut this one short.
    _isHurried = false;
    // Not awaited: it plays during the wait of the same length below.
    Tween::PunchScale(reward, {0.35f, 0.35f, 0}, _delayBeforeStartImpact, 4);
    co_await UnlessHurried(_delayBeforeStartImpact);
    // Hurried this early, the reward is still at home and the shade has not been raised.
    if (_isHurried) co_return;
    reward.SetParent(_stage.Get());
    FadeScrim(true);
    Tween::Scale(reward, _showcaseScale, _reachedGoalFlyDuration).SetEase(engine::Ease::OutBack);
    Tween::Move(reward, _showcasePoint->Position(), _reachedGoalFlyDuration).SetEase(engine::Ease::InOutQuad);
    // The flight's time is waited for in two halves to place the sound in its middle, at 0.5 of 1
    // second by default. Once hurried, both waits end at once.
    co_await UnlessHurried(_reachedGoalFlyDuration / 2);
    AudioProxy::PlaySound("ClaimPopupAppearing");
    co_await UnlessHurried(_reachedGoalFlyDuration / 2);
    if (_isHurried) co_return;
    _showcaseDecoration->SetActive(true);
    // Until he is told to tap, a player means what he sees behind the shade.
    LetCollect(true);
    // Ends by a tap or by itself after _maxTimeToTap, so the showcase can't wait forever.
    co_await UnlessHurried(_maxTimeToTap);
}

// Not a coroutine itself: the reward is hidden and the shade starts to fade during the call, and
// the result stands only for the flight to the counters.
base::Async<> CollectGameEventRewardController::GiveReward(Transaction payment) {
    const auto wallet = _context->Resolve<IUIWalletManager>();
    _showcaseDecoration->SetActive(false);
    HideReward();
    FadeScrim(false);
    for (const auto& [uid, amount] : payment.Balance.EarnedDictionary) {
        // The flights start from the place of the reward on the stage, though it is hidden by now.
        wallet->OverrideFlyingCurrencySourceTransform(uid, _reward->Owner());
    }
    return VisualizeShareOfTag(*_context, payment.Tag, payment.Balance.EarnedDictionary);
}

base::Async<> CollectGameEventRewardController::OpenGiftBox(Transaction payment, bool isHurried) {
    // A player who has tapped already goes to the window without the punch.
    if (!isHurried) {
        co_await engine::Tween::PunchScale(_reward->Owner(), {0.35f, 0.35f, 0}, _delayBeforeStartGiftBoxFly, 4).Done();
    }
    HideReward();
    const CurrenciesRewardViewModel look{.TitleText = "ANNOUNCEMENT_REWARD_TITLE",
                                         .SubtitleText = "ANNOUNCEMENT_REWARD_SUBTITLE",
                                         .Mode = ShowMode::Immediate,
                                         .BypassTransition = true};
    auto shown = _context->Resolve<IRewardPresenter>()->Show({true, std::move(payment), {}}, look);
    co_await shown;
}

// Takes the reward by value, as the loop is suspended between prizes and must not depend on the
// caller's copy.
base::Async<> CollectGameEventRewardController::MoveRewardToCloud(RewardDict reward, bool useCloudRewardAsInstance) {
    size_t left = reward.size();
    for (const auto& prize : reward) {
        engine::SceneObject& cloud = _cloudRewardTemplate->Owner().Clone(_home.Get());
        cloud.GetComponent<MilestoneRewardView>()->Show(prize.first, prize.second);
        // The count runs on between calls until ResetRewardPoints, so further rewards take the
        // next points. It wraps around: with three points, the fourth prize lands on the first.
        const engine::SceneObject& point = *_cloudPoints[_occupiedCloudPointsNumber++ % _cloudPoints.size()];
        engine::Tween::Move(cloud, point.Position(), _cloudRewardFlyDuration).SetEase(engine::Ease::OutBack);
        if (useCloudRewardAsInstance) {
            // This clone is handed to the wallet manager and gets no timer here; one that is only
            // for show destroys itself after _cloudRewardLifetime.
            _context->Resolve<IUIWalletManager>()->SetCurrencyInstance(prize.first, cloud);
        } else {
            engine::Tween::Wait(_cloudRewardLifetime).OnComplete(&cloud, [&cloud] { cloud.Destroy(); });
        }
        // Waits only between prizes: three of them take two delays, 0.3 seconds by default. The
        // last flight is still under way when this returns.
        if (--left > 0) co_await base::Seconds(_cloudRewardDelay);
    }
}

base::Async<> CollectGameEventRewardController::ShowcaseNextGoal(GameEventMilestone next, bool skipNextGoalTween) {
    using engine::Tween;
    constexpr float appearing = 0.3f;
    engine::SceneObject& reward = _reward->Owner();
    // Puts the reward under _home first, so that the local move to zero further down ends in its
    // place in the bar.
    Refresh(next);
    if (!skipNextGoalTween) {
        reward.SetPosition(_showcasePoint->Position());
        reward.SetLocalScale({0, 0, 1});
        // Grows to 2.1 with the default scale of 3, and shrinks to 1 on the way home.
        co_await Tween::Scale(reward, _showcaseScale * 0.7f, appearing).SetEase(engine::Ease::OutBack).Done();
        // Not awaited, since it runs beside the move, which takes the same time.
        Tween::Scale(reward, 1, _nextGalFlyDuration).SetEase(engine::Ease::InQuad);
        co_await Tween::MoveLocal(reward, {}, _nextGalFlyDuration).SetEase(engine::Ease::InBack).Done();
        AudioProxy::PlaySound("QuestHud_Settle");
    }
    // Both ways end with this punch; with the tween skipped it is all that marks the new goal.
    co_await Tween::PunchScale(reward, {0.3f, 0.3f, 0}, appearing, 4).Done();
}

}  // namespace Zelk
