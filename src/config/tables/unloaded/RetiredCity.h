/*
 * Holds the retired decorations, roads, visits and trading cards as value types that build on
 * City.h and RewardResource.h. Rows keep their nested rewards, points and animations by value, so
 * no record points to another and none has to outlive another.
 */
#pragma once

#include "config/tables/City.h"
#include "config/tables/RewardResource.h"

// What the city once had; see Retired.h.
namespace Zelk::PBConfig {

struct PatchDecorationConfig : DecorationConfigBase {
    DESCRIBED;
    base::Text Prefab;
};

struct MiscObjectDecorationConfig : DecorationConfigBase {
    DESCRIBED;
    base::Text Prefab;
};

// It travels as it is, not inside a Row.
struct RoadConfig {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    int Type = 0;
    std::vector<int> Footprint;
    // Empty means that no position was stored, which a plain Point could not tell from a default
    // one.
    std::optional<PBConfig::Point> Position;
    base::Text Description;
    base::Text Thumbnail;
    base::Text Brush;
};

struct MoonAccessConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text FirstCrewMemberIapId;
    base::Text SecondCrewMemberIapId;
    int RemindInDays = 0;
};

struct VisitReward {
    DESCRIBED;
    base::Text Currency;
    int Amount = 0;
};

struct VisitCollectConfig : Row {
    DESCRIBED;
    base::Text Uid;
    int MaxCollectPerFriend = 0;
    int FullCollectCooldown = 0;
    int MaxVisitCountPerDay = 0;
    int EarlyRewardLimitPerDay = 0;
    // Both lists may be empty or name one currency twice, so a total has to add up the entries: 5
    // and 10 of the same Currency make 15.
    std::vector<PBConfig::VisitReward> EarlyReward;
    std::vector<PBConfig::VisitReward> LateReward;
};

struct LevelReward {
    DESCRIBED;
    float Regular = 0;
    float Worker = 0;
    std::vector<PBConfig::RewardResource> Resources;
};

struct TradingCardConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text LocationUid;
    base::Text LevelUid;
    std::optional<PBConfig::Point> Position;
    std::optional<PBConfig::Point> Size;
    std::optional<PBConfig::Price> Price;
    // Holds LevelReward entries, not the Reward type that TradingCardReward extends; inside this
    // struct the plain name Reward means this member.
    std::vector<PBConfig::LevelReward> Reward;
    base::Text Prefab;
    base::Text AnimationPrefab;
    std::optional<PBConfig::AnimationData> CloseAnimation;
    std::optional<PBConfig::AnimationData> OpenAnimation;
    std::optional<PBConfig::AnimationData> AcceptedAnimation;
    base::Text Icon;
    base::Text Name;
    base::Text HelpingHandsUid;
    base::Text RelatedLevel;
    bool HorizontalFlip = false;
    base::Text GreetingsLine;
    base::Text TradingLine;
    base::Text POILine;
    bool HorizontalFlipVIP = false;
};

// It has no number among the buildings, so what it inherits does not travel.
struct FeaturedConfig : BuildingConfig {
    DESCRIBED;
};

}  // namespace Zelk::PBConfig
