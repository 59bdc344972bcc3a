#pragma once

#include "core/formats/RewardsUtility.h"
#include "engine/ui/Image.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

class CompetitionArt;

// The physical prize of one of the Fire league's first places.
class LeagueTopRewardItem : public engine::Component {
public:
    DESCRIBED;
    // `place` counts from 1. It hides, and says false, if that place's reward has no such prize.
    bool Setup(const CompetitionArt& art, int place, const RewardDict& reward);

private:
    base::Ref<engine::Image> _rewardImage;
    base::Ref<LocalizedText> _rewardTitle, _rewardSubtitle;  // the second may be missing
};

}  // namespace Zelk
