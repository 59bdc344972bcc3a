#include "config/tables/Records.h"

namespace Zelk::PBConfig {

DESCRIBE(Row);
DESCRIBE(Point, FIELD(1, X), FIELD(2, Y));
DESCRIBE(Price, FIELD(1, Currencies));
DESCRIBE(DayMonthYear, FIELD(1, Day), FIELD(2, Month), FIELD(3, Year));
DESCRIBE(AnimationData, FIELD(1, Skin), FIELD(2, StartAnimation), FIELD(3, StartingLoop));
DESCRIBE(IntRange, FIELD(1, Min), FIELD(2, Max));
DESCRIBE(Reward, FIELD(1, Type), FIELD(2, Name));

}  // namespace Zelk::PBConfig
