/*
 * Gives the retired city records their field numbers and, where they have a base, their place
 * under it.
 */
#include "config/tables/unloaded/RetiredCity.h"

namespace Zelk::PBConfig {

// Prefab is 6 both here and in MiscObjectDecorationConfig without a clash, as each child is a
// message of its own. What must differ is the number under the shared base: 100 here, 102 there.
DESCRIBE(PatchDecorationConfig, BASE(DecorationConfigBase, 100), FIELD(6, Prefab));
DESCRIBE(MiscObjectDecorationConfig, BASE(DecorationConfigBase, 102), FIELD(6, Prefab));
DESCRIBE(RoadConfig, FIELD(1, Uid), FIELD(2, Name), FIELD(3, Type), FIELD(4, Footprint), FIELD(5, Position),
         FIELD(6, Description), FIELD(7, Thumbnail), FIELD(8, Brush));
DESCRIBE(MoonAccessConfig, BASE(Row, 198), FIELD(1, Uid), FIELD(2, FirstCrewMemberIapId),
         FIELD(3, SecondCrewMemberIapId), FIELD(4, RemindInDays));
DESCRIBE(VisitReward, FIELD(1, Currency), FIELD(2, Amount));
DESCRIBE(VisitCollectConfig, BASE(Row, 156), FIELD(1, Uid), FIELD(2, MaxCollectPerFriend),
         FIELD(3, FullCollectCooldown), FIELD(4, MaxVisitCountPerDay), FIELD(5, EarlyRewardLimitPerDay),
         FIELD(6, EarlyReward), FIELD(7, LateReward));
DESCRIBE(LevelReward, FIELD(1, Regular), FIELD(2, Worker), FIELD(3, Resources));
DESCRIBE(TradingCardConfig, BASE(Row, 116), FIELD(1, Uid), FIELD(2, LocationUid), FIELD(3, LevelUid),
         FIELD(4, Position), FIELD(5, Size), FIELD(6, Price), FIELD(7, Reward), FIELD(8, Prefab),
         FIELD(9, AnimationPrefab), FIELD(10, CloseAnimation), FIELD(11, OpenAnimation), FIELD(12, AcceptedAnimation),
         FIELD(13, Icon), FIELD(14, Name), FIELD(16, HelpingHandsUid), FIELD(19, RelatedLevel),
         FIELD(20, HorizontalFlip), FIELD(21, GreetingsLine), FIELD(22, TradingLine), FIELD(23, POILine),
         FIELD(24, HorizontalFlipVIP));
// BASE has no number here. Adding one would place the record among the children of BuildingConfig
// and change what is written.
DESCRIBE(FeaturedConfig, BASE(BuildingConfig));

}  // namespace Zelk::PBConfig
