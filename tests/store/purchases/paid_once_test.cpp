#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

static bool HasPaidAnOrder(IContext& context) {
    return !context.Resolve<IPlayerManager>()->Player()->PlayerDO().PaidOrders.empty();
}

// Killed also between the store's order, the server's note of it, the save, and the store's forgetting it.
INSTANTIATE_TEST_SUITE_P(
    Purchases, PaidOnce,
    testing::Values(RewardFlow{
        .name = "Pack",
        .setUp = "from 10",
        .steps =
            "push Coins/Body; push pack_day_trip/Buy; push Accept; until Reward/Collect; wait 1; push Reward/Collect",
        .isCollected = HasPaidAnOrder,
        .alsoWatched = {"platform/store.json", "server/Prod.db", "server/Prod.db-wal"}}),
    PaidOnce::NameOf);

}  // namespace Zelk
