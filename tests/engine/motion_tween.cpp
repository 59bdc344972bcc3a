/*
 * Checks easing functions, curves read from text, and tweens alone, in sequences and along paths.
 * The fixture makes tweens that count a number to 10 in one second and write a mark for their
 * start, completion and end, so a test can compare values and the order of calls after each
 * scene.Step. Time is simulated, which makes values in the middle of a tween predictable. Tweens
 * live on without their handles until they finish, are killed or lose their object, so TearDown
 * resets them while the numbers they write to still exist.
 */
#include "engine/motion/Tween.h"

#include "base/Clock.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAre;
using testing::FloatNear;

namespace {

class Tweens : public testing::Test {
public:
    void SetUp() override { base::Clock::Simulate({}); }
    void TearDown() override {
        Tween::Reset();
        base::Clock::Reset();
    }
    // A number that goes to 10 in a second.
    Tween Count(const char* name, float* value) {
        // The getter is asked when the tween begins, not here. The marks are "a< " for the start,
        // "a! " for completion and "a> " for the end; a tween killed without completion leaves out
        // the second.
        return Tween::Value(
                   nullptr, [value] { return *value; }, [value](float v) { *value = v; }, 10.0f, 1)
            .SetEase(Ease::Linear)
            .OnStart([=, this] { told += name + std::string("< "); })
            .OnComplete([=, this] { told += name + std::string("! "); })
            .OnEnd([=, this] { told += name + std::string("> "); });
    }
    std::string Told() { return std::exchange(told, {}); }

    Scene scene;
    SceneObject& object = SceneObject::Create("thing");
    std::string told;
    float a = 0, b = 0, c = 0;
};

}  // namespace

TEST(Eases, KeepTheirNumbersAndMeetTheirEnds) {
    // Holds the enum to its numbers: a new value put in between would shift those after it and
    // fail here.
    EXPECT_EQ(int(Ease::Linear), 1);
    EXPECT_EQ(int(Ease::InOutQuad), 7);
    EXPECT_EQ(int(Ease::InOutCubic), 10);
    EXPECT_EQ(int(Ease::InBack), 26);
    EXPECT_EQ(int(Ease::OutBounce), 30);
    for (Ease ease : base::ValuesOf<Ease>()) {
        // No jumps, not even where two halves meet.
        float last = 0;
        for (int i = 0; i <= 1000; i++) {
            const float now = Eased(ease, float(i) / 1000);
            // One step is a thousandth of the time, so a change above 0.05 is a jump. As last
            // begins at 0, this also makes each ease start near 0.
            EXPECT_NEAR(now, last, 0.05f) << base::NameOf(ease) << " at " << i;
            last = now;
        }
        EXPECT_EQ(last, 1) << base::NameOf(ease);
    }
}

TEST(Curves, AreReadFromText) {
    Curve curve;
    using Text = base::ValueText<Curve>;
    ASSERT_TRUE(Text::Read("0:0 0.5:2 2:1", curve));
    EXPECT_FLOAT_EQ(curve.At(0.5f), 2);
    // The last key is at 2, so a share of 0.25 means the time 0.5.
    EXPECT_FLOAT_EQ(curve.AtShare(0.25f), 2);  // of the time of its last key
    EXPECT_FLOAT_EQ(curve.At(9), 1);
    for (float t = 0; t < 2; t += 0.01f) EXPECT_LE(curve.At(t), 2.0001f);  // never past its peak
    Curve again;
    ASSERT_TRUE(Text::Read(Text::Write(curve), again));
    EXPECT_FLOAT_EQ(again.At(1.3f), curve.At(1.3f));

    ASSERT_TRUE(Text::Read("OutBack 3", curve));
    // OutBack runs past its end and comes back, and the number behind the name makes it go
    // further.
    EXPECT_GT(curve.AtShare(0.5f), 1.2f);
    // Covers an empty text, unknown names, keys with parts missing or left over, a value that is
    // no number, and too many arguments.
    for (const char* wrong : {"", "OutBak", "OutBack x", "1", "0:", "0:0 1:1:", "0:0:1:1:1", "0:nan", "OutBack 3 3"}) {
        EXPECT_FALSE(Text::Read(wrong, curve)) << wrong;
    }
    Gradient gradient;
    ASSERT_TRUE(base::ValueText<Gradient>::Read("0:#ffffff 1:#ffffff00", gradient));
    EXPECT_FLOAT_EQ(gradient.At(0.25f).a, 0.75f);
    EXPECT_FALSE(base::ValueText<Gradient>::Read("0:#ffffff 1:#12", gradient));
}

TEST_F(Tweens, ReadTheirStartWhenTheyBegin) {
    Tween tween = Count("a", &a).SetDelay(0.2f);
    scene.Step(0.1);
    EXPECT_FALSE(tween.IsPlaying());
    a = 5;
    scene.Step(0.6);
    // The delay ends at 0.2, so the tween has run for half a second: 5 + 0.5 * (10 - 5). With the
    // start read at creation it would be 5.
    EXPECT_NEAR(a, 7.5f, 1e-4f);
    EXPECT_TRUE(tween.IsPlaying());
    scene.Step(0.5);
    EXPECT_EQ(a, 10);
    EXPECT_FALSE(tween.IsActive());
    EXPECT_EQ(Told(), "a< a! a> ");
}

TEST_F(Tweens, NeverEndInTheFrameThatMadeThem) {
    Tween::Wait(0).OnComplete([this] {
        told += "1 ";
        Tween::Wait(0).OnComplete([this] { told += "2 "; });
    });
    EXPECT_EQ(Told(), "");
    scene.Step(0.1);
    EXPECT_EQ(Told(), "1 ");
    // A frame is enough, even one in which no time goes by. The inner wait was made during the
    // step before and so could not end there.
    scene.Step(0);
    EXPECT_EQ(Told(), "2 ");
}

TEST_F(Tweens, AreKilledWithAndWithoutCompletion) {
    Tween first = Count("a", &a), second = Count("b", &b), third = Count("c", &c).SetLoops(-1, Tween::Loop::Yoyo);
    scene.Step(0.5);
    Told();
    first.Kill();
    first.Kill(true);  // too late
    EXPECT_EQ(Told(), "a> ");
    EXPECT_FLOAT_EQ(a, 5);
    // Added to the handler from Count and not put in its place, for "b! " is still told. Kill from
    // inside the completion must not complete the tween again.
    second.OnComplete([&] { second.Kill(true); });  // harmless
    second.Kill(true);
    EXPECT_EQ(Told(), "b! b> ");
    EXPECT_EQ(b, 10);
    third.Kill(true);  // ends where a whole round ends
    // There and back is a whole round of a Yoyo, so it ends at 0 and not at 10.
    EXPECT_EQ(c, 0);
}

TEST_F(Tweens, EndWithTheirObject) {
    SceneObject& child = SceneObject::Create("child", &object);
    auto& camera = child.AddComponent<Camera>();
    Tween::MoveLocal(child, {10, 0}, 1).OnComplete([this] { told += "no "; });
    // Bound to a component and not to the object, yet it must end as well when the object is
    // destroyed, or the setter would write to a dead camera.
    Tween::Value(&camera, [&] { return camera.size; }, [&](float size) { camera.size = size; }, 5.0f, 1);
    Tween kept = Tween::MoveLocal(object, {10, 0}, 1);
    EXPECT_TRUE(Tween::IsTweening(child));
    child.DestroyNow();
    scene.Step(2);
    EXPECT_EQ(Told(), "");
    EXPECT_FALSE(kept.IsActive());

    // All on an object and its components go together.
    auto& other = object.AddComponent<Camera>();
    Tween::MoveLocal(object, {0, 0}, 1);
    Tween::Value(&other, [&] { return other.size; }, [&](float size) { other.size = size; }, 5.0f, 1);
    // With true each is brought to its end first: the position to 0 and the size to 5.
    Tween::KillAll(object, true);
    EXPECT_EQ(object.LocalPosition(), Vec3());
    EXPECT_EQ(other.size, 5);
    EXPECT_FALSE(Tween::IsTweening(object));
}

TEST_F(Tweens, LoopAndComeBack) {
    Count("a", &a).SetLoops(3, Tween::Loop::Yoyo).OnStep([this] { told += "."; });
    scene.Step(1.25);
    EXPECT_NEAR(a, 7.5f, 1e-3f);
    scene.Step(1);
    // After 2.25 seconds the third round, forward again, is a quarter done. Three rounds are an
    // odd number, so the tween ends at 10.
    EXPECT_NEAR(a, 2.5f, 1e-3f);
    EXPECT_EQ(Told(), "a< ..");
    scene.Step(5);
    EXPECT_EQ(a, 10);
    EXPECT_EQ(Told(), ".a! a> ");
}

TEST_F(Tweens, WaitForRealTimeWhereAsked) {
    // Stops the time of the game, so only the tween in real time moves.
    base::Clock::SetScale(0);
    Count("a", &a);
    Count("b", &b).SetRealTime();
    scene.Step(0.5);
    EXPECT_EQ(a, 0);
    EXPECT_NEAR(b, 5, 1e-4f);
}

TEST_F(Tweens, CanBeAwaited) {
    // The fixture is handed over as a parameter, because a coroutine does not keep the captures of
    // its lambda.
    const auto play = [](Tweens& test) -> base::Async<> {
        co_await Tween::Wait(0.1f).Done();
        test.told += "1 ";
        Tween killed = Tween::Wait(9);
        Tween::Wait(0.1f).OnComplete([killed]() mutable { killed.Kill(); });
        // Waiting ends with a kill as it does with completion. An empty Tween counts as done, so
        // "3 " follows in the same step.
        co_await killed.Done();
        test.told += "2 ";
        co_await Tween().Done();
        test.told += "3 ";
    };
    auto playing = play(*this);
    scene.Step(0.2);
    EXPECT_EQ(Told(), "1 ");
    scene.Step(0.2);
    EXPECT_EQ(Told(), "2 3 ");
    EXPECT_TRUE(playing.IsDone());
}

TEST_F(Tweens, RunInSequence) {
    Sequence sequence;
    sequence.Append(Count("a", &a)).Join(Count("b", &b).SetDelay(0.5f)).Call([this] { told += "call "; });
    sequence.Wait(0.5f).Append(Count("c", &a).SetRelative()).OnComplete([this] { told += "done "; });
    // a runs from 0 to 1. b begins with it but is delayed, from 0.5 to 1.5, and the call comes
    // after the longer of the two. The wait lasts until 2 and c until 3.
    EXPECT_FLOAT_EQ(sequence.Duration(), 3);
    scene.Step(1);
    EXPECT_NEAR(a, 10, 1e-3f);
    EXPECT_NEAR(b, 5, 1e-3f);
    EXPECT_EQ(Told(), "a< a! b< ");
    scene.Step(0.75);
    EXPECT_EQ(Told(), "b! call ");
    scene.Step(0.75);
    // Relative means 10 more than at its start: from 10 to 20, half done at 2.5 seconds.
    EXPECT_NEAR(a, 15, 1e-3f);
    sequence.Kill(true);
    EXPECT_EQ(a, 20);
    // Parts complete one by one, but their ends are told only after the whole sequence is done.
    EXPECT_EQ(Told(), "c< c! done a> b> c> ");
}

TEST_F(Tweens, RepeatSequencesBothWays) {
    for (const auto loop : {Tween::Loop::Restart, Tween::Loop::Yoyo}) {
        a = 0;
        Sequence sequence;
        int calls = 0;
        const auto get = [this] { return a; };
        const auto set = [this](float v) { a = v; };
        sequence.Append(Tween::Value(nullptr, get, set, 10.0f, 1).SetEase(Ease::Linear)).Call([&] { calls++; });
        sequence.Append(Tween::Value(nullptr, get, set, 30.0f, 1).SetEase(Ease::Linear));
        sequence.SetLoops(3, loop);
        const bool yoyo = loop == Tween::Loop::Yoyo;
        scene.Step(1.5);
        EXPECT_NEAR(a, 20, 1e-3f);
        scene.Step(1);
        // At 2.5 seconds Restart is half a second into its second round, at 5. Yoyo has come back
        // half a second from the end, which is half way between 30 and 10.
        EXPECT_NEAR(a, yoyo ? 20 : 5, 1e-3f);
        scene.Step(1);
        EXPECT_NEAR(a, yoyo ? 5 : 20, 1e-3f);
        scene.Step(1.1);
        // At 4.6 seconds both are 0.6 into the third round and run forward, so they agree again.
        EXPECT_NEAR(a, 6, 1e-2f);
        scene.Step(2);
        EXPECT_EQ(a, 30);
        EXPECT_EQ(calls, yoyo ? 2 : 3);  // only on the way forward
        EXPECT_FALSE(sequence.IsActive());
    }
}

TEST_F(Tweens, SurviveWhatTheirHandlersDo) {
    support::ExpectError("a tween ends: on purpose");
    // A part completes the whole, a handler destroys the object of the next one, a setter throws.
    Sequence sequence;
    // The kill completes b within the same step, though its turn had only just come; its marks
    // still come in order.
    sequence.Append(Count("a", &a)).Call([&] { sequence.Kill(true); }).Append(Count("b", &b));
    sequence.OnComplete([&] { sequence.Kill(true); });
    SceneObject& doomed = SceneObject::Create("doomed");
    // No handle is kept, and the sequence runs on all the same. Its last part has lost its object
    // by the time it would begin, which must not keep the whole from completing.
    Sequence()
        .Wait(0.5f)
        .Call([&] { doomed.DestroyNow(); })
        .Append(Tween::MoveLocal(doomed, {1, 1}, 1))
        .OnComplete([&] { told += "end "; });
    Tween throws = Tween::Value(nullptr, 0.0f, 1, 1, [](float v) {
        // This form sets its first value at once, while it is being made, so 0 has to pass; the
        // error then comes up inside a step, where it ends only this tween.
        if (v > 0) throw base::BadData("on purpose");
    });
    scene.Step(1);
    EXPECT_EQ(b, 10);
    EXPECT_EQ(Told(), "a< a! b< b! a> b> ");
    EXPECT_FALSE(throws.IsActive());
    scene.Step(1);
    EXPECT_EQ(Told(), "end ");

    // A killed part no longer counts, and its memory may serve others.
    Tween part = Count("a", &a);
    Sequence other;
    other.Append(part).Append(Count("b", &b));
    // The other part still plays after this one has dropped out of the sequence.
    part.Kill();
    scene.Step(0.1);
    Count("c", &c);
    scene.Step(2);
    EXPECT_EQ(Told(), "a> b< b! b> c< c! c> ");
}

TEST_F(Tweens, FollowPaths) {
    std::vector<int> points;
    object.SetLocalPosition({0, 0});
    Tween::LocalPath(object, {{10, 0}, {10, 30}}, 4, Tween::Line::Straight)
        .SetEase(Ease::Linear)
        .OnPoint([&](int point) { points.push_back(point); });
    scene.Step(2);  // even speed: half of all 40
    // The way is 10 + 30 long, so after 20 the object is past the corner and 10 up. Points count
    // from 0, and the start is not one of them.
    EXPECT_NEAR(object.LocalPosition().x, 10, 1e-3f);
    EXPECT_NEAR(object.LocalPosition().y, 10, 1e-3f);
    EXPECT_THAT(points, ElementsAre(0));
    scene.Step(2);
    EXPECT_THAT(points, ElementsAre(0, 1));
    EXPECT_EQ(object.LocalPosition(), Vec3(10, 30));

    // A smooth one goes through its points, on a bow between them.
    Tween::LocalPath(object, {{50, 0}, {100, 30}}, 1).SetEase(Ease::Linear);
    scene.Step(0.5);
    // In straight lines the parts would be 50 and about 58 long, so half of the way lies just past
    // the first point.
    EXPECT_NEAR(object.LocalPosition().x, 55, 5);
    EXPECT_NEAR(object.LocalPosition().y, 0, 1);
    scene.Step(0.5);
    EXPECT_EQ(object.LocalPosition(), Vec3(100, 30));
}

TEST_F(Tweens, ShakeAndReturn) {
    object.SetLocalPosition({100, 0});
    Tween::Shake(object, 1, {{20, 20, 0}});
    Tween::Punch(object, {0, 50}, 1);
    Tween::MoveLocal(object, {200, 0}, 0.5f).SetEase(Ease::Linear);
    float farthest = 0;
    for (int i = 0; i < 30; i++) {
        scene.Step(0.02);
        farthest = std::max(farthest, std::abs(object.LocalPosition().y));
    }
    EXPECT_GT(farthest, 10);
    // The 20 of the shake and the 50 of the punch together.
    EXPECT_LT(farthest, 70);
    Tween::KillAll(object);
    // Killed at 0.6 seconds, while both still swing: what they had added is taken away again.
    EXPECT_NEAR(object.LocalPosition().y, 0, 1e-3f);
}

TEST_F(Tweens, TurnTheShorterWay) {
    object.SetLocalAngle(350);
    Tween::Rotate(object, 10, 1).SetEase(Ease::Linear);
    scene.Step(0.5);
    // From 350 to 10 the way leads over 360, and remainder makes 0 of both 0 and 360.
    EXPECT_NEAR(std::remainder(object.LocalAngles().z, 360), 0, 1e-3f);
    scene.Step(1);
    Tween::Rotate(object, 720, 1).SetRelative().SetEase(Ease::Linear);
    scene.Step(0.25);
    // Relative turns keep their full size and are not shortened: a quarter of 720 is 180, from 10
    // to 190.
    EXPECT_NEAR(DeltaAngle(object.LocalAngles().z, 190), 0, 1e-2f);
}

TEST_F(Tweens, CountInWholeNumbersToTheLastCoin) {
    int shown = 0;
    // A float holds each whole number only up to 16,777,216, so these odd ones would be rounded if
    // the count went through it.
    Tween::Value(nullptr, 20'000'001, 90'000'003, 1, [&](int coins) { shown = coins; });
    EXPECT_EQ(shown, 20'000'001);
    scene.Step(1);
    EXPECT_EQ(shown, 90'000'003);
}
