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

std::string FirstFrameAsJpeg(std::string_view gif) {
    constexpr int channels = 3, quality = 50;
    int width = 0, height = 0, channelsInFile = 0;
    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(
        stbi_load_from_memory(reinterpret_cast<const stbi_uc*>(gif.data()), int(gif.size()), &width, &height,
                              &channelsInFile, channels),
        stbi_image_free);
    std::string jpeg;
    if (!pixels) return jpeg;
    const auto append = [](void* to, void* bytes, int count) {
        static_cast<std::string*>(to)->append(static_cast<const char*>(bytes), size_t(count));
    };
    stbi_write_jpg_to_func(append, &jpeg, width, height, channels, pixels.get(), quality);
    return jpeg;
}

}  // namespace Zelk
