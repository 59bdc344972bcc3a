#pragma once

#include "core/formats/RewardsUtility.h"
#include "match3/rules/TileVocabulary.h"

namespace Zelk {

ENUM(MilestoneTarget, None, Red, Green, Blue, Purple, Yellow, White, Bomb, ColorBomb, LineBreaker, Propeller)

inline bool IsGoalColorTile(MilestoneTarget target) {
    return target >= MilestoneTarget::Red && target <= MilestoneTarget::White;
}
TileKinds ToTileKind(MilestoneTarget target);      // None for a power-up
std::string ToFamilyName(MilestoneTarget target);  // for analytics

// One stretch of an event's score, and what it pays at its end.
struct GameEventMilestone {
    int StartScore = 0, Goal = 0;
    std::string GoalName;  // what a collection event collects in it: "red", "bomb"
    RewardDict Reward;

    int EndScore() const { return StartScore + Goal; }
    int GetRelativeScore(int totalScore) const { return totalScore - StartScore; }
    MilestoneTarget GetMilestoneTarget() const;
    std::string ScoreSpriteName() const { return GoalName.empty() ? "" : "dailycollect_target_" + GoalName; }

    bool IsGiftBoxReward() const { return Reward.size() > 1; }
    std::string RewardUid() const;  // "giftbox" for several things
    int RewardNumber() const;
    std::string RewardSpriteName() const;  // for CurrencyIcon
    // The id of "3 bombs" or "1 bomb", with the number as its argument.
    std::string RewardTextId() const;
    std::string TargetTextId() const;  // of its colour, or of its power-ups
};

// Of a goal as the table has it: "red=50", or "50" of what `previous` collects. Throws BadData.
GameEventMilestone ParseCollectionMilestone(const std::string& goal, const std::string& reward,
                                            const GameEventMilestone& previous);
// Throws BadData for a text that is no reward.
RewardDict ParseEventReward(const std::string& reward);

}  // namespace Zelk
