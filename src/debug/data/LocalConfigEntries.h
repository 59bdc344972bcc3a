#pragma once

#include "base/Describe.h"
#include "engine/Math.h"

// What a LocalConfigObject holds while a map or its sights are being laid out.
namespace Zelk::LocalConfigs {

struct LocalConfigEntryBase {
    DESCRIBED;
    std::string Uid;
};

// One drawn line from the marker of a level.
struct LevelLink {
    DESCRIBED;
    engine::Vec2 Center;
    std::vector<engine::Vec2> Points;
};

struct LevelConfigEntry : LocalConfigEntryBase {
    DESCRIBED;
    std::vector<std::string> FileNames;
    engine::Vec2 Position;
    std::vector<LevelLink> Links;
    engine::Vec2 Size;
    std::vector<float> ScoreCoefs;
};

struct POIContentConfigEntry : LocalConfigEntryBase {
    DESCRIBED;
    std::string POIEntityUid;
    int Row = 0, Column = 0;
    float AspectRatio = 0;
    std::string Category, ImageUrl, VideoUrl, TextUrl, SocialUrl, SocialUrlName, AuthorAvatarUrl;
    std::string PreviewText, TitleText;
};

struct POIEntityConfigEntry : LocalConfigEntryBase {
    DESCRIBED;
    std::string Name;
    int Type = 0, SortOrder = 0;
    std::string POILocationUid, Icon, SubName, MapIcon;
};

struct POILocationConfigEntry : LocalConfigEntryBase {
    DESCRIBED;
    std::string Name, Country, TextUid, CountryName;
};

}  // namespace Zelk::LocalConfigs
