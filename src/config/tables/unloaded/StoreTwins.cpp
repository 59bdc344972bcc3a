/*
 * Gives the records of the store, prizes, ads, promotions and default names their field numbers.
 * Records without a BASE, such as PrizeProb, are reached through the row that holds them:
 * GachaConfig leads to GachaPrizeConfig, that to GachaSlotPrizesConfig, and that to PrizeProb.
 */
#include "config/tables/unloaded/StoreTwins.h"

namespace Zelk::PBConfig {

DESCRIBE(CurrencyPair, FIELD(1, Uid), FIELD(2, Count));
DESCRIBE(IAPReward_Ordered, FIELD(1, Reward), FIELD(2, Expression));
// Reward at 17 and Reward_Ordered at 24 are separate fields, and an item may carry either, both or
// neither. In protobuf, numbers up to 15 take a one-byte key and those from 16 to 2047 take two.
DESCRIBE(IAPStoreMarketItemConfig, BASE(Row, 100), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Description),
         FIELD(4, ProductType), FIELD(5, Icon), FIELD(6, Amount), FIELD(7, Enabled), FIELD(8, Order), FIELD(9, AppleId),
         FIELD(10, GoogleId), FIELD(11, AmazonId), FIELD(12, WindowsId), FIELD(13, PriceUSD), FIELD(14, DiscountOfId),
         FIELD(15, SaleBadgeText), FIELD(16, Category), FIELD(17, Reward), FIELD(18, Visible), FIELD(19, DealBadgeText),
         FIELD(20, Type), FIELD(21, IconPrefab), FIELD(22, DescriptionSecond), FIELD(23, DescriptionThird),
         FIELD(24, Reward_Ordered), FIELD(25, SocialSharedReward));
DESCRIBE(VIPProductsMetaConfg, BASE(Row, 210), FIELD(1, Uid), FIELD(2, VIPCoinsPerCity), FIELD(3, FallbackSupportEmail),
         FIELD(4, DevAppToken), FIELD(5, ProdAppToken), FIELD(6, EnableHud), FIELD(7, VIPCoinsPerWonder));
DESCRIBE(PrizeProb, FIELD(1, Range), FIELD(2, Weight), FIELD(3, WinWeight));
DESCRIBE(GachaSlotPrizesConfig, FIELD(1, Regular), FIELD(2, Premium), FIELD(3, Booster), FIELD(4, Life),
         FIELD(5, Moves), FIELD(6, NoPrize), FIELD(7, Other));
// Besides its place in a Row at 109, this record is the element type of PrizesConfig in
// GachaConfig. 4 and 5 have no member here.
DESCRIBE(GachaPrizeConfig, BASE(Row, 109), FIELD(1, Uid), FIELD(2, PlayerLevel), FIELD(3, Slots), FIELD(6, Predicate));
DESCRIBE(GachaConfig, BASE(Row, 131), FIELD(1, Uid), FIELD(2, PrizesConfig), FIELD(3, FreeRollTimer),
         FIELD(4, SpinPrice));
DESCRIBE(AdsConfig, BASE(Row, 173), FIELD(1, Uid), FIELD(2, NumAdsToWatch), FIELD(3, CooldownTime),
         FIELD(4, MaxFailedAttempts), FIELD(5, FailCooldownTime), FIELD(6, BuildingSavedPercent),
         FIELD(7, BuildingMinSavedTime), FIELD(8, IconSuccess), FIELD(9, IconFailure),
         FIELD(10, BuildingMinTotalDuration));
// 11 has no member here, so GenericPromoSettings must stay at 12.
DESCRIBE(UnifiedPromotionConfig, BASE(Row, 204), FIELD(1, Uid), FIELD(2, Duration), FIELD(3, StartDate),
         FIELD(4, EndDate), FIELD(5, CategoryParams), FIELD(6, StartCondition), FIELD(7, EndCondition),
         FIELD(8, AutoshowCondition), FIELD(9, ActionsSequence), FIELD(10, HudSettings),
         FIELD(12, GenericPromoSettings), FIELD(13, Reward), FIELD(14, RewardSettings));
DESCRIBE(DefaultNamesConfig, BASE(Row, 214), FIELD(1, Uid), FIELD(2, FirstWord), FIELD(3, SecondWord));

}  // namespace Zelk::PBConfig
