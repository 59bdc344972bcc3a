/*
 * Tests the selfie feature, from the arithmetic of its pictures to the whole flow in the game. The
 * first two tests call the cutting and composing functions on small bitmaps and need no running
 * game. Most others open the ArtSelfie window and drive permission, camera, results and sharing by
 * Play scripts. Cameras are replaced by still pictures, which have to be set before the script
 * reaches the step that uses them.
 */
#include "engine/draw/BitmapTools.h"
#include "extras/selfie/ArtSelfieViewPresenter.h"
#include "extras/selfie/SelfiePictures.h"
#include "support/game/Playing.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

TEST(SelfiePictures, ThePhotoIsTheLargestSquareWithinTheMarginsAndStandsUpright) {
    // The margins leave 512 by 288, so the height limits the side. The y of 144 is the lower
    // margin, 0.3 of 480, as y counts upwards.
    EXPECT_EQ(CalculateSquareRegionCoords(640, 480, 0.1f, 0.3f, 0.1f), (SquareRegion{177, 144, 287}));
    // Here the width decides: 0.8 of 720 is 576. The margins leave the rows from 384 to 1152, and
    // the square is centred there: 384 + (768 - 576) / 2 = 480.
    EXPECT_EQ(CalculateSquareRegionCoords(720, 1280, 0.1f, 0.3f, 0.1f), (SquareRegion{72, 480, 576}));

    engine::Bitmap frame(2, 2, engine::Black);
    frame.Set(0, 1, engine::White);
    const ArtSelfieSettings whole{.marginTopRatio = 0, .marginBottomRatio = 0, .marginSidesRatio = 0};
    EXPECT_EQ(CutPhoto(frame, 90, whole).Get(1, 1), engine::White) << "the upper left goes to the upper right";
}

TEST(SelfiePictures, PhotoAndPortraitMeetAtAWhiteLineUnderTheHeader) {
    const engine::Color red{1, 0, 0}, blue{0, 0, 1};
    // At a height of 300 the photo is 300 wide and the portrait 200, centred on nothing but set
    // against the line at column 300, with white to its right. The header shrinks from 800 by 200
    // to 601 by 150, which makes the total height 450.
    const engine::Bitmap all = ComposeShareImage({300, 300, red}, {400, 600, blue}, {800, 200, engine::Black}, 300, 2);
    ASSERT_EQ(std::pair(all.width, all.height), std::pair(601, 450));
    const std::pair<int, engine::Color> columns[] = {{0, red},    {299, red},  {300, engine::White},
                                                     {301, blue}, {500, blue}, {501, engine::White}};
    for (const auto& [x, color] : columns) EXPECT_EQ(all.Get(x, 299), color) << x;
    EXPECT_EQ(all.Get(600, 300), engine::Black);
}

class Selfie : public Playing {
protected:
    void Open() {
        StartFrom(66);
        Service<IModalsBuilder>()->Open(ModalsType::ArtSelfie);
    }
    // Shows the camera a portrait from the galleries themselves, so the best match is known
    // beforehand.
    void LookLike(const std::string& subject) {
        const auto portrait = engine::Bitmap::Load(engine::Folders::Data() / "pictures/selfie" / (subject + ".png"));
        Service<Cameras>()->SetStills({{{"still"}, engine::Scaled(portrait, 120, 120)}});
    }
};

TEST_F(Selfie, EachPhotoFindsItsOwnDoubleWhichCanBeShared) {
    Open();
    LookLike("location_singer");
    Play("answer Permission Accept; push Start/Go; wait 0.5; push Camera/Shutter; until Ready/Again");
    // Looks the item up on each call, because the second photo brings a new list.
    const auto best = [&] {
        return scene.FindComponent<ArtSelfiePersonListItem>()
            ->Owner()
            .Find("Name")
            ->GetComponent<engine::Label>()
            ->text;
    };
    EXPECT_EQ(best(), "Name: Mirelle Dauvin");

    LookLike("location_stargazer");
    Play("push Ready/Again; wait 0.5; push Camera/Shutter; until Ready/Again");
    EXPECT_EQ(best(), "Name: Honoré Vasselin");
    Play("push Galleries/3; wait 1");
    EXPECT_EQ(scene.FindComponent<PagedScroll>()->CurrentPage(), 6);
    EXPECT_TRUE(IsShown("Galleries/3/Chosen") && !IsShown("Galleries/1/Chosen"));

    Play("answer Share Accept");
    // Takes the button from page 6 itself, so that no other page's Share can be meant.
    Touch(scene.FindComponent<PagedScroll>()->Page(6)->Find("Share")->Rect()->WorldCentre().Xy());
    EXPECT_TRUE(WaitUntil([&] { return scene.FindComponent<ArtSelfieViewPresenter>()->SharesCompletedCount == 1; }));
}

TEST_F(Selfie, ARefusedCameraClosesIt) {
    Open();
    Play("answer Permission Decline; push Start/Go; gone ArtSelfieModal; until GenericModal");
}

TEST_F(Selfie, ACameraThatIsRefusedForGoodIsExplainedOnce) {
    Open();
    // The last wait gives a second explanation time to appear, which it must not.
    Play("answer Permission Never; push Start/Go; gone ArtSelfieModal; until GenericModal; wait 1; back; wait 2");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(Selfie, ItKeepsTheChosenCameraPassesOverABusyOneAndSaysSoIfAllAre) {
    Open();
    const engine::Bitmap picture(8, 8, engine::White);
    // The busy camera comes first and has no picture, so the game has to pass over it to reach the
    // front one.
    Service<Cameras>()->SetStills({{{"busy"}, {}}, {{"front"}, picture}, {{"back", false}, picture}});
    const auto camera = [&] { return scene.FindComponent<CameraView>()->Device().name; };
    Play("push Start/Go; until Camera/Turn");
    EXPECT_EQ(camera(), "front");
    // Turns to the other camera, leaves and starts again: the choice must hold, not fall back to
    // the front one.
    Play("push Camera/Turn; push Camera/Back; push Start/Go; until Camera/Turn");
    EXPECT_EQ(camera(), "back");

    Service<Cameras>()->SetStills({{{"busy"}, {}}});
    Play("push Camera/Back; push Start/Go; gone ArtSelfieModal; until GenericModal");
}

TEST_F(Selfie, LosingTheConnectionOnTheWayLeadsBackToTheStart) {
    Open();
    Play("answer Permission Accept; push Start/Go; offline");
    ASSERT_TRUE(WaitUntil([] { return !Connectivity::Reachable; }));
    support::ExpectError("Network Error");
    support::ExpectError("Request result is empty");
    // The shutter fails without a network and leads back to the start page, whose button then
    // brings up the connection window.
    Play("push Camera/Shutter; push Start/Go; until NoConnectionModal");
    EXPECT_FALSE(IsModalOpen(ModalsType::ArtSelfie));
}

TEST_F(Selfie, TheServiceTellsItsGalleries) {
    Start();
    ArtSelfieRequestsHandler client;
    client.Init(launcher->Game().WidestContext());
    const auto all = client.RequestListGalleries();
    const auto one = client.RequestViewGallery("funny");
    const auto face = client.RequestDetect("");
    // Gives all three requests time to finish before their results are read.
    Wait(1);
    EXPECT_THAT(all.Get()->gallery_ids, testing::UnorderedElementsAre("location", "world", "funny"));
    EXPECT_THAT(one.Get()->subject_ids, testing::Contains("funny_cat"));
    EXPECT_FALSE(face.Get()->IsValidGenderData());
}

}  // namespace Zelk
