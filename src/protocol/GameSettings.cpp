/*
 * Lists the members of GameSettings for its description; a member added to the struct needs an
 * entry here too.
 */
#include "protocol/GameSettings.h"

namespace Zelk {

DESCRIBE(GameSettings, FIELD(saveTagKey), FIELD(brainCloudAppId), FIELD(secretKey), FIELD(productAnalyticsKey),
         FIELD(productAnalyticsDebugKey), FIELD(crashReportingKey), FIELD(liveOpsAppId), FIELD(liveOpsClientKey),
         FIELD(serverAddresses), FIELD(PreSalt), FIELD(PostSalt), FIELD(videoRewardKey), FIELD(oldDefaultAvatar),
         FIELD(populationSeed));

}  // namespace Zelk
