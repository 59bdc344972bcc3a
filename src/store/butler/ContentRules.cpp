/*
 * Checks the gift table for what the streak code relies on: tiers numbered without a gap, gifts in
 * each, and no more of them than the globe can hold.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Social.h"

namespace Zelk {

static void CheckButlerGifts(TablesCheck& check) {
    const size_t tiers = check.Tables().Get<ButlerGiftConfig>().size();
    check.Each<ButlerGiftConfig>([&](const ButlerGiftConfig& tier, RowCheck& row) {
        bool isNumbered = false;
        // With three rows the uids 1, 2 and 3 pass, while 5 or 01 fails.
        for (size_t number = 1; number <= tiers; number++) isNumbered |= tier.Uid == std::to_string(number);
        row.Need(isNumbered, "", "the tiers are called 1, 2, 3 and so on");
        row.NeedSet({"Gifts"});
        row.Need(tier.Gifts.size() <= 5, "Gifts", "the globe has room for five");
        for (const auto& [gift, amount] : tier.Gifts)
            row.Need(gift.ends_with("_butler"), "Gifts", "their names end in _butler, so that none is spent");
    });
}
CONTENT_RULE(CheckButlerGifts);

}  // namespace Zelk
