/*
 * Makes cover pictures for the chat, as JPEGs of one fixed quality, from a GIF's first frame or
 * from a picture at hand.
 */
#include "backend/chat/GifCover.h"

#include "base/Error.h"
#include "engine/draw/BitmapTools.h"
#include "engine/film/Film.h"

namespace Zelk {

std::string FirstFrameAsJpeg(std::string_view gif) {
    try {
        const auto first = engine::Film(std::string(gif)).FrameFrom(0);
        return first ? AsCover(first->picture) : std::string();
    } catch (const base::Error&) {
        // Undecodable bytes give the same empty text as a film without a frame, so callers need
        // only one test.
        return {};
    }
}

std::string AsCover(const engine::Bitmap& picture) {
    constexpr int quality = 50;
    return engine::EncodeJpeg(picture, quality);
}

}  // namespace Zelk
