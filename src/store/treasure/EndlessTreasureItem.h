#pragma once

#include "engine/ui/Image.h"
#include "hud/widgets/InfoBubble.h"
#include "store/treasure/EndlessTreasureManager.h"

namespace Zelk {

class IapPriceButton;

// "treasure/Step": one card of the column. Only the one in place 0 can be taken.
class EndlessTreasureItem : public engine::Component {
public:
    DESCRIBED;
    base::Event<const EndlessTreasure&> Claimed;

    void Setup(const EndlessTreasure& step, int place, IContext& services, InfoBubble& bubble);
    // To the place above, in whose colour it arrives. The first card leaves, the second unlocks, the last fades in.
    void MoveUp();

private:
    void ShowContents(IContext& services);
    engine::Vec2 PositionOf(int place) const { return {0, -_spacing * float(place)}; }
    void OnClaimTapped();
    void OnChestTapped();

    base::Ref<engine::Image> _card, _nextCard, _chest;
    base::Ref<engine::Button> _claimButton, _infoButton;
    base::Ref<IapPriceButton> _price;
    base::Ref<UIRewardComponent> _rewardComponent;
    base::Ref<engine::SceneObject> _lock, _badgeRoot;
    float _spacing = 300;
    float _delayBeforeColorTransition = 0.5f, _colorTransitionTime = 1, _rewardInfoAutoHideDelay = 3;

    EndlessTreasure _step;
    RewardDict _reward;
    int _place = 0;  // -1 while it leaves
    base::Ref<InfoBubble> _bubble;
    engine::Tween _moving;
};

}  // namespace Zelk
