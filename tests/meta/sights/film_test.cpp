/*
 * Checks how films are decoded, fitted to the screen and addressed, and how shipped pictures get
 * into the device's cache. Decoding works on the bytes of one sample clip held in memory, asked
 * for frames out of order, cut in half or replaced by something else. The remaining tests call
 * plain functions or work in a temporary folder, and none starts the game.
 */
#include "base/File.h"
#include "base/Frame.h"
#include "engine/assets/Folders.h"
#include "engine/audio/AudioClip.h"
#include "engine/film/Film.h"
#include "meta/sights/PoiCacheFiles.h"
#include "meta/sights/film/POIFullScreenPlayer.h"
#include "meta/sights/film/VideoPostViews.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace Zelk {

static std::string SampleFilm() { return *base::ReadFile(engine::Folders::Data() / "pictures/sights/windmill.mp4"); }

TEST(SightsFilm, IsReadInAnyOrder) {
    engine::Film film(SampleFilm());
    EXPECT_NEAR(film.Length(), 8, 0.1);
    const engine::Bitmap first = film.FrameFrom(0)->picture;
    ASSERT_EQ(first.width, 768);
    // The sky is taken near the highest row and the grass at row 60, so rows count from the
    // bottom. A picture upside down or with red and blue swapped would fail here.
    const engine::Color sky = first.Get(10, first.height - 4), grass = first.Get(4, 60);
    EXPECT_GT(sky.b, sky.r + 0.3f);
    EXPECT_GT(grass.g, grass.b + 0.2f);

    // The times jump ahead and then back, so frames cannot depend on being read in sequence.
    for (const double time : {0.5, 6.25, 1.0}) EXPECT_NEAR(film.FrameFrom(time)->time, time, 0.06);
    EXPECT_NE(film.FrameFrom(2)->picture.pixels, first.pixels);
    // Asking beyond the end of about 8 seconds gives no frame, and must not stop the first one
    // from being read again.
    EXPECT_FALSE(film.FrameFrom(9));
    EXPECT_EQ(film.FrameFrom(0)->picture.pixels, first.pixels);

    const std::vector<float> sound = film.Sound();
    // Two channels share one list, so the count is halved before it is divided by the rate.
    EXPECT_NEAR(double(sound.size()) / 2 / engine::AudioClip::Rate, 8, 0.1);
    EXPECT_GT(std::ranges::max(sound), 0.05f);
}

TEST(SightsFilm, EndsWhereItIsCutAndRefusesWhatIsNone) {
    const std::string whole = SampleFilm();
    engine::Film half(whole.substr(0, whole.size() / 2));
    EXPECT_TRUE(half.FrameFrom(1));
    EXPECT_FALSE(half.FrameFrom(7));
    // Nothing at all, a piece too short to be a film, and an ffconcat list, which is text naming
    // another file to open. The list has to be refused, not followed.
    for (const std::string& bytes :
         {std::string(), whole.substr(0, 100), std::string("ffconcat version 1.0\nfile a.mp4\n")}) {
        EXPECT_THROW(engine::Film{bytes}, base::BadData);
    }
}

TEST(SightsFilm, FitsTheScreenEitherWay) {
    const auto sizeOf = [](DeviceOrientation orientation, float aspect) {
        return POIFullScreenPlayer::PoseFor(orientation, {1080, 1920}, aspect, 0).size;
    };
    // Upright, the width of 1080 sets the limit: 1080 / (16 / 9) = 607.5. On its side the film has
    // 1920 along its length: 1920 / 2.35 = 817. A square one is held by the short side, 1080.
    EXPECT_NEAR(sizeOf(DeviceOrientation::FaceUp, 16 / 9.0f).y, 607.5, 0.1);
    EXPECT_NEAR(sizeOf(DeviceOrientation::LandscapeLeft, 2.35f).y, 817, 0.1);
    EXPECT_NEAR(sizeOf(DeviceOrientation::LandscapeRight, 1).x, 1080, 0.1);
}

TEST(SightsFilm, AnIdCannotLeaveItsPlaceInTheAddress) {
    EXPECT_TRUE(
        EmbedAddressOf("v.example", "https://v.example/watch?v=a-1").starts_with("https://v.example/embed/a-1?"));
    // Dots, slashes and question marks of an id are percent-encoded, so only the last question
    // mark begins the query.
    EXPECT_TRUE(EmbedAddressOf("v.example", "../x?y").starts_with("https://v.example/embed/%2E%2E%2Fx%3Fy?"));
}

TEST(SightsPictures, OnlyPlainNamesAreCopiedAndOnlyCopiesAreListed) {
    const auto folder = std::filesystem::temp_directory_path() / ("sights-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder / "shipped");
    std::filesystem::create_directories(folder / "device/cache");
    base::WriteFile(folder / "outside", "secret");
    base::WriteFile(folder / "shipped/new", "picture");
    base::WriteFile(folder / "shipped/old", "picture");
    // The lines are a name with a Windows line end that the device already lists, an empty line, a
    // path out of the folder, a name without a file, and one that is really new.
    base::WriteFile(folder / "shipped" / PoiCacheFiles::Manifest, "old\r\n\n../outside\nmissing\nnew\n");
    base::WriteFile(folder / "device/cache" / PoiCacheFiles::Manifest, "old\n");

    const auto copying = std::make_shared<PoiCacheFiles>()->CopyFiles(folder / "shipped", folder / "device/cache");
    // The copying goes on as frames pass, so a few are stepped by hand before the result is read.
    for (int frame = 0; frame < 10; frame++) base::Frame::Step(0.016);
    EXPECT_TRUE(copying.Succeeded());
    EXPECT_EQ(base::ReadFile(folder / "device/cache" / PoiCacheFiles::Manifest), "old\nnew\n");
    EXPECT_TRUE(std::filesystem::exists(folder / "device/cache/new"));
    // The device's list already named this one, so it is not copied again even though its file is
    // absent.
    EXPECT_FALSE(std::filesystem::exists(folder / "device/cache/old"));
    EXPECT_FALSE(std::filesystem::exists(folder / "device/outside"));
    std::filesystem::remove_all(folder);
}

}  // namespace Zelk
