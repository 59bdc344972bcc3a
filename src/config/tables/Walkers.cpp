/*
 * Gives walkers, their paths and their behaviours the field numbers used in stored data. A
 * behaviour nests its animations, steps, finish condition and successor, while a spawn area nests
 * a path and refers to spawns and behaviours by uid and weight. Points have to keep their keys,
 * because vertices refer to them by key.
 */
#include "config/tables/Walkers.h"

namespace Zelk::PBConfig {

DESCRIBE(ItemWithWeight, FIELD(1, Uid), FIELD(2, Weight));
DESCRIBE(AnimationTypeData, FIELD(1, AnimationType), FIELD(2, Weight));
DESCRIBE(AnimationPairData, FIELD(1, Forward), FIELD(2, Backward), FIELD(3, Velocity), FIELD(4, AnimationType));
// Type is stored as a number, so a new WalkTargetType belongs at the end of the enum.
DESCRIBE(WalkTargetData, FIELD(1, Type), FIELD(2, Tag), FIELD(3, RepeatCount), FIELD(4, JumpOffset),
         FIELD(5, JumpCount), FIELD(6, Duration));
DESCRIBE(FinishConditionData, FIELD(1, Type), FIELD(2, AnimationRepeatCount), FIELD(3, Time));
DESCRIBE(NextBehaviorData, FIELD(1, Type), FIELD(2, NextBehavior), FIELD(3, NextGroup));
DESCRIBE(PathVertexData, FIELD(1, Owner), FIELD(2, Neigbours), FIELD(3, Tags));
DESCRIBE(WalkerPathData, FIELD(1, Points), FIELD(2, Vertices), FIELD(3, IntermediateStep));

}  // namespace Zelk::PBConfig

namespace Zelk {

DESCRIBE(BehaviorConfig, BASE(PBConfig::Row, 132), FIELD(1, Uid), FIELD(2, Group), FIELD(3, Weight),
         FIELD(4, Animations), FIELD(5, WalkTargets), FIELD(6, FinishCondition), FIELD(7, NextBehavior));
DESCRIBE(SpawnConfig, BASE(PBConfig::Row, 140), FIELD(1, Uid), FIELD(2, Prefab), FIELD(3, Skins), FIELD(4, Animations),
         FIELD(5, DistrictUid), FIELD(6, Type), FIELD(7, UnlockExpansion), FIELD(8, UniqueByExpansion),
         FIELD(9, IntroText), FIELD(10, Icon));
// 103 is counted under DecorationConfigBase, not under Row.
DESCRIBE(SpawnDecorationConfig, BASE(PBConfig::DecorationConfigBase, 103), FIELD(6, Path), FIELD(7, Spawns),
         FIELD(8, Behaviors), FIELD(9, Min), FIELD(10, Max), FIELD(11, Frequency), FIELD(12, FrequencyRange));

}  // namespace Zelk
