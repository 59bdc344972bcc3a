/*
 * Turns a reward's text into either one item or a gift box with a speech bubble. The bubble opens
 * by itself after a delay, and a tap on the box's button toggles it.
 */
#include "store/promotions/views/RewardView.h"

#include "core/formats/RewardsUtility.h"
#include "ui/widgets/amounts/UIRewardComponent.h"

namespace Zelk {

DESCRIBE(RewardView, BASE(engine::Component), FIELD(_rewardComponent), FIELD(_rewardSpeechBubble),
         FIELD(_giftBoxHolder), FIELD(_speechBubble), FIELD(_giftBoxSpeechBubbleButton),
         FIELD(_giftBoxAutoShowSpeechBubbleDelay), FIELD(_useGiftBox), FIELD(_reward));

void RewardView::OnCreate() {
    _giftBoxSpeechBubbleButton->Clicked.Add(this, [this] { ShowBubble(!_speechBubble->Active()); });
    if (!_reward.empty()) SetupReward(_reward);
}

void RewardView::SetupReward(const std::string& reward) {
    const RewardDict things = RewardsUtility::RewardStringToDict(reward).value_or(RewardDict());
    // With _useGiftBox off, "regular:100" stands alone, while "regular:100, bomb:1" still gets the
    // box. With no things both holders are hidden.
    const bool standsAlone = things.size() == 1 && !_useGiftBox;
    _rewardComponent->Owner().SetActive(standsAlone);
    _giftBoxHolder->SetActive(!things.empty() && !standsAlone);
    if (standsAlone) return _rewardComponent->SetupReward(things);
    if (things.empty()) return;
    _rewardSpeechBubble->SetupReward(things);
    // A second setup starts the delay anew instead of leaving two waits running.
    _autoShow.Kill();
    _autoShow = engine::Tween::Wait(_giftBoxAutoShowSpeechBubbleDelay);
    _autoShow.OnComplete(this, [this] { ShowBubble(true); });
}

void RewardView::ShowBubble(bool isShown) { _speechBubble->SetActive(isShown); }

}  // namespace Zelk
