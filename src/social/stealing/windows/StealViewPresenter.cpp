/*
 * Switches between the pages of a theft by turning parts of one window on and off, and times
 * Vizo's animations and sounds. ShowLoading sets the starting state, ShowVictim unlocks the
 * choice, PlayJumpOut locks it again, ShowClaimPage brings Vizo back, and ShowRewardScreen
 * replaces the panel and waits for a tap. The waiting methods check IsVisible at several points,
 * because the window may go while they sleep.
 */
#include "social/stealing/windows/StealViewPresenter.h"

#include "base/Random.h"
#include "core/text/TextUtility.h"
#include "social/stealing/windows/SocialUserInfoView.h"
#include "ui/animators/SkeletonGraphicRandomPlayer.h"
#include "ui/audio/AudioProxy.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

DESCRIBE(SocialUserInfoView, BASE(engine::Component), FIELD(_userName), FIELD(_trophiesNumber), FIELD(_asyncAvatar));
DESCRIBE(StealViewPresenter, BASE(ModalsViewPresenter), FIELD(_stealButton), FIELD(_claimButton),
         FIELD(_changeTargetButtons), FIELD(_panel), FIELD(_stealHolder), FIELD(_claimHolder), FIELD(_loadingIndicator),
         FIELD(_loot), FIELD(_victimView), FIELD(_subtitleStolenResult), FIELD(_subtitleGotResult), FIELD(_infoButton),
         FIELD(_genericSpeechBubble), FIELD(_vizoSkeleton), FIELD(_vizoPlayer), FIELD(_initialIdleAnimations),
         FIELD(_celebrationIdleAnimations), FIELD(_jumpOutAnimations), FIELD(_jumpInAnimations),
         FIELD(_initialIdleWeights), FIELD(_celebrationIdleWeights), FIELD(_swooshOffsetTime),
         FIELD(_jarSoundDueTimeAfterClaimButton), FIELD(_rewardScreen), FIELD(_rewards), FIELD(_coinRewardTexts),
         FIELD(_delayOfFirstRewardAppearing), FIELD(_delayBetweenRewards));

void StealViewPresenter::OnContextInitialized(IContext&) {
    _infoButton->Clicked.Add(this, &StealViewPresenter::ToggleInfo);
    // The tap only leaves a mark, which the loop at the end of ShowRewardScreen looks for each
    // frame.
    _rewardScreen->Clicked.Add(this, [this] { _isRewardTapped = true; });
}

void StealViewPresenter::ToggleInfo() {
    _genericSpeechBubble->ShowSpeechBubble("STEAL_MODAL_INFO", _infoButton->Owner());
}

// The send and close buttons disappear, while those for another victim stay in sight and merely
// stop reacting. The player therefore can't use the close button during loading or the jump.
void StealViewPresenter::AllowChoice(bool isAllowed) {
    _stealButton->Owner().SetActive(isAllowed);
    CloseButton->Owner().SetActive(isAllowed);
    for (const auto& button : _changeTargetButtons) button->interactable = isAllowed;
}

// Switches off the parts of the later pages as well, so the window starts the same way whatever
// was shown before.
void StealViewPresenter::ShowLoading() {
    for (const auto& shown : {_panel, _stealHolder, _loadingIndicator}) shown->SetActive(true);
    for (engine::SceneObject* hidden : {&*_claimHolder, &*_loot, &_rewardScreen->Owner(), &_victimView->Owner()})
        hidden->SetActive(false);
    AllowChoice(false);
    _vizoPlayer->ClearTracks();
    _vizoPlayer->PlayRandomSequentialMix(_initialIdleAnimations, _initialIdleWeights);
}

// Without a victim the loading sign stays on, yet the choice is allowed, because Vizo can leave
// without one.
void StealViewPresenter::ShowVictim(const std::optional<StealPerson>& victim) {
    _loadingIndicator->SetActive(!victim);
    _victimView->Owner().SetActive(victim.has_value());
    if (victim) _victimView->Setup(*victim);
    AllowChoice(true);
}

float StealViewPresenter::PlayOneOf(const std::vector<std::string>& animations) {
    // The list needs at least one name, as at() throws on an empty one.
    const std::string& name = animations.at(size_t(base::Random().Range(0, int(animations.size()))));
    // The random idle mix is ended first, so that it can't replace the chosen animation.
    _vizoPlayer->StopMetaTrack();
    _vizoSkeleton->Set(name, false);
    return _vizoSkeleton->Duration(name);
}

// The wait is split around the sound but adds up to the length of the animation: with an offset of
// 0.2, one of 1.5 seconds waits 0.2 and then 1.3.
base::Async<> StealViewPresenter::PlayJumpOut() {
    AllowChoice(false);
    _genericSpeechBubble->HideSpeechBubble();
    const float duration = PlayOneOf(_jumpOutAnimations);
    co_await base::Seconds(_swooshOffsetTime);
    if (IsVisible()) AudioProxy::PlaySound("StealMonkeySwoosh");
    co_await base::Seconds(duration - _swooshOffsetTime);
}

void StealViewPresenter::ShowClaimPage(const StealResultViewModel& result, bool hasVictim) {
    _genericSpeechBubble->HideSpeechBubble();
    AudioProxy::PlaySound("StealMonkeyCelebration");
    _stealHolder->SetActive(false);
    _loadingIndicator->SetActive(false);
    _claimHolder->SetActive(true);
    _subtitleStolenResult->Owner().SetActive(hasVictim);  // it goes on with the victim's name
    _subtitleStolenResult->FormatSetArgs({result.FactualStolenAmount});
    _subtitleGotResult->FormatSetArgs({result.UserReceivedAmount});
    // Kept in a field so that StopPlaying can cut it short, as when the player claims before Vizo
    // has landed.
    _jumpIn = PlayJumpIn();
}

base::Async<> StealViewPresenter::PlayJumpIn() {
    const float duration = PlayOneOf(_jumpInAnimations);
    co_await base::Seconds(_swooshOffsetTime);
    AudioProxy::PlaySound("StealMonkeySwoosh");
    co_await base::Seconds(duration - _swooshOffsetTime);
    // The loot appears only when the jump is over, and the idle mix takes over from there.
    _loot->SetActive(true);
    _vizoPlayer->PlayRandomSequentialMix(_celebrationIdleAnimations, _celebrationIdleWeights);
}

base::Async<> StealViewPresenter::ShowRewardScreen(int coins) {
    // A jump still under way would go on to play its sound and start the idle mix behind the
    // reward screen.
    StopPlaying();
    for (const auto& text : _coinRewardTexts) text->text = ToCurrency(coins);
    for (const auto& reward : _rewards) reward->SetActive(false);
    _panel->SetActive(false);
    _rewardScreen->Owner().SetActive(true);
    // Taps during the reveal must not end it, and a mark left from before must not count, so both
    // are cleared together.
    _rewardScreen->interactable = _isRewardTapped = false;
    AudioProxy::PlaySound("CollectReward");

    float elapsed = 0, delay = _delayOfFirstRewardAppearing;
    for (size_t i = 0; i < _rewards.size() && IsVisible(); i++) {
        co_await base::Seconds(delay);
        _rewards[i]->SetActive(true);
        // Adds the delay just waited and puts the shorter or longer one for the next reward in its
        // place. With 0.4 and 0.5, three rewards appear at 0.4, 0.9 and 1.4 seconds.
        elapsed += std::exchange(delay, _delayBetweenRewards);
    }
    // The sound is due at a fixed time after the start, or at once if the rewards took longer.
    // With a due time of 1, one reward at 0.4 leaves 0.6 to wait; three, ending at 1.4, leave
    // none.
    co_await base::Seconds(std::max(0.0f, _jarSoundDueTimeAfterClaimButton - elapsed));
    if (IsVisible()) AudioProxy::PlaySound("StealMonkeyComplete");
    _rewardScreen->interactable = true;
    while (IsVisible() && !_isRewardTapped) co_await base::NextFrame();
}

// Also used when the window is hidden, so it must work on whichever page is showing.
void StealViewPresenter::StopPlaying() {
    _jumpIn.Stop();
    _vizoPlayer->StopMetaTrack();
    _genericSpeechBubble->HideSpeechBubble();
}

}  // namespace Zelk
