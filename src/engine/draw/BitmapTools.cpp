/*
 * Cuts, joins, turns and resizes pictures by copying or averaging their four-byte pixels.
 * Cropped() is a Paste() with a negative offset, and AtMost() picks a source for Scaled(), which
 * does the averaging. Pictures made here start without reduced ones; AtMost() adds them to its
 * smaller result.
 */
#include "engine/draw/BitmapTools.h"

#include "base/Error.h"

#include <algorithm>
#include <cmath>

namespace engine {

static size_t OffsetOf(const Bitmap& picture, int x, int y) {
    return (size_t(y) * size_t(picture.width) + size_t(x)) * 4;
}

Bitmap Cropped(const Bitmap& picture, int x, int y, int width, int height) {
    if (x < 0 || y < 0 || width < 1 || height < 1 || x + width > picture.width || y + height > picture.height) {
        throw base::BadCall("that part lies outside the picture");
    }
    Bitmap part(width, height);
    // For x = 10 and a width of 5, Paste() gets -10 and fills columns 0 to 4 from columns 10 to
    // 14.
    Paste(part, picture, -x, -y);
    return part;
}

void Paste(Bitmap& picture, const Bitmap& part, int x, int y) {
    const int left = std::max(x, 0), right = std::min(x + part.width, picture.width);
    // The test of left < right keeps a part that lies wholly beside the picture from giving a
    // negative count.
    for (int row = std::max(y, 0); left < right && row < std::min(y + part.height, picture.height); row++) {
        std::copy_n(&part.pixels[OffsetOf(part, left - x, row - y)], (right - left) * 4,
                    &picture.pixels[OffsetOf(picture, left, row)]);
    }
}

Bitmap Turned(Bitmap picture, int quarters) {
    // Brings any number into 0..3, also negative ones: -1 becomes 3 and 5 becomes 1. With 0 the
    // picture comes back as it was, `reduced` included.
    for (int turn = (quarters % 4 + 4) % 4; turn > 0; turn--) {
        Bitmap turned(picture.height, picture.width);
        for (int y = 0; y < picture.height; y++) {
            for (int x = 0; x < picture.width; x++) {
                // The lower left pixel (0, 0) lands at (height - 1, 0), the lower right.
                std::copy_n(&picture.pixels[OffsetOf(picture, x, y)], 4,
                            &turned.pixels[OffsetOf(turned, picture.height - 1 - y, x)]);
            }
        }
        picture = std::move(turned);
    }
    return picture;
}

// Each pixel is a mean of those around its place, weighted by their nearness; the smaller it gets, the more count.
Bitmap Scaled(const Bitmap& picture, int width, int height) {
    if (width == picture.width && height == picture.height) return picture;
    Bitmap scaled(width, height);
    const Vec2 step{float(picture.width) / float(width), float(picture.height) / float(height)};
    // When enlarging, the reach stays 1, which blends the two nearest pixels each way; when
    // shrinking, it grows with the step so that no pixel is skipped.
    const Vec2 reach{std::max(step.x, 1.0f), std::max(step.y, 1.0f)};
    for (int y = 0; y < height; y++) {
        for (int x = 0; x < width; x++) {
            // Maps the middle of a pixel to the source. From width 4 to 2, x = 0 gives place 0.5
            // with reach 2, so columns 0, 1 and 2 count with 0.75, 0.75 and 0.25.
            const Vec2 place{(float(x) + 0.5f) * step.x - 0.5f, (float(y) + 0.5f) * step.y - 0.5f};
            float sum[4] = {}, total = 0;
            const int top = std::min(int(place.y + reach.y), picture.height - 1),
                      right = std::min(int(place.x + reach.x), picture.width - 1);
            for (int row = std::max(0, int(std::ceil(place.y - reach.y))); row <= top; row++) {
                for (int column = std::max(0, int(std::ceil(place.x - reach.x))); column <= right; column++) {
                    const float weight = (1 - std::abs(float(column) - place.x) / reach.x) *
                                         (1 - std::abs(float(row) - place.y) / reach.y);
                    for (size_t c = 0; c < 4; c++)
                        sum[c] += weight * picture.pixels[OffsetOf(picture, column, row) + c];
                    total += weight;
                }
            }
            // Dividing by the weights that were really used keeps the edges from darkening, where
            // part of the reach lies outside.
            for (size_t c = 0; c < 4 && total > 0; c++)
                scaled.pixels[OffsetOf(scaled, x, y) + c] = uint8_t(std::min(255.0f, sum[c] / total + 0.5f));
        }
    }
    return scaled;
}

Bitmap AtMost(Bitmap picture, int longestSide) {
    const int side = std::max(picture.width, picture.height);
    if (side <= longestSide) return picture;
    const Bitmap* from = &picture;  // or a reduced one, which takes less time
    for (const Bitmap& half : picture.reduced) {
        // The half comes before the quarter, so the last one still large enough wins. For 4000 x
        // 3000 at most 800 long, that is the quarter, 1000 x 750.
        if (std::max(half.width, half.height) >= longestSide) from = &half;
    }
    // Reckoned from the full size, since the reduced ones are rounded down. A side of 2 beside one
    // of 4000 would shrink to 0, so it is kept at 1.
    const auto share = [&](int length) { return std::max(1, int(int64_t(length) * longestSide / side)); };
    Bitmap smaller = Scaled(*from, share(picture.width), share(picture.height));
    smaller.Reduce();
    return smaller;
}

}  // namespace engine
