#include "config/rules/TablesCheck.h"
#include "config/tables/Boosters.h"
#include "match3/rules/TileVocabulary.h"

namespace Zelk {

static void CheckBoosters(TablesCheck& check) {
    check.Refers<BoosterConfig>({{"EnumName", Named::OneOf<BoosterItem>},
                                 {"Name", Named::Text},
                                 {"Description", Named::Text},
                                 {"Thumbnail", Named::Sprite}});
    check.Each<BoosterConfig>([](const BoosterConfig&, RowCheck& row) { row.NeedSet({"Thumbnail", "EnumName"}); });
    check.Refers<SuperBoostProgressConfig>(
        {{"FirstSpeciality", Named::OneOf<TileSpeciality>}, {"SecondSpeciality", Named::OneOf<TileSpeciality>}});
    check.Each<SuperBoostProgressConfig>([](const SuperBoostProgressConfig& pair, RowCheck& row) {
        row.Need(!pair.FirstSpeciality.empty() && !pair.SecondSpeciality.empty(), "", "needs both specialities");
        row.NeedUnique(pair.FirstSpeciality + " " + pair.SecondSpeciality, "SecondSpeciality");
    });
}
CONTENT_RULE(CheckBoosters);

}  // namespace Zelk
