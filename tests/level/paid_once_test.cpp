/*
 * Runs the shared PaidOnce tests over one flow, the winning of level 12, with the player's own
 * state of that level as the sign that the win was collected.
 */
#include "player/IPlayerManager.h"
#include "player/Location.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

// Any stage above 0 counts as passed.
static bool HasPassedTheTwelfth(IContext& context) {
    return context.Resolve<IPlayerManager>()->CurrentLocation()->GetLevelState("level12")->Stage > 0;
}

INSTANTIATE_TEST_SUITE_P(Level, PaidOnce,
                         testing::Values(RewardFlow{
                             .name = "Win",
                             .setUp = "from 12",
                             .steps = "level 12; board; moves 2; done; play 1; push Go/Next; wait 3",
                             .isCollected = HasPassedTheTwelfth,
                             .unchecked = {"life"}}),
                         PaidOnce::NameOf);

}  // namespace Zelk
