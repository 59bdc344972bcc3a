/*
 * Holds store items, gacha prizes, ads, promotions and names as rows that own their nested records
 * by value. Types for prices and promotion settings come in through the included headers.
 * Identifiers, conditions and dates are kept as text, so nothing here checks that they parse or
 * refer to something that exists.
 */
#pragma once

#include "config/tables/Shop.h"
#include "config/tables/unloaded/Twins.h"

// The protobuf form of the tables of the store, of promotions and of names; see Twins.h.
namespace Zelk::PBConfig {

struct CurrencyPair {
    DESCRIBED;
    base::Text Uid;
    int64_t Count = 0;
};

// A vector of pairs keeps the order in which the rewards are listed and lets the same Uid occur
// twice, which a map keyed by Uid would not.
struct IAPReward_Ordered {
    DESCRIBED;
    std::vector<PBConfig::CurrencyPair> Reward;
    base::Text Expression;
};

struct IAPStoreMarketItemConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text Description;
    int ProductType = 0;
    base::Text Icon;
    int Amount = 0;
    bool Enabled = false;
    int Order = 0;
    base::Text AppleId;
    base::Text GoogleId;
    base::Text AmazonId;
    base::Text WindowsId;
    // A double cannot hold a price such as 4.99 exactly, so compare in rounded cents: 4.99 * 100
    // rounds to 499.
    double PriceUSD = 0;
    base::Text DiscountOfId;
    base::Text SaleBadgeText;
    base::Text Category;
    std::optional<PBConfig::IAPReward> Reward;
    bool Visible = false;
    base::Text DealBadgeText;
    int Type = 0;
    base::Text IconPrefab;
    base::Text DescriptionSecond;
    base::Text DescriptionThird;
    std::optional<PBConfig::IAPReward_Ordered> Reward_Ordered;
    base::Text SocialSharedReward;
};

struct VIPProductsMetaConfg : Row {
    DESCRIBED;
    base::Text Uid;
    int VIPCoinsPerCity = 0;
    base::Text FallbackSupportEmail;
    base::Text DevAppToken;  // both are secrets: empty in the content, and never logged
    base::Text ProdAppToken;
    bool EnableHud = false;
    int VIPCoinsPerWonder = 0;
};

struct PrizeProb {
    DESCRIBED;
    std::vector<int> Range;
    int Weight = 0;
    int WinWeight = 0;
};

struct GachaSlotPrizesConfig {
    DESCRIBED;
    std::vector<PBConfig::PrizeProb> Regular;
    std::vector<PBConfig::PrizeProb> Premium;
    // An id with an empty list differs from an id that is not in the map, so test for both before
    // taking an element.
    base::OrderedMap<std::string, std::vector<int>> Booster;
    std::vector<int> Life;
    std::vector<int> Moves;
    std::vector<int> NoPrize;
    base::OrderedMap<std::string, std::vector<int>> Other;
};

struct GachaPrizeConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int PlayerLevel = 0;
    std::vector<PBConfig::GachaSlotPrizesConfig> Slots;
    base::Text Predicate;
};

struct GachaConfig : Row {
    DESCRIBED;
    base::Text Uid;
    std::vector<PBConfig::GachaPrizeConfig> PrizesConfig;
    int FreeRollTimer = 0;
    std::optional<PBConfig::Price> SpinPrice;
};

struct AdsConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int NumAdsToWatch = 0;
    int CooldownTime = 0;
    int MaxFailedAttempts = 0;
    int FailCooldownTime = 0;
    int BuildingSavedPercent = 0;
    int BuildingMinSavedTime = 0;
    base::Text IconSuccess;
    base::Text IconFailure;
    int BuildingMinTotalDuration = 0;
};

struct UnifiedPromotionConfig : Row {
    DESCRIBED;
    base::Text Uid;
    float Duration = 0;
    base::Text StartDate;
    base::Text EndDate;
    // This member and the optional ones below share their names with their types. The PBConfig::
    // prefix reaches the type, which the member's name hides inside the struct. Test an optional
    // before use, as dereferencing an empty one is undefined.
    std::optional<PBConfig::CategoryParams> CategoryParams;
    base::Text StartCondition;
    base::Text EndCondition;
    base::Text AutoshowCondition;
    std::vector<PBConfig::ActionTuple> ActionsSequence;
    std::optional<PBConfig::HudSettings> HudSettings;
    std::optional<PBConfig::GenericPromoSettings> GenericPromoSettings;
    base::Text Reward;
    std::optional<PBConfig::RewardSettings> RewardSettings;
};

struct DefaultNamesConfig : Row {
    DESCRIBED;
    base::Text Uid;
    std::vector<std::string> FirstWord;
    std::vector<std::string> SecondWord;
};

}  // namespace Zelk::PBConfig
