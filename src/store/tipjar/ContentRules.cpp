/*
 * Checks the tip jar table: that its names refer to texts, sprites, rewards and levels that exist,
 * and that each jar's own values fit together.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Match3.h"
#include "config/tables/Shop.h"

namespace Zelk {

static void CheckTipJars(TablesCheck& check) {
    check.Refers<TipJarConfig>({{"Title", Named::Text},
                                {"ExtraRewardTitle", Named::Text},
                                {"Thumbnail", Named::Sprite},
                                {"MainRewardCurrency", Named::RewardItem},
                                {"AdditionalRewards.Reward", Named::RewardItem},
                                {"LockLevelUid", Named::RowOf<ProgressionLevelConfig>}});
    check.Each<TipJarConfig>([](const TipJarConfig& jar, RowCheck& row) {
        row.NeedSet({"MainRewardCurrency"});
        row.NeedPositive({"HoursDuration"});
        // The size is tested first, so the two indexes stay in range. Equal ends pass, as in 50
        // and 50.
        row.Need(jar.MainRewardRange.size() == 2 && jar.MainRewardRange[0] <= jar.MainRewardRange[1], "MainRewardRange",
                 "needs the lowest and the highest amount");
        for (const auto& extra : jar.AdditionalRewards) {
            // A jar whose main reward is coins may not list coins among its extras.
            row.Need(!extra.Reward.contains(jar.MainRewardCurrency), "AdditionalRewards",
                     "must differ from the main reward");
        }
    });
}
CONTENT_RULE(CheckTipJars);

}  // namespace Zelk
