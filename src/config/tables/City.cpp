/*
 * Describes the records of the city, so that code which knows only base::Type can walk them. The
 * names given here become the paths that rules and findings use, such as "Levels.Price", so
 * whoever renames a member must also change the rules that name it. A derived type lists only its
 * own fields and refers to its parent through BASE.
 */
#include "config/tables/City.h"

namespace Zelk::PBConfig {

DESCRIBE(PlaceableLevelConfig, FIELD(1, Prefab), FIELD(2, Price), FIELD(3, ConstructionTime),
         FIELD(4, InstantFinishPrice));
DESCRIBE(BuildingAnimationsConfig, FIELD(1, AnimationsPrefab), FIELD(2, AnimationsClip), FIELD(3, HiddenParts));
DESCRIBE(CollectConfig, FIELD(1, Amount), FIELD(2, Time));
DESCRIBE(PBFixedBuilding, FIELD(1, Uid), FIELD(2, Position));
// The numbers jump from 6 to 9; 7 and 8 belong to no field here.
DESCRIBE(MaskData, FIELD(1, FragmentUid), FIELD(2, X), FIELD(3, Y), FIELD(4, Z), FIELD(5, W), FIELD(6, TextureIndex),
         FIELD(9, Offset), FIELD(10, Scale));
DESCRIBE(PassportGameEventConfig, FIELD(1, GameEventUid), FIELD(2, FallbackDisplayName), FIELD(3, PositionIndex),
         FIELD(4, IsActive), FIELD(5, FullProgressReward), FIELD(6, MilestoneCompletion),
         FIELD(7, HandwritingSubtitleLocKey), FIELD(8, HandwritingAuthorLocKey));
DESCRIBE(CityStealRange, FIELD(1, City), FIELD(2, Min), FIELD(3, Max));
DESCRIBE(DecorationConfigBase, BASE(PBConfig::Row, 129), FIELD(1, Uid), FIELD(2, LocationUid), FIELD(3, Position),
         FIELD(4, Size), FIELD(5, VisualBoxSize), FIELD(6, EditorItemName));

}  // namespace Zelk::PBConfig

namespace Zelk {

// Parent of the seven building types that follow. It has a number under PBConfig::Row, and theirs
// are given under BuildingConfig.
DESCRIBE(BuildingConfig, BASE(PBConfig::Row, 172), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Type), FIELD(4, Levels),
         FIELD(5, Footprint), FIELD(6, Position), FIELD(7, Animations), FIELD(8, Description), FIELD(9, Thumbnail),
         FIELD(10, IdleAnimationTime), FIELD(11, IsTall), FIELD(12, FinalImage), FIELD(13, BuildingHeight),
         FIELD(14, SortOrder), FIELD(15, LocationUid), FIELD(16, IsUnique));
// This type and the next four add no fields; only the type and its number tell them apart.
DESCRIBE(HouseConfig, BASE(BuildingConfig, 104));
DESCRIBE(ShopConfig, BASE(BuildingConfig, 105));
DESCRIBE(CommunityConfig, BASE(BuildingConfig, 106));
DESCRIBE(PrebuildingConfig, BASE(BuildingConfig, 107));
DESCRIBE(DecorationConfig, BASE(BuildingConfig, 101));
// The numbers of own fields start again at 1, although Uid has 1 in BuildingConfig: they are
// counted for each class by itself.
DESCRIBE(LandmarkConfig, BASE(BuildingConfig, 103), FIELD(1, CollectType), FIELD(2, FlagImage), FIELD(3, Collect),
         FIELD(4, CollectImage));
// Has the same four fields as LandmarkConfig under partly different numbers: Collect is 2 here and
// 3 there, FlagImage 4 here and 2 there, and 3 is free. The two lists cannot be exchanged.
DESCRIBE(WonderConfig, BASE(BuildingConfig, 102), FIELD(1, CollectType), FIELD(2, Collect), FIELD(4, FlagImage),
         FIELD(5, CollectImage));
DESCRIBE(BuildingsShopCategoryConfig, BASE(PBConfig::Row, 118), FIELD(1, Uid), FIELD(2, ParentUid), FIELD(3, Name),
         FIELD(4, FilterPredicate), FIELD(5, Buildings), FIELD(6, SortOrder), FIELD(7, Thumbnail), FIELD(8, Locations),
         FIELD(9, BigItems), FIELD(10, Special), FIELD(11, Default));
// DecorationConfig has the number 101 as well, but under another parent. Likewise Prefab shares 6
// with EditorItemName of the parent.
DESCRIBE(AnimatedDecorationConfig, BASE(PBConfig::DecorationConfigBase, 101), FIELD(6, Prefab), FIELD(7, AnimationData),
         FIELD(8, Flipped), FIELD(9, RelatedPlaceable));
DESCRIBE(CitySpawnDecorationConfig, BASE(PBConfig::Row, 143), FIELD(1, Uid), FIELD(2, StepForUnit),
         FIELD(3, SpawnCountRange), FIELD(4, Frequency), FIELD(5, FrequencyRange), FIELD(6, Speed),
         FIELD(7, ClosedBehavior), FIELD(8, UnclosedBehavior));
// Number 10 belongs to no field here; Order has 9 and RelatedLocation 11.
DESCRIBE(ExpansionConfig, BASE(PBConfig::Row, 113), FIELD(1, Uid), FIELD(2, FocusPoint), FIELD(3, Areas),
         FIELD(4, Name), FIELD(5, Price), FIELD(6, ConstructionTime), FIELD(7, FastFinishPrice), FIELD(8, Description),
         FIELD(9, Order), FIELD(11, RelatedLocation), FIELD(12, DistrictUid), FIELD(13, RelatedBuildings),
         FIELD(14, ConnectedExpansions));
// Goes straight from 1 to 6.
DESCRIBE(DistrictConfig, BASE(PBConfig::Row, 139), FIELD(1, Uid), FIELD(6, Order));
// Fields 9 and 10 hold the same type of record, and as both are described, a walk visits both.
DESCRIBE(MapBackgroundMaskConfig, BASE(PBConfig::Row, 180), FIELD(1, Uid), FIELD(2, FragmentUid), FIELD(3, MaskUid),
         FIELD(4, X), FIELD(5, Y), FIELD(6, Z), FIELD(7, W), FIELD(8, PlaceableUid), FIELD(9, MaskData_corrupted),
         FIELD(10, MaskData));
DESCRIBE(ResourcesLocationConfig, BASE(PBConfig::Row, 170), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Icon),
         FIELD(4, LocationUid));
// The only description in this namespace without a BASE, as the struct does not derive from
// PBConfig::Row.
DESCRIBE(WorldCityGlobalSettingsConfig, FIELD(1, Uid), FIELD(2, MaxAnimationsShown), FIELD(3, ChanceOfAnimationShown));
DESCRIBE(PeopleConfig, BASE(PBConfig::Row, 164), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Title), FIELD(4, Hashtags),
         FIELD(5, Bio), FIELD(6, FunFacts), FIELD(7, Image), FIELD(8, Location));
DESCRIBE(AnimalsOnMapConfig, BASE(PBConfig::Row, 184), FIELD(1, Uid), FIELD(2, AnimalUid));
DESCRIBE(PassportConfig, BASE(PBConfig::Row, 197), FIELD(1, Uid), FIELD(2, GameEventsSettings));
DESCRIBE(ArtSelfieConfig, BASE(PBConfig::Row, 202), FIELD(1, Uid), FIELD(2, IsEnabled),
         FIELD(3, CategoriesToGalleriesMap));
// CityStealRanges is a list of records, so a rule reaches into it with paths such as
// "CityStealRanges.City".
DESCRIBE(StealsConfig, BASE(PBConfig::Row, 207), FIELD(1, Uid), FIELD(2, NewStealsLimit),
         FIELD(3, RevengeCandidatesLimit), FIELD(4, StealDelayInSeconds), FIELD(5, LockAfterAttacks),
         FIELD(6, RandomTargetsToShow), FIELD(7, StealCollectionChance), FIELD(8, HatSpawnChance),
         FIELD(9, HatsResetOnLose), FIELD(10, HatsGoal), FIELD(11, ActivateOnEveryLevelWin), FIELD(12, CurrencyToSteal),
         FIELD(13, MinExchangeRate), FIELD(14, MaxExchangeRate), FIELD(15, Enabled), FIELD(16, CityStealRanges));

}  // namespace Zelk
