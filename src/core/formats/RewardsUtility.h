#pragma once

#include "base/OrderedMap.h"

#include <optional>
#include <string>
#include <vector>

namespace Zelk {

// What is given: names and amounts, in the order in which they are shown.
using RewardDict = base::OrderedMap<std::string, int>;

// Rewards as the tables, servers and links write them: "gold:5,gems:2", "gold=5, gems=2" or a flat JSON object.
class RewardsUtility {
public:
    // Nothing if the text is malformed, which is logged. An empty text is an empty reward.
    static std::optional<RewardDict> RewardStringToDict(std::string_view rewardStr);
    // All together; malformed ones are left out.
    static RewardDict RewardStringsToDict(const std::vector<std::string>& rewardStrs);
    static std::string RewardDictToString(const RewardDict& reward);

    static bool IsRewardValid(const RewardDict& reward);       // it gives at least one of something
    static bool IsSpecialReward(std::string_view rewardName);  // a thing that comes by mail
};

}  // namespace Zelk
