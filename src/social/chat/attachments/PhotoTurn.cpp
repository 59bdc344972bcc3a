/*
 * Walks through the segments of a JPEG to its Exif notes and translates their orientation into
 * quarter turns. Other formats, and photographs without such notes, give 0.
 */
#include "social/chat/attachments/PhotoTurn.h"

#include <cstdint>
#include <string>

namespace Zelk {

using std::string_view_literals::operator""sv;

namespace {

// What lies beyond the end reads as 0.
uint32_t NumberIn(std::string_view bytes, size_t at, size_t size, bool isBigEndian) {
    uint32_t number = 0;
    for (size_t i = 0; i < size && at + i < bytes.size(); i++) {
        const uint32_t byte = static_cast<unsigned char>(bytes[at + i]);
        // The bytes 01 12 in big-endian order and 12 01 in little-endian order both give 0x0112.
        number |= byte << 8 * (isBigEndian ? size - 1 - i : i);
    }
    return number;
}

// The notes are a small TIFF file, whose first list has the orientation.
int TurnsInNotes(std::string_view tiff) {
    constexpr size_t entrySize = 12;
    constexpr uint32_t orientation = 0x0112;
    const bool isBigEndian = tiff.starts_with("MM");
    const size_t list = NumberIn(tiff, 4, 4, isBigEndian), count = NumberIn(tiff, list, 2, isBigEndian);
    // The entries follow a count of two bytes, which also bounds the loop to 65535 rounds in a
    // damaged file.
    for (size_t entry = list + 2; entry < list + 2 + count * entrySize; entry += entrySize) {
        if (NumberIn(tiff, entry, 2, isBigEndian) != orientation) continue;
        // The value lies 8 bytes into the entry. Mirrored sides, such as 2 or 5, fall through to
        // 0.
        const uint32_t side = NumberIn(tiff, entry + 8, 2, isBigEndian);
        return side == 6 ? 1 : side == 3 ? 2 : side == 8 ? 3 : 0;
    }
    return 0;
}

}  // namespace

int QuarterTurnsOfPhoto(std::string_view jpeg) {
    if (!jpeg.starts_with("\xFF\xD8")) return 0;
    for (size_t at = 2; at + 4 < jpeg.size() && jpeg[at] == '\xFF';) {
        const size_t length = NumberIn(jpeg, at + 2, 2, true);
        const std::string_view segment = jpeg.substr(at + 4, length);
        if (jpeg[at + 1] == '\xE1' && segment.starts_with("Exif\0\0"sv)) return TurnsInNotes(segment.substr(6));
        // The length includes its own two bytes but not the marker's: from 2, a length of 16 leads
        // to 20. Even a length of 0 moves on.
        at += 2 + length;
    }
    return 0;
}

}  // namespace Zelk
