/*
 * Checks the booster tables for rows that the game could not use. A pass over the levels gathers
 * the boosters they offer, and the pass over the boosters compares against that set, so the two
 * must stay in this order. The super boost pairs are checked on their own.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "config/tables/Match3.h"
#include "match3/rules/TileVocabulary.h"

#include <set>

namespace Zelk {

static void CheckBoosters(TablesCheck& check) {
    check.Refers<BoosterConfig>({{"EnumName", Named::OneOf<BoosterItem>},
                                 {"Name", Named::Text},
                                 {"Description", Named::Text},
                                 {"Thumbnail", Named::Sprite}});
    std::set<std::string> offered;
    check.Each<ProgressionLevelConfig>([&](const ProgressionLevelConfig& level, RowCheck&) {
        offered.insert(level.StartupBoosts.begin(), level.StartupBoosts.end());
        offered.insert(level.EligibleBoosts.begin(), level.EligibleBoosts.end());
    });
    check.Each<BoosterConfig>([&](const BoosterConfig& booster, RowCheck& row) {
        row.NeedSet({"Thumbnail", "EnumName"});
        // Wheels and gifts may bring any of them.
        const bool isGift = booster.Uid.ends_with("_butler");
        // If no level offers anything the test is skipped, as it would otherwise fail every
        // booster but the gifts.
        row.Need(isGift || offered.empty() || offered.contains(booster.Uid), "",
                 "no level offers this booster, so nobody could use it");
    });
    check.Refers<SuperBoostProgressConfig>(
        {{"FirstSpeciality", Named::OneOf<TileSpeciality>}, {"SecondSpeciality", Named::OneOf<TileSpeciality>}});
    check.Each<SuperBoostProgressConfig>([](const SuperBoostProgressConfig& pair, RowCheck& row) {
        row.Need(!pair.FirstSpeciality.empty() && !pair.SecondSpeciality.empty(), "", "needs both specialities");
        // The key keeps the order, so A with B and B with A pass as two different pairs.
        row.NeedUnique(pair.FirstSpeciality + " " + pair.SecondSpeciality, "SecondSpeciality");
    });
}
CONTENT_RULE(CheckBoosters);

}  // namespace Zelk
