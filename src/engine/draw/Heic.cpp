/*
 * Decodes HEIC pictures with libheif, which is loaded when the first one is decoded. DecodeHeic()
 * goes from context to primary image handle to decoded image, each held by an owner that releases
 * it even when a later step throws. The rows are then copied into a Bitmap, lowest first, and
 * premultiplied.
 */
#include "engine/draw/Heic.h"

#include "base/SharedLibrary.h"
#include "engine/draw/PictureFile.h"

#include <libheif/heif.h>

#include <cstring>
#include <memory>

namespace engine {

namespace {

// Pairs an object with its release function from the loaded library.
template <class T, class Release>
std::unique_ptr<T, Release> OwnHeifObject(T* object, Release release) {
    return {object, release};
}

void ThrowIfHeifFailed(const heif_error& error) {
    if (error.code != heif_error_Ok) throw base::BadData(std::string("not a readable picture: ") + error.message);
}

}  // namespace

bool IsHeic(std::span<const std::byte> bytes) {
    // The file starts with a box: four bytes of length, then "ftyp" and a brand of four letters.
    // So 4 + 8 bytes must be there before the mark can be read.
    if (bytes.size() < 12) return false;
    const std::string_view mark(reinterpret_cast<const char*>(bytes.data()) + 4, 8);
    return mark == "ftypheic" || mark == "ftypheix" || mark == "ftypmif1";
}

Bitmap DecodeHeic(std::span<const std::byte> bytes) {
    // Static, so it is set up once and outlives the owners below, whose release functions come
    // from it.
    static const base::SharedLibrary heif("libheif.so.1");
    const auto context = OwnHeifObject(FUNCTION_OF(heif, heif_context_alloc)(), FUNCTION_OF(heif, heif_context_free));
    // What the file says of its size need not be true.
    FUNCTION_OF(heif, heif_context_set_maximum_image_size_limit)(context.get(), LongestPictureSide);
    const auto read = FUNCTION_OF(heif, heif_context_read_from_memory_without_copy);
    // The context reads from `bytes` without a copy, so they must stay in place until it is freed,
    // which happens before this method returns.
    ThrowIfHeifFailed(read(context.get(), bytes.data(), bytes.size(), nullptr));

    heif_image_handle* primary = nullptr;
    ThrowIfHeifFailed(FUNCTION_OF(heif, heif_context_get_primary_image_handle)(context.get(), &primary));
    const auto handle = OwnHeifObject(primary, FUNCTION_OF(heif, heif_image_handle_release));

    // Checks the stated size before the decoding, which is the costly step. The decoded size is
    // checked again below, because that one decides how much is allocated and copied.
    RefuseIfTooLarge(FUNCTION_OF(heif, heif_image_handle_get_width)(primary),
                     FUNCTION_OF(heif, heif_image_handle_get_height)(primary));

    heif_image* decoded = nullptr;
    const auto decode = FUNCTION_OF(heif, heif_decode_image);
    ThrowIfHeifFailed(decode(primary, &decoded, heif_colorspace_RGB, heif_chroma_interleaved_RGBA, nullptr));
    const auto image = OwnHeifObject(decoded, FUNCTION_OF(heif, heif_image_release));

    int stride = 0;
    const auto* rows = FUNCTION_OF(heif, heif_image_get_plane_readonly)(decoded, heif_channel_interleaved, &stride);
    const int width = FUNCTION_OF(heif, heif_image_get_width)(decoded, heif_channel_interleaved);
    const int height = FUNCTION_OF(heif, heif_image_get_height)(decoded, heif_channel_interleaved);
    if (!rows) throw base::BadData("not a readable picture: it has no pixels");
    RefuseIfTooLarge(width, height);

    Bitmap picture(width, height);
    const size_t row = size_t(width) * 4;
    for (int y = 0; y < height; y++) {
        // A stride may be longer than a row, so rows are copied one by one. With a height of 3,
        // row 0 goes to row 2.
        std::memcpy(picture.pixels.data() + row * size_t(height - 1 - y), rows + size_t(stride) * size_t(y), row);
    }
    Premultiply(picture);
    return picture;
}

}  // namespace engine
