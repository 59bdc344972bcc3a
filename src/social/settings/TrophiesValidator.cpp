/*
 * Adds up the stages of the player's levels and writes the sum to the profile, together with the
 * configured MaxProgressionLevel.
 */
#include "social/settings/TrophiesValidator.h"

#include "config/IConfig.h"
#include "config/tables/System.h"
#include "meta/locations/LocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/profile/Profile.h"

namespace Zelk {

void ValidateTrophies(IContext& context, bool force) {
    const auto profile = context.Resolve<Profile>();
    const auto player = context.Resolve<IPlayerManager>()->Player();
    if (!player || (profile->Trophies() >= 1 && !force)) return;
    int trophies = 0;
    for (const auto& level : player->PlayerDO().LevelStates) {
        if (!level) continue;
        const auto location = context.Resolve<LocationManager>()->GetLocationByLevelUid(level->SourceUid.View());
        // A level whose location is not found counts for nothing. Stages 3 and 2 on main locations
        // and 1 on a side map give 5.
        if (location && !location->IsSideMapLocation()) trophies += level->Stage;
    }
    profile->SetTrophies(trophies, context.Resolve<IConfig>()->GetDefault<SystemConfig>()->MaxProgressionLevel);
}

}  // namespace Zelk
