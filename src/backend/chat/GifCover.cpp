#include "backend/chat/GifCover.h"

#include <memory>

#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_ONLY_GIF
#define STBI_NO_STDIO
#define STBI_MAX_DIMENSIONS 4096
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>

namespace Zelk {

namespace {

constexpr int coverChannels = 4;

std::string JpegOfRows(int width, int height, const uint8_t* topRowFirst) {
    constexpr int quality = 50;
    const auto append = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), size_t(count));
    };
    std::string jpeg;
    stbi_write_jpg_to_func(append, &jpeg, width, height, coverChannels, topRowFirst, quality);
    return jpeg;
}

}  // namespace

std::string FirstFrameAsJpeg(std::string_view gif) {
    int width = 0, height = 0, channelsInFile = 0;
    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(gif.data()), int(gif.size()), &width, &height,
                              &channelsInFile, coverChannels),
        stbi_image_free);
    return pixels ? JpegOfRows(width, height, pixels.get()) : std::string();
}

std::string AsJpeg(const engine::Bitmap& picture) {
    const ptrdiff_t row = picture.width * coverChannels;
    std::vector<uint8_t> flipped;
    for (auto end = picture.pixels.end(); end != picture.pixels.begin(); end -= row) {
        flipped.insert(flipped.end(), end - row, end);
    }
    return JpegOfRows(picture.width, picture.height, flipped.data());
}

}  // namespace Zelk
