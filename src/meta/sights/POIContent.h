#pragma once

#include "base/Enum.h"
#include "config/tables/Sights.h"
#include "core/text/ILocalizationManager.h"

#include <memory>
#include <optional>

namespace Zelk {

struct POIEntityConfig;

ENUM(POIContentKind, Text, Image, Video, ArtSelfie);

// One post about a sight, with its texts in the player's language.
struct POIContent {
    // Nothing, and an error, for an unknown category.
    static std::optional<POIContent> Create(const POIContentConfig& row, const POIEntityConfig& entity,
                                            ILocalizationManager& localization);

    POIContentKind Kind = POIContentKind::Text;
    std::string Uid = {}, PoiEntityUid = {};
    float AspectRatio = 1;  // width over height
    std::string Title = {}, SubTitle = {};
    std::string Description = {};  // of a text post, all that it says
    std::string PreviewText = {};  // stands on the picture
    std::string ImageUrl = {};     // of a video, its preview
    std::string VideoUrl = {}, SocialUrl = {};
    std::string AuthorAvatarUrl = {};  // empty: the post's default

    std::string ShareUrl() const;
};

using POIContentRows = std::vector<std::vector<POIContent>>;

}  // namespace Zelk
