/*
 * Walks through the city map as a player would, with scripts of pushes, drags and waits, and
 * checks markers, wonders, camera and the ways back home. CityFixture opens the event with a
 * number of levels passed, and that number decides what the map has to introduce on entry. Tests
 * therefore push Skip or collect a reward and wait for MapRests before they touch the map. The
 * last test places single parts on the home screen without any city.
 */
#include "hud/flow/FlowController.h"
#include "logic/bindings/LuaManager.h"
#include "meta/city/CityFixture.h"
#include "meta/city/map/GrayBuildingController.h"
#include "meta/city/markers/PoiMarkerPopupViewPresenter.h"
#include "meta/city/wonders/PassportCityStamp.h"
#include "meta/globe/EarthMark.h"
#include "meta/locations/LocationManager.h"

namespace Zelk {

using CityMap = CityFixture;

TEST_F(CityMap, AWinFillsTheLineAndLeavesTheMainRoadAlone) {
    OpenCity(0);
    ASSERT_TRUE(EnterCity());
    // The first levels are brought in by an introduction, so their markers exist only after it is
    // skipped or over.
    EXPECT_FALSE(HasMarker(4));
    Play("push Skip");
    ASSERT_TRUE(MapRests());
    EXPECT_TRUE(HasMarker(4));
    EXPECT_FALSE(HasMarker(6));

    // Level 2 is not reachable before level 1 is won, so pushing its marker must open nothing.
    Play("push level_marker_amsterdam2_0/Plate; wait 1");
    EXPECT_FALSE(IsModalOpen(ModalsType::LevelStart));
    const int stars = Service<IPlayerManager>()->StarCount();
    Play("push level_marker_amsterdam1_0/Plate; push Content/Play; board; wait 2; moves 2; done; play 1; push Go/Next");
    ASSERT_TRUE(MapRests());
    // After the win the marker of level 1 ends in _1, where it ended in _0 before.
    Play("until level_marker_amsterdam2_0/Plate/Next; until level_marker_amsterdam1_1/Plate/Stars/One");
    Wait(1);
    std::map<std::string, bool> hasDashes;
    // A line may consist of several renderers of one name, and it counts as dashed if any of them
    // is.
    for (const auto* line : Map().GetComponentsInChildren<UILineRenderer>()) hasDashes[line->Name()] |= line->LineList;
    // Using at makes a missing line fail loudly instead of passing as one without dashes.
    EXPECT_FALSE(hasDashes.at("line_amsterdam1"));
    EXPECT_TRUE(hasDashes.at("line_amsterdam2"));
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), stars);

    Play("push Bar/Home");
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));
    // The fixture starts at level 5, and the win in the city must not have moved that.
    EXPECT_EQ(Service<IPlayerManager>()->CurrentLocation()->GetLastUnlockedLevel(), "level5");
}

TEST_F(CityMap, WhatCanWaitOpensOverNoMapThatThePlayerHasChosen) {
    OpenCity(3);
    EXPECT_EQ(Service<FlowController>()->WindowsInARow, 0);
    ASSERT_TRUE(EnterCity());
    // Entering the city already counts as a window, so what can wait holds back.
    EXPECT_EQ(Service<FlowController>()->WindowsInARow, 1);
}

TEST_F(CityMap, AWonderWakesItsDecorationsAndBringsTheNextGroup) {
    const auto greyOf = [&](const char* uid) {
        return Map().Decorations(2).Find(uid)->GetComponent<engine::CanvasGroup>()->grey;
    };
    OpenCity(5);
    ASSERT_TRUE(EnterCity());
    // With five levels passed the wonder is due but not yet collected, so its decorations are
    // still grey.
    EXPECT_EQ(greyOf("amsterdam_sails"), 1);
    EXPECT_FALSE(HasMarker(6));
    Play("until Reward/Collect; wait 1.5; push Reward/Collect");
    ASSERT_TRUE(MapRests());
    EXPECT_EQ(greyOf("amsterdam_sails"), 0);
    // The balloon is not among the decorations that this wonder wakes.
    EXPECT_EQ(greyOf("amsterdam_balloon"), 1);
    EXPECT_TRUE(HasMarker(9));
    EXPECT_TRUE(Wonders()->ShouldShowGlow("amsterdam_tower"));

    // Level 10 is still out of reach, so its marker opens a panel that names it, and Go leads on
    // to the start of a level.
    Play("push level_marker_amsterdam10_0/Plate; until Content/Go; expect Panel/Content/Text 10; push Content/Go");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::LevelStart); }, 3));
}

TEST_F(CityMap, AWonderThatWasPassedOverStandsFromTheStart) {
    OpenCity(10);
    ASSERT_TRUE(EnterCity());
    // Ten passed levels put this wonder behind the player, so its decorations have colour without
    // a reward to collect first.
    EXPECT_EQ(Map().Decorations(2).Find("amsterdam_sails")->GetComponent<engine::CanvasGroup>()->grey, 0);
    EXPECT_TRUE(Wonders()->ShouldShowGlow("amsterdam_tower"));
}

TEST_F(CityMap, GlidesToItsEndsAndSpringsBackFromAZoom) {
    OpenCity(4);
    ASSERT_TRUE(EnterCity() && MapRests());
    // Held by reference, so each reading below shows where the camera is at that moment.
    const MapCamera& camera = Map().Camera();
    Play("drag 100,500 100,1300 0.15");
    const float released = camera.Position();
    Wait(1);
    // The drag is short and fast, and the map must go on moving after the finger has left it.
    EXPECT_GT(camera.Position(), released);
    Play("drag 100,500 100,1300 0.15; wait 2");
    // A second throw reaches the end of the map, where the view must stop at 8192.
    EXPECT_NEAR(camera.Viewport().Max().y, 8192, 1);

    Play("wheel 100,900 30; wait 0.7");
    // However far the wheel is turned, the zoom is held near 3 and then returns to 1.
    EXPECT_NEAR(camera.Magnification(), 3, 0.05);
    Wait(2);
    EXPECT_NEAR(camera.Magnification(), 1, 0.01);
    // Springing back must not leave the view beyond the end of the map.
    EXPECT_LE(camera.Viewport().Max().y, 8193);

    Play("pinch 540,900 100 500 0.5");
    EXPECT_GT(camera.Magnification(), 1.5);
    Wait(1);
    EXPECT_NEAR(camera.Magnification(), 1, 0.01);
}

TEST_F(CityMap, TheBackKeyClosesAWondersBubbleBeforeItLeaves) {
    OpenCity(2);
    ASSERT_TRUE(EnterCity());
    Play("push Skip");
    ASSERT_TRUE(MapRests());
    // Also when the bars have gone and come back meanwhile.
    for (const std::string window :
         {"", "push Top/Menu; until SettingsModal; wait 1; back; gone SettingsModal; wait 1; "}) {
        // The second round opens and closes the settings over the bubble first. In both, the last
        // back may close the bubble but not the city.
        Play("push Ribbon/Gift; until Bubble/Plate; " + window + "back; gone Bubble/Plate; wait 2");
        EXPECT_EQ(Screens().ShownScreen(), ScreenType::PopupCityScreen);
    }
    Play("back");
    EXPECT_TRUE(IsAt(ScreenType::EpisodeScreen));
}

TEST_F(CityMap, EveryMoveEndsAndModalsWaitForIt) {
    OpenCity(2);
    ASSERT_TRUE(EnterCity());
    Play("push Skip");
    ASSERT_TRUE(MapRests());
    // The handle is kept to see how this move ends when another one replaces it.
    const auto first = CityScreen().MoveToLevel({.LevelUid = "amsterdam10"});
    Wait(1.5);
    EXPECT_TRUE(Service<LuaManager>()->CachedEvaluateExpression("locs.IsMoveToLevelInProgress"));
    CityScreen().MoveToLevelAndOpenStartLevelModal(
        {.LevelUid = "amsterdam9", .ShouldLockByHighestAvailalbeToPlayLevel = true});
    Wait(0.2);
    // A move that is replaced still ends, and ends well, so whoever waits for it goes on.
    EXPECT_TRUE(first.Succeeded());
    EXPECT_FALSE(IsModalOpen(ModalsType::LevelStart));
    // Level 9 was asked for, but the request is bound to the highest level that can be played.
    // With two passed that is level 3.
    Play("until Content/Play; expect Panel/Ribbon/Title 3");
    EXPECT_FALSE(Service<PopupCity>()->IsMoveToLevelInProgress());
}

TEST_F(CityMap, LeadsHomeWhenTheEventEndsOrTheConnectionGoes) {
    OpenCity(4);
    ASSERT_TRUE(EnterCity() && MapRests());
    Play("push Round/Play; until Content/Play");
    // The event reads this field through its callback, so it is over from now on, with the start
    // window still open.
    secondsLeft = 0;
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));
    EXPECT_FALSE(IsModalOpen(ModalsType::LevelStart));

    // Time is restored before the second city opens, or that one would be over at once.
    secondsLeft = 1000;
    OpenCity(4, true);
    ASSERT_TRUE(EnterCity() && MapRests());
    Play("offline; until Content/Ok; back");
    EXPECT_TRUE(IsAt(ScreenType::EpisodeScreen));
}

TEST_F(CityMap, ALevelDuringWhichTheEventEndsStillBringsItsWonder) {
    OpenCity(4);
    ASSERT_TRUE(EnterCity() && MapRests());
    Play("push Round/Play; push Content/Play; board; wait 2");
    // The event is closed while level 5 is on the board, so the win comes after the city has gone.
    Service<PopupCity>()->Close();
    Play("moves 2; done; play 1; push Buttons/Next");
    ASSERT_TRUE(IsAt(ScreenType::EpisodeScreen));
    // The wonder earned by that win is still entered in the player's record, though the city
    // itself is no longer open to him.
    EXPECT_TRUE(Record().Placeables["amsterdam_windmill"].Inaugurated);
    EXPECT_FALSE(Service<ILocationManager>()->IsLocationUnlocked("amsterdam"));
}

TEST_F(CityMap, IsNoDeadScreenWithoutACity) {
    OpenCity(4);
    ASSERT_TRUE(EnterCity() && MapRests());
    Play("account reset; wait 1");
    EXPECT_TRUE(WaitUntil([&] { return !HasAny(ScreenType::PopupCity, Screens().ShownScreen()); }, 20));
    ASSERT_TRUE(Arrive(20));
    EXPECT_FALSE(Service<PopupCity>()->IsOpen());

    // The screen is forced open without a city. It does appear, and must then lead home by itself.
    Screens().ShowScreen(ScreenType::PopupCityScreen);
    ASSERT_TRUE(IsAt(ScreenType::PopupCityScreen));
    EXPECT_TRUE(IsAt(ScreenType::EpisodeScreen));
}

class CityDownload : public CityFixture {
protected:
    // The constructor runs before SetUp, so the assets are open before the player is started.
    CityDownload() { engine::Assets::Open(engine::Folders::Data()); }
};

TEST_F(CityDownload, ThatIsCutShortLeavesThePlayerAtHomeAndIsTriedAgain) {
    OpenCity(4);
    support::ExpectError("Error downloading");
    Network::Faulty.cuts = 1;
    const auto entry = Service<PopupCity>()->Enter();
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::GenericModal); }));
    // The entry is still under way behind the message, waiting for the player to try again.
    EXPECT_FALSE(entry.IsDone());

    // The fault has to be lifted before Ok is pushed, since that starts the next attempt.
    Network::Faulty.cuts = 0;
    Play("push Content/Ok");
    ASSERT_TRUE(WaitUntil([&] { return TextOf("Content/Bar/Text") == "100%"; }, 15));
    Play("push Content/Go");
    ASSERT_TRUE(MapRests());
    EXPECT_TRUE(HasMarker(5));
}

TEST_F(CityMap, PartsThatOtherScreensPlace) {
    engine::SceneObject& screen = Screens().ShownController()->GetView()->Owner();
    const auto place = [&](const char* view) -> auto& {
        return engine::Asset<engine::Template>(view)->Instantiate(&screen);
    };

    engine::SceneObject& stamp = place("city/CityStamp");
    // A reference to the live value, so the later checks see the ink change without fetching it
    // again.
    const float& ink = stamp.Find("Stamp/Ink")->GetComponent<engine::Image>()->fillAmount;
    stamp.GetComponent<PassportCityStamp>()->Setup("amsterdam");
    stamp.GetComponent<PassportCityStamp>()->SetupLocationProgress(40, 0, 0);
    EXPECT_FLOAT_EQ(ink, 0.4f);
    stamp.GetComponent<PassportCityStamp>()->SetupLocationProgress(100, 0, 0);
    // A full stamp is not shown at once: the ink starts from nothing and fills up within the two
    // seconds.
    EXPECT_EQ(ink, 0);
    Wait(2);
    EXPECT_EQ(ink, 1);

    auto& mark = *place("globe/LocationMark").GetComponent<EarthMark>();
    int disappeared = 0;
    mark.MarkerDisappeared.Add(&mark, [&](const std::string&) { disappeared++; });
    mark.Setup("amsterdam", *Service<LocationManager>());
    // The mark is first brought into view so that there is something to disappear.
    mark.SetInView(true);
    // Being told again in each frame that it is out of view must not repeat the event.
    for (int frame = 0; frame < 30; frame++, Step()) mark.SetInView(false);
    EXPECT_EQ(disappeared, 1);
    EXPECT_FALSE(mark.Owner().Active());

    auto& panel = *place("city/PoiMarkerPopup").GetComponent<PoiMarkerPopupViewPresenter>();
    panel.InitView({"NAME_PIP", "POI_TYPE_PEOPLE", "Not yet", "star", {{{"regular", 5}}}, {}, true});
    Wait(0.5);
    EXPECT_FLOAT_EQ(panel.Owner().LocalPosition().y, 130);
    EXPECT_EQ(TextOf("PoiMarkerPopup/Text"), "Not yet");
    EXPECT_FALSE(IsShown("PoiMarkerPopup/Price"));

    engine::Texture mask(8, 8, engine::Texture::Format::Single);
    mask.Fill({1, 0, 0, 1});
    // The spot is centred on a corner, so part of it falls outside the mask. The pixel at distance
    // 3 must stay untouched.
    GrayBuildingController::Paint(mask, {0, 7}, 3);
    EXPECT_EQ(mask.GetPixel(0, 7).r, 0);
    EXPECT_EQ(mask.GetPixel(3, 7).r, 1);
}

}  // namespace Zelk
