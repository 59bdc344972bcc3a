/*
 * Cuts the square photo out of a camera frame and joins it with a portrait for sharing.
 * Coordinates count from the lower left, which is why the bottom margin gives the start of the
 * square and the header is pasted at the height of the band. Nothing is kept between calls, and
 * the input pictures stay unchanged.
 */
#include "extras/selfie/SelfiePictures.h"

#include "engine/draw/BitmapTools.h"

#include <cmath>

namespace Zelk {

DESCRIBE(ArtSelfieCategory, FIELD(category), FIELD(maxItemsCount), FIELD(galleryId), FIELD(flag), FIELD(titleLocKey),
         FIELD(inlineWordLocKey), FIELD(headerMessageLocKey), FIELD(gradientColor0), FIELD(gradientColor1),
         FIELD(itemColor), FIELD(textColor));
DESCRIBE(ArtSelfieSettings, FIELD(shareTextLocKey), FIELD(matchTextLockKey), FIELD(minShareImageHeight),
         FIELD(shareImageAspectRatio), FIELD(imagesCategoriesToShow), FIELD(marginTopRatio), FIELD(marginBottomRatio),
         FIELD(marginSidesRatio));

// The shorter free side sets the square, centred along the other. With margins of 0.125 at the
// top, 0.25 at the bottom and 0.125 at the sides, 1000 by 800 leaves 750 by 500 and gives x 250, y
// 200, side 500. A frame of 400 by 800 leaves 300 by 500; its free centre is at 450, so the result
// is x 50, y 300, side 300.
SquareRegion CalculateSquareRegionCoords(int width, int height, float marginTop, float marginBottom,
                                         float marginSides) {
    const float wide = float(width), high = float(height);
    const float freeWidth = (1 - (marginSides + marginSides)) * wide,
                freeHeight = (1 - marginBottom - marginTop) * high;
    if (freeWidth >= freeHeight)
        return {int(wide * 0.5f) - int(freeHeight) / 2, int(high * marginBottom), int(freeHeight)};
    const float centre = (marginBottom + (1 - marginTop - marginBottom) * 0.5f) * high;
    return {int(wide * marginSides), int(centre) - int(freeWidth) / 2, int(freeWidth)};
}

engine::Bitmap CutPhoto(const engine::Bitmap& frame, int rotationAngle, const ArtSelfieSettings& settings) {
    const auto [x, y, side] = CalculateSquareRegionCoords(frame.width, frame.height, settings.marginTopRatio,
                                                          settings.marginBottomRatio, settings.marginSidesRatio);
    // The cut comes first, so the margins apply to the frame as delivered. Division by 90.0 and
    // rounding turn 89 degrees into one quarter turn, where whole numbers would give none.
    return engine::Turned(engine::Cropped(frame, x, y, side, side), int(std::nearbyint(-rotationAngle / 90.0)));
}

engine::Bitmap ComposeShareImage(const engine::Bitmap& photo, const engine::Bitmap& portrait,
                                 const engine::Bitmap& header, int minHeight, float aspectRatio) {
    // Heights of 600 and 900 with a minimum of 512 give 600; with 300 and 900 the minimum wins and
    // the smaller picture is enlarged.
    const int height = std::max(std::min(photo.height, portrait.height), minHeight);
    // The extra column is the line. For a height of 600 and a ratio of 1.5 the width is 901 and
    // the half 450: photo in columns 0 to 449, line at 450, portrait from 451.
    const int width = int(aspectRatio * float(height)) + 1, half = (width - 1) / 2;
    // As high as the band, and cut evenly where it is wider than its half.
    const auto fitted = [&](const engine::Bitmap& picture) {
        // At least one column, so that a very narrow picture is not scaled to nothing.
        const int wide = std::max(1, int(float(height) / float(picture.height) * float(picture.width)));
        const engine::Bitmap scaled = engine::Scaled(picture, wide, height);
        return wide > half ? engine::Cropped(scaled, (wide - half) / 2, 0, half, height) : scaled;
    };
    const int headerHeight = int(float(width) / float(header.width) * float(header.height));
    engine::Bitmap all(width, height + headerHeight, engine::White);
    const engine::Bitmap left = fitted(photo);
    // A photo narrower than its half is moved right to touch the line; the white ground fills the
    // rest.
    engine::Paste(all, left, half - left.width, 0);
    engine::Paste(all, fitted(portrait), half + 1, 0);
    engine::Paste(all, engine::Scaled(header, width, headerHeight), 0, height);
    return all;
}

}  // namespace Zelk
