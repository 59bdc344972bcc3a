/*
 * Packs pixels into a compact binary form with LZ4 and unpacks them again. A header of six 32-bit
 * numbers goes before the packed data, and ReadTexture checks it against the length of the input
 * before it allocates anything. Broken input throws BadData.
 */
#include "content/art/Texture.h"

#include "base/Error.h"

#include <lz4.h>
#include <lz4hc.h>

#include <array>
#include <cstring>

namespace content {

static constexpr uint32_t version = 1;
using Header = std::array<uint32_t, 6>;  // magic, version, width, height, raw size, packed size

static uint32_t Magic() {
    uint32_t magic;
    std::memcpy(&magic, "MTEX", 4);
    return magic;
}

std::string WriteTexture(const Pixels& pixels, bool small) {
    const int raw = static_cast<int>(pixels.colours.size() * 4);
    // Room for the worst case, since data that does not compress grows a little. The string is cut
    // to the packed size at the end.
    std::string bytes(sizeof(Header) + LZ4_compressBound(raw), '\0');
    const char* from = reinterpret_cast<const char*>(pixels.colours.data());
    char* to = bytes.data() + sizeof(Header);
    const int room = LZ4_compressBound(raw);
    // Both ways give the same LZ4 format, so reading need not know which was used.
    const int packed = small ? LZ4_compress_HC(from, to, raw, room, 9) : LZ4_compress_default(from, to, raw, room);
    const Header header = {Magic(),       version,         uint32_t(pixels.width), uint32_t(pixels.height),
                           uint32_t(raw), uint32_t(packed)};
    std::memcpy(bytes.data(), header.data(), sizeof(Header));
    bytes.resize(sizeof(Header) + packed);
    return bytes;
}

Pixels ReadTexture(std::string_view bytes) {
    Header header{};
    if (bytes.size() >= sizeof(Header)) std::memcpy(header.data(), bytes.data(), sizeof(Header));
    const auto [magic, number, width, height, raw, packed] = header;
    // Input shorter than a header leaves it zero and fails at the first test, before the
    // subtraction could wrap around. The limit on the sides keeps the product within 32 bits:
    // 16384 × 16384 × 4 is 2 to the power of 30.
    if (magic != Magic() || number != version || width > 16384 || height > 16384 || raw != width * height * 4 ||
        packed != bytes.size() - sizeof(Header)) {
        throw base::BadData("not a texture, or a cut one");
    }
    Pixels pixels(static_cast<int>(width), static_cast<int>(height));
    const int size = LZ4_decompress_safe(bytes.data() + sizeof(Header), reinterpret_cast<char*>(pixels.colours.data()),
                                         static_cast<int>(packed), static_cast<int>(raw));
    // A negative result means broken data, a smaller one that pixels are missing.
    if (size != static_cast<int>(raw)) throw base::BadData("a damaged texture");
    return pixels;
}

}  // namespace content
