/*
 * Gives the fields of a sent table their numbers, 1 to 4.
 */
#include "config/ConfigVersionInfo.h"

namespace Zelk::RPC {

DESCRIBE(ConfigVersionInfo, FIELD(1, Filename), FIELD(2, Hash), FIELD(3, Name), FIELD(4, Data));

}  // namespace Zelk::RPC
