#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "events/collect/GameEventMilestone.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

class IPlayerFacts;

// "collect/Reward": one prize with its amount, or a gift box.
class MilestoneRewardView : public ContextedUiBehaviour {
public:
    DESCRIBED;
    void Show(const GameEventMilestone& milestone);
    void Show(const std::string& currencyUid, int amount);

protected:
    void InitWithContextInternal(IContext& context) override;

private:
    base::Ref<engine::Image> _rewardIcon;
    base::Ref<engine::Label> _rewardAmount;
    base::Ref<IPlayerFacts> _player;
};

}  // namespace Zelk
