#include "protocol/GameSettings.h"

namespace Zelk {

DESCRIBE(GameSettings, FIELD(saveTagKey), FIELD(brainCloudAppId), FIELD(secretKey), FIELD(productAnalyticsKey),
         FIELD(productAnalyticsDebugKey), FIELD(crashReportingKey), FIELD(liveOpsAppId), FIELD(liveOpsClientKey),
         FIELD(populationSeed));

}  // namespace Zelk
