#include "config/tables/Records.h"

namespace Zelk::PBConfig {

// What files and servers call it. A class of that name would hide its own namespace from every row.
using PBConfig = Row;
DESCRIBE(PBConfig);

DESCRIBE(Point, FIELD(1, X), FIELD(2, Y));
DESCRIBE(Price, FIELD(1, Currencies));
DESCRIBE(DayMonthYear, FIELD(1, Day), FIELD(2, Month), FIELD(3, Year));
DESCRIBE(AnimationData, FIELD(1, Skin), FIELD(2, StartAnimation), FIELD(3, StartingLoop));
DESCRIBE(IntRange, FIELD(1, Min), FIELD(2, Max));
DESCRIBE(Reward, FIELD(1, Type), FIELD(2, Name));

}  // namespace Zelk::PBConfig
