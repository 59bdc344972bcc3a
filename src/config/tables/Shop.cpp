/*
 * Ties the shop, gift and reward records to the field numbers that stored data uses. The first
 * block covers the parts that rows hold, the second the rows themselves. A row is written inside
 * its Row base, under the number given to BASE, and that number tells a reader which table it
 * belongs to. Data already written carries these numbers, so a number has to stay with its field
 * or table, and one that was dropped must not be given to something else. A member added to a
 * struct takes no part in reading or writing until it is listed here.
 */
#include "config/tables/Shop.h"

namespace Zelk::PBConfig {

DESCRIBE(IAPStoreItemConfig, FIELD(1, Type), FIELD(2, ItemUid), FIELD(3, Prefab), FIELD(4, Predicate),
         FIELD(5, BadgePrefab));
DESCRIBE(IAPReward, FIELD(1, Currencies), FIELD(2, Resources), FIELD(3, Boosters), FIELD(4, Expression));
// Price is a nested record with its own numbering, so its Currencies are field 1 inside field 2.
DESCRIBE(IAPStoreVirtualItemPackDescription, FIELD(1, Amount), FIELD(2, Price));
DESCRIBE(WeightPropReward, FIELD(1, Weight), FIELD(2, Reward));
DESCRIBE(ProductOptions, FIELD(1, Name), FIELD(2, Options));
DESCRIBE(EndlessTreasureConfigItem, FIELD(1, Uid), FIELD(2, SortOrder), FIELD(3, Reward), FIELD(4, StoreItemUid),
         FIELD(5, Visual), FIELD(6, Discount));
DESCRIBE(GiftReward, FIELD(1, Currency), FIELD(2, Amount));
DESCRIBE(Quantity, FIELD(1, Range), FIELD(2, Weight));
// Type and Name belong to Reward under 1 and 2, so the field added by this kind continues at 3.
// The 101 is counted among the kinds of Reward, which is why it does not clash with the 101 of
// IAPCategoryConfig, counted under Row.
DESCRIBE(MysteryBoxReward, BASE(PBConfig::Reward, 101), FIELD(3, Quantity));
DESCRIBE(MysteryBoxMapReward, FIELD(1, MysteryBoxUid), FIELD(2, Weight));
}  // namespace Zelk::PBConfig

namespace Zelk {

// A row with only a Uid is a base message whose field 101 holds a message with field 1 set to that
// Uid.
DESCRIBE(IAPCategoryConfig, BASE(PBConfig::Row, 101), FIELD(1, Uid), FIELD(2, Title), FIELD(3, Thumbnail),
         FIELD(4, Order), FIELD(5, Visible), FIELD(6, PromotionUid));
DESCRIBE(IAPPromotionConfig, BASE(PBConfig::Row, 126), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Description),
         FIELD(4, Prefab), FIELD(5, Expression));
DESCRIBE(IAPStoreCategoryConfig, BASE(PBConfig::Row, 127), FIELD(1, Uid), FIELD(2, Title), FIELD(3, TabName),
         FIELD(4, Items), FIELD(5, Order), FIELD(6, Icon), FIELD(7, Visible), FIELD(8, PromotionUid),
         FIELD(9, Predicate), FIELD(10, NumColumns));
DESCRIBE(IAPStoreVirtualItemConfig, BASE(PBConfig::Row, 128), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Description),
         FIELD(4, Icon), FIELD(5, Price), FIELD(6, Reward));
// The row before has 128 and this one 130. A gap in the numbers does not show that 129 is free,
// since tables in other files are numbered under the same Row.
DESCRIBE(IAPStoreVirtualItemPackConfig, BASE(PBConfig::Row, 130), FIELD(1, Uid), FIELD(2, Type), FIELD(3, ItemUid),
         FIELD(4, Name), FIELD(5, Icon), FIELD(6, Description), FIELD(7, Packs));
DESCRIBE(IAPBasketConfig, BASE(PBConfig::Row, 206), FIELD(1, Uid), FIELD(2, DaysDuration), FIELD(3, MarketItemUid),
         FIELD(4, Reward), FIELD(5, RandomizedReward), FIELD(6, Order), FIELD(7, Thumbnail), FIELD(8, Title),
         FIELD(9, Subtitle), FIELD(10, Extra), FIELD(11, SkinName), FIELD(12, NotificationDescription),
         FIELD(13, NotificationTitle));
DESCRIBE(OfferConfig, BASE(PBConfig::Row, 123), FIELD(1, Uid), FIELD(2, Category), FIELD(3, Thumbnail), FIELD(4, Order),
         FIELD(5, Price), FIELD(6, Amount), FIELD(7, IsCurrency), FIELD(8, ExtraReward), FIELD(9, EscalatingMoves));
// Related colours have distant numbers: RewardBGColor is 9, its gradient 16 and 17. Grouping them
// means moving entries in this list, never renumbering them.
DESCRIBE(PackModalVisualOverrideConfig, BASE(PBConfig::Row, 205), FIELD(1, Uid), FIELD(2, HeaderLeftImageURL),
         FIELD(3, HeaderLeftLocalImage), FIELD(4, HeaderLeftImageAnchors), FIELD(5, HeaderRightImageURL),
         FIELD(6, HeaderRightLocalImage), FIELD(7, HeaderRightImageAnchors), FIELD(8, BaseColor),
         FIELD(9, RewardBGColor), FIELD(10, HeaderGradientStart), FIELD(11, HeaderGradientEnd),
         FIELD(12, RewardItemsColor), FIELD(13, CharacterSpeechbubble), FIELD(14, ContentIcon),
         FIELD(15, ContentIconPrefab), FIELD(16, RewardBGGradientStart), FIELD(17, RewardBGGradientEnd));
// MainRewardRange is a repeated number at 7, not a nested IntRange. The two are encoded
// differently, so one cannot replace the other under the same number.
DESCRIBE(TipJarConfig, BASE(PBConfig::Row, 208), FIELD(1, Uid), FIELD(2, HoursDuration), FIELD(3, Title),
         FIELD(4, ExtraRewardTitle), FIELD(5, Thumbnail), FIELD(6, MainRewardCurrency), FIELD(7, MainRewardRange),
         FIELD(8, AdditionalRewardChance), FIELD(9, AdditionalRewardIcons), FIELD(10, AdditionalRewards),
         FIELD(11, Order), FIELD(12, LockLevelUid));
// Files and servers go by the name given to DESCRIBE, as the alias for Row in Records.cpp shows,
// so this name is part of the format letter for letter.
DESCRIBE(VIPProductsConfg, BASE(PBConfig::Row, 209), FIELD(1, Uid), FIELD(2, Order), FIELD(3, Title),
         FIELD(4, ShortDescription), FIELD(5, LongDescription), FIELD(6, MonetizrTag), FIELD(7, Thumbnail),
         FIELD(8, Price), FIELD(9, ComingSoon), FIELD(10, RealPurchaseAllowed), FIELD(11, AllowedCountries),
         FIELD(12, ProductOptions));
// The list keeps number 6 although only Uid stands before it. Closing the gap to 2 would leave
// existing lists unread.
DESCRIBE(EndlessTreasureConfig, BASE(PBConfig::Row, 216), FIELD(1, Uid), FIELD(6, TreasuresList));
DESCRIBE(ResourcesConfig, BASE(PBConfig::Row, 120), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Icon), FIELD(4, SortOrder),
         FIELD(5, Type), FIELD(6, Visible));
// Protobuf encodes an int and a float in different ways, so 2 and 3 cannot be swapped or merged
// into one field.
DESCRIBE(ResourceExchangeConfig, BASE(PBConfig::Row, 150), FIELD(1, Uid), FIELD(2, ByPremium),
         FIELD(3, ByPremiumFloat));
DESCRIBE(GiftsConfig, BASE(PBConfig::Row, 157), FIELD(1, Uid), FIELD(2, MaxAmountsCooldown), FIELD(3, MaxAskAmount),
         FIELD(4, MaxSendAmount), FIELD(5, MaxReceiveAmount), FIELD(6, CooldownSendGift), FIELD(7, CooldownAskGift),
         FIELD(8, SendGiftClickReward), FIELD(9, AskGiftClickReward), FIELD(10, POILikesCountForGift),
         FIELD(11, POISharesCountForGift), FIELD(12, POILikesReward), FIELD(13, POISharesReward),
         FIELD(14, POIRewardCooldownSeconds), FIELD(15, GiftsWithFriendsAutoDisplayPredicate),
         FIELD(16, GiftsWithFriendsIgnoreLastSocialUsage));
DESCRIBE(GiftPacksConfig, BASE(PBConfig::Row, 159), FIELD(1, Uid), FIELD(2, Reward), FIELD(3, TakeMeUid),
         FIELD(4, StringParam), FIELD(5, ObjectParams), FIELD(6, Weight));
DESCRIBE(FurryPalsConfig, BASE(PBConfig::Row, 188), FIELD(1, Uid), FIELD(2, OpeningDayNumber),
         FIELD(3, LocalizedNameKey), FIELD(4, Index));
DESCRIBE(FurryPalsMetaConfig, BASE(PBConfig::Row, 189), FIELD(1, Uid), FIELD(2, StartAfterLevelUid),
         FIELD(3, DebugMode), FIELD(4, DebugDayInSeconds));
DESCRIBE(MysteryBoxConfig, BASE(PBConfig::Row, 114), FIELD(1, Uid), FIELD(2, Rewards), FIELD(3, LockedThumbnail),
         FIELD(4, Prefab), FIELD(5, AnimationPrefab), FIELD(6, ClosedAnimation), FIELD(7, OpeningAnimation),
         FIELD(8, OpenedAnimation));
// Rewards has the same name as the list in MysteryBoxConfig but holds another record,
// MysteryBoxMapReward, whose field 1 is the uid of a box.
DESCRIBE(MysteryBoxMapConfig, BASE(PBConfig::Row, 115), FIELD(1, Uid), FIELD(2, LocationUid), FIELD(3, Position),
         FIELD(4, Size), FIELD(5, Rewards));
DESCRIBE(QuestCategoryConfig, BASE(PBConfig::Row, 111), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Thumbnail),
         FIELD(4, Priority));

}  // namespace Zelk
