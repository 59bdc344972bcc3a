/*
 * Registers a content rule that checks the tables behind level offers and ads. References are
 * checked against rows, sprites or reward items, offers must have their fields set and no negative
 * numbers, and both gacha lists must hold something. Offers of moves are also compared with one
 * another, each with the last one before it.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "config/tables/Levels.h"
#include "config/tables/ScoreMultipliers.h"
#include "config/tables/Shop.h"

namespace Zelk {

static void CheckLevelOffers(TablesCheck& check) {
    check.Refers<BoosterOfferConfig>({{"BoosterUid", Named::RowOf<BoosterConfig>},
                                      {"Price.Currencies", Named::RowOf<ResourcesConfig>},
                                      {"Thumbnail", Named::Sprite}});
    check.Refers<OfferConfig>({{"Price.Currencies", Named::RowOf<ResourcesConfig>}, {"Thumbnail", Named::Sprite}});
    check.Each<OfferConfig>([](const OfferConfig&, RowCheck& row) {
        row.NeedSet({"Category", "Thumbnail", "Price", "Price.Currencies"});
        row.NeedNotNegative({"Order", "Amount"});
    });
    // Each further offer of moves costs more than the one before.
    const OfferConfig* before = nullptr;
    check.Each<OfferConfig>([&](const OfferConfig& offer, RowCheck& row) {
        if (offer.Category != "moves") return;
        // The first offer has nothing before it, so an empty map is walked. After that each step
        // of the offer before is looked up here: if 2 times played brought 5 moves there, it must
        // bring at least 5 here, and equal is enough.
        for (const auto& [timesPlayed, moves] : before ? before->EscalatingMoves : decltype(offer.EscalatingMoves)()) {
            row.Need(GetScoreMultiplier(timesPlayed, offer.EscalatingMoves) >= moves, "EscalatingMoves",
                     "brings fewer moves than the offer before it");
        }
        before = &offer;
    });
    check.Refers<LevelAdsConfig>(
        {{"BoostersGacha", Named::RowOf<BoosterConfig>}, {"CurrenciesGacha.CurrencyUid", Named::RewardItem}});
    check.Each<LevelAdsConfig>([](const LevelAdsConfig& ads, RowCheck& row) {
        row.Need(!ads.BoostersGacha.empty(), "BoostersGacha", "needs something to draw");
        row.Need(!ads.CurrenciesGacha.empty(), "CurrenciesGacha", "needs something to draw");
    });
}
CONTENT_RULE(CheckLevelOffers);

}  // namespace Zelk
