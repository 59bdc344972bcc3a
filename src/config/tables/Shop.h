/*
 * Holds shop, gift and prize data as plain structs without logic. Table rows derive from
 * PBConfig::Row, and the smaller records in PBConfig are nested in them by value, so a row owns
 * all that it holds. Numbers start at 0, flags at false, and strings and lists empty, so a missing
 * field looks the same as one sent with that value; only std::optional keeps the two apart. The
 * member lists in Shop.cpp have to follow every change made to the members here.
 */
#pragma once

#include "config/tables/Records.h"

#include <optional>
#include <string>
#include <vector>

// What is sold, given and won.
namespace Zelk::PBConfig {

struct IAPStoreItemConfig {
    DESCRIBED;
    int Type = 0;
    std::string ItemUid;
    std::string Prefab;
    std::string Predicate;
    std::string BadgePrefab;
};

// Amounts are 64-bit here but int in WeightPropReward and GiftReward. 3,000,000,000 fits in this
// record and would overflow a 32-bit int when copied to one of those.
struct IAPReward {
    DESCRIBED;
    base::OrderedMap<std::string, int64_t> Currencies;
    base::OrderedMap<std::string, int64_t> Resources;
    base::OrderedMap<std::string, int64_t> Boosters;
    std::string Expression;
};

struct IAPStoreVirtualItemPackDescription {
    DESCRIBED;
    int Amount = 0;
    // The type is written with its namespace because the member takes the name Price inside this
    // struct. No price at all differs from a Price whose Currencies are empty.
    std::optional<PBConfig::Price> Price;
};

struct WeightPropReward {
    DESCRIBED;
    // Weights are not normalised here. Drawn in proportion, weights of 1 and 3 give chances of 25%
    // and 75%, and a list whose weights are all 0 gives no shares at all.
    float Weight = 0;
    base::OrderedMap<std::string, int> Reward;
};

struct ProductOptions {
    DESCRIBED;
    std::string Name;
    std::vector<std::string> Options;
};

struct EndlessTreasureConfigItem {
    DESCRIBED;
    std::string Uid;
    int SortOrder = 0;
    // Plain text, unlike the nested Reward of IAPStoreVirtualItemConfig.
    std::string Reward;
    std::string StoreItemUid;
    std::string Visual;
    int Discount = 0;
};

struct GiftReward {
    DESCRIBED;
    std::string Currency;
    int Amount = 0;
};

struct Quantity {
    DESCRIBED;
    // IntRange does not enforce that Min is at most Max, so code that draws from it has to be
    // ready for either order.
    std::optional<PBConfig::IntRange> Range;
    float Weight = 0;
};

// The virtual destructor of Reward lets one of these be deleted through a pointer to the base.
// Copying one into a Reward by value would cut off Quantity.
struct MysteryBoxReward : PBConfig::Reward {
    DESCRIBED;
    std::optional<PBConfig::Quantity> Quantity;
};

struct MysteryBoxMapReward {
    DESCRIBED;
    std::string MysteryBoxUid;
    float Weight = 0;
};

}  // namespace Zelk::PBConfig

namespace Zelk {

struct IAPCategoryConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Title;
    std::string Thumbnail;
    int Order = 0;
    // False unless the row says otherwise, so a row that leaves it out does not count as visible.
    bool Visible = false;
    std::string PromotionUid;
};

struct IAPPromotionConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string Description;
    std::string Prefab;
    std::string Expression;
};

struct IAPStoreCategoryConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Title;
    std::string TabName;
    // Kept in the order of the data; nothing here sorts the items.
    std::vector<PBConfig::IAPStoreItemConfig> Items;
    int Order = 0;
    std::string Icon;
    bool Visible = false;
    std::string PromotionUid;
    std::string Predicate;
    // 0 when the row does not set it, so a layout must check it before dividing by it.
    int NumColumns = 0;
};

struct IAPStoreVirtualItemConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string Description;
    std::string Icon;
    std::optional<PBConfig::Price> Price;
    // Price and Reward can each be missing without the other, so both need a check before they are
    // read.
    std::optional<PBConfig::IAPReward> Reward;
};

struct IAPStoreVirtualItemPackConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int Type = 0;
    std::string ItemUid;
    std::string Name;
    std::string Icon;
    std::string Description;
    std::vector<PBConfig::IAPStoreVirtualItemPackDescription> Packs;
};

struct IAPBasketConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int DaysDuration = 0;
    std::string MarketItemUid;
    std::string Reward;
    std::string RandomizedReward;
    int Order = 0;
    std::string Thumbnail;
    std::string Title;
    std::string Subtitle;
    std::string Extra;
    std::string SkinName;
    std::string NotificationDescription;
    std::string NotificationTitle;
};

struct OfferConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Category;
    std::string Thumbnail;
    int Order = 0;
    std::optional<PBConfig::Price> Price;
    int Amount = 0;
    bool IsCurrency = false;
    std::string ExtraReward;
    // Key and value are both int, so mixing them up would still compile.
    base::OrderedMap<int, int> EscalatingMoves;
};

struct PackModalVisualOverrideConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string HeaderLeftImageURL;
    std::string HeaderLeftLocalImage;
    // The length is not fixed, and the list is empty when the row gives no anchors, so check the
    // size before indexing. The same holds for the right image.
    std::vector<float> HeaderLeftImageAnchors;
    std::string HeaderRightImageURL;
    std::string HeaderRightLocalImage;
    std::vector<float> HeaderRightImageAnchors;
    // Colours stay as text here and are not parsed on reading, so a malformed one comes to light
    // only where it is used.
    std::string BaseColor;
    std::string RewardBGColor;
    std::string HeaderGradientStart;
    std::string HeaderGradientEnd;
    std::string RewardItemsColor;
    std::string CharacterSpeechbubble;
    std::string ContentIcon;
    std::string ContentIconPrefab;
    std::string RewardBGGradientStart;
    std::string RewardBGGradientEnd;
};

struct TipJarConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // A float, so part of an hour can be given: 1.5 is 90 minutes. IAPBasketConfig counts whole
    // days in an int instead.
    float HoursDuration = 0;
    std::string Title;
    std::string ExtraRewardTitle;
    std::string Thumbnail;
    std::string MainRewardCurrency;
    // A vector does not promise two entries as IntRange does, and it is empty when the row gives
    // none.
    std::vector<int> MainRewardRange;
    float AdditionalRewardChance = 0;
    std::string AdditionalRewardIcons;
    std::vector<PBConfig::WeightPropReward> AdditionalRewards;
    int Order = 0;
    std::string LockLevelUid;
};

struct VIPProductsConfg : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int Order = 0;
    std::string Title;
    std::string ShortDescription;
    std::string LongDescription;
    std::string MonetizrTag;
    std::string Thumbnail;
    // A bare number, not a PBConfig::Price, so the row itself names no currency for it.
    int Price = 0;
    bool ComingSoon = false;
    bool RealPurchaseAllowed = false;
    // A list that was left out looks the same as an empty one, so the reader has to settle what no
    // countries means.
    std::vector<std::string> AllowedCountries;
    std::vector<PBConfig::ProductOptions> ProductOptions;
};

struct EndlessTreasureConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // SortOrder in the items does not arrange this vector; code that wants that order has to sort
    // it.
    std::vector<PBConfig::EndlessTreasureConfigItem> TreasuresList;
};

struct ResourcesConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string Icon;
    int SortOrder = 0;
    int Type = 0;
    bool Visible = false;
};

struct ResourceExchangeConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // A rate below one needs the float: 0.5 would become 0 in this int.
    int ByPremium = 0;
    float ByPremiumFloat = 0;
};

struct GiftsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int MaxAmountsCooldown = 0;
    int MaxAskAmount = 0;
    int MaxSendAmount = 0;
    int MaxReceiveAmount = 0;
    int CooldownSendGift = 0;
    int CooldownAskGift = 0;
    base::OrderedMap<std::string, int64_t> SendGiftClickReward;
    base::OrderedMap<std::string, int64_t> AskGiftClickReward;
    int POILikesCountForGift = 0;
    int POISharesCountForGift = 0;
    base::OrderedMap<std::string, int64_t> POILikesReward;
    base::OrderedMap<std::string, int64_t> POISharesReward;
    int POIRewardCooldownSeconds = 0;
    // A number here, whereas the Predicate of IAPStoreCategoryConfig is text.
    int GiftsWithFriendsAutoDisplayPredicate = 0;
    bool GiftsWithFriendsIgnoreLastSocialUsage = false;
};

struct GiftPacksConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // A list, not a map, so the same currency may come twice, and a reader has to expect both
    // entries.
    std::vector<PBConfig::GiftReward> Reward;
    std::string TakeMeUid;
    std::string StringParam;
    // The values are strings, so a number or a flag among them has to be parsed by whoever uses
    // it.
    base::OrderedMap<std::string, std::string> ObjectParams;
    float Weight = 0;
};

struct FurryPalsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int OpeningDayNumber = 0;
    std::string LocalizedNameKey;
    int Index = 0;
};

struct FurryPalsMetaConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string StartAfterLevelUid;
    bool DebugMode = false;
    // Independent of DebugMode: the flag can be true while this is still 0, so a division by it
    // needs a check of its own.
    int DebugDayInSeconds = 0;
};

struct MysteryBoxConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::vector<PBConfig::MysteryBoxReward> Rewards;
    std::string LockedThumbnail;
    std::string Prefab;
    std::string AnimationPrefab;
    std::optional<PBConfig::AnimationData> ClosedAnimation;
    std::optional<PBConfig::AnimationData> OpeningAnimation;
    std::optional<PBConfig::AnimationData> OpenedAnimation;
};

struct MysteryBoxMapConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string LocationUid;
    // Without a position the optional is empty, which is not the same as a Point at 0, 0.
    std::optional<PBConfig::Point> Position;
    std::optional<PBConfig::Point> Size;
    std::vector<PBConfig::MysteryBoxMapReward> Rewards;
};

struct QuestCategoryConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string Thumbnail;
    int Priority = 0;
};

}  // namespace Zelk
