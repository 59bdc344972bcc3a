/*
 * Gives the three fields of RewardResource the numbers that identify them in stored data.
 */
#include "config/tables/RewardResource.h"

namespace Zelk::PBConfig {

DESCRIBE(RewardResource, FIELD(1, Type), FIELD(2, Name), FIELD(3, Count));

}  // namespace Zelk::PBConfig
