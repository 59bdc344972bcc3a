/*
 * Checks the content tables of the wheels: which wheels may exist, how they are priced, and how
 * their prize sets are filled. CheckWheels goes through the rows of GachaConfig, adds up the
 * prizes of their slots with PrizesIn, and reports each breach through the RowCheck.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Store.h"

namespace Zelk {

// The collections count by their entries, and Life, Moves and NoPrize once each if set: two
// boosters and a NoPrize make 3.
static size_t PrizesIn(const FBConfig::GachaSlotPrizesConfig& slot) {
    return slot.Regular.size() + slot.Premium.size() + slot.Booster.size() + slot.Other.size() +
           slot.ExtraMoves.size() + slot.ExtraLife.size() + !slot.Life.empty() + !slot.Moves.empty() +
           !slot.NoPrize.empty();
}

static void CheckWheels(TablesCheck& check) {
    check.Refers<GachaConfig>({{"PrizesConfigFb.Slots.Other", Named::RowOf<IAPStoreMarketItemConfig>}});
    check.Each<GachaConfig>([](const GachaConfig& wheel, RowCheck& row) {
        row.NeedOneOf(wheel.Uid, "", {"free_spin", "out_of_moves", "out_of_moves_paid"});
        row.NeedNotNegative({"FreeRollTimer"});
        const bool isSold = wheel.SpinPriceFb && !wheel.SpinPriceFb->Currencies.empty();
        row.Need(!isSold || wheel.FixedPrice || wheel.FreeRollTimer < 1, "FixedPrice",
                 "is needed: a price that falls with the wait sells coins for one coin");
        row.Demand(!wheel.PrizesConfigFb.empty(), "", "PrizesConfig is not set for GachaConfig {0}");
        // Summed over all the sets of a wheel: 5 prizes in one and 3 in another make the 8 that
        // are needed.
        size_t prizes = 0;
        for (const auto& set : wheel.PrizesConfigFb) {
            row.Demand(!set.Slots.empty(), "PrizesConfigFb", "Slots are not set for GachaConfig Prizes {0}");
            for (const auto& slot : set.Slots) {
                prizes += PrizesIn(slot);
                row.Need(slot.Moves.empty(), "PrizesConfigFb",
                         "gives moves through ExtraMoves, since Moves has no amount");
                for (const auto& [booster, weights] : slot.Booster) {
                    // The entry "*" is not looked up as a reward item, but needs its two weights
                    // like the others.
                    if (booster != "*") row.Names(Named::RewardItem, booster, "PrizesConfigFb");
                    row.Need(weights.size() >= 2, "PrizesConfigFb", booster + " needs a weight and a weight to win");
                }
            }
        }
        row.Need(prizes == 8, "PrizesConfigFb", "needs one prize for each of the eight segments");
    });
}
CONTENT_RULE(CheckWheels);

}  // namespace Zelk
