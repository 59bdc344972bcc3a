/*
 * Reads the milestones of a collection event from the text of its table, and derives from a
 * milestone the names of its sprites, texts and analytics family. ParseCollectionMilestone builds
 * each milestone on the one before it, so a list has to be parsed in order. GoalName is the link
 * between both halves: it is stored in lower case, and GetMilestoneTarget finds the enum value by
 * it.
 */
#include "events/collect/GameEventMilestone.h"

#include "base/Error.h"

#include <algorithm>
#include <charconv>

namespace Zelk {

// The letter passes as unsigned char because the functions of cctype are undefined for negative
// values other than EOF.
static std::string InCase(std::string text, int (*change)(int)) {
    std::ranges::transform(text, text.begin(), [change](unsigned char letter) { return char(change(letter)); });
    return text;
}

TileKinds ToTileKind(MilestoneTarget target) {
    // Relies on TileKinds having a value of the same name for each colour from Red to White.
    return IsGoalColorTile(target) ? *base::Parse<TileKinds>(base::ToText(target)) : TileKinds::None;
}

std::string ToFamilyName(MilestoneTarget target) {
    if (target == MilestoneTarget::None) return "collection_error";
    const std::string name = base::ToText(target);
    // Only the first letter changes, so LineBreaker gives "collection_lineBreaker".
    return "collection_" + InCase(name.substr(0, 1), std::tolower) + name.substr(1);
}

MilestoneTarget GameEventMilestone::GetMilestoneTarget() const {
    // Goes by the order of the enum, from Red to Propeller; a new target outside that range would
    // not be found. A GoalName that matches nothing, such as an empty one, gives None.
    for (int number = int(MilestoneTarget::Red); number <= int(MilestoneTarget::Propeller); number++) {
        if (InCase(base::ToText(MilestoneTarget(number)), std::tolower) == GoalName) return MilestoneTarget(number);
    }
    return MilestoneTarget::None;
}

std::string GameEventMilestone::RewardUid() const {
    return IsGiftBoxReward() ? "giftbox" : Reward.empty() ? "" : Reward.begin()->first;
}

int GameEventMilestone::RewardNumber() const {
    return IsGiftBoxReward() ? 1 : Reward.empty() ? 0 : Reward.begin()->second;
}

std::string GameEventMilestone::RewardSpriteName() const {
    const std::string uid = RewardUid();
    return uid == "regular" || uid == "premium" || uid == "life_inf" ? "heap_" + uid : uid;
}

std::string GameEventMilestone::RewardTextId() const {
    constexpr std::string_view boosters[] = {"linecrush",       "horizontal", "shovel",   "vertical",
                                             "lightningstrike", "bomb",       "propeller"};
    // One "bomb" gives the id GE_DAILYCOLLECT_REWARD_SINGLE_BOMB and three give
    // GE_DAILYCOLLECT_REWARD_BOMB; a reward that is no booster has the second form even for one.
    const bool isSingle = RewardNumber() == 1 && std::ranges::count(boosters, RewardUid()) > 0;
    return (isSingle ? "GE_DAILYCOLLECT_REWARD_SINGLE_" : "GE_DAILYCOLLECT_REWARD_") +
           InCase(RewardUid(), std::toupper);
}

std::string GameEventMilestone::TargetTextId() const {
    const std::string name = InCase(GoalName, std::toupper);
    return IsGoalColorTile(GetMilestoneTarget()) ? "TILE_COLOR_" + name : "GE_DAILYCOLLECT_TARGET_" + name + "S";
}

RewardDict ParseEventReward(const std::string& reward) {
    const auto parsed = RewardsUtility::RewardStringToDict(reward);
    if (!parsed) throw base::BadData("'" + reward + "' is no reward");
    return *parsed;
}

GameEventMilestone ParseCollectionMilestone(const std::string& goal, const std::string& reward,
                                            const GameEventMilestone& previous) {
    const size_t sign = goal.find('=');
    const bool isNamed = sign != std::string::npos;
    // After a "red" milestone that ends at 50, the goal "30" gives another red one from 50 to 80.
    GameEventMilestone milestone{.StartScore = previous.EndScore(),
                                 .GoalName = isNamed ? InCase(goal.substr(0, sign), std::tolower) : previous.GoalName,
                                 .Reward = ParseEventReward(reward)};
    const char* end = goal.data() + goal.size();
    const auto read = std::from_chars(goal.data() + (isNamed ? sign + 1 : 0), end, milestone.Goal);
    // The number has to reach the end of the text, so "50x" is refused. For an empty or
    // overflowing number from_chars leaves Goal at 0, which the second test catches.
    if (read.ptr != end || milestone.Goal < 1) throw base::BadData("'" + goal + "' is no goal of a milestone");
    return milestone;
}

}  // namespace Zelk
