/*
 * Registers reward names that are valid without a row in a config table, and adds a rule that
 * checks the wallet's tables: the icons and names of resources, and the numbers in each row of
 * LivesConfig.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"

namespace Zelk {

// What the wallet and the inventory hold besides the rows of ResourcesConfig and BoosterConfig.
REGISTER(RewardName, "life_inf", {});
// The ending matters: BoostersManager::GetMinutesLeft finds the booster by cutting the name at
// "_inf".
REGISTER(RewardName, "linecrush_inf", {});
REGISTER(RewardName, "bomb_inf", {});
REGISTER(RewardName, "lightningstrike_inf", {});
REGISTER(RewardName, "star", {});
REGISTER(RewardName, "plusone", {});
REGISTER(RewardName, "extra_moves_5", {});
REGISTER(RewardName, "extra_move", {});
REGISTER(RewardName, "tshirt", {});
REGISTER(RewardName, "mug", {});
REGISTER(RewardName, "portrait", {});
REGISTER(RewardName, "hat", {});
REGISTER(RewardName, "art", {});
REGISTER(RewardName, "adventure", {});
REGISTER(RewardName, "culture", {});
REGISTER(RewardName, "green", {});
REGISTER(RewardName, "travel", {});
REGISTER(RewardName, "worker", {});

static void CheckWallet(TablesCheck& check) {
    check.Refers<ResourcesConfig>({{"Icon", Named::Sprite}, {"Name", Named::Text}});
    // Both values must be at least 1; a zero or a negative number is reported under the name of
    // its column.
    check.Each<LivesConfig>([](const LivesConfig& lives, RowCheck& row) {
        row.Need(lives.MaxLives > 0, "MaxLives", "needs at least one");
        row.Need(lives.LifeRefillDurationInSeconds > 0, "LifeRefillDurationInSeconds", "needs at least one");
    });
}
CONTENT_RULE(CheckWallet);

}  // namespace Zelk
