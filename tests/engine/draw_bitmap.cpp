/*
 * Checks how pictures are written and read back, and that unusable bytes end in base::BadData. All
 * reading goes through Bitmap::Decode, which finds out the kind from the bytes alone. Good files
 * are made in memory or spelled out byte by byte, and the damaged ones are cut or changed from
 * good ones or written out as well.
 */
#include "base/Error.h"
#include "engine/draw/BitmapTools.h"

#include <gmock/gmock.h>
#include <turbojpeg.h>

namespace engine {

namespace {

// Only a view: the text has to live as long as the bytes are used.
std::span<const std::byte> Bytes(std::string_view text) { return std::as_bytes(std::span(text)); }

// Red, in the colours of printers.
std::string PrintersJpeg() {
    std::vector<unsigned char> inks;
    // The inks are stored inverted, 255 meaning none. So no cyan and no black, but full magenta
    // and yellow, make red.
    for (int i = 0; i < 16 * 8; i++) inks.insert(inks.end(), {255, 0, 0, 255});
    unsigned char* written = nullptr;
    unsigned long size = 0;
    void* writer = tjInitCompress();
    // With no buffer given, the library allocates one, which is why the bytes are copied before
    // tjFree.
    tjCompress2(writer, inks.data(), 16, 0, 8, TJPF_CMYK, &written, &size, TJSAMP_444, 90, 0);
    const std::string bytes(reinterpret_cast<const char*>(written), size);
    tjFree(written);
    tjDestroy(writer);
    return bytes;
}

}  // namespace

TEST(DrawImage, KeepsItsPixelsThroughFiles) {
    Bitmap image(3, 2, {1, 0, 0, 1});
    image.Set(0, 0, {0, 1, 0, 0.5f});
    image.Set(2, 1, {0, 0, 0, 0});
    for (const auto& bytes : {image.Compile(), image.EncodePng()}) {
        const Bitmap read = Bitmap::Decode(bytes);
        EXPECT_EQ(read.width, 3);
        EXPECT_EQ(read.height, 2);
        EXPECT_EQ(read.pixels, image.pixels);
    }
}

TEST(DrawImage, RefusesDamagedFiles) {
    const std::vector<std::byte> good = Bitmap(64, 64, {1, 0.5f, 0, 1}).Compile();
    const auto refused = [](std::vector<std::byte> bytes) { EXPECT_THROW(Bitmap::Decode(bytes), base::BadData); };
    refused({});
    // These lengths leave just the first four bytes, one byte less than the 24 of the header, the
    // header without pixels, and all but the last byte.
    for (const std::size_t size : {4ul, 23ul, 24ul, good.size() - 1})
        refused({good.begin(), good.begin() + long(size)});
    for (const std::size_t place : {4, 8, 12, 16, 20}) {  // version, width, height, raw size, packed size
        auto bytes = good;
        // Numbers are stored with their lowest byte first, so this changes the highest one and
        // makes each field enormous.
        bytes[place + 3] = std::byte{0xff};
        refused(bytes);
    }
    auto png = Bitmap(64, 64, {1, 0.5f, 0, 1}).EncodePng();
    // A PNG's signature and first chunk take 33 bytes, so this cuts into the header.
    png.resize(30);
    refused(png);
    refused(std::vector<std::byte>(100, std::byte{'x'}));
}

TEST(DrawImage, ReadsWhatPeopleSend) {
    const std::string jpeg = EncodeJpeg(Bitmap(16, 8, {1, 0, 0, 1}), 90), forPrinters = PrintersJpeg();
    // The length is given because the data contains zeros, where a plain string would end.
    constexpr std::string_view gif("GIF89a\x01\0\x01\0\x80\0\0\xff\0\0\0\0\0,\0\0\0\0\x01\0\x01\0\0\x02\x02\x44\x01\0;",
                                   35);
    for (const auto bytes : {Bytes(jpeg), Bytes(forPrinters), Bytes(gif)}) {
        const Bitmap picture = Bitmap::Decode(bytes);
        // The GIF is a single point and is told apart by its length. The other two are 8 high.
        EXPECT_EQ(picture.height, bytes.size() == gif.size() ? 1 : 8);
        EXPECT_GT(picture.Get(0, 0).r, 0.95f);
        EXPECT_LT(picture.Get(0, 0).g, 0.05f);
    }
}

// Each of them has ended the game, or stopped it.
TEST(DrawImage, RefusesWhatPeopleShouldNotSend) {
    using namespace std::literals;
    // The s at the end of each literal keeps the zeros inside it. Sizes claimed in a header must
    // be refused before memory is set aside for them: 20,000 x 20,000 points at four bytes would
    // take 1.6 GB.
    const std::pair<const char*, std::string> files[] = {
        {"a PNG that ends before its pixels", "\x89PNG\r\n\x1a\n\0\0\0\rIHDR"
                                              "\x00\x00\x00\x40\x00\x00\x00\x40\x08\x06\0\0\0\xaa\x69\x71\xde"
                                              "\0\0\x10\0IDATxx"s},
        {"a PNG of 20,000 x 20,000 points", "\x89PNG\r\n\x1a\n\0\0\0\rIHDR"
                                            "\x00\x00\x4e\x20\x00\x00\x4e\x20\x08\x06\0\0\0\xe3\x70\x46\x39"s},
        {"a compiled picture of 1 GB in 24 bytes", "MTEX\1\0\0\0\0\x40\0\0\0\x40\0\0\0\0\0\x40\0\0\0\0"s},
        {"a GIF without a picture", "GIF89a\xff\xff\xff\xff\0\0\0;"s},
        {"a kind that nobody needs", "BM\x46\0\0\0\0\0\0\0\x36\0\0\0\x28\0\0\0\x01\0\0\0\x01\0\0\0\x01\0\x18\0"s}};
    for (const auto& [what, file] : files) EXPECT_THROW(Bitmap::Decode(Bytes(file)), base::BadData) << what;
}

}  // namespace engine
