#pragma once

#include "base/OrderedMap.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace Zelk {

// A reward in the room of one picture: its icon and amount, or a gift if it has several parts.
class GenericRewardComponent : public engine::Component {
public:
    DESCRIBED;
    void Setup(const base::OrderedMap<std::string, int>& rewards);  // an empty one changes nothing
    void Setup(const std::string& currencyUid, int amount);
    void Clear();

private:
    base::Ref<engine::Image> _rewardIcon;
    base::Ref<engine::Label> _rewardAmount;
    engine::Asset<engine::Sprite> _multipleRewardsIcon;
};

}  // namespace Zelk
