/*
 * Describes the rows for boosters, super boost and lives, so that code which knows only
 * base::Type, such as WalkFields, can reach their fields by name.
 */
#include "config/tables/Boosters.h"

namespace Zelk {

// Field numbers may have gaps: 3 belongs to no field here.
DESCRIBE(BoosterConfig, BASE(PBConfig::Row, 121), FIELD(1, Uid), FIELD(2, Name), FIELD(4, Thumbnail),
         FIELD(5, Description), FIELD(6, EnumName));
DESCRIBE(BoosterOfferConfig, BASE(PBConfig::Row, 122), FIELD(1, Uid), FIELD(2, BoosterUid), FIELD(3, Thumbnail),
         FIELD(4, Order), FIELD(5, Price), FIELD(6, Amount), FIELD(7, AutoBooster), FIELD(8, Discount));
DESCRIBE(SuperBoostConfig, BASE(PBConfig::Row, 154), FIELD(1, Uid), FIELD(2, RainPercent), FIELD(3, FillSpeed));
DESCRIBE(SuperBoostProgressConfig, BASE(PBConfig::Row, 153), FIELD(1, Uid), FIELD(2, ProgressAmount),
         FIELD(3, FirstSpeciality), FIELD(4, SecondSpeciality));
DESCRIBE(LivesConfig, BASE(PBConfig::Row, 152), FIELD(1, Uid), FIELD(2, MaxLives),
         FIELD(3, LifeRefillDurationInSeconds), FIELD(4, LifeLifterPackExtraLives));

}  // namespace Zelk
