/*
 * Decodes a HEIC photograph from the source tree and checks its size, which way up it is, and that
 * a cut-off copy is refused.
 */
#include "base/Error.h"
#include "base/File.h"
#include "engine/draw/Bitmap.h"

#include <gtest/gtest.h>

namespace engine {

TEST(Heic, APhotographStandsUprightAndADamagedOneIsRefused) {
    const std::string file = base::ReadFile("tests/engine/red_over_blue.heic").value();
    const auto bytes = std::as_bytes(std::span(file));
    const Bitmap picture = Bitmap::Decode(bytes);
    ASSERT_EQ(picture.width, 96);
    ASSERT_EQ(picture.height, 64);
    // Rows count from the bottom, so red at 60 of 64 is the upper half.
    EXPECT_GT(picture.Get(10, 60).r, 0.9f);
    EXPECT_GT(picture.Get(10, 4).b, 0.9f);
    EXPECT_THROW(Bitmap::Decode(bytes.first(100)), base::BadData);
}

}  // namespace engine
