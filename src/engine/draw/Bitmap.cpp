#include "engine/draw/Bitmap.h"

#include "base/Error.h"
#include "engine/draw/PictureFile.h"

#include <lz4hc.h>
#include <sys/mman.h>

#include <cstring>
#include <fstream>
#include <memory>

namespace engine {

namespace {

constexpr std::uint32_t FormVersion = 1;
// LZ4 gains at most about 255 bytes from each packed byte. A picture of 1000 x 1000 has 4000000
// raw bytes, so a header that names fewer than 15686 packed ones is refused before memory is taken
// for the pixels.
constexpr std::uint32_t MostPackedInAByte = 255;

// What stands before the packed pixels, as 32-bit little-endian numbers.
struct Header {
    char mark[4] = {'M', 'T', 'E', 'X'};
    std::uint32_t version = FormVersion, width = 0, height = 0, rawSize = 0, packedSize = 0;
};
// The header is copied to and from the file as one piece, so it must have no padding: 4 + 5 * 4
// bytes.
static_assert(sizeof(Header) == 24);

// Fresh memory comes page by page, which for a large picture takes longer than unpacking it. Huge pages are few.
std::vector<std::uint8_t> ClearPixels(std::size_t bytes) {
    std::vector<std::uint8_t> pixels;
    // Reserving gives an address without writing to it. The advice must come before resize(),
    // whose zeros are the first touch of the pages.
    pixels.reserve(bytes);
#ifdef MADV_HUGEPAGE
    constexpr std::size_t hugePage = 2 << 20;
    void* start = pixels.data();
    std::size_t room = bytes;
    // std::align moves start up to a 2 MiB boundary and shrinks room to match, or returns null if
    // no whole huge page fits. With 5 MiB left, 4 MiB are advised.
    if (std::align(hugePage, hugePage, start, room)) madvise(start, room - room % hugePage, MADV_HUGEPAGE);
#endif
    pixels.resize(bytes);
    return pixels;
}

// Swaps rows from both ends towards the middle. Of five rows, 0 goes with 4 and 1 with 3, while 2
// stays.
void TurnOver(Bitmap& image) {
    const std::size_t row = std::size_t(image.width) * 4;
    for (int y = 0; y < image.height / 2; ++y) {
        std::uint8_t* low = image.pixels.data() + row * y;
        std::swap_ranges(low, low + row, image.pixels.data() + row * (image.height - 1 - y));
    }
}

Bitmap DecodeCompiled(std::span<const std::byte> bytes) {
    Header header;
    if (bytes.size() < sizeof header) throw base::BadData("a compiled picture ends within its header");
    std::memcpy(&header, bytes.data(), sizeof header);
    if (header.version != FormVersion) {
        throw base::BadData("a compiled picture has version " + std::to_string(header.version) + ", not " +
                            std::to_string(FormVersion));
    }
    RefuseIfTooLarge(header.width, header.height);
    // The subtraction cannot wrap, as the header's length was checked above. Bytes behind the
    // packed pixels are ignored.
    if (bytes.size() - sizeof header < header.packedSize) throw base::BadData("a compiled picture is cut off");
    // The product is taken in 64 bits; in 32 bits, 65536 x 16384 pixels of four bytes would wrap
    // to 0.
    if (header.rawSize != std::uint64_t(header.width) * header.height * 4 ||
        header.rawSize / MostPackedInAByte > header.packedSize) {
        throw base::BadData("a compiled picture has an impossible size");
    }
    Bitmap image;
    image.width = int(header.width);
    image.height = int(header.height);
    image.pixels = ClearPixels(header.rawSize);
    const int size =
        LZ4_decompress_safe(reinterpret_cast<const char*>(bytes.data() + sizeof header),
                            reinterpret_cast<char*>(image.pixels.data()), int(header.packedSize), int(header.rawSize));
    // LZ4 returns a negative number for a malformed block and a smaller one for a block that ends
    // early.
    if (size != int(header.rawSize)) throw base::BadData("the pixels of a compiled picture are damaged");
    TurnOver(image);
    return image;
}

}  // namespace

Bitmap::Bitmap(int width, int height, Color fill)
    : width(width), height(height), pixels(std::size_t(width) * height * 4) {
    // The vector starts out as zeros, which is transparent already.
    if (fill == Transparent) return;
    const std::uint32_t packed = Color{fill.r * fill.a, fill.g * fill.a, fill.b * fill.a, fill.a}.Packed();
    for (std::size_t i = 0; i < pixels.size(); i += 4) std::memcpy(pixels.data() + i, &packed, 4);
}

Bitmap Bitmap::Decode(std::span<const std::byte> bytes) {
    if (bytes.empty()) throw base::BadData("an empty file is no picture");
    const bool compiled = bytes.size() >= 4 && std::memcmp(bytes.data(), "MTEX", 4) == 0;
    Bitmap image = compiled ? DecodeCompiled(bytes) : DecodePictureFile(bytes);
    image.Reduce();
    return image;
}

// The quarter is made from the half. An odd last row or column is left out, so 5 x 3 becomes 2 x
// 1, and then it stops because a side is below 2.
void Bitmap::Reduce() {
    reduced.clear();
    for (int level = 0; level < 2; ++level) {
        const Bitmap& from = level == 0 ? *this : reduced.back();
        if (from.width < 2 || from.height < 2) return;
        Bitmap half(from.width / 2, from.height / 2);
        std::uint8_t* to = half.pixels.data();
        for (int y = 0; y < half.height; ++y) {
            const std::uint8_t* low = from.pixels.data() + std::size_t(y) * 2 * from.width * 4;
            const std::uint8_t* high = low + std::size_t(from.width) * 4;
            for (int x = 0; x < half.width; ++x, low += 8, high += 8, to += 4) {
                // Adding 2 rounds to the nearest: a sum of 7 gives 9 / 4 = 2. Since colours are
                // premultiplied, transparent pixels add no colour of their own.
                for (int c = 0; c < 4; ++c) to[c] = std::uint8_t((low[c] + low[c + 4] + high[c] + high[c + 4] + 2) / 4);
            }
        }
        reduced.push_back(std::move(half));
    }
}

Bitmap Bitmap::Load(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    // The stream was opened at its end, so its position is the file's size. An empty file passes
    // here and is refused by Decode().
    const std::streamoff size = stream ? std::streamoff(stream.tellg()) : -1;
    std::vector<std::byte> bytes(std::size_t(std::max<std::streamoff>(size, 0)));
    stream.seekg(0);
    if (size < 0 || !stream.read(reinterpret_cast<char*>(bytes.data()), size)) {
        throw base::NotFound(file.string() + ": cannot be read");
    }
    try {
        return Decode(bytes);
    } catch (const base::BadData& error) {
        throw base::BadData(file.string() + ": " + error.what());
    }
}

std::vector<std::byte> Bitmap::Compile() const {
    Bitmap turned = *this;
    TurnOver(turned);
    Header header;
    header.width = std::uint32_t(width);
    header.height = std::uint32_t(height);
    header.rawSize = std::uint32_t(pixels.size());
    std::vector<std::byte> bytes(sizeof header + std::size_t(LZ4_compressBound(int(pixels.size()))));
    header.packedSize = std::uint32_t(LZ4_compress_HC(
        reinterpret_cast<const char*>(turned.pixels.data()), reinterpret_cast<char*>(bytes.data() + sizeof header),
        int(pixels.size()), int(bytes.size() - sizeof header), LZ4HC_CLEVEL_DEFAULT));
    // The header goes in last, because packedSize is known only after packing. The buffer had room
    // for the worst case and is cut down next.
    std::memcpy(bytes.data(), &header, sizeof header);
    bytes.resize(sizeof header + header.packedSize);
    return bytes;
}

void Bitmap::SavePng(const std::filesystem::path& file) const {
    const std::vector<std::byte> bytes = EncodePng();
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    // Closing writes out what is still buffered, so that a failure there shows in the test below.
    stream.close();
    if (!stream) throw base::Unavailable(file.string() + ": cannot be written");
}

// Both parts are bytes, so their scale cancels out: a stored 64 with alpha 128 is 0.5. An alpha of
// 0 would divide by zero, and a colour byte above its alpha is clamped to 1.
Color Bitmap::Get(int x, int y) const {
    const std::uint8_t* p = pixels.data() + (std::size_t(y) * width + x) * 4;
    if (p[3] == 0) return Transparent;
    const float a = p[3];
    return {Clamp01(p[0] / a), Clamp01(p[1] / a), Clamp01(p[2] / a), a / 255};
}

// Leaves `reduced` as it was; call Reduce() after the last change if the small pictures are to
// show it.
void Bitmap::Set(int x, int y, const Color& c) {
    const std::uint32_t packed = Color{c.r * c.a, c.g * c.a, c.b * c.a, c.a}.Packed();
    std::memcpy(pixels.data() + (std::size_t(y) * width + x) * 4, &packed, 4);
}

}  // namespace engine
