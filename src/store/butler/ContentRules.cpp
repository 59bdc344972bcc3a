#include "config/rules/TablesCheck.h"
#include "config/tables/Social.h"

namespace Zelk {

static void CheckButlerGifts(TablesCheck& check) {
    const size_t tiers = check.Tables().Get<ButlerGiftConfig>().size();
    check.Each<ButlerGiftConfig>([&](const ButlerGiftConfig& tier, RowCheck& row) {
        bool isNumbered = false;
        for (size_t number = 1; number <= tiers; number++) isNumbered |= tier.Uid == std::to_string(number);
        row.Need(isNumbered, "", "the tiers are called 1, 2, 3 and so on");
        row.NeedSet({"Gifts"});
    });
}
CONTENT_RULE(CheckButlerGifts);

}  // namespace Zelk
