/*
 * Turns the bytes of picture files into bitmaps, and bitmaps back into PNG or JPEG.
 * DecodePictureFile picks a decoder by the first bytes; those for PNG and JPEG read the header,
 * ask RefuseIfTooLarge, and only then make room for pixels. A bitmap has four bytes a pixel,
 * lowest row first, with its colours premultiplied. The files start with the highest row and a
 * PNG's colours are not premultiplied, so rows are flipped both ways, and for PNG the colours are
 * converted too.
 */
#include "engine/draw/PictureFile.h"

#include "base/Error.h"
#include "engine/draw/BitmapTools.h"
#include "engine/draw/Heic.h"
#include "engine/film/Film.h"

#include <png.h>
#include <turbojpeg.h>

#include <algorithm>
#include <memory>

namespace engine {

namespace {

constexpr std::int64_t MostPixels = 50'000'000;  // of a good telephone's camera

std::string_view TextOf(std::span<const std::byte> bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

// The library's reader for memory, which also knows where the memory ends.
struct Png : png_image {
    // The library refuses an image whose version is not set and wants the other fields zero, which
    // png_image() sees to.
    Png() : png_image() { version = PNG_IMAGE_VERSION; }
    // A copy would share the library's inner state, and both destructors would free it.
    Png(const Png&) = delete;
    ~Png() { png_image_free(this); }
};

Bitmap DecodePng(std::span<const std::byte> bytes) {
    Png png;
    const auto refuse = [&] { throw base::BadData(std::string("not a readable PNG: ") + png.message); };
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) refuse();
    // Only the header has been read here. A tiny file can claim an enormous size, and the bitmap
    // below would try to make room for it.
    RefuseIfTooLarge(png.width, png.height);
    png.format = PNG_FORMAT_RGBA;
    // Sixteen-bit files that do not describe their colours count as sRGB. Without the flag the
    // library takes them for linear light, and they come out too bright.
    png.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;
    Bitmap picture(int(png.width), int(png.height));
    // A negative step makes the library put the highest row last in memory.
    const int lowestRowFirst = -picture.width * 4;
    if (!png_image_finish_read(&png, nullptr, picture.pixels.data(), lowestRowFirst, nullptr)) refuse();
    Premultiply(picture);
    return picture;
}

// Printers' colours, which the library does not turn into a screen's: how much of each the paper shows, times that of
// black. The programs that write such files all store them so.
void FromPrintersColors(Bitmap& picture) {
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
        std::uint8_t* p = picture.pixels.data() + i;
        // A colour of 200 with a black of 128 gives 200 * 128 / 255 = 100. All three need the
        // fourth byte as black, so it becomes opacity only afterwards.
        for (int c = 0; c < 3; ++c) p[c] = std::uint8_t(p[c] * p[3] / 255);
        p[3] = 255;
    }
}

// A film's cover or a photograph may have lost its end on the way, and still shows what is there.
Bitmap DecodeJpeg(std::span<const std::byte> bytes) {
    const std::unique_ptr<void, decltype(&tjDestroy)> reader(tjInitDecompress(), tjDestroy);
    const auto refuse = [&] {
        throw base::BadData(std::string("not a readable JPEG: ") + tjGetErrorStr2(reader.get()));
    };
    const auto* data = reinterpret_cast<const unsigned char*>(bytes.data());
    int width = 0, height = 0, sampling = 0, colors = 0;
    if (tjDecompressHeader3(reader.get(), data, bytes.size(), &width, &height, &sampling, &colors) != 0) refuse();
    RefuseIfTooLarge(width, height);
    Bitmap picture(width, height);
    constexpr int flags = TJFLAG_BOTTOMUP | TJFLAG_LIMITSCANS;
    const bool isForPrinters = colors == TJCS_CMYK || colors == TJCS_YCCK;
    const int result = tjDecompress2(reader.get(), data, bytes.size(), picture.pixels.data(), width, 0, height,
                                     isForPrinters ? TJPF_CMYK : TJPF_RGBA, flags);
    // A warning, as for data that ends early, also gives a nonzero result, but the rows read so
    // far are in the picture.
    if (result != 0 && tjGetErrorCode(reader.get()) == TJERR_FATAL) refuse();
    if (isForPrinters) FromPrintersColors(picture);
    // TJPF_RGBA fills in full opacity, so there is nothing to premultiply.
    return picture;
}

Bitmap DecodeGif(std::span<const std::byte> bytes) {
    auto first = Film(std::string(TextOf(bytes))).FrameFrom(0);
    if (!first) throw base::BadData("a GIF without a picture");
    return std::move(first->picture);
}

}  // namespace

void RefuseIfTooLarge(std::int64_t width, std::int64_t height) {
    // 8000 × 6000 passes; 16384 × 16384 does not, though each side alone would. The sides are
    // checked first, so the product cannot overflow.
    if (width > 0 && height > 0 && std::max(width, height) <= std::int64_t(LongestPictureSide) &&
        width * height <= MostPixels)
        return;
    throw base::BadData("a picture of " + std::to_string(width) + " × " + std::to_string(height) + " points");
}

void Premultiply(Bitmap& picture) {
    for (std::size_t i = 0; i < picture.pixels.size(); i += 4) {
        std::uint8_t* p = picture.pixels.data() + i;
        if (p[3] == 255) continue;
        // Adding 127 rounds to the nearest: 200 at opacity 2 gives 527 / 255 = 2, where plain
        // division gives 1.
        for (int c = 0; c < 3; ++c) p[c] = std::uint8_t((p[c] * p[3] + 127) / 255);
    }
}

Bitmap DecodePictureFile(std::span<const std::byte> bytes) {
    const std::string_view text = TextOf(bytes);
    if (text.starts_with("\x89PNG\r\n\x1a\n")) return DecodePng(bytes);
    if (text.starts_with("\xff\xd8\xff")) return DecodeJpeg(bytes);
    if (text.starts_with("GIF87a") || text.starts_with("GIF89a")) return DecodeGif(bytes);
    if (IsHeic(bytes)) return DecodeHeic(bytes);
    throw base::BadData("neither a PNG, a JPEG, a GIF nor a HEIC");
}

std::vector<std::byte> Bitmap::EncodePng() const {
    Bitmap plain = *this;
    for (std::size_t i = 0; i < plain.pixels.size(); i += 4) {
        std::uint8_t* p = plain.pixels.data() + i;
        // Opacity 0 would divide by zero, and 255 changes nothing.
        if (p[3] == 0 || p[3] == 255) continue;
        // Undoes Premultiply up to rounding: 100 at opacity 128 gives 199. A colour above its
        // opacity, as light that is only added leaves behind, would pass 255 and is held there.
        for (int c = 0; c < 3; ++c) p[c] = std::uint8_t(std::min(255, (p[c] * 255 + p[3] / 2) / p[3]));
    }
    Png png;
    png.width = unsigned(width);
    png.height = unsigned(height);
    png.format = PNG_FORMAT_RGBA;
    std::vector<std::byte> bytes(PNG_IMAGE_PNG_SIZE_MAX(png));
    png_alloc_size_t size = bytes.size();
    if (!png_image_write_to_memory(&png, bytes.data(), &size, false, plain.pixels.data(), -width * 4, nullptr)) {
        throw base::Error(std::string("cannot write a PNG: ") + png.message);
    }
    bytes.resize(size);
    return bytes;
}

std::string EncodeJpeg(const Bitmap& picture, int quality) {
    const std::unique_ptr<void, decltype(&tjDestroy)> writer(tjInitCompress(), tjDestroy);
    unsigned char* written = nullptr;
    unsigned long size = 0;
    // TJPF_RGBX skips the fourth byte, so see-through parts come out as if over black.
    const int result = tjCompress2(writer.get(), picture.pixels.data(), picture.width, 0, picture.height, TJPF_RGBX,
                                   &written, &size, TJSAMP_420, quality, TJFLAG_BOTTOMUP);
    // The library allocated the bytes. They are owned before the result is checked, so they are
    // freed on failure too.
    const std::unique_ptr<unsigned char, decltype(&tjFree)> owned(written, tjFree);
    if (result != 0) throw base::Error(std::string("cannot write a JPEG: ") + tjGetErrorStr2(writer.get()));
    return {reinterpret_cast<const char*>(written), size};
}

}  // namespace engine
