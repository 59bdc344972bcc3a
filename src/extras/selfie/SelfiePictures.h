#pragma once

#include "engine/draw/Bitmap.h"
#include "extras/selfie/ArtSelfieSettings.h"

// The photo, and the picture that is shared.
namespace Zelk {

struct SquareRegion {
    int x = 0, y = 0, side = 0;  // from the lower left
    bool operator==(const SquareRegion&) const = default;
};

// The largest square within the margins.
SquareRegion CalculateSquareRegionCoords(int width, int height, float marginTop, float marginBottom, float marginSides);

// That square of what a camera delivers, upright and not mirrored.
engine::Bitmap CutPhoto(const engine::Bitmap& frame, int rotationAngle, const ArtSelfieSettings& settings);

// Photo and portrait at one height, meeting at a white line, under the header.
engine::Bitmap ComposeShareImage(const engine::Bitmap& photo, const engine::Bitmap& portrait,
                                 const engine::Bitmap& header, int minHeight, float aspectRatio);

}  // namespace Zelk
