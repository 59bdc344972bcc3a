/*
 * Holds the data of buildings, expansions, districts and other city features as plain records. The
 * smaller parts stand in PBConfig, and the rows hold them in lists and optionals. Links such as
 * DistrictUid are plain texts that the types tie to no row, so only a content rule can tell
 * whether the target exists. DESCRIBED in a struct goes with its DESCRIBE in City.cpp: a new
 * member must be added there too, or walks by description pass it over.
 */
#pragma once

#include "config/tables/Records.h"

#include <optional>
#include <string>
#include <vector>

// Buildings, districts and what moves about between them.
namespace Zelk::PBConfig {

struct PlaceableLevelConfig {
    DESCRIBED;
    std::string Prefab;
    // The member has the same name as its type, so the type is written with PBConfig:: in front.
    // An absent price also differs from one that is there but empty.
    std::optional<PBConfig::Price> Price;
    float ConstructionTime = 0;
    std::optional<PBConfig::Price> InstantFinishPrice;
};

struct BuildingAnimationsConfig {
    DESCRIBED;
    std::string AnimationsPrefab;
    std::vector<std::string> AnimationsClip;
    std::vector<std::string> HiddenParts;
};

struct CollectConfig {
    DESCRIBED;
    int Amount = 0;
    float Time = 0;
};

struct PBFixedBuilding {
    DESCRIBED;
    std::string Uid;
    // Empty when no position is given, which differs from a point at zero.
    std::optional<PBConfig::Point> Position;
};

struct MaskData {
    DESCRIBED;
    std::string FragmentUid;
    float X = 0;
    float Y = 0;
    float Z = 0;
    float W = 0;
    int TextureIndex = 0;
    // The type does not fix the length of Offset or Scale, so look at the size before reading an
    // element.
    std::vector<float> Offset;
    std::vector<float> Scale;
};

struct PassportGameEventConfig {
    DESCRIBED;
    std::string GameEventUid;
    std::string FallbackDisplayName;
    int PositionIndex = 0;
    bool IsActive = false;
    // Walks visit the keys of this map but not its numbers, so NeedNotNegative or NeedPositive on
    // this path judges no amount.
    base::OrderedMap<std::string, int> FullProgressReward;
    base::OrderedMap<std::string, int> MilestoneCompletion;
    std::string HandwritingSubtitleLocKey;
    std::string HandwritingAuthorLocKey;
};

struct CityStealRange {
    DESCRIBED;
    std::string City;
    int Min = 0;
    int Max = 0;
};

struct DecorationConfigBase : Row {
    DESCRIBED;
    // Virtual, so that a derived row can be deleted through a pointer to this type.
    virtual ~DecorationConfigBase() = default;
    std::string Uid;
    std::string LocationUid;
    std::optional<PBConfig::Point> Position;
    std::optional<PBConfig::Point> Size;
    std::optional<PBConfig::Point> VisualBoxSize;
    std::string EditorItemName;

protected:
    // Protected, so that only a derived type can construct it afresh.
    DecorationConfigBase() = default;
};

}  // namespace Zelk::PBConfig

namespace Zelk {

// Unlike DecorationConfigBase, this parent can be created by itself. Its virtual destructor lets
// the derived building types be deleted through a pointer to it.
struct BuildingConfig : PBConfig::Row {
    DESCRIBED;
    virtual ~BuildingConfig() = default;
    std::string Uid;
    std::string Name;
    int Type = 0;
    // A rule names a field of all levels at once, as in "Levels.Price"; a finding then tells which
    // one, as in "Levels[0].Price".
    std::vector<PBConfig::PlaceableLevelConfig> Levels;
    std::vector<int> Footprint;
    std::optional<PBConfig::Point> Position;
    std::vector<PBConfig::BuildingAnimationsConfig> Animations;
    std::string Description;
    std::string Thumbnail;
    int IdleAnimationTime = 0;
    // An int, as is IsUnique, so NeedPositive and NeedNotNegative can judge it; a bool is no
    // number to them.
    int IsTall = 0;
    std::string FinalImage;
    int BuildingHeight = 0;
    int SortOrder = 0;
    std::string LocationUid;
    int IsUnique = 0;
};

// Adds no data, but being a type of its own matters: typeid decides which table a check walks or a
// RowOf refers to.
struct HouseConfig : BuildingConfig {
    DESCRIBED;
};

struct ShopConfig : BuildingConfig {
    DESCRIBED;
};

struct CommunityConfig : BuildingConfig {
    DESCRIBED;
};

struct PrebuildingConfig : BuildingConfig {
    DESCRIBED;
};

struct DecorationConfig : BuildingConfig {
    DESCRIBED;
};

struct LandmarkConfig : BuildingConfig {
    DESCRIBED;
    std::string CollectType;
    std::string FlagImage;
    std::vector<PBConfig::CollectConfig> Collect;
    std::string CollectImage;
};

// Repeats the members of LandmarkConfig in another order. The two have no common parent for them,
// so code that handles Collect through a BuildingConfig must tell the types apart.
struct WonderConfig : BuildingConfig {
    DESCRIBED;
    std::string CollectType;
    std::vector<PBConfig::CollectConfig> Collect;
    std::string FlagImage;
    std::string CollectImage;
};

struct BuildingsShopCategoryConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string ParentUid;
    std::string Name;
    std::string FilterPredicate;
    // Given to Refers as "Buildings", each text in the list is checked by itself; an empty text is
    // skipped.
    std::vector<std::string> Buildings;
    int SortOrder = 0;
    std::string Thumbnail;
    std::vector<std::string> Locations;
    bool BigItems = false;
    bool Special = false;
    bool Default = false;
};

// Takes its uid, location and sizes from DecorationConfigBase and is no BuildingConfig, unlike
// DecorationConfig.
struct AnimatedDecorationConfig : PBConfig::DecorationConfigBase {
    DESCRIBED;
    std::string Prefab;
    std::optional<PBConfig::AnimationData> AnimationData;
    bool Flipped = false;
    std::string RelatedPlaceable;
};

struct CitySpawnDecorationConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    float StepForUnit = 0;
    float SpawnCountRange = 0;
    float Frequency = 0;
    float FrequencyRange = 0;
    float Speed = 0;
    std::string ClosedBehavior;
    std::string UnclosedBehavior;
};

struct ExpansionConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // A list of numbers and not a PBConfig::Point, so the type does not promise two coordinates:
    // look at the size first.
    std::vector<int> FocusPoint;
    std::vector<int> Areas;
    std::string Name;
    std::optional<PBConfig::Price> Price;
    float ConstructionTime = 0;
    // Absent or filled independently of Price, so test each before reading it.
    std::optional<PBConfig::Price> FastFinishPrice;
    std::string Description;
    int Order = 0;
    std::string RelatedLocation;
    std::string DistrictUid;
    // Each entry brings a uid together with an optional position of its own.
    std::vector<PBConfig::PBFixedBuilding> RelatedBuildings;
    std::vector<std::string> ConnectedExpansions;
};

struct DistrictConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int Order = 0;
};

struct MapBackgroundMaskConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string FragmentUid;
    std::string MaskUid;
    float X = 0;
    float Y = 0;
    float Z = 0;
    float W = 0;
    std::string PlaceableUid;
    // Same type as MaskData below, but a separate list with a path of its own,
    // "MaskData_corrupted.X" beside "MaskData.X".
    std::vector<PBConfig::MaskData> MaskData_corrupted;
    std::vector<PBConfig::MaskData> MaskData;
};

struct ResourcesLocationConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string Icon;
    std::string LocationUid;
};

// Does not derive from PBConfig::Row, so it cannot be passed where a Row is expected.
struct WorldCityGlobalSettingsConfig {
    DESCRIBED;
    std::string Uid;
    int MaxAnimationsShown = 0;
    float ChanceOfAnimationShown = 0;
};

struct PeopleConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string Name;
    std::string Title;
    std::string Hashtags;
    std::string Bio;
    std::string FunFacts;
    std::string Image;
    std::string Location;
};

struct AnimalsOnMapConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    std::string AnimalUid;
};

struct PassportConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    // Paths reach through the list into its maps: "GameEventsSettings.FullProgressReward" stands
    // for the keys of that map in each entry.
    std::vector<PBConfig::PassportGameEventConfig> GameEventsSettings;
};

struct ArtSelfieConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    bool IsEnabled = false;
    // Only the keys are visited by WalkFields, so ConfigChecker::ContainsString can find a name
    // among them but not among the values.
    base::OrderedMap<std::string, std::string> CategoriesToGalleriesMap;
};

// One of the tables read by their row "default": once it has any rows, CheckEveryTable reports it
// if that one is missing.
struct StealsConfig : PBConfig::Row {
    DESCRIBED;
    std::string Uid;
    int NewStealsLimit = 0;
    int RevengeCandidatesLimit = 0;
    int StealDelayInSeconds = 0;
    int LockAfterAttacks = 0;
    int RandomTargetsToShow = 0;
    float StealCollectionChance = 0;
    float HatSpawnChance = 0;
    bool HatsResetOnLose = false;
    int HatsGoal = 0;
    bool ActivateOnEveryLevelWin = false;
    std::string CurrencyToSteal;
    float MinExchangeRate = 0;
    float MaxExchangeRate = 0;
    bool Enabled = false;
    std::vector<PBConfig::CityStealRange> CityStealRanges;
};

}  // namespace Zelk
