#include "services/device/AndroidPermissionsController.h"
#include "social/webchat/QrCodeReaderController.h"
#include "support/game/Playing.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

class QrReader : public Playing {
protected:
    static engine::Bitmap PictureOfCode() {
        constexpr const char* modules[] = {
            "#######...###.#######",  //
            "#.....#.###.#.#.....#", "#.###.#...###.#.###.#", "#.###.#.##..#.#.###.#", "#.###.#..#..#.#.###.#",
            "#.....#.#..#..#.....#", "#######.#.#.#.#######", ".........#...........", "#####.###..#.#.#.#.#.",
            "###.##.#.#.##...##..#", "...##.####..##.#.#.#.", ".#...#.....##...####.", ".####.#####.###..#.##",
            "........#.#.#...#.#.#", "#######.####.#.#.#.#.", "#.....#........#.###.", "#.###.#.##.#.....#..#",
            "#.###.#.##.####.#.#..", "#.###.#.#...#.##.#...", "#.....#.#######...#..", "#######.##..#...#..#.",
        };
        // A code of 21 by 21 modules at 4 pixels covers 84 pixels, which with a margin of 30 fits
        // into 200 by 150.
        constexpr int count = 21, pixels = 4, margin = 30;
        engine::Bitmap picture(200, 150, engine::White);
        for (int y = 0; y < count * pixels; y++) {
            for (int x = 0; x < count * pixels; x++) {
                // The first module row gets the highest y: 0 lands on 150 - 30 - 0 = 120, and 83
                // on 37.
                if (modules[y / pixels][x / pixels] == '#')
                    picture.Set(margin + x, picture.height - margin - y, engine::Black);
            }
        }
        return picture;
    }

    void Open(Outcome answer) {
        StandIns::Preset(StandIn::Permission, answer);
        Service<IModalsBuilder>()->Open<QrCodeReaderController>([this](QrCodeReaderController& reader) {
            reader.OnQrCodeRead.Add([this](const std::string& code) { codes.push_back(code); });
        });
    }

    std::vector<std::string> codes;
};

TEST_F(QrReader, LooksThroughTheBackCameraFirstAndPassesACodeOnOnce) {
    StartFrom(2);
    // The code is only before the front camera, which is listed first, so nothing can be read
    // until the switch.
    Service<Cameras>()->SetStills(
        {{{"front", true}, PictureOfCode()}, {{"back", false, 90}, {200, 100, engine::White}}});
    Open(Outcome::Accept);
    ASSERT_TRUE(WaitUntil([&] { return IsShown("Frame/Switch"); }, 5));
    Wait(0.5);
    const auto& camera = *scene.FindComponent<CameraView>();
    const engine::SceneObject& picture = *camera.Owner().Find("Picture");
    EXPECT_EQ(camera.Device().name, "back");
    // The picture is turned against the camera's 90 degrees: 360 - 90 = 270.
    EXPECT_EQ(picture.LocalAngles().z, 270);
    EXPECT_NEAR(picture.Rect()->Size().y, camera.Owner().Rect()->Size().x, 0.1) << "it fills the frame on its side";

    ASSERT_TRUE(Tap("Frame/Switch"));
    EXPECT_TRUE(WaitUntil([&] { return !IsModalOpen(ModalsType::QrCodeReaderModal); }, 5));
    // Exactly one entry, although the still shows the code for as long as the camera runs.
    EXPECT_THAT(codes, testing::ElementsAre("moss-4711"));
}

TEST_F(QrReader, SaysSoAndStopsWithoutThePermission) {
    StartFrom(2);
    Service<Cameras>()->SetStills({{{"front"}, PictureOfCode()}});
    Open(Outcome::Decline);
    EXPECT_TRUE(WaitUntil([&] { return TextOf("Ribbon/Title") == "May we?"; }, 5));
    Wait(0.5);
    EXPECT_FALSE(IsModalOpen(ModalsType::QrCodeReaderModal));
    EXPECT_THAT(codes, testing::IsEmpty());
}

}  // namespace Zelk
