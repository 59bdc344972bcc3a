/*
 * Checks the stealing settings: the currency must name a reward item, and the exchange rates must
 * be in order.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/City.h"

#include <algorithm>

namespace Zelk {

static void CheckStealing(TablesCheck& check) {
    check.Refers<StealsConfig>({{"CurrencyToSteal", Named::RewardItem}});
    check.Each<StealsConfig>([](const StealsConfig& settings, RowCheck& row) {
        row.NeedSet({"CurrencyToSteal"});
        row.Need(settings.MinExchangeRate <= settings.MaxExchangeRate, "MaxExchangeRate", "is below MinExchangeRate");
        // StealingManager falls back to this range for a city without its own. None and two are
        // both refused.
        row.Need(std::ranges::count(settings.CityStealRanges, "default", &PBConfig::CityStealRange::City) == 1,
                 "CityStealRanges", "needs one for the City 'default'");
    });
}
CONTENT_RULE(CheckStealing);

}  // namespace Zelk
