/*
 * Plays the globe screen in a running game and checks where it turns, how it zooms, and where its
 * pins lead. The base fixture opens the screen through the journal, waits for the intro and the
 * turning to end, and reads focus, facing and zoom from the Globe component. The derived fixture
 * starts with a city focused whose assets are still to be fetched, so that its tests can vary the
 * network. Screens and turns take many frames, so checks that depend on them poll with a time
 * limit instead of reading once.
 */
#include "assets/bundles/LocationBundleManager.h"
#include "core/device/Connectivity.h"
#include "meta/globe/EarthViewPresenter.h"
#include "player/IEpisodes.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "support/game/Playing.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

namespace {

class OnTheGlobe : public Playing {
protected:
    // ASSERT_TRUE needs a function returning void, so this helper gives no result to its caller.
    void OpenFrom(int level) {
        StartFrom(level);
        Play("push Bar/Journal; push Ways/Globe");
        ASSERT_TRUE(IsAt(ScreenType::EarthScreen));
    }
    // The screen type may already match while the transition still runs, so both conditions must
    // hold.
    bool IsAt(ScreenType screen) {
        return WaitUntil([&] { return !Screens().IsTransitionInProgress() && Screens().ShownScreen() == screen; }, 15);
    }
    // The end of the intro does not mean that the globe stands still; the rotation is asked
    // separately.
    bool Rests() {
        return WaitUntil([&] { return Earth().IsIntroFinished() && !Earth().Rotation().IsOnItsWay(); }, 15);
    }
    void Focus(const std::string& uid) {
        scene.FindComponent<GlobeCitiesList>()->SelectLocation(uid);
        // If the turn had not begun yet, Rests would be true at once, so a second passes before it
        // is asked.
        Wait(1);
        ASSERT_TRUE(Rests());
        ASSERT_EQ(Focused(), uid);
    }
    Globe& Earth() { return *scene.FindComponent<Globe>(); }
    std::string Focused() { return scene.FindComponent<EarthViewPresenter>()->CurrentlyFocusedLocation(); }
    // The uid must name a place the globe knows, because the result of DirectionOf is
    // dereferenced.
    float Facing(const std::string& uid) { return Earth().Sphere().Facing(*Earth().DirectionOf(uid)); }
};

TEST_F(OnTheGlobe, ItTurnsToTheNewestCityFollowsADragAndSpringsBackFromAZoom) {
    OpenFrom(20);
    Play("tap 10,200");
    Wait(1);
    EXPECT_TRUE(Earth().IsIntroFinished()) << "a touch hurries the intro";
    Wait(1);
    ASSERT_TRUE(Rests());
    const std::string city = Focused();
    EXPECT_EQ(city, "coast");
    EXPECT_GT(Facing(city), 0.95f);
    EXPECT_TRUE(Earth().IsLocationMarkVisible(city));

    // The resting zoom is the reference for both gestures. Each must lower the value at once and
    // then let it drift back to within 1 of this number.
    const float farthest = Earth().Rotation().Zoom();
    Play("wheel Globe/Earth 3; wait 0.2");
    EXPECT_LT(Earth().Rotation().Zoom(), farthest - 10);
    Wait(2.5);
    EXPECT_NEAR(Earth().Rotation().Zoom(), farthest, 1);
    Play("pinch Globe/Earth 100 500 0.5");
    EXPECT_LT(Earth().Rotation().Zoom(), farthest - 50);
    EXPECT_GT(Facing(city), 0.95f) << "two fingers do not turn it";
    Wait(2);
    EXPECT_NEAR(Earth().Rotation().Zoom(), farthest, 1);

    const engine::Vec2 size = engine::Screen::Size();
    // The third argument serves for both ends, so the drag is level at 40% of the height. It runs
    // from 10% to 90% of the width, which on a screen 1080 wide is 108 to 972.
    Play(fmt::format("drag {0},{2} {1},{2} 0.6", size.x * 0.1f, size.x * 0.9f, size.y * 0.4f));
    ASSERT_TRUE(Rests());
    EXPECT_LT(Facing(city), 0.3f);
    EXPECT_FALSE(Earth().IsLocationMarkVisible(city));
}

TEST_F(OnTheGlobe, EachPlaceInSightIsFoundAgainWhereItIsDrawn) {
    OpenFrom(20);
    ASSERT_TRUE(Rests());
    const GlobeSphere& sphere = Earth().Sphere();
    // Nine latitudes from -80 to 80 and eighteen longitudes from -180 to 160 give 162 directions,
    // with the poles left out.
    for (float latitude = -80; latitude < 90; latitude += 20) {
        for (float longitude = -180; longitude < 180; longitude += 20) {
            const engine::Vec3 place = sphere.DirectionOf(latitude, longitude);
            // Places near the rim or behind the globe are skipped, since the way back from the
            // screen is checked just for those well in view.
            if (sphere.Facing(place) < 0.4f) continue;
            // For unit vectors a product of 0.9999 allows an error of about 0.8 degrees.
            EXPECT_GT(sphere.DirectionAt(sphere.Project(place)).value_or(engine::Vec3{}).Dot(place), 0.9999f);
        }
    }
    EXPECT_GT(Earth().DirectionOf("paris")->Dot(sphere.DirectionOf(48.9f, 2.4f)), 0.998f) << "Paris stands on France";
    // A point far beside the globe must give an empty result, not the nearest place on it.
    EXPECT_FALSE(sphere.DirectionAt({5000, 0}));
}

TEST_F(OnTheGlobe, ASecondTapOnAFinishedCityVisitsItOnTheWayHomeAndOnAComingOneLeadsNowhere) {
    OpenFrom(20);
    Wait(4);
    Focus("cairo");
    Play("push cairo/Pin; wait 2");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::EarthScreen);

    Focus("airport");
    Play("push airport/Pin");
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));
    // The visit is a replay: the saved location stays the main road, so leaving the episode leads
    // back to level 20.
    EXPECT_EQ(Service<IPlayerManager>()->Player()->PlayerDO().CurrentLocationUid.View(), "MainProgression");
    EXPECT_EQ(Service<IEpisodicScenesManager>()->ScreenMode, EpisodeScreenMode::Replay);
    Play("push Safe/Exit; push Level/Play; until StartLevelModal 5");
    EXPECT_THAT(TextOf("StartLevelModal/Panel/Ribbon/Title"), testing::HasSubstr("20"));
}

TEST_F(OnTheGlobe, TheBackKeyAsksWhetherToQuitAndTakesTheQuestionBack) {
    OpenFrom(20);
    Play("back; wait 1");
    EXPECT_TRUE(Service<IModalsManager>()->IsShowingAModal());
    Play("back; wait 1");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

// The mountains are the next city, and have not been fetched yet.
class BeforeADownload : public OnTheGlobe {
protected:
    // The test framework runs the constructor before SetUp, so the asset folder is chosen before
    // OpenFrom starts the game.
    BeforeADownload() { engine::Assets::Open(engine::Folders::Data()); }

    void SetUp() override {
        OpenFrom(12);
        Wait(4);
        Focus("mountains");
    }
    bool Opens(ModalsType window) {
        return WaitUntil([&] { return IsModalOpen(window); }, 30);
    }
};

TEST_F(BeforeADownload, OfflineTheGlobeSaysSoAndOnlineItLeadsOnThroughTheLoadingWindow) {
    Play("offline; wait 2; push mountains/Pin");
    ASSERT_TRUE(Opens(ModalsType::NoConnectionModal));
    // The pin is not pushed again. Coming back online is enough to carry the same request from the
    // notice to the loading window.
    Play("online");
    ASSERT_TRUE(Opens(ModalsType::CityLoading));
    ASSERT_TRUE(WaitUntil([&] { return TextOf("Content/Bar/Text") == "100%"; }, 15));
    Play("push Content/Go");
    EXPECT_TRUE(IsAt(ScreenType::EpisodeScreen));
}

TEST_F(BeforeADownload, OneThatFailsWhileItsWindowWaitsInLineEndsInTheNotice) {
    support::ExpectError("Error downloading");
    Network::Faulty.cuts = 1;
    // The hold keeps windows waiting until the download has failed. It is let go after the manager
    // stops loading, so the failure is already known when the line moves on.
    base::Hold inLine = Service<IGenericModalsBlocker>()->Block("test", 100);
    Play("push mountains/Pin");
    ASSERT_TRUE(WaitUntil([&] { return !Service<LocationBundleManager>()->IsLocationBeingLoaded("mountains"); }));
    Wait(0.5);
    inLine.LetGo();
    EXPECT_TRUE(Opens(ModalsType::GenericModal));
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::EarthScreen);
}

}  // namespace

}  // namespace Zelk
