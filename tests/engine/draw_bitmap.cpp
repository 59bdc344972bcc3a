#include "base/Error.h"
#include "engine/draw/Bitmap.h"

#include <gmock/gmock.h>

namespace engine {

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
    for (const std::size_t size : {4ul, 23ul, 24ul, good.size() - 1})
        refused({good.begin(), good.begin() + long(size)});
    for (const std::size_t place : {4, 8, 12, 16, 20}) {  // version, width, height, raw size, packed size
        auto bytes = good;
        bytes[place + 3] = std::byte{0xff};
        refused(bytes);
    }
    auto png = Bitmap(64, 64, {1, 0.5f, 0, 1}).EncodePng();
    png.resize(30);
    refused(png);
    refused(std::vector<std::byte>(100, std::byte{'x'}));
}

}  // namespace engine
