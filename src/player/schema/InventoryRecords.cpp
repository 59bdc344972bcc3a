/*
 * Numbers the members of the records for owned items, purchases, statistics, ads and offers.
 */
#include "player/schema/InventoryRecords.h"

namespace Zelk::PBGame {

// All three maps here have Pairs, while those of PBBasketData and PBPromotionData go without it.
// The type of a map therefore does not tell whether its field has the mark.
DESCRIBE(PBInventory, FIELD(1, Boosters).Pairs(), FIELD(2, EquippedAutoBoosters), FIELD(3, PlayerItems).Pairs(),
         FIELD(4, InfiniteBoostersTimeStamps).Pairs());

DESCRIBE(PBIAPRecord, FIELD(1, Uid), FIELD(2, PriceUSD), FIELD(3, Timestamp));

// Each number is tied to a member by name, so members can change places in the struct without a
// change here, but a renamed one must be renamed here too.
DESCRIBE(PBStats, FIELD(1, SessionsNumber), FIELD(2, GlobalLossStreak), FIELD(3, AdsWatched),
         FIELD(4, CurrentWinStreak), FIELD(5, LongestWinStreak), FIELD(6, ButlerStreak), FIELD(7, ButlerWinStreak),
         FIELD(8, ButlerLongestWinStreak), FIELD(9, FirstTryWinsCount), FIELD(10, TotalHelpsMadeCount),
         FIELD(11, TotalHelpsReceivedCount), FIELD(12, LeaguesWon));

DESCRIBE(PBPlayerAdData, FIELD(1, NumWatched), FIELD(2, CooldownEndTime));

DESCRIBE(PBTipJarData, FIELD(1, LastSelectedTipJar), FIELD(2, LastSelectedTipJarTimestamp));

DESCRIBE(PBBasketData, FIELD(1, LastPurchaseTimestamp), FIELD(2, LastClaimTimestamp));

DESCRIBE(PBPromotionData, FIELD(1, ActivePromotionUid), FIELD(2, ActivePromotionEndTime),
         FIELD(3, PromotionsDisplayCount), FIELD(4, PromotionsLastShownSessionNumber),
         FIELD(5, PromotionsActivationTime), FIELD(6, RewardedPromotions), FIELD(7, PromotionRewardingsNumber),
         FIELD(8, InteractedPromotions));

DESCRIBE(PBPromotionActivationData, FIELD(1, PromotionEndTime));

DESCRIBE(PBAnnouncementShow, FIELD(1, ShowsNumber), FIELD(2, LastShowTimeStamp));

}  // namespace Zelk::PBGame
