/*
 * Builds small views from JSON on a bare canvas and checks single UI components: sliding panels,
 * handed-on taps, picture effects, nested scrolling, rectangle arithmetic and object pools. The
 * fixture opens a window, simulates the clock and opens the assets before it creates the canvas.
 * Tests create objects with Make, advance them with Play or Tap and read the result from the
 * components. One test of pure functions needs no fixture.
 */
#include "base/Clock.h"
#include "base/Json.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw_fixture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/LayoutGroup.h"
#include "support/CalmFinger.h"
#include "ui/components/ModalsSlideDownAnimation.h"
#include "ui/components/RaycastTargetBasedOnRaycastMasks.h"
#include "ui/components/SceneExtensions.h"
#include "ui/components/SpriteArrayAnimator.h"
#include "ui/components/UIShearEffect.h"
#include "ui/components/UvImageScroller.h"
#include "ui/pools/ActivePoolItem.h"
#include "ui/pools/AsyncGoPool.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

using namespace engine;

class ComponentsTest : public testing::Test {
protected:
    ComponentsTest() {
        TestWindow();
        Screen::SetPixels({1080, 1920});
        base::Clock::Simulate({});
        Assets::Open(Folders::Data());
        canvas = &SceneObject::Create("Canvas").AddComponent<Canvas>().Owner();
    }
    // The scene goes first because its objects use the assets, tweens and frames that are reset
    // after it.
    ~ComponentsTest() override {
        scene.Unload();
        Touches::Reset();
        Rx::Reset();
        Tween::Reset();
        base::Frame::Reset();
        Assets::Close();
        base::Clock::Reset();
    }

    SceneObject& Make(const char* json) {
        const Template view(base::ParseJson(json), "View");
        // A failed expectation does not stop here: the view is built all the same, and the test is
        // marked as failed.
        EXPECT_THAT(view.Errors(), testing::IsEmpty());
        return view.Instantiate(canvas);
    }
    void Play(double seconds) {
        // The allowance keeps rounding in the sum of 0.02 steps from adding a frame.
        for (double end = base::Clock::Time() + seconds - 1e-6; base::Clock::Time() < end;) scene.Step(0.02);
    }
    // From the middle of the screen.
    void Tap(Vec2 offset) {
        Play(0.02);
        support::LookFirst(Screen::Size() / 2 + offset, [this] { Play(0.02); });
        Touches::Press(0, Screen::Size() / 2 + offset);
        Play(0.02);
        Touches::Release(0, Screen::Size() / 2 + offset);
        Play(0.02);
    }

    Scene scene;
    SceneObject* canvas;
};

TEST_F(ComponentsTest, APanelSlidesAndTellsOnceThatItIsHidden) {
    auto& panel = Make(R"({"rect": {}, "ModalsSlideDownAnimation": {}})");
    auto& animation = *panel.GetComponent<ModalsSlideDownAnimation>();
    std::string told;
    animation.Show();
    EXPECT_EQ(panel.LocalPosition().y, 2000);
    Play(0.4);
    EXPECT_EQ(panel.LocalPosition().y, 300);
    animation.Hide([&] { told += "first"; });
    // The panel is already on its way out, so this second callback is dropped and only "first" is
    // told.
    animation.Hide([&] { told += "second"; });
    Play(0.2);
    EXPECT_EQ(told, "");
    Play(3);
    EXPECT_EQ(told, "first");

    animation.Hide([&] { told += "although it has come back"; });
    // Showing it again cancels the pending hide, and its callback must stay silent for the rest of
    // the test.
    animation.Show();
    auto& still = Make(R"({"rect": {}, "ModalsSlideDownAnimation": {"_useSlideAnim": false}})");
    still.GetComponent<ModalsSlideDownAnimation>()->Hide([&] { told += " late"; });
    // Without the slide the hiding is still told late: not yet after 1.9 seconds, but by 2.1.
    Play(1.9);
    EXPECT_EQ(told, "first");
    Play(0.2);
    EXPECT_EQ(told, "first late");
}

TEST_F(ComponentsTest, TapsAreHandedOnAndThoseOutsideAreTold) {
    // "Filter" comes last and covers the whole view, so it meets each tap first. "Hole" marks the
    // part where it stays silent. "Buy" is inactive and not interactable, yet it must receive the
    // click handed on by "Card".
    auto& view = Make(R"({"rect": {"anchors": "stretch"}, "children": [
        {"name": "Card", "rect": {"size": [200, 200]}, "Image": {}, "Button": {}, "ButtonDelegate": {"_delegateButton": "@Buy"}},
        {"name": "Buy", "active": false, "Button": {"interactable": false}},
        {"name": "Hole", "rect": {"position": [300, 0], "size": [100, 100]}, "Image": {"raycastTarget": false}},
        {"name": "Filter", "rect": {"anchors": "stretch"},
         "RaycastTargetBasedOnRaycastMasks": {"copyRaycastStateFromMasks": ["@Hole"]}}]})");
    std::string told;
    view.Find("Buy")->GetComponent<Button>()->Clicked.Add([&] { told += "bought "; });
    view.GetComponentInChildren<RaycastTargetBasedOnRaycastMasks>()->ClickHandled.Add([&] { told += "outside "; });
    Tap({300, 0});
    EXPECT_EQ(told, "");
    Tap({0, 0});
    // The filter tells of the tap and still lets the card have it. Which of the two comes first is
    // left open.
    EXPECT_THAT(told, testing::AnyOf("outside bought ", "bought outside "));
}

TEST_F(ComponentsTest, PicturesTurnFitLeanAndWander) {
    auto& view = Make(R"({"children": [
        {"name": "Coin", "Image": {}, "Rotate": {}, "SpriteArrayAnimator": {"_image": "@Coin", "_playOnEnable": true,
         "_loop": false, "_delayBetweenFrames": 1, "_sprites": ["small_de", "small_fr", "small_it"]}},
        {"name": "Photo", "rect": {"size": [300, 10]}, "Image": {"sprite": "small_de"}, "LayoutSize": {}, "ImageSizeFitter": {}},
        {"name": "Band", "UvImageScroller": {"_horizontalScrollSpeed": -0.5, "_startScrollOnAwake": true}},
        {"name": "Tag", "UIShearEffect": {"shear": 0.5}}]})");
    auto& coin = *view.Find("Coin");
    Play(1.5);
    // Each picture stays for one second, so 1.5 seconds show the second of three.
    EXPECT_EQ(coin.GetComponent<Image>()->sprite.Name(), "small_fr");
    // The coin turns 100 degrees a second, which makes 150. One frame is 2 degrees, and the
    // tolerance allows for one.
    EXPECT_NEAR(coin.LocalAngles().y, 150, 2.1);
    Play(3.5);
    // After 5 seconds it rests on the last picture because it does not loop. Switching it off
    // brings back the first.
    EXPECT_EQ(coin.GetComponent<Image>()->sprite.Name(), "small_it");
    coin.SetActive(false);
    EXPECT_EQ(coin.GetComponent<Image>()->sprite.Name(), "small_de");
    // The width of 300 is kept and the height follows the picture: 225 means a ratio of 4 to 3.
    EXPECT_FLOAT_EQ(view.GetComponentInChildren<LayoutSize>()->preferred.y, 225);
    // 5 seconds at -0.5 make -2.5, and the whole turns are taken off, leaving -0.5.
    EXPECT_NEAR(view.GetComponentInChildren<UvImageScroller>()->Offset().x, -0.5, 0.02);
    // The lean adds half the height to x: 10 + 0.5 * 20 = 20, while y stays.
    EXPECT_EQ(view.GetComponentInChildren<UIShearEffect>()->Leaning().Point({10, 20}), Vec3(20, 20));
}

TEST_F(ComponentsTest, AListLeavesSidewaysDragsToThePagerAroundIt) {
    auto& view =
        Make(R"({"rect": {"size": [800, 800]}, "ScrollView": {"horizontal": true, "vertical": false}, "children": [
        {"name": "Pages", "rect": {"size": [2400, 800]}, "children": [
            {"name": "List", "rect": {"size": [800, 800]}, "Image": {}, "ScrollView": {},
             "children": [{"name": "Rows", "rect": {"size": [800, 2400]}}]}]}]})");
    auto &pager = *view.GetComponent<ScrollView>(), &list = *view.Find("Pages/List")->GetComponent<ScrollView>();
    Play(0.02);
    Touches::Press(0, Screen::Size() / 2);
    for (float step = 0; step < 5; step++) {
        // Each step goes 40 sideways and 10 along the list, so the sideways part decides that the
        // pager takes the drag.
        Touches::Move(0, Screen::Size() / 2 + Vec2{40, 10} * step);
        Play(0.02);
    }
    EXPECT_TRUE(pager.IsDragged() && !list.IsDragged());
    // A target beyond the range is cut to 1.
    ScrollVerticalToNormalizedPosition(list, 1.7f, 0.2f);
    Play(0.3);
    EXPECT_FLOAT_EQ(list.VerticalPosition(), 1);
}

TEST(Rectangles, TellHowFarOneSticksOut) {
    // Rectangles are given as x, y, width and height. Sharing an edge at x = 2 counts as meeting;
    // a gap of 0.1 does not.
    EXPECT_TRUE(Intersect({0, 0, 2, 2}, {2, 0, 2, 2}) && !Intersect({0, 0, 2, 2}, {2.1f, 0, 2, 2}));
    Vec2 overstepping;
    EXPECT_TRUE(Contains({0, 0, 10, 10}, {1, 1, 2, 2}, overstepping));
    // Each axis holds outer edge minus inner edge for the nearer pair: 0 - 1 = -1 at the low side,
    // against 10 - 3 = 7 at the high one.
    EXPECT_EQ(overstepping, (Vec2{-1, -1}));
    EXPECT_FALSE(Contains({0, 0, 10, 10}, {9, 4, 2, 2}, overstepping));
    // Here x is 10 - 11 = -1 and y is 10 - 6 = 4. An x of -1 came out above as well, so only the
    // returned truth tells whether the rectangle fits.
    EXPECT_EQ(overstepping, (Vec2{-1, 4}));
}

TEST_F(ComponentsTest, APooledItemSwitchesOnlyItsList) {
    auto& model = Make(R"({"ActivePoolItem": {"_initialized": true}, "children": [
        {"name": "Gone", "Image": {}}, {"name": "Shine", "Image": {}}]})");
    // Both images are registered on the model before the pool exists, so that spawned copies carry
    // the list.
    for (auto* image : model.GetComponentsInChildren<Image>())
        model.GetComponent<ActivePoolItem>()->RegisterComponent(image);
    GoPool pool(model, canvas);
    auto& item = pool.Spawn();
    auto& shine = *item.Find("Shine")->GetComponent<Image>();
    EXPECT_TRUE(shine.Enabled());
    // One listed component is gone before the release, which must pass over it and still switch
    // off the other.
    item.Find("Gone")->DestroyNow();
    pool.Release(item);
    // The released item stays active; only its listed components are switched off.
    EXPECT_TRUE(item.Active() && !shine.Enabled());
}

TEST_F(ComponentsTest, AnUnloadedPoolLoadsAgain) {
    AsyncGoPool pool("widgets/Button", canvas), lost("no/such/view", canvas);
    // The second round proves that unloading brings the pool back to its first state, where asking
    // for it throws.
    for (int round = 0; round < 2; round++) {
        EXPECT_THROW(pool.Pool(), base::BadCall);
        // Two loads overlap, and both must succeed.
        auto first = pool.LoadPrefab(), second = pool.LoadPrefab();
        Play(0.4);
        ASSERT_TRUE(first.Succeeded() && second.Succeeded());
        base::Ref button = &pool.Pool().Spawn();
        pool.UnloadPrefab();
        // The item is returned after its pool was unloaded. There is nothing to keep it for, so it
        // is destroyed and the reference becomes empty.
        GoPool::ReleaseToPool(button.Get());
        Play(0.02);
        EXPECT_FALSE(button);
    }
    EXPECT_THROW(lost.LoadPrefab().Get(), base::NotFound);
}

}  // namespace

}  // namespace Zelk
