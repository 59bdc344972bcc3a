#pragma once

#include "core/formats/RewardsUtility.h"
#include "hud/competition/League.h"

#include <array>

namespace Zelk {

struct CompetitionGameEventConfig;

// What a competition pays. Places count from 0, and a reward that does not exist is empty.
class CompetitionRewardsContainer {
public:
    CompetitionRewardsContainer() = default;
    explicit CompetitionRewardsContainer(const CompetitionGameEventConfig& config);

    const RewardDict& GetQualificationReward() const { return _qualificationRewards; }
    const RewardDict& GetFailureReward(League league) const { return _failureRewards.at(size_t(league)); }
    bool HasFailureReward(League league) const { return !GetFailureReward(league).empty(); }

    int GetPlaceCountForLeague(League league) const { return int(_rewards.at(size_t(league)).size()); }
    bool HasRewardForPlace(League league, int placeIndex) const;
    RewardDict GetRewardForPlace(League league, int placeIndex) const;  // an error in the log for a place it lacks
    // The place's own, or else the league's consolation.
    const RewardDict& GetEndReward(League league, int placeIndex) const;

private:
    std::array<std::vector<RewardDict>, 3> _rewards;
    std::array<RewardDict, 3> _failureRewards;
    RewardDict _qualificationRewards;
};

// The last of its prizes that is a real thing, such as a hat; empty if there is none.
std::string PhysicalPrizeIn(const RewardDict& reward);
RewardDict WithoutPhysicalPrizes(const RewardDict& reward);

}  // namespace Zelk
