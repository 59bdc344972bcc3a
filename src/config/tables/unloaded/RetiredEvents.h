/*
 * Holds daily logins, event levels, bot speeds, targeting weights and promotions as plain rows, of
 * which just PromotionConfig nests another record.
 */
#pragma once

#include "config/tables/Records.h"

// Tables of events and promotions that newer ones have replaced; see Retired.h.
namespace Zelk::PBConfig {

struct DailyLoginConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int Day = 0;
    base::Text Reward;
    base::Text OverridenDoubleReward;
};

struct GameEventLevelConfig : Row {
    DESCRIBED;
    base::Text Uid;
    std::vector<int> GameEventScoreRange;
};

struct RaceBotSpeedConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text MinLevelUid;
    base::Text MaxLevelUid;
    // Defaults to 0, not 1: a row that lacks the value would scale a speed of 12 to 0.
    float SpeedMultiplier = 0;
};

struct PropellerTargetingConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::OrderedMap<std::string, float> WeightTable;
    base::OrderedMap<std::string, float> GoalWeightTable;
    float WeightUnderDropItem = 0;
    float DropItemWeightDiminishStep = 0;
    float TntGoalWeight = 0;
    float TukTukGoalWeight = 0;
};

struct SpecialPackVisualOverride {
    DESCRIBED;
    base::Text HeaderImageURL;
    // The type sets no length, so check the size before indexing; a default record has no anchors
    // at all.
    std::vector<float> Anchors;
    base::Text BaseColor;
    base::Text RewardBGColor;
    base::Text HeaderGradientStart;
    base::Text HeaderGradientEnd;
    base::Text RewardItemsColor;
};

struct PromotionConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int DurationHours = 0;
    base::Text IapUid;
    base::Text Condition;
    base::Text ViewPrefab;
    base::Text HudIconBackgroundUrl;
    base::Text HudIconForegroundUrl;
    base::Text StartDate;
    base::Text EndDate;
    // An int, though its name reads like a flag. Turning it into a bool would fold a stored 2 into
    // 1.
    int OverrideAlreadyActivePromotion = 0;
    int Priority = 0;
    float Duration = 0;
    std::optional<PBConfig::SpecialPackVisualOverride> SpecialPackVisualOverride;
};

}  // namespace Zelk::PBConfig
