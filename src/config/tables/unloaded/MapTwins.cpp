/*
 * Gives the map, place and theme records of the protobuf form their field numbers. The small
 * records are nested in the rows, and each row is written inside Row under its table number. Rows
 * too live in PBConfig, unlike those of Shop.cpp, so a struct of the same name in Zelk is a
 * separate type with its own description. Numbers must not be carried over from such a struct,
 * even where the fields look alike.
 */
#include "config/tables/unloaded/MapTwins.h"

namespace Zelk::PBConfig {

DESCRIBE(Fragment, FIELD(1, Uid), FIELD(2, Size));
DESCRIBE(Point3, FIELD(1, X), FIELD(2, Y), FIELD(3, Z));
DESCRIBE(LocationsPanelSettings, FIELD(1, Thumbnail), FIELD(2, LockedThumbnail), FIELD(3, FillerOverride),
         FIELD(4, M3));
// Two sizes lie far apart, FragmentSize at 3 and LastFragmentSize at 20. The list follows the
// numbers, not the order in which fields would be read together.
DESCRIBE(LocationConfig, BASE(Row, 119), FIELD(1, Uid), FIELD(2, Fragments), FIELD(3, FragmentSize),
         FIELD(4, CityListImageName), FIELD(5, CityListLockedImage), FIELD(6, POIImageName), FIELD(7, LocationName),
         FIELD(8, MarkerPoint), FIELD(9, POIUid), FIELD(10, CityOrder), FIELD(11, FlagImage), FIELD(12, AvailableSkins),
         FIELD(13, IconName), FIELD(14, LocationText), FIELD(15, IsComingSoon), FIELD(16, TransitionPrefab),
         FIELD(17, BGMusicId), FIELD(18, AssetPrefix), FIELD(19, NumberOfFragments), FIELD(20, LastFragmentSize),
         FIELD(21, LocationsPanelSettings), FIELD(22, CompletionReward));
DESCRIBE(LockItemConfig, BASE(Row, 112), FIELD(1, Uid), FIELD(2, ItemType), FIELD(3, ConditionType), FIELD(4, Args));
DESCRIBE(MapPlaceableConfig, BASE(Row, 174), FIELD(1, Uid), FIELD(2, Thumbnail), FIELD(3, LocationUid),
         FIELD(4, LevelUid), FIELD(5, BlueprintUid), FIELD(6, Position), FIELD(7, Size), FIELD(8, Price),
         FIELD(9, ConstructionTime), FIELD(10, InstantFinishPrice), FIELD(11, QuestUid),
         FIELD(12, BlueprintObjectiveUid), FIELD(13, UnlockAtLevelUid), FIELD(14, PopupThumbnail),
         FIELD(15, ProgressBarOffset), FIELD(16, Fake), FIELD(17, LevelProgressionRequirements), FIELD(18, Reward));
// Row is the int member here, not the base class, and this record has no base.
DESCRIBE(POITableCell, FIELD(1, ContentUid), FIELD(2, Row), FIELD(3, Column));
DESCRIBE(POITable, FIELD(1, Cells));
DESCRIBE(POIEntityConfig, BASE(Row, 124), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Category), FIELD(4, Type),
         FIELD(5, Text), FIELD(6, Icon), FIELD(7, MapIcon), FIELD(8, Table), FIELD(9, RelatedBuildingUid),
         FIELD(10, SubName), FIELD(11, SortOrder), FIELD(12, POILocationUid), FIELD(13, Thumbnail));
DESCRIBE(POILocationConfig, BASE(Row, 125), FIELD(1, Uid), FIELD(2, Name), FIELD(3, Entities), FIELD(4, Country),
         FIELD(5, TextUid), FIELD(6, CountryName));
// The base is written with its namespace because this struct has a member called Row, which hides
// the class of that name in the scope of the struct.
DESCRIBE(POIContentConfig, BASE(PBConfig::Row, 133), FIELD(1, Uid), FIELD(2, AspectRatio), FIELD(3, ImageUrl),
         FIELD(4, VideoUrl), FIELD(5, TextUrl), FIELD(6, Category), FIELD(7, SocialUrl), FIELD(8, SocialUrlName),
         FIELD(9, TitleText), FIELD(10, SubTitleText), FIELD(11, PreviewText), FIELD(12, AuthorAvatarUrl),
         FIELD(13, POIEntityUid), FIELD(14, Row), FIELD(15, Column));
DESCRIBE(POITextConfig, BASE(Row, 134), FIELD(1, Uid), FIELD(2, Citation), FIELD(3, Author));
// Number 3 has no member, so MapPrefab stays at 4. Moving it down would make a reader take
// whatever stands under 3 for the prefab.
DESCRIBE(POICategoryConfig, BASE(Row, 136), FIELD(1, Uid), FIELD(2, Name), FIELD(4, MapPrefab),
         FIELD(5, MapPrefabContent));
DESCRIBE(ThemeConfig, BASE(Row, 211), FIELD(1, Uid), FIELD(2, SchedulingType), FIELD(3, AbsoluteStartTime),
         FIELD(4, DurationInDays), FIELD(5, WeekdaysSchedule), FIELD(6, RelativeSortIndex),
         FIELD(7, DownloadWindowInDays));
DESCRIBE(ThemeMetaConfig, BASE(Row, 212), FIELD(1, Uid), FIELD(2, RelativeTimelineStart), FIELD(3, UtcHourToStart),
         FIELD(4, UtcMinuteToStart));

}  // namespace Zelk::PBConfig
