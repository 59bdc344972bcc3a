#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "events/collect/GameEventMilestone.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class ILocalizationManager;
class IPlayerFacts;

// "collect/Reward": one prize with its amount, or a gift box.
class MilestoneRewardView : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Show(const GameEventMilestone& milestone);  // "2"; the prizes that puff out of it read "x2"
    void Show(const std::string& currencyUid, int amount);

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    base::Ref<engine::Image> _rewardIcon;
    base::Ref<engine::Label> _rewardAmount;
    base::Ref<IPlayerFacts> _player;
    base::Ref<ILocalizationManager> _localization;
};

}  // namespace Zelk
