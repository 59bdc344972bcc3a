/*
 * Builds small widgets from JSON, lets a few frames pass and compares the places and sizes that
 * the layout components give them. The later tests change the size of the screen or the reading of
 * the orientation sensor and check that margins, cameras and panels follow. Results appear only
 * after Play, because the components do their work in the frames. The sensor is shared by all
 * tests and is put back after each.
 */
#include "WidgetStage.h"
#include "engine/ui/LayoutGroup.h"
#include "ui/layout/CustomLayoutGroup.h"
#include "ui/layout/Fitters.h"
#include "ui/layout/OrientationRotator.h"
#include "ui/layout/SafeAreaProvider.h"

using namespace Zelk;
using engine::Screen, engine::Vec2;

namespace {

class Layouts : public WidgetStage {
protected:
    // The sensor is static and would otherwise carry the last turn into the next test.
    void TearDown() override {
        OrientationTracker::Sensor = DeviceOrientation::Unknown;
        WidgetStage::TearDown();
    }
    // 500 wide and 400 high, with three elements of 100 and a child that is none.
    CustomLayoutGroup& Line(const std::string& components) {
        // The trailing comma lets the three copies stand in a row before the last child. That one
        // has no CustomLayoutElement, so the group passes over it.
        const std::string element = R"({"rect": {"size": [100, 100]}, "CustomLayoutElement": {}},)";
        auto& group = Add<CustomLayoutGroup>(R"({"rect": {"size": [500, 400]}, )" + components + R"(, "children": [)" +
                                             element + element + element + R"({"name": "Plate"}]})");
        Play(0.02);
        return group;
    }
    // The index counts all children, so 3 is the Plate.
    static engine::RectTransform& Child(const engine::Component& parent, size_t index) {
        return *parent.Owner().Children().at(index)->Rect();
    }
};

TEST_F(Layouts, LinesPlaceTheirElements) {
    // Places are measured from the upper left corner, with y going down below zero. In the first
    // case three elements and two gaps take 320 of 500. The remaining 180 give each element 60
    // more room, so the step is 100 + 60 + 10 = 170 and the last stands at 340. Without the
    // expansion the line keeps its 320 and is centred: it begins at (500 - 320) / 2 = 90 and its
    // last element is at 310.
    const struct {
        std::string group;
        Vec2 first, last, pivot;
    } cases[] = {
        {R"("CustomHorizontalLayoutGroup": {"Spacing": 10})", {0, 0}, {340, 0}, {0, 1}},
        {R"("CustomHorizontalLayoutGroup": {"Spacing": 10, "ForceSpaceExpand": false, "ChildAlignment": "MiddleCenter"})",
         {90, -200},
         {310, -200},
         {0, 0.5f}},
        {R"("CustomHorizontalLayoutGroup": {"PaddingRight": 20, "ChildAlignment": "LowerRight"})",
         {160, -400},
         {480, -400},
         {1, 0}},
        {R"("CustomVerticalLayoutGroup": {"PaddingTop": 10})", {0, -10}, {0, -270}, {0, 1}},
        {R"("CustomVerticalLayoutGroup": {"PaddingBottom": 10, "ChildAlignment": "LowerCenter"})",
         {250, -130},
         {250, -390},
         {0.5f, 0}},
    };
    for (const auto& [json, first, last, pivot] : cases) {
        auto& group = Line(json);
        EXPECT_THAT(Child(group, 0).AnchoredPosition(), IsAt(first.x, first.y)) << json;
        EXPECT_THAT(Child(group, 2).AnchoredPosition(), IsAt(last.x, last.y)) << json;
        // The pivot follows the alignment, so the places above are those of different corners.
        // With LowerRight they are right edges: 160, 320 and 480, which leaves the padding of 20.
        EXPECT_EQ(Child(group, 1).Pivot(), pivot) << json;
    }
}

TEST_F(Layouts, LinesChangeOnlyWhenElementsDoOrWhenAsked) {
    auto& group = Line(
        R"("CustomHorizontalLayoutGroup": {"ForceSpaceExpand": false, "PaddingLeft": 5, "_wrapTransform": "@Plate"},
                          "CustomContentSizeFitter": {"_horizontalFitOption": "SizeDelta"})");
    // Lets a frame pass before it reads the left edge of the third element, so each use also gives
    // the group its chance to react.
    const auto last = [&] { return Play(0.02), Child(group, 2).AnchoredPosition().x; };
    // The padding of 5 and three elements of 100. The group takes this as its width, and the Plate
    // is stretched around the same line.
    EXPECT_THAT(group.Owner().Rect()->Size(), IsAt(305, 400));
    EXPECT_THAT(Child(group, 3).Size(), IsAt(305, 100));
    Child(group, 0).SetSizeDelta({50, 100});
    // A new size alone moves nothing: the third element is still at 5 + 200. After SetDirty it
    // goes to 5 + 50 + 100 = 155.
    EXPECT_EQ(last(), 205);
    group.SetDirty();
    EXPECT_EQ(last(), 155);
    Child(group, 1).Owner().SetActive(false);
    // Switching an element off is noticed without SetDirty, and leaves 5 + 50. In manual mode
    // below even that is no longer noticed.
    EXPECT_EQ(last(), 55);
    group.SetManualRefreshOnly(true);
    Child(group, 1).Owner().SetActive(true);
    EXPECT_EQ(last(), 55);

    group.ChildExpandHeight = true;
    group.RefreshEverything();
    // The second refresh checks that the stretched height of 400 is not taken for the element's
    // own. Otherwise the 100 could not come back when the expansion ends.
    group.RefreshEverything();
    EXPECT_EQ(Child(group, 0).Size().y, 400);
    group.ChildExpandHeight = false;
    group.RefreshEverything();
    EXPECT_EQ(Child(group, 0).Size().y, 100);
}

TEST_F(Layouts, FittersFollowTheirRoom) {
    auto& room = *Add(R"({"rect": {"size": [320, 500]}, "children": [{"ScaleToAbsoluteSize": {}},
        {"WidthStretchAnchoringWithLimit": {"_minWidth": 300}},
        {"rect": {"size": [101, 9]}, "GridLayout": {}, "DynamicCellSizeForGridLayout": {"_aspectRatio": 1.5}},
        {"HeightStretchWithLimit": {"_margin": 200, "_minHeight": 900, "_maxHeight": 1500}}]})")
                      .Rect();
    EXPECT_THAT(Child(room, 0).Owner().LocalScale(), IsAt(0.5, 0.5));
    // The cell takes the grid's width of 101, and 101 * 1.5 = 151.5 is rounded to 152.
    EXPECT_THAT(Child(room, 2).GetComponent<engine::GridLayout>()->cell, IsAt(101, 152));
    // One parent above the upper limit, one below the lower and one between them, which is
    // followed exactly.
    for (const auto& [parent, width] : {std::pair(1000.0f, 640), {200, 300}, {500, 500}}) {
        room.SetSizeDelta({parent, 500});
        Play(0.02);
        EXPECT_EQ(Child(room, 1).Size().x, width);
    }
    // The margin comes off before the limits apply: 800 - 200 is raised to 900, 1300 - 200 stays
    // 1100, and 3000 - 200 is cut to 1500.
    for (const auto& [parent, height] : {std::pair(800.0f, 900), {1300, 1100}, {3000, 1500}}) {
        room.SetSizeDelta({500, parent});
        Play(0.02);
        EXPECT_EQ(Child(room, 3).Size().y, height);
    }

    // What is measured by the height looks the same on a tablet as on a phone, only wider.
    Screen::SetPixels({1536, 2048});
    auto& scaled =
        Add(R"({"InverseCanvasScaler": {"_wrongReferenceResolution": [1080, 1920], "_wrongMatchWidthOrHeight": 1}})");
    // The size has the shape of the screen, as 852 / 1136 and 1536 / 2048 are both 0.75. The scale
    // then brings the 1136 up to the full height of 1920.
    EXPECT_THAT(scaled.Rect()->SizeDelta(), IsAt(852, 1136));
    EXPECT_NEAR(scaled.LocalScale().y * 1136, 1920, 0.1);
}

TEST_F(Layouts, SomePhonesHaveMarginsOfTheirOwn) {
    const engine::Rect told{0, 7, 100, 100};
    // What the device told is replaced for this size of screen. 102 stay free below and 2796 - 102
    // - 2597 = 97 above. The same screen on its side is not replaced.
    EXPECT_EQ(SafeAreaProvider::OverrideSafeArea(told, {1290, 2796}), engine::Rect({0, 102, 1290, 2597}));
    EXPECT_EQ(SafeAreaProvider::OverrideSafeArea(told, {2796, 1290}), told);

    Screen::SetPixels({1290, 2796});
    Play(0.02);
    // Turns pixels into the units of the layout, which is 1080 wide on these 1290 pixels.
    const float points = 1080 / 1290.0f;
    auto& lifted = Add(R"({"SafeAreaCorrection": {"_offsetDirection": "Bottom", "_offset": 10}})");
    auto& lowered = Add(R"({"rect": {"anchors": "stretch"}, "SafeAreaCorrection": {"_type": "ExpandFromTopOnly"}})");
    auto& screen =
        Add(R"({"rect": {"anchors": "stretch"}, "children": [{"HeightStretchWithLimit": {"_margin": 200}}]})");
    Play(0.05);
    const auto& window = Child(*screen.Rect(), 0);
    // The window is measured against the safe height and not the whole screen, and is anchored at
    // the middle of the safe part, a little above half.
    EXPECT_NEAR(window.Size().y, 2597 * points - 200, 0.1);
    EXPECT_NEAR(window.AnchorMin().y, (102 + 2597 / 2.0f) / 2796, 0.001);
    EXPECT_THAT(lifted.Rect()->AnchoredPosition(), IsAt(0, 10 + 102 * points));
    // This type gives up only the 97 at the top and keeps the strip at the bottom.
    EXPECT_THAT(lowered.Rect()->Size(), IsAt(1080, (2796 - 97) * points));
    EXPECT_THAT(View("Curtains/Safe")->Rect()->Size(), IsAt(1080, 2597 * points));
}

TEST_F(Layouts, TabletsFollowTheDeviceOnLevelsAndMaps) {
    using enum DeviceOrientation;
    auto& tracker = dynamic_cast<OrientationTracker&>(*context.Resolve<IOrientationTracker>());
    // Sets the sensor, lets the time pass and tells which orientation the tracker has accepted,
    // which need not be that of the sensor.
    const auto turn = [&](DeviceOrientation to, double seconds) {
        OrientationTracker::Sensor = to;
        Play(seconds);
        return tracker.GetCurrentDeviceOrientation();
    };
    Go(ScreenType::SideMapScreen);
    EXPECT_EQ(turn(LandscapeRight, 0.1), Portrait);  // a phone
    Go(ScreenType::PassportScreen);
    Screen::SetPixels({1536, 2048});
    // Init comes after the change of size, so that the tracker works with a tablet from here on.
    // The passport screen still keeps it upright.
    tracker.Init(*screens);
    EXPECT_EQ(turn(LandscapeRight, 0.1), Portrait);
    // The sensor goes back before the map opens, so that the turn below begins from an upright
    // position.
    turn(Portrait, 0);
    Go(ScreenType::SideMapScreen);

    auto& top = Add(
        R"({"rect": {"anchors": "stretch"}, "OrientationRotator": {}, "children": [{"rect": {"position": [0, 400]}}]})");
    auto& panel = *top.Children()[0];
    const auto& eye =
        Add<engine::Camera>(R"({"Camera": {"perspective": true}, "CameraOrientationRotator": {"_camera": "@"}})");
    EXPECT_EQ(turn(LandscapeRight, 0.6), LandscapeRight);
    // The panel stood 400 above the middle. The turn puts it to the side, and the scale of 0.75,
    // the short side of the screen by the long one, makes that 300.
    EXPECT_THAT(panel.LocalPosition(), IsAt(-300, 0));
    EXPECT_THAT(panel.LocalScale(), IsAt(0.75, 0.75));
    EXPECT_NEAR(engine::DeltaAngle(panel.LocalAngles().z, 90), 0, 0.01);
    EXPECT_NEAR(eye.fieldOfView, 80, 0.01);
    EXPECT_THAT(tracker.GetOrientationRotatedVector({1, 0}, true), IsAt(0, -1));
    // A device lying flat says nothing about its sides, so the last orientation stays.
    EXPECT_EQ(turn(FaceUp, 0.1), LandscapeRight);

    // The 4 / 3 is the long side of the screen by the short one, 2048 / 1536.
    EXPECT_FLOAT_EQ(
        Add<MapCameraOrientationRotator>(R"({"Camera": {}, "MapCameraOrientationRotator": {"_camera": "@"}})")
            .FieldOfViewScale(),
        0.55f + 0.53f * 4 / 3);
    auto& overlay = Add<LandscapeOrientationOverlay>(
        R"({"rect": {"anchors": "stretch"}, "children": [{"name": "Holder"}, {"name": "Frame"}],
        "LandscapeOrientationOverlay": {"_holder": "@Holder", "_frameHolder": "@Frame", "_leftFrame": "@Frame", "_rightFrame": "@Frame"}})");
    // The frame stays hidden even though the device is on its side, until the tutorial forces it.
    EXPECT_FALSE(Child(overlay, 1).IsActive());
    overlay.SetTutorialForce(true);
    Play(0.02);
    EXPECT_TRUE(Child(overlay, 1).IsActive());
    EXPECT_EQ(Child(overlay, 1).Size().x, 380);

    auto& late = Add("Button");
    // The button joins when the turn is already over and has to take up the same angle.
    late.SetParent(&top);
    Play(0.05);
    EXPECT_NEAR(engine::DeltaAngle(late.LocalAngles().z, 90), 0, 0.01);

    turn(PortraitUpsideDown, 0.1);
    // Two turns are under way, so the time is twice the 0.6 that one was given above. The panel
    // ends on the opposite side from before.
    turn(LandscapeLeft, 1.2);  // waits for the turn before it
    EXPECT_THAT(panel.LocalPosition(), IsAt(300, 0));
    EXPECT_THAT(tracker.Gravity(), IsAt(-9.81, 0));

    // The sensor still says LandscapeLeft. Leaving the map is enough to turn everything upright
    // again.
    Go(ScreenType::PassportScreen);
    Play(0.6);
    EXPECT_THAT(panel.LocalPosition(), IsAt(0, 400));
    EXPECT_THAT(panel.LocalScale(), IsAt(1, 1));
    EXPECT_NEAR(eye.fieldOfView, 60, 0.01);
}

// 44 points of a phone are 120 of the game's.
TEST_F(Layouts, AllThatCanBeTappedIsLargeEnough) {
    int count = 0;
    for (const std::string name :
         {"widgets/Book", "modals/NoConnectionModal", "modals/GenericModal", "screens/EpisodeScreen"}) {
        auto& view = engine::Asset<engine::Template>(name)->Instantiate(View("Screens"));
        Play(1);
        for (const auto* button : view.GetComponentsInChildren<engine::Button>(true)) {
            // A group does not lay out its inactive children, so the size of such a button means
            // nothing yet. Other hidden buttons are measured too.
            if (button->Owner().Parent()->GetComponent<CustomLayoutGroup>() && !button->IsActive()) continue;
            const Vec2 size = button->Owner().Rect()->Size();
            EXPECT_GE(std::min(size.x, size.y), 120) << button->Owner().Path();
            count++;
        }
    }
    // Guards against a test that passes because it found hardly any buttons.
    EXPECT_GT(count, 25);
    EXPECT_THAT(errors, testing::IsEmpty());
}

}  // namespace
