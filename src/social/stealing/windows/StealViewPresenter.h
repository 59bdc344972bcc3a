/*
 * Declares the view that a theft's window is made of. Its controller listens to the public buttons
 * and calls the public methods as the theft goes on; the view itself neither picks a victim nor
 * pays. What lasts between those calls is the running jump and the mark of a tap.
 */
#pragma once
#include "engine/motion/Skeleton.h"
#include "engine/ui/Label.h"
#include "social/stealing/StealingManager.h"
#include "ui/modals/ModalsViewPresenter.h"

namespace Zelk {

// Names are enough here, since the view holds these only through Ref.
class GenericSpeechBubble;
class LocalizedText;
class SkeletonGraphicRandomPlayer;
class SocialUserInfoView;

// The three pages of a theft: whom to visit, what Vizo has brought, and the coins.
class StealViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;

    void ShowLoading();
    void ShowVictim(const std::optional<StealPerson>& victim);
    base::Async<> PlayJumpOut();
    void ShowClaimPage(const StealResultViewModel& result, bool hasVictim);
    base::Async<> ShowRewardScreen(int coins);  // done when it has been tapped away
    void StopPlaying();

    base::Ref<engine::Button> _stealButton, _claimButton;
    std::vector<base::Ref<engine::Button>> _changeTargetButtons;

protected:
    void OnContextInitialized(IContext& context) override;

private:
    void AllowChoice(bool isAllowed);
    float PlayOneOf(const std::vector<std::string>& animations);  // tells its length
    base::Async<> PlayJumpIn();
    void ToggleInfo();

    base::Ref<engine::SceneObject> _panel, _stealHolder, _claimHolder, _loadingIndicator, _loot;
    base::Ref<SocialUserInfoView> _victimView;
    base::Ref<LocalizedText> _subtitleStolenResult, _subtitleGotResult;
    base::Ref<engine::Button> _infoButton;
    base::Ref<GenericSpeechBubble> _genericSpeechBubble;

    // Both move the same Vizo: the skeleton plays single jumps, the player a mix of idles. The mix
    // has to be stopped before a jump begins.
    base::Ref<engine::Skeleton> _vizoSkeleton;
    base::Ref<SkeletonGraphicRandomPlayer> _vizoPlayer;
    std::vector<std::string> _initialIdleAnimations, _celebrationIdleAnimations, _jumpOutAnimations, _jumpInAnimations;
    std::vector<float> _initialIdleWeights, _celebrationIdleWeights;
    // The first counts from the start of a jump and should not exceed its length; the second
    // counts from the start of the reward screen.
    float _swooshOffsetTime = 0.2f, _jarSoundDueTimeAfterClaimButton = 1;

    base::Ref<engine::Button> _rewardScreen;
    std::vector<base::Ref<engine::SceneObject>> _rewards;  // each pops up when it is switched on
    std::vector<base::Ref<engine::Label>> _coinRewardTexts;
    float _delayOfFirstRewardAppearing = 0.4f, _delayBetweenRewards = 0.5f;

    base::Async<> _jumpIn;
    // Set by a tap on the reward screen and cleared each time that screen is opened.
    bool _isRewardTapped = false;
};

}  // namespace Zelk
