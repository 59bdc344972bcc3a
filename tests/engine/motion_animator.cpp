/*
 * Plays state machines, written as JSON text, on a small tree of objects and checks what they
 * move, which fields they change and which methods they call. The fixture makes an object "panel"
 * with a child "icon" and a Hearer that gathers the calls as text. A test sets triggers or calls
 * Play, lets simulated time pass with scene.Step, and then compares the state, the objects and the
 * text heard. Errors in the log are counted beside this, so a test can also demand that nothing
 * went wrong. Tweens and the clock are shared by the whole program and are therefore reset after
 * each test.
 */
#include "base/Async.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "base/Json.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "support/ExpectedErrors.h"

#include <gtest/gtest.h>
#include <nlohmann/json.hpp>

using namespace engine;

namespace {

// Hears what clips call.
class Hearer : public Component {
public:
    DESCRIBED;
    std::string heard;
    // These values count as the resting ones: a clip may change them, and a test expects to find
    // them again when the clip is left.
    float size = 3;
    int count = 2;
    std::string text = "rest";
    // Runs inside OnHidden, so a test can destroy objects in the middle of an event.
    std::function<void()> act;

    void OnShown() { heard += "shown "; }
    void OnHidden() {
        heard += "hidden ";
        if (act) act();
    }
    void Say(std::string what) { heard += what + " "; }
    void Add(int number) { heard += std::to_string(number) + " "; }
};
// Clips name fields and methods in text, as in "Hearer.text" or "0.5 Say half way", and these are
// the names they use.
DESCRIBE(Hearer, BASE(Component), FIELD(size), FIELD(count), FIELD(text), METHOD(OnShown), METHOD(OnHidden),
         METHOD(Say), METHOD(Add));

class Animators : public testing::Test {
protected:
    void SetUp() override {
        base::Clock::Simulate({});
        // The comparison adds 1 for an error and 0 for any other level, so logged counts errors
        // alone.
        errors =
            base::ListenToLog([this](const base::LogLine& line) { logged += line.level == base::LogLevel::Error; });
    }
    void TearDown() override {
        // The listener holds a pointer to the fixture and must be gone before the fixture is.
        base::StopListening(errors);
        Tween::Reset();
        base::Clock::Reset();
    }

    template <class T>
    static Asset<T> Read(const char* text) {
        auto value = std::make_shared<T>();
        base::FromJson(base::ParseJson(text), *value);
        // The name given here stands at the front of the errors, as in "test.A: ". Prepare comes
        // last because it works on what was read from the text.
        value->Prepare("test");
        return value;
    }
    Animator& Make(const char* machine) {
        auto& animator = object.AddComponent<Animator>();
        animator.motion = Read<StateMachine>(machine);
        return animator;
    }
    // Takes the text and leaves an empty one, so each check sees only the calls since the check
    // before.
    std::string Heard() { return std::exchange(hearer.heard, {}); }

    // Members are built in the order of their declaration: the objects come after the scene, child
    // needs object as its parent, and hearer is added to object.
    Scene scene;
    SceneObject& object = SceneObject::Create("panel");
    SceneObject& child = SceneObject::Create("icon", &object);
    Hearer& hearer = object.AddComponent<Hearer>();
    int errors = 0, logged = 0;
};

// No state here has "moves", yet SetTrigger("Show") leads to Show: a trigger with the name of a
// state is enough. Show lasts 1 second, its last key, and goes on to Idle by itself, Hide stays at
// its end, and Spin goes round.
constexpr const char* panel = R"({"states": {
    "Idle": {},
    "Show": {"tracks": {"scale": "0:0 1:1 Linear"}, "events": ["0.5 Say half way", "end OnShown"], "then": "Idle"},
    "Hide": {"tracks": {"x": "0:0 1:10 Linear", "icon:scale": "0:1 1:0 Linear"}},
    "Spin": {"loop": true, "tracks": {"angle": "0:0 1:90 Linear"}, "events": ["1 Add 5"]}}})";

}  // namespace

TEST_F(Animators, GoWhereTriggersLead) {
    auto& animator = Make(panel);
    object.SetLocalScale({2, 2, 1});
    object.SetLocalPosition({100, 0});
    scene.Step(0.1);
    EXPECT_EQ(animator.State(), "Idle");
    animator.SetTrigger("Show");
    // A trigger that nothing knows is passed over quietly; logged is still 0 at the end.
    animator.SetTrigger("NoSuchThing");
    scene.Step(0.25);
    EXPECT_FLOAT_EQ(object.LocalScale().x, 0.5f);  // of its own size
    scene.Step(0.5);
    EXPECT_EQ(Heard(), "half way ");
    EXPECT_NEAR(animator.Share(), 0.75f, 1e-4f);
    // Takes the clip from 0.75 past its end at 1. The event "end" is called, Idle follows, and as
    // Idle moves nothing the object has its own scale of 2 again.
    scene.Step(0.5);
    EXPECT_EQ(Heard(), "shown ");
    EXPECT_EQ(animator.State(), "Idle");
    EXPECT_FLOAT_EQ(object.LocalScale().x, 2);

    animator.SetTrigger("Hide");
    scene.Step(0.5);
    // Position tracks are added to the place of the object, 100 + 0.5 * 10, while scale tracks
    // multiply its size.
    EXPECT_FLOAT_EQ(object.LocalPosition().x, 105);
    object.SetLocalPosition({300, 0});  // the game moves it meanwhile
    scene.Step(0.25);
    // The new place counts as the resting one: 300 + 0.75 * 10. Rebind therefore goes back to 300
    // and not to 100.
    EXPECT_FLOAT_EQ(object.LocalPosition().x, 307.5f);
    EXPECT_FLOAT_EQ(child.LocalScale().x, 0.25f);
    animator.Rebind();
    EXPECT_FLOAT_EQ(object.LocalPosition().x, 300);
    EXPECT_FLOAT_EQ(child.LocalScale().x, 1);
    EXPECT_EQ(animator.State(), "Idle");
    EXPECT_EQ(logged, 0);
}

// One beats while the other strikes it: both are seen, and nothing of either stays.
TEST_F(Animators, ShareWhatTheyMoveWithPunches) {
    for (const bool onCanvas : {false, true}) {
        SCOPED_TRACE(onCanvas);
        auto& struck = SceneObject::Create("struck");
        if (onCanvas) struck.AddComponent<Canvas>().mode = CanvasMode::World;
        struck.SetLocalScale({2, 2, 1});
        struck.SetLocalPosition({100, 0});
        struck.AddComponent<Animator>().motion = Read<StateMachine>(R"({"states": {"Beat": {"loop": true, "tracks": {
            "scale": "0:1 0.5:1.2 1:1 Linear", "y": "0:0 0.5:10 1:0 Linear", "angle": "0:0 0.5:5 1:0 Linear"}}}})");
        float largest = 0, smallest = 9;
        for (int i = 0; i < 180; i++) {
            // Strikes fall at steps 20, 80 and 140 and last 0.4 seconds, which is 24 steps. The
            // last is over at about step 164, so after 180 steps, three whole beats, the object
            // must be back where it began.
            if (i % 60 == 20) {
                Tween::PunchScale(struck, {0.5f, 0.5f, 0}, 0.4f, 4);
                Tween::Shake(struck, 0.4f, {{20, 20, 0}});
                Tween::PunchAngles(struck, {0, 0, 20}, 0.4f);
            }
            scene.Step(1 / 60.0);
            largest = std::max(largest, struck.LocalScale().x);
            smallest = std::min(smallest, struck.LocalScale().x);
        }
        // The beat alone reaches 2 * 1.2 = 2.4.
        EXPECT_GT(largest, 2.45f);  // more than the beat alone
        EXPECT_LT(largest, 2.9f);
        EXPECT_GT(smallest, 1.5f);
        EXPECT_NEAR(struck.LocalScale().x, 2, 0.01f);
        EXPECT_NEAR(struck.LocalPosition().x, 100, 1e-3f);
        EXPECT_NEAR(struck.LocalPosition().y, 0, 0.5f);
        EXPECT_NEAR(struck.LocalAngles().z, 0, 0.3f);
    }
}

TEST_F(Animators, RepeatWithTheirEvents) {
    auto& animator = Make(panel);
    EXPECT_FALSE(animator.Play("Nowhere"));
    EXPECT_TRUE(animator.Play("Spin", 0.5f));
    EXPECT_FLOAT_EQ(object.LocalAngles().z, 45);  // at once
    scene.Step(0.75);
    EXPECT_NEAR(object.LocalAngles().z, 22.5f, 1e-3f);
    // From 0.5 the clip has come to 1.25 and now comes to 2.25, passing its event at 1 in two
    // rounds. Share keeps the whole rounds and does not fall back to 0.25.
    scene.Step(1);
    EXPECT_EQ(Heard(), "5 5 ");
    EXPECT_NEAR(animator.Share(), 2.25f, 1e-4f);
    animator.speed = 0;
    scene.Step(1);
    EXPECT_NEAR(animator.Share(), 2.25f, 1e-4f);
}

TEST_F(Animators, NeverLetAnybodyWaitForEver) {
    auto& animator = Make(panel);
    scene.Step(0.1);
    // With act set, 0.2 seconds pass between the trigger and act. Then seconds go by before heard
    // and the end of the waiting are checked.
    struct Case {
        const char* what;
        const char* trigger;
        double seconds;
        std::function<void()> act;
        const char* heard = "hidden ";
    };
    // Expect names a call that somebody waits for, and Hide has no events, so the animator must
    // make the call itself when the clip ends or is cut off. Only "shown again" differs: Show
    // takes over, OnHidden is left out, and Done ends all the same. "taken away" has to be the
    // last case, as it leaves the animator without a motion.
    const Case cases[] = {
        {"a clip without that event", "Hide", 1.1, {}},
        {"no such state", "Gone", 0.1, {}},
        {"switched off", "Hide", 0.5, [&] { object.SetActive(false); }},
        {"shown again", "Hide", 2, [&] { animator.SetTrigger("Show"); }, "half way shown "},
        {"taken away", "Hide", 0.1, [&] { animator.motion = nullptr; }},
    };
    for (const auto& test : cases) {
        // The case "switched off" leaves the object inactive for the one after it.
        object.SetActive(true);
        animator.SetTrigger(test.trigger);
        animator.Expect("OnHidden");
        auto done = animator.Done();
        if (test.act) {
            scene.Step(0.2);
            EXPECT_EQ(Heard(), "");
            test.act();
        }
        scene.Step(test.seconds);
        EXPECT_EQ(Heard(), test.heard) << test.what;
        EXPECT_TRUE(done.IsDone()) << test.what;
    }
    // Not twice, where the clip does call.
    animator.motion = Read<StateMachine>(panel);
    animator.SetTrigger("Show");
    animator.Expect("OnShown");
    scene.Step(1);
    scene.Step(1);
    EXPECT_EQ(Heard(), "half way shown ");
}

TEST_F(Animators, GoByConditions) {
    // A move is written as a pair of target and condition, or as an object where "after" can hold
    // it back until a share of the clip has been played. A comma in a condition means that both
    // parts must hold.
    auto& animator = Make(R"({"parameters": {"speed": 1},
        "states": {
            "Stand": {"moves": [["Run", "speed > 2, !tired"]]},
            "Run": {"length": 1, "moves": [{"to": "Stand", "when": "stop", "after": 1}, ["Fall", "speed < 0"]]},
            "Fall": {"length": 0.5}},
        "moves": [["Stand", "reset"]]})");
    EXPECT_EQ(animator.GetInteger("speed"), 1);
    animator.SetFloat("speed", 3);
    animator.SetBool("tired", true);
    scene.Step(0.1);
    EXPECT_EQ(animator.State(), "Stand");
    animator.SetBool("tired", false);
    // The trigger is set before Run has begun and waits there until the move to Stand may use it.
    animator.SetTrigger("stop");
    scene.Step(0.1);
    EXPECT_EQ(animator.State(), "Run");
    // With 3 the condition "speed > 2" would still hold, and Stand would lead straight back to
    // Run.
    animator.SetFloat("speed", 1);
    scene.Step(1);
    scene.Step(0.1);
    EXPECT_EQ(animator.State(), "Stand");  // only after its end, and the trigger is used up
    EXPECT_EQ(animator.GetFloat("stop"), 0);
    animator.SetFloat("speed", 5);
    scene.Step(0.1);
    // The move to Fall has no "after", so it leaves Run long before its end.
    animator.SetFloat("speed", -1);
    scene.Step(0.1);
    EXPECT_EQ(animator.State(), "Fall");
    animator.SetTrigger("reset");
    // Takes the trigger back before a step could act on it, so "reset" does not lead to Stand.
    animator.ResetParameters();
    scene.Step(0.1);
    EXPECT_EQ(animator.State(), "Fall");
    EXPECT_EQ(logged, 0);
}

TEST_F(Animators, PlayLayersOverEachOther) {
    auto& animator = Make(R"({"states": {"Main": {"tracks": {"x": "0:10 1:10", "y": "0:5 1:5"}}},
        "layers": [{"name": "upper", "weight": 0.5, "states": {"Off": {}, "Push": {"tracks": {"x": "0:20 1:20"}}}}]})");
    scene.Step(0.1);
    EXPECT_EQ(object.LocalPosition(), Vec3(10, 5));
    animator.Play("Push");
    // Half of the way from 10 to 20, by the weight of 0.5. Push has no track for y, so the 5 of
    // Main shows through. Play is seen at once, without a step.
    EXPECT_EQ(object.LocalPosition(), Vec3(15, 5));
    animator.SetWeight(1, 1);
    scene.Step(0.1);
    EXPECT_EQ(object.LocalPosition(), Vec3(20, 5));
    animator.Play("Off");
    EXPECT_EQ(object.LocalPosition(), Vec3(10, 5));
}

TEST_F(Animators, ChangeDescribedFieldsAndPutThemBack) {
    support::ExpectError("a clip cannot set its");
    auto& sprite = child.AddComponent<SpriteRenderer>();
    auto& animator = Make(R"({"states": {"Idle": {}, "Go": {"length": 1, "tracks": {
        "size": "0:10 1:20 Linear", "count": "0:0 1:8 Linear", "Hearer.text": "0:a 0.5:b", "icon:active": "0:1 0.5:0",
        "icon:color": "0:#ff0000 1:#0000ff", "icon:alpha": "0:0.5 1:0.5", "icon:SpriteRenderer.size.x": "0:7 1:7",
        "nothing": "0:1 1:2", "icon:text": "0:a", "size.x": "0:1"}}}})");
    sprite.size = {1, 2};
    animator.Play("Go");
    // The three are "nothing", "icon:text" and "size.x", as size is a plain number in Hearer. The
    // other tracks play on.
    EXPECT_EQ(logged, 3);
    // A quarter of the way gives 10 + 0.25 * 10 = 12.5 for size, 0.25 * 8 = 2 for count and 1 -
    // 0.25 for red. Text and active have nothing between two keys and hold the former one until
    // the next is reached.
    scene.Step(0.25);
    EXPECT_FLOAT_EQ(hearer.size, 12.5f);
    EXPECT_EQ(hearer.count, 2);
    EXPECT_EQ(hearer.text, "a");
    EXPECT_EQ(sprite.size, Vec2(7, 2));
    EXPECT_FLOAT_EQ(sprite.color.r, 0.75f);
    EXPECT_FLOAT_EQ(sprite.color.a, 0.5f);
    EXPECT_TRUE(child.Active());
    scene.Step(0.25);
    EXPECT_EQ(hearer.text, "b");
    EXPECT_FALSE(child.Active());
    animator.Play("Idle");
    EXPECT_EQ(hearer.size, 3);
    EXPECT_EQ(hearer.text, "rest");
    EXPECT_TRUE(child.Active());
    EXPECT_EQ(sprite.color, White);
}

TEST_F(Animators, SurviveWhatTheirEventsDo) {
    support::ExpectError("/panel has no 'icon' for a clip to move");
    auto& animator = Make(panel);
    auto& other = SceneObject::Create("other").AddComponent<Animator>();
    other.motion = animator.motion;
    scene.Step(0.1);
    child.DestroyNow();  // that a clip moves
    animator.SetTrigger("Hide");
    animator.Expect("OnHidden");
    // Called at the end of Hide through Expect. The handler destroys another animator and also the
    // one that is just calling it; nothing is compared afterwards, as the frames only have to run
    // through.
    hearer.act = [&] {
        other.Owner().DestroyNow();
        object.DestroyNow();
    };
    scene.Step(0.5);
    scene.Step(1);
    scene.Step(0.1);
}

TEST_F(Animators, MayBeToldToPlayWhileTheySwitchObjects) {
    auto& animator = Make(R"({"states": {"Idle": {}, "Show": {"tracks": {"icon:active": "0:0 0.1:1"}},
        "A": {"tracks": {"x": "0:1"}}, "B": {"tracks": {"y": "0:1"}}}})");
    struct Starter : Component {
        std::function<void()> act;
        void OnEnable() override {
            if (act) act();
        }
    };
    animator.Play("Show");
    // Show has switched icon off already, so this runs when its track switches icon on at 0.1,
    // while the animator is still busy with its tracks.
    child.AddComponent<Starter>().act = [&] {
        animator.Play("A");
        animator.Play("B");
        animator.Rebind();
        animator.Play("B");
    };
    scene.Step(0.2);
    EXPECT_EQ(animator.State(), "B");
    scene.Step(0.2);
    // Nothing is left of the x that A had set in between.
    EXPECT_EQ(object.LocalPosition(), Vec3(0, 1));
}

// Takes act by value, since a coroutine keeps its own copy of such parameters; a reference to the
// caller's temporary would be dead in the next frame.
static base::Async<> InTheNextFrame(std::function<void()> act) {
    co_await base::NextFrame();
    act();
}

// The clips of a frame have moved by then, and it is drawn after that.
TEST_F(Animators, WhatPopsInIsNotSeenBefore) {
    child.SetActive(false);
    auto& animator = child.AddComponent<Animator>();
    animator.motion = Read<StateMachine>(panel);
    InTheNextFrame([&] {
        child.SetActive(true);
        animator.SetTrigger("Show");
    });
    for (int i = 0; i < 3; i++) {
        scene.Step(0.1);
        // A scale of 1 on an active child would mean that it showed before the first key of Show
        // was applied.
        EXPECT_TRUE(!child.Active() || child.LocalScale().x < 0.3f);
    }
    EXPECT_TRUE(child.Active());
    EXPECT_GT(child.LocalScale().x, 0.05f);
}

TEST_F(Animators, ClipsPlayAsTweens) {
    const auto clip = Read<Clip>(R"({"tracks": {"scale": "0:1 1:0 Linear"}, "events": ["0.5 OnShown"]})");
    bool isDone = false;
    Tween::Play(object, clip).OnComplete([&] { isDone = true; });
    scene.Step(0.6);
    EXPECT_NEAR(object.LocalScale().x, 0.4f, 1e-4f);
    scene.Step(0.5);
    EXPECT_EQ(object.LocalScale().x, 0);
    EXPECT_TRUE(isDone);
    EXPECT_EQ(Heard(), "shown ");
    // Its size without clips is not forgotten.
    Tween back = Tween::Play(object, Read<Clip>(R"({"tracks": {"scale": "0:0 1:1 Linear"}})"));
    scene.Step(0.5);
    EXPECT_NEAR(object.LocalScale().x, 0.5f, 1e-4f);
    back.Kill();
    EXPECT_EQ(object.LocalScale().x, 1);

    // What is switched on and pops in is never seen in full size before that.
    base::Object maker;
    SceneObject& late = SceneObject::Create("late");
    base::Frame::Messages.Add(&maker, [&] {
        // Messages come in each frame, so without this question the clip would begin anew each
        // time.
        if (!Tween::IsTweening(late)) Tween::Play(late, Read<Clip>(R"({"tracks": {"scale": "0:0.5 1:1 Linear"}})"));
    });
    scene.Step(0.1);
    // Exactly the first key: the 0.1 seconds of the step that started the clip are not counted, or
    // this would be 0.55.
    EXPECT_FLOAT_EQ(late.LocalScale().x, 0.5f);
}

TEST_F(Animators, WhatIsWrongInAFileIsTold) {
    support::ExpectError("test.A: ");
    Read<StateMachine>(
        R"({"states": {"A": {"then": "B", "events": ["soon"], "tracks": {"scale": "big"}, "moves": [["C", "x >"]]}}})");
    // One each for the missing state B, the event without a time, the scale that is no curve, the
    // missing state C and the condition that breaks off.
    EXPECT_EQ(logged, 5);
}

TEST_F(Animators, TellOfTheStatesThatTheyEnterPlayAndLeave) {
    auto& animator = Make(panel);
    scene.Step(0.1);
    animator.Entered.Add([&](const std::string& state) { hearer.Say("+" + state); });
    animator.Updated.Add([&](const std::string& state) { hearer.Say(state); });
    animator.Left.Add([&](const std::string& state) { hearer.Say("-" + state); });
    animator.SetTrigger("Hide");
    scene.Step(0.25);
    animator.Evaluate();  // no time goes by
    scene.Step(0.25);
    // The first step leaves Idle, enters Hide and updates it, so Idle itself is not told again.
    // Evaluate adds nothing, and the second step gives the last "Hide".
    EXPECT_EQ(Heard(), "-Idle +Hide Hide Hide ");
}
