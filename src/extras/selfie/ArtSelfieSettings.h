#pragma once

#include "base/Enum.h"
#include "engine/assets/Kinds.h"
#include "engine/draw/Sprite.h"

namespace Zelk {

ENUM(ArtSelfieImagesCategoryType, Location, World, Funny);

// One gallery: how many matches it brings, and how they look.
struct ArtSelfieCategory {
    DESCRIBED;
    ArtSelfieImagesCategoryType category = ArtSelfieImagesCategoryType::Location;
    int maxItemsCount = 3;
    std::string galleryId;  // but for the location's, ArtSelfieConfig may name another
    engine::Asset<engine::Sprite> flag;
    std::string titleLocKey, inlineWordLocKey, headerMessageLocKey;
    engine::Color gradientColor0, gradientColor1, itemColor, textColor;
};

struct ArtSelfieSettings {
    DESCRIBED;
    std::string shareTextLocKey, matchTextLockKey = "SELFIE_MATCH_VALUE";
    int minShareImageHeight = 300;
    float shareImageAspectRatio = 2;
    std::vector<ArtSelfieCategory> imagesCategoriesToShow;
    float marginTopRatio = 0.1f, marginBottomRatio = 0.3f, marginSidesRatio = 0.1f;  // of the camera's picture
};

}  // namespace Zelk
