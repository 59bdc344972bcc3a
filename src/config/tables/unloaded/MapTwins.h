/*
 * Declares plain records for locations, placeables, points of interest and themes, without any
 * logic. Rows derive from Row and hold the smaller records by value, in vectors or optionals.
 * Single strings are base::Text, while strings in lists are std::string, so code that handles both
 * meets two types. MapTwins.cpp names every member again with its number and has to change along
 * with this header.
 */
#pragma once

#include "config/tables/Records.h"

// The protobuf form of the tables of the travel world; see Twins.h. The field numbers differ from the FlatBuffers form.
namespace Zelk::PBConfig {

struct Fragment {
    DESCRIBED;
    base::Text Uid;
    // Left empty when the fragment gives no size, which differs from a size of 0 by 0.
    std::optional<PBConfig::Point> Size;
};

struct Point3 {
    DESCRIBED;
    float X = 0;
    float Y = 0;
    float Z = 0;
};

struct LocationsPanelSettings {
    DESCRIBED;
    base::Text Thumbnail;
    base::Text LockedThumbnail;
    base::Text FillerOverride;
    std::vector<std::string> M3;
};

struct LocationConfig : Row {
    DESCRIBED;
    base::Text Uid;
    std::vector<PBConfig::Fragment> Fragments;
    std::optional<PBConfig::Point> FragmentSize;
    base::Text CityListImageName;
    base::Text CityListLockedImage;
    base::Text POIImageName;
    base::Text LocationName;
    std::optional<PBConfig::Point3> MarkerPoint;
    base::Text POIUid;
    int CityOrder = 0;
    base::Text FlagImage;
    std::vector<std::string> AvailableSkins;
    base::Text IconName;
    base::Text LocationText;
    bool IsComingSoon = false;
    base::Text TransitionPrefab;
    base::Text BGMusicId;
    base::Text AssetPrefix;
    // Read on its own, not counted from Fragments, so the two can disagree and neither is a safe
    // bound for the other.
    int NumberOfFragments = 0;
    std::optional<PBConfig::Point> LastFragmentSize;
    // The namespace is needed because the member has the same name as its type.
    std::optional<PBConfig::LocationsPanelSettings> LocationsPanelSettings;
    base::Text CompletionReward;
};

struct LockItemConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text ItemType;
    base::Text ConditionType;
    // Strings whatever the ConditionType, so a numeric argument has to be parsed.
    std::vector<std::string> Args;
};

struct MapPlaceableConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Thumbnail;
    base::Text LocationUid;
    base::Text LevelUid;
    base::Text BlueprintUid;
    std::optional<PBConfig::Point> Position;
    std::optional<PBConfig::Point> Size;
    // An empty optional means that no price was given; a Price without currencies is a different
    // state. InstantFinishPrice works the same way.
    std::optional<PBConfig::Price> Price;
    float ConstructionTime = 0;
    std::optional<PBConfig::Price> InstantFinishPrice;
    base::Text QuestUid;
    base::Text BlueprintObjectiveUid;
    base::Text UnlockAtLevelUid;
    base::Text PopupThumbnail;
    float ProgressBarOffset = 0;
    bool Fake = false;
    std::vector<int> LevelProgressionRequirements;
    base::Text Reward;
};

struct POITableCell {
    DESCRIBED;
    base::Text ContentUid;
    int Row = 0;
    int Column = 0;
};

struct POITable {
    DESCRIBED;
    std::vector<PBConfig::POITableCell> Cells;
};

struct POIEntityConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text Category;
    int Type = 0;
    base::Text Text;
    base::Text Icon;
    base::Text MapIcon;
    std::optional<PBConfig::POITable> Table;
    base::Text RelatedBuildingUid;
    base::Text SubName;
    int SortOrder = 0;
    base::Text POILocationUid;
    base::Text Thumbnail;
};

struct POILocationConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    // Holds strings, not nested POIEntityConfig rows, so an entity has to be looked up separately
    // and may not be found.
    std::vector<std::string> Entities;
    base::Text Country;
    base::Text TextUid;
    base::Text CountryName;
};

struct POIContentConfig : Row {
    DESCRIBED;
    base::Text Uid;
    float AspectRatio = 0;
    base::Text ImageUrl;
    base::Text VideoUrl;
    base::Text TextUrl;
    base::Text Category;
    base::Text SocialUrl;
    base::Text SocialUrlName;
    base::Text TitleText;
    base::Text SubTitleText;
    base::Text PreviewText;
    base::Text AuthorAvatarUrl;
    base::Text POIEntityUid;
    // Inside this struct the name Row now means this number, so the base class can be named only
    // as PBConfig::Row.
    int Row = 0;
    int Column = 0;
};

struct POITextConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Citation;
    base::Text Author;
};

struct POICategoryConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text Name;
    base::Text MapPrefab;
    base::Text MapPrefabContent;
};

struct ThemeConfig : Row {
    DESCRIBED;
    base::Text Uid;
    base::Text SchedulingType;
    // A DayMonthYear starts as 0, 0, 0, which is no calendar date. A filled optional therefore
    // does not prove that the date can be used.
    std::optional<PBConfig::DayMonthYear> AbsoluteStartTime;
    int DurationInDays = 0;
    base::Text WeekdaysSchedule;
    int RelativeSortIndex = 0;
    int DownloadWindowInDays = 0;
};

struct ThemeMetaConfig : Row {
    DESCRIBED;
    base::Text Uid;
    std::optional<PBConfig::DayMonthYear> RelativeTimelineStart;
    // Hour and minute both start at 0, so a time that was left out cannot be told from 00:00.
    int UtcHourToStart = 0;
    int UtcMinuteToStart = 0;
};

}  // namespace Zelk::PBConfig
