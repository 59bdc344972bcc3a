/*
 * Describes the settings' fields and reads them from the "Platform" asset.
 */
#include "services/platform/PlatformSettings.h"

#include "engine/assets/Assets.h"

namespace Zelk {

DESCRIBE(TestAccount, FIELD(name), FIELD(password));
DESCRIBE(PlatformSettings, FIELD(applicationId), FIELD(testAccounts), FIELD(pages), FIELD(DomainUriPrefix),
         FIELD(linkBaseUrl), FIELD(DefaultImageUrl), FIELD(adsAppKey), FIELD(rewardedVideoUnit), FIELD(values));

// Each caller gets its own copy, so pointers found in it last only as long as that copy.
PlatformSettings PlatformSettings::Read() { return *engine::Asset<PlatformSettings>("Platform"); }

}  // namespace Zelk
