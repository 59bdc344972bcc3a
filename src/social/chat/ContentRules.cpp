#include "config/rules/TablesCheck.h"
#include "config/tables/Social.h"

namespace Zelk {

static void CheckIceBreakers(TablesCheck& check) {
    check.Refers<IceBreakerConfig>({{"FixedReward", Named::Reward}});
    check.Each<IceBreakerConfig>([](const IceBreakerConfig& question, RowCheck& row) {
        row.NeedSet({"Date", "Question"});
        row.NeedUnique(question.Date, "Date");
    });
}
CONTENT_RULE(CheckIceBreakers);

}  // namespace Zelk
