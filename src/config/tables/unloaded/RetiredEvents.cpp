/*
 * Maps the retired event and promotion records to their field numbers; all but
 * SpecialPackVisualOverride are children of Row, each under a number of its own.
 */
#include "config/tables/unloaded/RetiredEvents.h"

namespace Zelk::PBConfig {

DESCRIBE(DailyLoginConfig, BASE(Row, 218), FIELD(1, Uid), FIELD(2, Day), FIELD(3, Reward),
         FIELD(4, OverridenDoubleReward));
DESCRIBE(GameEventLevelConfig, BASE(Row, 195), FIELD(1, Uid), FIELD(2, GameEventScoreRange));
DESCRIBE(RaceBotSpeedConfig, BASE(Row, 222), FIELD(1, Uid), FIELD(2, MinLevelUid), FIELD(3, MaxLevelUid),
         FIELD(4, SpeedMultiplier));
DESCRIBE(PropellerTargetingConfig, BASE(Row, 217), FIELD(1, Uid), FIELD(2, WeightTable), FIELD(3, GoalWeightTable),
         FIELD(4, WeightUnderDropItem), FIELD(5, DropItemWeightDiminishStep), FIELD(6, TntGoalWeight),
         FIELD(7, TukTukGoalWeight));
DESCRIBE(SpecialPackVisualOverride, FIELD(1, HeaderImageURL), FIELD(2, Anchors), FIELD(3, BaseColor),
         FIELD(4, RewardBGColor), FIELD(5, HeaderGradientStart), FIELD(6, HeaderGradientEnd),
         FIELD(7, RewardItemsColor));
// DurationHours at 2 is an int and Duration at 12 a float, so neither can take over the other's
// number. 13 has no member here, and a new member given that number would read whatever a file
// holds there.
DESCRIBE(PromotionConfig, BASE(Row, 186), FIELD(1, Uid), FIELD(2, DurationHours), FIELD(3, IapUid), FIELD(4, Condition),
         FIELD(5, ViewPrefab), FIELD(6, HudIconBackgroundUrl), FIELD(7, HudIconForegroundUrl), FIELD(8, StartDate),
         FIELD(9, EndDate), FIELD(10, OverrideAlreadyActivePromotion), FIELD(11, Priority), FIELD(12, Duration),
         FIELD(14, SpecialPackVisualOverride));

}  // namespace Zelk::PBConfig
