/*
 * Finds the width and height of a picture in its header, without decoding any pixels.
 * GetDimensions chooses the layout by the signature at the start and reads the numbers at their
 * places there, only for JPEG walking through segments. GetWebDimensions calls it again and again
 * on a growing beginning of the file, and takes its BadData as a reason to fetch more.
 */
#include "core/formats/ImageUtilities.h"

namespace Zelk {

namespace {

constexpr size_t rangeSize = 1024, mostRanges = 12;

[[noreturn]] void Refuse() { throw base::BadData("Could not read image data"); }

uint32_t BigEndian(std::string_view bytes, size_t at, size_t count) {
    // Every read passes through here, so a header that is cut short throws instead of reading past
    // the end.
    if (at + count > bytes.size()) Refuse();
    uint32_t number = 0;
    for (unsigned char byte : bytes.substr(at, count)) number = number << 8 | byte;
    return number;
}

uint32_t LittleEndian(std::string_view bytes, size_t at, size_t count) {
    uint32_t number = 0;
    for (size_t i = 0; i < count; i++) number |= BigEndian(bytes, at + i, 1) << 8 * i;
    return number;
}

// From segment to segment, until the one that begins the frame.
ImageSize ReadJpeg(std::string_view bytes) {
    // The length counts its own two bytes but not the two of the marker: a segment at 2 with
    // length 16 is followed by one at 20.
    for (size_t at = 2; BigEndian(bytes, at, 1) == 0xFF; at += 2 + BigEndian(bytes, at + 2, 2)) {
        const uint32_t marker = BigEndian(bytes, at + 1, 1);
        // The height stands before the width here.
        if (marker >= 0xC0 && marker <= 0xC2)
            return {int(BigEndian(bytes, at + 7, 2)), int(BigEndian(bytes, at + 5, 2))};
    }
    Refuse();
}

}  // namespace

ImageSize ImageUtilities::GetDimensions(std::string_view bytes) {
    if (bytes.starts_with("BM")) return {int(LittleEndian(bytes, 18, 4)), int(LittleEndian(bytes, 22, 4))};
    if (bytes.starts_with("GIF87a") || bytes.starts_with("GIF89a"))
        return {int(LittleEndian(bytes, 6, 2)), int(LittleEndian(bytes, 8, 2))};
    if (bytes.starts_with("\x89PNG\r\n\x1A\n")) return {int(BigEndian(bytes, 16, 4)), int(BigEndian(bytes, 20, 4))};
    if (bytes.starts_with("\xFF\xD8")) return ReadJpeg(bytes);
    Refuse();
}

base::Async<ImageSize> ImageUtilities::GetWebDimensions(GetSomeBytes getSomeBytes) {
    std::string bytes;
    for (size_t range = 0; range < mostRanges; range++) {
        // Both ends are inclusive: 0 to 1023, then 1024 to 2047.
        const std::string more = co_await getSomeBytes(range * rangeSize, (range + 1) * rangeSize - 1);
        bytes += more;
        try {
            co_return GetDimensions(bytes);
        } catch (const base::BadData&) {
            // Less is the end of the file; more is all of it, from a server that knows no ranges.
            if (more.size() != rangeSize) co_return ImageSize{};
        }
    }
    base::LogError("Failed to decode format in {} iterations", mostRanges - 1);
    co_return ImageSize{};
}

}  // namespace Zelk
