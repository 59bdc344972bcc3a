#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"

namespace Zelk {

class UIRewardComponent;

// "promotions/Reward": what a promotion gives. A gift box, which tells in a bubble what is in it; or one thing as it
// is.
class RewardView : public engine::Component {
public:
    DESCRIBED;
    void SetupReward(const std::string& reward);  // nothing is shown for an empty or a malformed one

protected:
    void OnCreate() override;

private:
    void ShowBubble(bool isShown);

    base::Ref<UIRewardComponent> _rewardComponent, _rewardSpeechBubble;
    base::Ref<engine::SceneObject> _giftBoxHolder, _speechBubble;
    base::Ref<engine::Button> _giftBoxSpeechBubbleButton;
    float _giftBoxAutoShowSpeechBubbleDelay = 1;
    bool _useGiftBox = true;
    std::string _reward;  // it shows this by itself
    engine::Tween _autoShow;
};

}  // namespace Zelk
