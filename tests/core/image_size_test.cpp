/*
 * Reads picture sizes from the first bytes of PNG, GIF, BMP and JPEG data, once from a complete
 * string and once through a callback that hands out byte ranges. The JPEG builder places the size
 * behind a segment of chosen length, which decides how far a reader has to go.
 */
#include "core/formats/ImageUtilities.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

namespace {

using namespace Zelk;
using namespace std::string_literals;

// 640 by 480, behind a segment of that many bytes.
std::string Jpeg(int before) {
    // The segment length is written high byte first and includes its own two bytes: 16 becomes 00
    // 10 and is followed by 14 filler bytes. The height comes before the width, and the s suffix
    // keeps the zero bytes in the string.
    return "\xFF\xD8\xFF\xE0"s + char(before >> 8) + char(before) + std::string(size_t(before - 2), 'x') +
           "\xFF\xC2\0\x11\x08\x01\xE0\x02\x80"s;
}

TEST(ImageSizeTest, ReadsFourFormatsAndRefusesWhatIsCutShort) {
    // GIF and BMP store the low byte first, so 40 01 is 320. The BMP height is signed, and CE FF
    // FF FF reads as -50.
    const std::pair<std::string, ImageSize> cases[] = {
        {"\x89PNG\r\n\x1A\n\0\0\0\x0DIHDR\0\0\x02\x80\0\0\x01\xE0"s, {640, 480}},
        {"GIF89a\x40\x01\xF0\0"s, {320, 240}},
        {"BM" + std::string(16, 0) + "\x64\0\0\0\xCE\xFF\xFF\xFF"s, {100, -50}},
        {Jpeg(16), {640, 480}}};
    for (const auto& [bytes, size] : cases) {
        EXPECT_EQ(ImageUtilities::GetDimensions(bytes), size);
        for (size_t length = 0; length < bytes.size(); length++)
            EXPECT_THROW(ImageUtilities::GetDimensions(bytes.substr(0, length)), base::BadData);
    }
}

TEST(ImageSizeTest, FetchesNoMoreThanItNeeds) {
    support::ExpectError("Failed to decode format in");
    struct Case {
        std::string file;
        int width, requests;
    };
    const std::string rest(50'000, 'x');
    // A size behind 3000 bytes takes three requests. Behind 20,000 the search gives up after
    // twelve with a width of 0, and data of no known format ends it after one.
    for (const Case& wanted : {Case{Jpeg(3000) + rest, 640, 3}, {Jpeg(20'000) + rest, 0, 12}, {"no picture", 0, 1}}) {
        int requests = 0;
        auto size = ImageUtilities::GetWebDimensions([&](size_t first, size_t last) {
            requests++;
            base::Promise<std::string> bytes;
            // The last position is part of the range, hence the + 1. The promise is resolved
            // before it is returned, so the result is ready without a frame step.
            bytes.Resolve(wanted.file.substr(first, last - first + 1));
            return bytes.Future();
        });
        EXPECT_EQ(size.Get().width, wanted.width);
        EXPECT_EQ(requests, wanted.requests);
    }
}

}  // namespace
