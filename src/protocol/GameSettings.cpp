#include "protocol/GameSettings.h"

namespace Zelk {

DESCRIBE(GameSettings, FIELD(saveTagKey), FIELD(brainCloudAppId), FIELD(secretKey), FIELD(populationSeed));

}  // namespace Zelk
