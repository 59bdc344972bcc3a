/*
 * Drives the user interface as a player would: it builds objects from JSON, presses, moves and
 * lifts fingers or types, steps the scene frame by frame and checks who was told and where things
 * ended up. Touches are worked off in the next step, so a press or move without a step after it
 * has no effect yet. Much of it is about time: a tap may be refused if its target is new, has
 * moved or was just uncovered, which is why there is a patient tap and an immediate one. Screen,
 * touches and keyboard are shared by the whole program, and the fixture resets the touches before
 * and after each test.
 */
#include "engine/app/Application.h"
#include "engine/scene/Capsule.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/LayoutGroup.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Slider.h"
#include "engine/ui/TextInput.h"
#include "support/CalmFinger.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using namespace engine;
using testing::ElementsAre;

namespace {

// A screen of 1080 × 1920 with one overlay canvas.
class Ui : public testing::Test {
protected:
    // With 1080 × 1920 pixels one point is one pixel, so the tests can use the same numbers for
    // fingers and rectangles.
    Ui() {
        Touches::Reset();
        Screen::SetPixels({1080, 1920});
        canvas = &SceneObject::Create("canvas").AddComponent<Canvas>().Owner();
    }
    ~Ui() override { Touches::Reset(); }

    // A view on the canvas, centred, from the JSON of one object.
    SceneObject& Show(const char* json) {
        // The template is kept for the whole test, next to the object made from it. Errors in the
        // JSON show up here and not as a puzzling failure later.
        auto& made = *templates.emplace_back(std::make_unique<Template>(base::ParseJson(json), "view"));
        EXPECT_THAT(made.Errors(), ElementsAre());
        SceneObject& object = made.Instantiate(canvas);
        // One frame passes, so the object has its layout but has been in sight for only 16
        // milliseconds. That matters to tests that tap at once.
        Step();
        return object;
    }
    // Time in these tests is counted in frames of 16 milliseconds: 60 of them are 0.96 seconds.
    void Step(int frames = 1) {
        while (frames-- > 0) scene.Step(0.016);
    }
    // For tests that are not about timing: LookFirst gets the place and a way to let frames pass
    // before the finger comes down. Tests of the timing itself use TapAtOnce.
    void Tap(Vec2 at) {
        support::LookFirst(at, [this] { Step(); });
        TapAtOnce(at);
    }
    void TapAtOnce(Vec2 at) {
        Touches::Press(0, at);
        Step(2);
        Touches::Release(0, at);
        Step();
    }
    // Moves in even steps, one for each frame, so the number of frames sets the speed. The finger
    // stays down at the end and the caller has to release it.
    void Drag(Vec2 from, Vec2 to, int frames = 8) {
        Touches::Press(0, from);
        Step();
        for (int i = 1; i <= frames; i++) {
            Touches::Move(0, Lerp(from, to, float(i) / float(frames)));
            Step();
        }
    }

    Scene scene;
    SceneObject* canvas;
    std::vector<std::unique_ptr<Template>> templates;
};

constexpr Vec2 centre{540, 960};

// Gives the templates something to call by name. The description below is what lets JSON find the
// component and its methods.
struct Catcher : Component {
    DESCRIBED;
    std::string said;
    void Say(const std::string& what) { said += what; }
    void Count(int times) { said += std::to_string(times); }
};
DESCRIBE(Catcher, BASE(Component), METHOD(Say), METHOD(Count));

}  // namespace

TEST_F(Ui, TheScreenIsMeasuredInPoints) {
    struct Case {
        Vec2 pixels, size;
    };
    // The shape of the screen is held between 3:4 and 9:21, and the smaller fit to 1080 × 1920
    // sets the scale. For example 1536 × 2048 is scaled to a height of 1920 and is 1440 wide,
    // while 1080 × 4000 is too tall and is cut to 2520.
    for (auto [pixels, size] :
         {Case{{540, 960}, {1080, 1920}}, Case{{1080, 2340}, {1080, 2340}}, Case{{1536, 2048}, {1440, 1920}},
          Case{{3000, 1920}, {1440, 1920}}, Case{{1080, 4000}, {1080, 2520}}}) {
        Screen::SetPixels(pixels);
        EXPECT_EQ(Screen::Size(), size);
        // The middle of the glass is the middle of the points, also where part of the screen is
        // left unused.
        EXPECT_NEAR((Screen::FromPixels(pixels / 2) - size / 2).Length(), 0, 1);
        Step();
        EXPECT_EQ(canvas->Rect()->WorldRect(), Rect(0, 0, size.x, size.y));
    }
    Screen::SetPixels({1080, 2340}, {0, 60, 0, 120});
    auto& safe = SceneObject::Create("safe", canvas).AddComponent<SafeArea>().Owner();
    Step();
    // The second inset is at the bottom, where y is 0, and the fourth at the top: 2340 - 60 - 120
    // leaves 2160.
    EXPECT_EQ(safe.Rect()->WorldRect(), Rect(0, 60, 1080, 2160));
}

TEST_F(Ui, ATouchGoesToTheFrontAndUpToItsHandler) {
    auto& view = Show(R"({"rect": {"size": [400, 400]}, "children": [
        {"name": "Back", "rect": {"size": [300, 300]}, "Image": {}, "Button": {}, "children": [
            {"name": "Text", "rect": {"size": [100, 100]}, "Image": {}}]},
        {"name": "Glass", "rect": {"size": [400, 400]}, "Image": {"raycastTarget": false}},
        {"name": "Front", "rect": {"position": [150, 0], "size": [100, 100]}, "Image": {}}]})");
    auto& button = *view.Find("Back")->GetComponent<Button>();
    int clicks = 0;
    button.Clicked.Add([&] { clicks++; });
    // The finger lands on the image called Text, which has no button, so the touch climbs to its
    // parent Back. Glass lies in front of both but lets touches through.
    Tap(centre);
    EXPECT_EQ(clicks, 1);
    // Front covers 100 to 200 to the right of the centre and takes this touch although it has no
    // button. The next tap, 160 to the left, is just outside Back, which reaches to 150.
    Tap(centre + Vec2{120, 0});  // behind the other one
    Tap(centre + Vec2{-160, 0});
    EXPECT_EQ(clicks, 1);

    // Lifted elsewhere it was not meant.
    Step(16);
    Touches::Press(0, centre);
    Step();
    EXPECT_TRUE(button.IsPressed());
    Touches::Move(0, centre + Vec2{0, 500});
    Step();
    EXPECT_FALSE(button.IsPressed());
    Touches::Release(0, centre + Vec2{0, 500});
    Step();
    EXPECT_EQ(clicks, 1);

    // Each switch is turned off alone and back on before the next, so a click that slips through
    // points to the one that failed.
    button.interactable = false;
    Tap(centre);
    button.interactable = true;
    auto& group = view.AddComponent<CanvasGroup>();
    group.interactable = false;
    Tap(centre);
    group.interactable = true;
    group.catchesTouches = false;
    Tap(centre);
    group.catchesTouches = true;
    Touches::SetUiEnabled(false);
    Tap(centre);
    Touches::SetUiEnabled(true);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Ui, ATapCountsIfItCanHaveBeenMeant) {
    auto& view = Show(R"({"children": [
        {"name": "Buy", "rect": {"size": [300, 120]}, "Image": {}, "Button": {"decides": true}},
        {"name": "Beside", "rect": {"position": [200, 0], "size": [90, 120]}, "Image": {}, "Button": {}},
        {"name": "Next", "rect": {"size": [300, 120]}, "Image": {}, "Button": {}}]})");
    std::string said;
    for (const char* name : {"Buy", "Beside", "Next"}) {
        // Buy and Next lie in the same place with Next in front. Turning Next off uncovers Buy
        // under a finger that is still tapping.
        view.Find(name)->GetComponent<Button>()->Clicked.Add(&view, [&said, name] { said += std::string(name) + " "; });
    }
    Touches::SimpleTap.Add(&view, [&](const Gesture&) { said += "tap "; });
    SceneObject &next = *view.Find("Next"), &buy = *view.Find("Buy");
    constexpr Vec2 beside{200, 0};
    // One tap after each of these pauses, in seconds.
    const auto taps = [&](std::initializer_list<double> pauses, Vec2 offset = {}) {
        // Each pause is rounded to whole frames and passes before its tap, so 0.1 becomes 6
        // frames. The log is emptied on return, and each call tells just its own taps.
        for (const double pause : pauses) {
            Step(int(pause / 0.016 + 0.5));
            TapAtOnce(centre + offset);
        }
        return std::exchange(said, {});
    };

    // A refused tap on a button is not passed on as a tap on the world either, or the log would
    // say "tap".
    EXPECT_EQ(taps({0.1}), "") << "nobody has seen it yet";
    EXPECT_EQ(taps({0.1, 0.1, 0.1}), "Next tap Next tap ") << "who taps on gets on, but a double tap is one";
    EXPECT_EQ(taps({0.4, 0.4}), "Next tap Next tap ") << "these were two";
    EXPECT_EQ(taps({0}, beside), "Beside tap ") << "another spot, at once";

    next.SetActive(false);
    EXPECT_EQ(taps({0.3, 0.3, 0.3, 0.3, 0.3}), "") << "whoever only taps on buys nothing";
    // The same button refused pauses of 0.3 seconds and takes one of 0.6: each tap in the same
    // place starts the wait for a deciding button again.
    EXPECT_EQ(taps({0.6}), "Buy tap ") << "he has stopped, and looked";
    EXPECT_EQ(taps({0.6}, beside), "Beside tap ");
    // The tap before was elsewhere, so going to Buy was a choice and 0.2 seconds are enough.
    EXPECT_EQ(taps({0.2}), "Buy tap ") << "he has chosen beside it, and now he buys";
    buy.SetActive(false);
    // Buy is gone, but a tap so soon in the same place still belongs to the purchase and must not
    // reach what lay behind the button.
    EXPECT_EQ(taps({0.05}), "") << "the second half of that";
    EXPECT_EQ(taps({0.3, 0.05, 0.05}), "tap tap tap ") << "the world is played as fast as fingers are";
    buy.SetActive(true);
    EXPECT_EQ(taps({0.6}), "Buy tap ");
    buy.SetActive(false);
    Step(60);
    // Showing a button again starts its time in sight anew. With 0.4 seconds it is too early,
    // while 0.6 were enough above.
    buy.SetActive(true);
    EXPECT_EQ(taps({0.4}), "") << "nobody has tapped there, but it is new";

    Step(60);
    buy.SetLocalPosition({0, 300, 0});
    Step();
    EXPECT_EQ(taps({0.4}, {0, 300}), "") << "it has moved under the finger";
    auto& button = *buy.GetComponent<Button>();
    button.interactable = false;
    Step(60);
    button.interactable = true;
    Step();
    EXPECT_EQ(taps({0.4}, {0, 300}), "") << "it has not been willing for long";

    Step(60);
    auto& cover = Show(R"({"rect": {"position": [0, 300], "size": [200, 200]}, "Image": {}, "Button": {}})");
    Step(60);
    // The cover has a button of its own without a listener here, so the tap is told but nothing is
    // bought.
    EXPECT_EQ(taps({0}, {80, 300}), "tap ");
    cover.DestroyNow();
    EXPECT_EQ(taps({0.4}, {0, 300}), "") << "it has not been in sight for long";
}

TEST_F(Ui, WhoSwipesDoesNotTap) {
    auto& list = Show(R"({"rect": {"size": [800, 800]}, "Image": {}, "ScrollView": {}, "children": [
        {"name": "Rows", "rect": {"size": [800, 3000]}, "children": [
            {"name": "Buy", "rect": {"size": [300, 120]}, "Image": {}, "Button": {"decides": true}},
            {"name": "Next", "rect": {"position": [0, 200], "size": [300, 120]}, "Image": {}, "Button": {}}]}]})");
    std::string said;
    for (const char* name : {"Buy", "Next"}) {
        auto& button = *list.Find("Rows")->Find(name)->GetComponent<Button>();
        button.Clicked.Add(&list, [&said, name] { said += std::string(name) + " "; });
    }
    Touches::SwipeEnd.Add(&list, [&](const Gesture&) { said += "swipe "; });
    // A quick stroke of two frames. The log is read after the release, so it holds both what the
    // button and what the gesture told.
    const auto swipe = [&](double pause, Vec2 from, Vec2 way) {
        Step(int(pause / 0.016 + 0.5));
        Drag(centre + from, centre + from + way, 2);
        Touches::Release(0, centre + from + way);
        Step();
        return std::exchange(said, {});
    };
    // The button reaches 150 to either side. Going across from -80 by 130 ends at 50, still on it,
    // so the distance moved has to tell a swipe from a tap, not the place where the finger is
    // lifted.
    constexpr Vec2 buy{-80, 0}, next{-80, 200}, slip{0, 20}, across{130, 0}, up{0, 50};

    EXPECT_EQ(swipe(0.1, buy, slip), "") << "nobody has seen it yet";
    EXPECT_EQ(swipe(0.3, buy, slip), "") << "and he goes on";
    EXPECT_EQ(swipe(0.6, buy, slip), "Buy ") << "a calm tap may slip a little, also on a list";
    EXPECT_EQ(swipe(0.6, buy, across), "swipe ");
    Step(60);
    Drag(centre + buy, centre + buy + Vec2{50, 0}, 2);
    // The last 20 points come with the release and not with a move. They have to count too, or the
    // stroke would still pass for a tap that slipped.
    Touches::Release(0, centre + buy + Vec2{70, 0});
    Step();
    EXPECT_EQ(std::exchange(said, {}), "swipe ") << "it has gone on in the frame in which it was lifted";
    // A button that decides nothing is clicked even by a stroke that stays on it, in contrast to
    // Buy above.
    EXPECT_EQ(swipe(0.6, next, across), "Next swipe ");
    EXPECT_EQ(swipe(0.1, next, slip), "");
    const float before = list.GetComponent<ScrollView>()->VerticalPosition();
    TapAtOnce(centre + next);
    // The finger comes down right after the last tap, so the button refuses it, but the list below
    // the button must still get the drag.
    EXPECT_EQ(swipe(0, next, up), "swipe ");
    EXPECT_NE(list.GetComponent<ScrollView>()->VerticalPosition(), before) << "what was refused still drags";
}

TEST_F(Ui, APriceIsInSightWhereItCanBeRead) {
    auto& price = Show(R"({"rect": {"size": [300, 120]}, "Image": {}, "Button": {"decides": true}})");
    Show(R"({"rect": {"position": [-80, 0], "size": [200, 200]}, "Image": {}})");  // over its middle
    int bought = 0;
    price.GetComponent<Button>()->Clicked.Add(&price, [&] { bought++; });
    Step(60);
    // The picture covers the button from its left edge to 20 right of the middle. What counts is
    // whether the button was visible under the finger, not at its centre.
    TapAtOnce(centre + Vec2{120, 0});
    EXPECT_EQ(bought, 1);
    auto& window = Show(R"({"rect": {"size": [600, 600]}, "Image": {}})");
    Step(60);
    window.DestroyNow();
    Step();
    TapAtOnce(centre + Vec2{120, 0});
    EXPECT_EQ(bought, 1) << "it has just come out";
    Step(60);
    TapAtOnce(centre + Vec2{120, 0});
    EXPECT_EQ(bought, 2);
}

TEST_F(Ui, ListenersOfTheTemplateStayWhenCodeReplacesItsOwn) {
    auto& view = Show(R"({"Catcher": {}, "Image": {}, "Button": {"onClick": [
        {"target": "@", "method": "Say", "argument": "hello "}, {"target": "@", "method": "Catcher.Count", "argument": "3"}]}})");
    auto& button = *view.GetComponent<Button>();
    int first = 0, second = 0;
    button.Clicked.Add([&] { first++; });
    // Clear drops the listeners added by code, so the first counter stays at 0, but keeps those
    // that came with the template.
    button.Clicked.Clear();
    button.Clicked.Add([&] { second++; });
    Tap(centre);
    EXPECT_EQ(view.GetComponent<Catcher>()->said, "hello 3");
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);

    // The button is destroyed by its own listener while the event is still running, so the event
    // must not touch it afterwards.
    button.Clicked.Add([&] { view.DestroyNow(); });
    Tap(centre);
    EXPECT_TRUE(canvas->Children().empty());
}

TEST_F(Ui, AMaskLimitsTouchesToo) {
    auto& view = Show(R"({"rect": {"size": [200, 200]}, "Mask": {"inset": [0, 50, 0, 0]}, "children": [
        {"rect": {"size": [400, 400]}, "Image": {}}]})");
    std::vector<Graphic*> hits;
    // The inset lifts the lower edge of the mask by 50, so it lets touches through from -50 to
    // 100. The child is larger on all sides and would be hit at each of these heights.
    for (auto [y, count] : {std::pair{90.0f, 1}, {-40.0f, 1}, {-60.0f, 0}, {110.0f, 0}}) {
        Canvas::Hit(centre + Vec2{0, y}, hits);
        EXPECT_EQ(hits.size(), size_t(count)) << y;
    }
    // Half a turn takes the inset along: now the mask reaches from -100 to 50 and 60 is outside.
    view.SetLocalAngle(180);
    Canvas::Hit(centre + Vec2{0, 60}, hits);
    EXPECT_TRUE(hits.empty());
}

TEST_F(Ui, CanvasesOverlapByTheirOrder) {
    Show(R"({"name": "A", "Image": {}})");
    auto& front = Show(R"({"name": "B", "Image": {}, "Canvas": {"overrideSorting": true, "order": 5}})");
    Show(R"({"name": "C", "Image": {}})");
    std::vector<Graphic*> hits;
    auto names = [&] {
        // Hits come with the frontmost first, and each call replaces what the list held before.
        Canvas::Hit(centre, hits);
        std::string all;
        for (auto* hit : hits) all += hit->Name();
        return all;
    };
    // Without an order of their own, later siblings lie in front, hence C before A. Order 5 lifts
    // B over both and -1 puts it below them.
    EXPECT_EQ(names(), "BCA");
    front.GetComponent<Canvas>()->order = -1;
    EXPECT_EQ(names(), "CAB");
    front.GetComponent<Canvas>()->SetEnabled(false);
    EXPECT_EQ(names(), "CA");
}

TEST_F(Ui, ACanvasInTheWorldIsTouchedThroughItsCamera) {
    auto& eye = SceneObject::Create("eye").AddComponent<Camera>();
    eye.perspective = true;
    eye.Owner().SetPosition({10, 20, -500});
    eye.Owner().SetLocalAngles({0, 30, 0});
    auto& sign = SceneObject::Create("sign").AddComponent<Canvas>();
    sign.mode = CanvasMode::World;
    sign.Owner().Rect()->SetSizeDelta({40, 40});
    // Placed in the camera's own space, 700 ahead, so the expected depth is known however the
    // camera is turned.
    sign.Owner().SetPosition(eye.Owner().ToWorld().Point({100, 50, 700}));
    SceneObject::Create("face", &sign.Owner()).AddComponent<Image>().Owner().Rect()->SetSizeDelta({40, 40});
    Step();
    std::vector<Graphic*> hits;
    Vec3 seen = eye.WorldToScreen(sign.Owner().Position());
    EXPECT_NEAR(seen.z, 700, 0.1);
    Canvas::Hit(seen.Xy(), hits);
    EXPECT_EQ(hits.size(), 1u);
    // At this distance 80 points to the side are well past the edge of a sign 40 wide.
    Canvas::Hit(seen.Xy() + Vec2{80, 0}, hits);
    EXPECT_EQ(hits.size(), 0u);
    // The z of a screen position is its depth, which is what makes the way back to the world
    // possible.
    EXPECT_NEAR((eye.ScreenToWorld(seen) - sign.Owner().Position()).Length(), 0, 0.1);
    for (const Plane& plane : eye.Planes()) EXPECT_GT(plane.Side(sign.Owner().Position()), 0);

    // One that fills the view of a camera: its points are those of the screen.
    auto& hud = SceneObject::Create("hud").AddComponent<Canvas>();
    hud.mode = CanvasMode::Camera;
    Step();
    EXPECT_NEAR((Canvas::ScreenRect(*hud.Owner().Rect()).Max() - Screen::Size()).Length(), 0, 0.5);
}

TEST_F(Ui, Gestures) {
    std::string told;
    auto listen = [&](Touches::GestureEvent& event, const char* name) {
        event.Add(canvas, [&told, name](const Gesture&) { told += std::string(name) + " "; });
    };
    listen(Touches::TouchStart, "start");
    listen(Touches::TouchUp, "up");
    listen(Touches::SimpleTap, "tap");
    listen(Touches::DoubleTap, "double");
    listen(Touches::LongTapStart, "long");
    listen(Touches::LongTapEnd, "longend");
    listen(Touches::SwipeStart, "swipe");
    listen(Touches::SwipeEnd, "swipeend");
    listen(Touches::TwoFingerStart, "two");
    listen(Touches::PinchEnd, "pinchend");
    auto said = [&] { return std::exchange(told, {}); };

    Tap(centre);
    // The tap is told before the finger's up, and a second tap adds "double" to its own "tap". The
    // third starts counting afresh and is a single one again.
    EXPECT_EQ(said(), "start tap up ");
    Tap(centre);
    EXPECT_EQ(said(), "start tap double up ");
    Tap(centre);
    EXPECT_EQ(said(), "start tap up ");
    Touches::Press(0, centre);
    Step(60);
    Touches::Release(0, centre);
    Step();
    EXPECT_EQ(said(), "start long longend up ");

    Vec2 way;
    Touches::Swipe.Add(canvas, [&](const Gesture& gesture) { way += gesture.delta; });
    Drag(centre, centre + Vec2{200, 0}, 10);
    Touches::Release(0, centre + Vec2{200, 0});
    Step();
    EXPECT_EQ(said(), "start swipe swipeend up ");
    // The finger moves 200, but the swipe begins only after it has left the range of a tap, so the
    // sum of the steps is smaller.
    EXPECT_GT(way.x, 150);

    float pinched = 0;
    Touches::Pinch.Add(canvas, [&](const Gesture& gesture) { pinched += gesture.pinch; });
    Touches::Press(0, centre);
    Touches::Press(1, centre + Vec2{100, 0});
    Step();
    Touches::Move(1, centre + Vec2{250, 0});
    Step();
    Touches::Release(1, centre + Vec2{250, 0});
    Step();
    Touches::Release(0, centre);
    Step();
    // The distance between the fingers grows from 100 to 250, and the steps of the pinch add up to
    // the difference.
    EXPECT_EQ(pinched, 150);
    // With two fingers no start of a swipe is told, yet each lifted finger tells its end.
    // Listeners must not count on the two coming in pairs.
    EXPECT_EQ(said(), "start start two swipeend up pinchend swipeend up ");
}

// The level's board lies below everything, so it must know which touches were meant for something above.
TEST_F(Ui, GesturesKnowWhetherTheyBeganOverTheUi) {
    Show(R"({"Image": {}})");
    std::vector<bool> over;
    Touches::TouchStart.Add(canvas, [&](const Gesture& gesture) { over.push_back(gesture.startedOverUi); });
    Tap(centre);
    Touches::SetUiCompatibility(true);
    Tap(centre);
    Tap({10, 10});
    // The first tap is over the image too, but the flag stays false until the compatibility is
    // switched on.
    EXPECT_THAT(over, ElementsAre(false, true, false));
}

TEST_F(Ui, Layouts) {
    auto& row = Show(R"({"rect": {"size": [500, 100]},
        "HorizontalLayout": {"spacing": 10, "padding": [20, 0, 20, 0], "stretch": true},
        "children": [{"name": "a", "rect": {"size": [100, 50]}},
                     {"name": "off", "active": false, "rect": {"size": [100, 50]}},
                     {"name": "b", "rect": {"size": [100, 50]}, "LayoutSize": {"flexible": [1, 0]}},
                     {"name": "free", "rect": {"position": [7, 7]}, "LayoutSize": {"ignored": true}}]})");
    // The row begins at 290 and the padding moves the first child to 310. What is left after both
    // paddings, one gap and the first child goes to the flexible one: 500 - 40 - 10 - 100 = 350.
    // The inactive child takes neither room nor a gap.
    EXPECT_EQ(row.Find("a")->Rect()->WorldRect(), Rect(310, 910, 100, 100));
    EXPECT_EQ(row.Find("b")->Rect()->WorldRect(), Rect(420, 910, 350, 100));
    EXPECT_EQ(row.Find("free")->Rect()->AnchoredPosition(), Vec2(7, 7));

    // A column that grows with what is in it, inside another, asked within the call.
    auto& list =
        Show(R"({"rect": {"size": [300, 0], "pivot": [0.5, 1]}, "VerticalLayout": {"fitHeight": true, "spacing": 5},
        "children": [{"name": "top", "rect": {"size": [300, 40]}},
                     {"name": "grid", "rect": {"size": [300, 0]},
                      "GridLayout": {"fitHeight": true, "cell": [90, 90], "spacing": [10, 10]},
                      "children": [{}, {}, {}, {}]}]})");
    // Three cells of 90 with gaps of 10 need 290 of the 300, so four make two rows of 190
    // together. With 40 for the top and a gap of 5 the column is 235 high.
    EXPECT_EQ(list.Rect()->Size(), Vec2(300, 235));
    auto& grid = *list.Find("grid");
    // The fourth cell starts the second row. The 290 of the columns are centred in the 300, so its
    // left edge is 145 left of the middle.
    EXPECT_EQ(grid.Children()[3]->Rect()->WorldRect(), Rect(540 - 145, 960 - 235, 90, 90));
    SceneObject::Create("more", &grid).AddComponent<RectTransform>();
    grid.Children()[0]->Clone(&grid);
    grid.Children()[0]->Clone(&grid);
    grid.Children()[0]->Clone(&grid);
    // Eight cells make three rows, which are 290 high, so the column grows to 335. Rebuild does
    // this within the call, without a frame in between.
    LayoutGroup::Rebuild(list);
    EXPECT_EQ(list.Rect()->Size(), Vec2(300, 335));
}

TEST_F(Ui, AScrollViewFollowsTheFingerAndSwingsBack) {
    auto& object = Show(R"({"rect": {"size": [400, 600]}, "Image": {}, "ScrollView": {}, "children": [
        {"name": "Content", "rect": {"anchors": "wholeTop", "pivot": [0.5, 1], "size": [0, 1600]}, "children": [
            {"name": "Side", "rect": {"anchors": "wholeTop", "position": [0, -300], "size": [0, 300]}, "Image": {},
             "ScrollView": {"horizontal": true, "vertical": false}, "children": [{"rect": {"size": [900, 300]}}]}]}]})");
    auto& view = *object.GetComponent<ScrollView>();
    // The vertical position is 1 at the top and 0 at the bottom. The content of 1600 in a view of
    // 600 can travel 1000 points.
    EXPECT_EQ(view.NormalizedPosition(), Vec2(0, 1));
    view.SetVerticalPosition(0.25f);
    EXPECT_NEAR(view.VerticalPosition(), 0.25f, 1e-4);
    view.SetVerticalPosition(1);

    // A drag of 300 would lead to 0.7. It ends near 0.72 because about the first 20 points go by
    // before it counts as a drag.
    Drag(centre, centre + Vec2{0, 300}, 30);  // begins on the one inside, which only goes sideways
    EXPECT_TRUE(view.IsDragged());
    EXPECT_NEAR(view.VerticalPosition(), 0.72f, 0.01f);  // all but the first few points
    Touches::Release(0, centre + Vec2{0, 300});
    Step(20);
    EXPECT_LT(view.VerticalPosition(), 0.7f);  // it went on
    view.SetVerticalPosition(1);
    Drag(centre, centre + Vec2{0, -400});
    // While the finger holds it, the content may be pulled beyond its end. After the release it
    // swings back and has to land on exactly 1.
    EXPECT_GT(view.VerticalPosition(), 1.05f);
    Touches::Release(0, centre + Vec2{0, -400});
    Step(120);
    EXPECT_EQ(view.VerticalPosition(), 1);
}

TEST_F(Ui, AListThatSlidesAwayIsHeldByATapAndTakesTheNext) {
    auto& object = Show(R"({"rect": {"size": [400, 600]}, "Image": {}, "ScrollView": {}, "children": [
        {"name": "Rows", "rect": {"anchors": "wholeTop", "pivot": [0.5, 1], "size": [0, 8000]}, "children": [
            {"rect": {"size": [400, 100]}, "Image": {}, "Button": {"decides": true}}]}]})");
    SceneObject& rows = *object.Find("Rows");
    int clicks = 0;
    for (int i = 0; i < 80; i++) {
        SceneObject& row = rows.Children()[0]->Clone(&rows);
        // The rows are placed by their middle, 100 apart, so one of them lies under the finger
        // wherever the list stops.
        row.SetLocalPosition({0, float(-50 - 100 * i), 0});
        row.GetComponent<Button>()->Clicked.Add(&row, [&clicks] { clicks++; });
    }
    Step(60);
    Drag(centre, centre + Vec2{0, 300});
    Touches::Release(0, centre + Vec2{0, 300});
    Step(10);
    const auto& list = *object.GetComponent<ScrollView>();
    EXPECT_GT(list.Velocity().Length(), 500);
    // This touch stops the sliding list and is used up by that. The row that happens to be under
    // it is not clicked.
    TapAtOnce(centre);
    EXPECT_EQ(list.Velocity(), Vec2());
    EXPECT_EQ(clicks, 0) << "nobody can tell what he would have hit";
    Step(32);
    TapAtOnce(centre);
    EXPECT_EQ(clicks, 1);

    object.GetComponent<ScrollView>()->SetVerticalPosition(0.5f);
    Step(60);
    for (int frame = 0; frame < 40; frame++) {
        // Two points for each frame are 125 a second. Unlike a jump to a new place, this does not
        // start the time in sight again.
        rows.SetLocalPosition(rows.LocalPosition() + Vec3{0, 2, 0});
        Step();
    }
    TapAtOnce(centre);
    EXPECT_EQ(clicks, 2) << "eyes follow what moves slowly";
}

TEST_F(Ui, ASliderTakesTheFingersPlace) {
    auto& object =
        Show(R"({"rect": {"size": [200, 40]}, "Image": {}, "Slider": {"fill": "@Fill", "steps": 4, "value": 0.5},
        "children": [{"name": "Fill", "rect": {"anchors": "stretch"}, "Image": {"raycastTarget": false}}]})");
    auto& slider = *object.GetComponent<Slider>();
    EXPECT_EQ(object.Find("Fill")->Rect()->Size(), Vec2(100, 40));
    // The finger is at 160 of 200, which is 0.8. With four steps the nearest value is 0.75, and
    // the fill takes that share of the width.
    Tap(centre + Vec2{60, 0});
    EXPECT_EQ(slider.Value(), 0.75f);
    EXPECT_EQ(object.Find("Fill")->Rect()->Size(), Vec2(150, 40));
}

TEST_F(Ui, OneTextFieldTakesWhatIsTyped) {
    auto& object = Show(R"({"children": [
        {"name": "First", "rect": {"position": [0, 200]}, "Image": {}, "TextInput": {"next": "@Second", "maxLength": 5}},
        {"name": "Second", "Image": {}, "TextInput": {"allowed": "0123456789"}}]})");
    auto& first = *object.Find("First")->GetComponent<TextInput>();
    auto& second = *object.Find("Second")->GetComponent<TextInput>();
    std::string ended, submitted;
    first.Ended.Add([&](const std::string& text) { ended = text; });
    second.Submitted.Add([&](const std::string& text) { submitted = text; });
    Keyboard::Type("nobody hears");
    Tap(centre + Vec2{0, 200});
    // The broken byte is dropped and the line break becomes a space. The limit of five counts
    // characters and not bytes, so one letter after the space still fits.
    Keyboard::Type("Zoë\xff\n旅行中");
    EXPECT_EQ(first.Text(), "Zoë 旅") << "words of two lines do not run together";
    // The cursor goes before the last letter, so Backspace takes the space and Delete the letter.
    Keyboard::Press(Key::Left);
    Keyboard::Press(Key::Backspace);
    Keyboard::Press(Key::Delete);
    EXPECT_EQ(first.Text(), "Zoë");
    Keyboard::Press(Key::Tab);
    EXPECT_EQ(ended, "Zoë");
    Keyboard::Type("735");
    Keyboard::Press(Key::SelectAll);
    // None of this is allowed in the field, so nothing is inserted and the selected digits stay.
    // The next input has digits left after filtering and replaces them.
    Keyboard::Type("nothing that it takes");
    EXPECT_EQ(second.Text(), "735");
    Keyboard::Type("4a2");
    Keyboard::Press(Key::Enter);
    EXPECT_EQ(submitted, "42");
    EXPECT_EQ(Keyboard::Focused(), nullptr);
    second.Focus();
    // Turning off the parent must take the focus from the field, or keys would go on to something
    // no longer in sight.
    object.SetActive(false);
    EXPECT_EQ(Keyboard::Focused(), nullptr);
}

TEST_F(Ui, APasswordIsNeverShownAndAlwaysTypedAsAWhole) {
    auto& object = Show(R"({"Image": {}, "TextInput": {"password": true, "label": "@Text"},
                            "children": [{"name": "Text", "Label": {}}]})");
    auto& field = *object.GetComponent<TextInput>();
    // A reference to the label's own text, so later checks see what it shows at that moment.
    const std::string& shown = object.Find("Text")->GetComponent<Label>()->text;
    field.Focus();
    Keyboard::Type("moss");
    Keyboard::Compose("た");
    // Four typed letters and one still being composed: even the unfinished one is hidden.
    EXPECT_EQ(shown, "•••••");
    field.Unfocus();
    field.Focus();
    // After the field gets the focus again, the first input replaces the old password as a whole,
    // since nobody could see where to change it.
    Keyboard::Type("fern");
    EXPECT_EQ(field.Text(), "fern");
}

TEST_F(Ui, WordsInTheHandOfAnInputMethodAreThereForTheButtonThatSendsThem) {
    auto& object = Show(R"({"children": [
        {"name": "Field", "rect": {"position": [0, 200]}, "Image": {}, "TextInput": {}},
        {"name": "Send", "Image": {}, "Button": {}}]})");
    auto& field = *object.Find("Field")->GetComponent<TextInput>();
    std::string sent;
    object.Find("Send")->GetComponent<Button>()->Clicked.Add(&field, [&] { sent = field.Text(); });
    Tap(centre + Vec2{0, 200});
    Keyboard::Type("I am ");
    Keyboard::Compose("たろ");
    // Each call replaces the word composed so far. It does not count as part of the text until it
    // is committed.
    Keyboard::Compose("たろう");
    EXPECT_EQ(field.Text(), "I am ");
    // The tap commits the word before the button's listeners run, so they read the whole text.
    Tap(centre);
    EXPECT_EQ(sent, "I am たろう");
    // Reading this takes it back, so it tells of each commit once.
    EXPECT_TRUE(Keyboard::TakeCommitted());
    EXPECT_FALSE(Keyboard::TakeCommitted());
    Keyboard::Compose("!");
    field.Unfocus();
    EXPECT_EQ(field.Text(), "I am たろう!");
}

TEST_F(Ui, ATouchThatTheWindowLeavesMeansNothing) {
    auto& object = Show(R"({"children": [
        {"name": "List", "rect": {"size": [300, 300]}, "Image": {}, "ScrollView": {}, "children": [
            {"name": "Button", "rect": {"size": [300, 900]}, "Image": {}, "Button": {}}]}]})");
    int clicks = 0;
    auto& button = *object.Find("List/Button")->GetComponent<Button>();
    button.Clicked.Add(&button, [&] { clicks++; });
    // Once as a resting finger, which would have become a click, and once as a stroke that drags
    // the list.
    for (const Vec2 way : {Vec2(), Vec2{0, 60}}) {
        Touches::Press(0, centre);
        Step();
        Touches::Move(0, centre + way);
        Step(2);
        Application::Focused(false);
        Step();
        EXPECT_EQ(Touches::Count(), 0);
        EXPECT_FALSE(object.Find("List")->GetComponent<ScrollView>()->IsDragged());
        // The system may still report the finger later. By then the touch is forgotten and the
        // release finds nothing to end.
        Touches::Release(0, centre + way);
        Step();
        EXPECT_EQ(clicks, 0);
    }
    Tap(centre);
    EXPECT_EQ(clicks, 1);
}

TEST_F(Ui, AFlickBetweenTwoFramesIsASwipeAndNoTap) {
    base::Object listener;
    std::vector<std::string> heard;
    Touches::SimpleTap.Add(&listener, [&](const Gesture&) { heard.push_back("tap"); });
    Touches::TouchDown.Add(&listener, [&](const Gesture&) { heard.push_back("down"); });
    Touches::SwipeEnd.Add(&listener, [&](const Gesture&) { heard.push_back("swipe"); });
    Touches::Press(0, {100, 100});
    // Both come before the same step and without a move between them. The distance of 200 from
    // press to release alone has to show that this was no tap.
    Touches::Release(0, {300, 100});
    Step();
    EXPECT_THAT(heard, ElementsAre("down", "swipe"));
}

TEST_F(Ui, WhatHasShrunkToNothingCatchesNoTouch) {
    Show(R"({"Image": {}, "scale": 0})");
    EXPECT_FALSE(Touches::IsOverUi({10, 10}));
    // The middle is the one point that a rectangle without any extent still has, so it is asked
    // for as well as one far away.
    EXPECT_FALSE(Touches::IsOverUi({540, 960}));
}

TEST_F(Ui, ARectangleThatNobodyLooksAtStillTellsItsNewSize) {
    SceneObject& top = Show(R"({"rect": {}, "children": [{"name": "A", "rect": {"anchors": "stretch"}}]})");
    RectTransform& rect = *top.Find("A")->Rect();
    // Asked once for its size, so that there is an old one to differ from. From here on nobody
    // asks, and the change in the parent must still be told, once and not in each frame.
    rect.Size();
    int told = 0;
    rect.Resized.Add([&] { told++; });
    top.Rect()->SetSizeDelta({300, 300});
    Step(2);
    EXPECT_EQ(told, 1);
}

TEST_F(Ui, ACapsuleTurnsAndGrowsWithItsObject) {
    auto& capsule = SceneObject::Create("rocket").AddComponent<Capsule>();
    capsule.size = {4, 2};
    capsule.Owner().SetLocalPosition({100, 0, 5});
    capsule.Owner().SetLocalAngle(90);
    capsule.Owner().SetLocalScale({10, 10, 1});
    // Scaled and turned, the capsule is 20 wide and 40 high around (100, 0), with round ends of
    // radius 10 about y = 10 and y = -10. This point is 9 from the upper centre and inside. The
    // last one, (109, 19), is about 12.7 away from it and outside, though a box would hold it.
    EXPECT_TRUE(capsule.OverlapPoint({100, 19}));
    EXPECT_TRUE(capsule.OverlapPoint({109, -10}));
    EXPECT_FALSE(capsule.OverlapPoint({111, 0}));
    EXPECT_FALSE(capsule.OverlapPoint({109, 19})) << "its corners are round";
}

TEST_F(Ui, AFingerThatRestsBeforeItIsLiftedFlingsNothing) {
    auto& view = *Show(R"({"rect": {"size": [800, 800]}, "Image": {}, "ScrollView": {},
        "children": [{"rect": {"size": [800, 9000]}}]})")
                      .GetComponent<ScrollView>();
    Drag({540, 700}, {540, 1100}, 20);
    // 400 points in 20 frames of 0.016 seconds are 1250 a second.
    EXPECT_NEAR(view.Velocity().y, 400 / (20 * 0.016f), 50);
    // The finger rests for 0.64 seconds without a move. The speed has to fade while it is still
    // down, or the release would fling the list with the old one.
    Step(40);
    Touches::Release(0, {540, 1100});
    Step();
    EXPECT_EQ(view.Velocity(), Vec2());
}
