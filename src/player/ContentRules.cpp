#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"

namespace Zelk {

static void CheckWallet(TablesCheck& check) {
    check.Refers<ResourcesConfig>({{"Icon", Named::Sprite}, {"Name", Named::Text}});
    check.Each<LivesConfig>([](const LivesConfig& lives, RowCheck& row) {
        row.Need(lives.MaxLives > 0, "MaxLives", "needs at least one");
        row.Need(lives.LifeRefillDurationInSeconds > 0, "LifeRefillDurationInSeconds", "needs at least one");
    });
}
CONTENT_RULE(CheckWallet);

}  // namespace Zelk
