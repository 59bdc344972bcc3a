/*
 * Checks particles, trails, skeletons, object pools and the reading of motion files, mostly by
 * counting what is left after a known time. The fixture simulates the clock and offers one object
 * in a scene; Read turns JSON text into a prepared asset, and Steps lets tenths of a second go by.
 * Handlers write what they are told into strings, which are compared and emptied, so the order of
 * the calls is tested along with their number. Several tests let a handler or an outside call
 * change or destroy what is in use.
 */
#include "base/Clock.h"
#include "base/File.h"
#include "base/Json.h"
#include "engine/assets/Assets.h"
#include "engine/motion/Animator.h"
#include "engine/motion/GoPool.h"
#include "engine/motion/Particles.h"
#include "engine/motion/Skeleton.h"
#include "engine/motion/Trail.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>
#include <nlohmann/json.hpp>

using namespace engine;
using testing::ElementsAre;

namespace {

class Effects : public testing::Test {
protected:
    void SetUp() override { base::Clock::Simulate({}); }
    void TearDown() override {
        Tween::Reset();
        base::Clock::Reset();
    }
    template <class T>
    static Asset<T> Read(const char* text) {
        auto value = std::make_shared<T>();
        base::FromJson(base::ParseJson(text), *value);
        value->Prepare("test");
        return value;
    }
    void Steps(int count) {
        for (int i = 0; i < count; i++) scene.Step(0.1);
    }
    Scene scene;
    SceneObject& object = SceneObject::Create("effect");
};

class Item : public Component, public IPoolItem {
public:
    DESCRIBED;
    // Shared by all Items and longer-lived than a test, so whoever uses it must empty it first.
    static inline std::string told;
    void OnInstantiate() override { told += "made "; }
    void OnSpawn() override { told += "out "; }
    void OnRelease() override { told += "back "; }
};
DESCRIBE(Item, BASE(Component));

}  // namespace

TEST_F(Effects, ParticlesComeAndGo) {
    auto& particles = object.AddComponent<Particles>();
    particles.motion =
        Read<ParticleStyle>(R"({"burst": 10, "bursts": ["0.35:5"], "rate": 20, "duration": 1, "life": [0.5]})");
    int ended = 0;
    particles.Ended.Add([&] { ended++; });
    particles.Play();
    // The burst of 10 and 20 * 0.1 = 2 from the rate make 12. At 0.4 seconds it is 10 + 8 + 5 =
    // 23.
    scene.Step(0.1);
    EXPECT_EQ(particles.Count(), 12);
    Steps(3);
    EXPECT_EQ(particles.Count(), 23);  // with the second burst
    Steps(2);
    // At 0.6 seconds the rate has given 12 and the second burst 5, and the oldest of these may be
    // gone as well, so 17 is the upper limit.
    EXPECT_LE(particles.Count(), 17);  // the first ten are gone
    Steps(5);
    // At 1.1 seconds no new ones come, but those born near the end live half a second longer.
    // Ended waits for the last of them.
    EXPECT_FALSE(particles.IsPlaying());
    EXPECT_TRUE(particles.IsAlive());
    Steps(6);
    EXPECT_FALSE(particles.IsAlive());
    EXPECT_EQ(ended, 1);

    // Stopped and cleared with those below; switched on again they begin anew.
    auto& below = SceneObject::Create("below", &object).AddComponent<Particles>();
    below.motion = Read<ParticleStyle>(R"({"rate": 100, "loop": true, "limit": 15, "prewarm": true})");
    particles.Play();
    scene.Step(0.1);
    // Playing the upper one starts the lower one too. A tenth of a second at a rate of 100 would
    // give only 10; prewarm fills it up to the limit.
    EXPECT_EQ(below.Count(), 15);
    // Stop only ends the supply and lets the living ones go on, while Clear removes them at once.
    particles.Stop();
    EXPECT_TRUE(particles.IsAlive());
    particles.Clear();
    EXPECT_FALSE(particles.IsAlive());
    object.SetActive(false);
    object.SetActive(true);
    scene.Step(0.1);
    EXPECT_TRUE(below.IsPlaying());
}

TEST_F(Effects, ParticlesOnACanvasWaitForTheirPlace) {
    auto& canvas = SceneObject::Create("canvas").AddComponent<Canvas>();
    object.SetParent(&canvas.Owner());
    auto& particles = object.AddComponent<Particles>();
    particles.motion = Read<ParticleStyle>(R"({"burst": 3})");
    particles.Play();
    scene.Step(0.1);
    EXPECT_EQ(particles.Count(), 0);
    // The burst is put off by a frame and not lost: all 3 come in the second step.
    scene.Step(0.1);
    EXPECT_EQ(particles.Count(), 3);
}

TEST_F(Effects, TrailsShrinkWhenTheirObjectRests) {
    auto& trail = object.AddComponent<Trail>();
    trail.motion = std::make_shared<TrailStyle>();
    for (int i = 0; i < 10; i++) {
        // The object must move on in each step, for the trail lives by movement and runs out
        // within 0.6 seconds of rest.
        object.SetLocalPosition({float(i) * 20, 0});
        scene.Step(0.05);
    }
    EXPECT_TRUE(trail.IsAlive());
    Steps(6);
    EXPECT_FALSE(trail.IsAlive());
}

TEST_F(Effects, SkeletonsPlayInTurn) {
    support::ExpectError("/effect:  has no animation 'Dance'");
    auto& figure = object.AddComponent<Skeleton>();
    // The hand is listed before the body it hangs from, so the order of bones is free. In the file
    // y grows downwards from the top: the hand at 50 and the origin at 200 give a height of 150.
    figure.motion = Read<SkeletonData>(R"({"origin": [100, 200], "mix": 0,
        "bones": {"hand": {"joint": [100, 50], "parent": "body"}, "body": {"joint": [100, 100]}},
        "animations": {
            "Turn": {"tracks": {"body:angle": "0:0 1:90 Linear"}, "events": ["0.5 Clap loudly"]},
            "Rise": {"tracks": {"body:y": "0:0 1:50 Linear"}},
            "Rest": {"length": 2}}})");
    std::string told;
    figure.Started.Add([&](const std::string& name) { told += name + "< "; });
    figure.Completed.Add([&](const std::string& name) { told += name + "! "; });
    figure.Happened.Add([&](const ClipEvent& event) { told += event.method + " " + event.argument + " "; });
    const auto place = [&](const char* bone) {
        const Vec3 at = figure.BoneToWorld(bone).Position();
        return Vec2{std::round(at.x), std::round(at.y)};
    };
    figure.SetupPose();
    EXPECT_EQ(place("hand"), Vec2(0, 150));  // above the origin

    figure.Set("Turn", true);
    figure.Add("Rise", false);
    figure.Add("Rest", false, 0.5f);  // half a second after Rise began
    scene.Step(0.75);
    EXPECT_EQ(std::exchange(told, {}), "Turn< Clap loudly ");
    // Turn is set to loop, but with something queued behind it, it gives way at the end of its
    // round.
    scene.Step(0.25);
    EXPECT_EQ(std::exchange(told, {}), "Turn! Rise< ");
    scene.Step(0.25);
    // Rise is at 0.25, so the hand stands at 150 + 12.5, rounded to 163.
    EXPECT_EQ(place("hand"), Vec2(0, 163));
    scene.Step(0.25);
    // There is no "Rise! ", because Rest cuts it off half way.
    EXPECT_EQ(std::exchange(told, {}), "Rest< ");
    EXPECT_EQ(figure.Playing(), "Rest");

    // On a second track only what it moves changes.
    figure.Set("Rise", false);
    figure.Set("Turn", false, 1);
    figure.mirrored = true;
    scene.Step(1);
    EXPECT_EQ(place("body"), Vec2(0, 150));
    // Rise has lifted the body from 100 to 150. The hand, 50 above it, is turned by 90 degrees to
    // lie beside it, and mirrored puts it at +50.
    EXPECT_EQ(place("hand"), Vec2(50, 150));
    auto& hat = SceneObject::Create("hat", &object).AddComponent<FollowBone>();
    hat.bone = "hand";
    scene.Step(0.1);
    EXPECT_NEAR(hat.Owner().Position().x, 50, 0.1f);

    figure.Set("Dance");  // logged; the former goes on
    EXPECT_EQ(figure.Playing(), "Rise");
    figure.SetupPose();
    EXPECT_EQ(figure.Playing(), "");
}

TEST_F(Effects, SkeletonsSurviveWhatTheirHandlersDo) {
    support::ExpectError("test: there is no bone 'nobody' to hang from");
    support::ExpectError("test: a bone hangs from itself");
    auto& figure = object.AddComponent<Skeleton>();
    figure.motion =
        Read<SkeletonData>(R"({"bones": {"a": {"parent": "b"}, "b": {"parent": "a"}, "c": {"parent": "nobody"}},
        "animations": {"A": {"length": 0.5, "events": ["0.2 Stop"]}, "Nothing": {}}})");
    // SetupPose ends what is playing, here from inside an event of that same animation.
    figure.Happened.Add([&](const ClipEvent&) { figure.SetupPose(); });
    figure.Set("A");
    Steps(5);
    EXPECT_EQ(figure.Playing(), "");
    figure.Completed.Add([&](const std::string&) { figure.Set("A", true, figure.Playing(3).empty() ? 3 : 7); });
    figure.Set("A");
    Steps(20);
    figure.Completed.Clear();
    figure.Set("Nothing");  // without length it must not go round for ever
    scene.Step(0.1);
    figure.Completed.Add([&](const std::string&) { figure.motion = nullptr; });
    figure.Set("A");
    // Otherwise the event at 0.2 would end A by SetupPose before it completes, and the handler
    // that takes the motion away would not be reached.
    figure.Happened.Clear();
    Steps(10);
}

TEST_F(Effects, PoolsHandOutTheLastOneFirst) {
    support::ExpectError("/layer came from no pool and is destroyed");
    SceneObject& layer = SceneObject::Create("layer");
    SceneObject& prefab = SceneObject::Create("spark");
    prefab.AddComponent<Item>();
    std::string& told = Item::told;
    told.clear();
    GoPool pool(prefab, &layer, 2);
    EXPECT_EQ(std::exchange(told, {}), "made made ");
    // Two were made ahead, so only the third Spawn has to make one.
    SceneObject &a = pool.Spawn(), &b = pool.Spawn<Item>().Owner(), &c = pool.Spawn();
    EXPECT_EQ(std::exchange(told, {}), "out out made out ");
    pool.Release(a);
    pool.Release(b);
    // The second release of the same object does nothing; counted twice, it would be handed out to
    // two users.
    pool.Release(b);
    EXPECT_EQ(std::exchange(told, {}), "back back ");
    EXPECT_EQ(&pool.Spawn(), &b);
    EXPECT_EQ(&pool.Spawn(), &a);
    told.clear();

    a.DestroyNow();
    // Brings back b and c, and passes over a, which was destroyed while it was out.
    pool.ForceReleaseAll();
    EXPECT_EQ(pool.FreeCount(), 2);
    c.DestroyNow();
    // The destroyed c is neither handed out nor counted among the free ones below.
    EXPECT_EQ(&pool.Spawn(), &b);
    GoPool::ReleaseToPool(&b);
    EXPECT_EQ(pool.FreeCount(), 1);
    GoPool::ReleaseToPool(nullptr);
    GoPool::ReleaseToPool(&layer);
    scene.Step(0.1);
    EXPECT_EQ(scene.Find("layer"), nullptr);
}

TEST_F(Effects, PooledObjectsGoBackByThemselves) {
    GoPool pool(object, nullptr);
    SceneObject& first = pool.Spawn(0.5f);
    EXPECT_TRUE(first.Active());
    pool.Release(first);
    EXPECT_EQ(&pool.Spawn(1), &first);
    // After 0.7 seconds the first time of 0.5 is over, but the second one of 1 is not.
    Steps(7);
    EXPECT_TRUE(first.Active());  // the first time no longer counts
    Steps(5);
    EXPECT_FALSE(first.Active());
}

// Views load what they need ahead, by name alone: each file must be read as what it is.
TEST_F(Effects, FilesTellWhatTheyAre) {
    support::ExpectError("/effect: the motion 'dust' is of another sort");
    // The process number keeps test runs at the same time out of each other's folders.
    const auto folder = std::filesystem::path(testing::TempDir()) / ("motion_kinds-" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    base::WriteFile(folder / "hop.json", R"({"tracks": {"y": "0:0 1:5"}})");
    base::WriteFile(folder / "dust.json", R"({"burst": 3})");
    base::WriteFile(folder / "assets.json",
                    R"({"version": 1, "motion": {"hop": {"file": "hop.json"}, "dust": {"file": "dust.json"}}})");
    int logged = 0;
    const int listener = base::ListenToLog([&](const base::LogLine&) { logged++; });
    Assets::Open(folder);
    EXPECT_TRUE(Asset<Clip>("hop").IsFound());
    // A file with a plain clip can be read as a state machine too: the clip becomes its one state,
    // "Main".
    EXPECT_EQ(Asset<StateMachine>("hop")->Find("Main")->Length(), 1);
    EXPECT_TRUE(Asset<ParticleStyle>("dust").IsFound());
    // Asking with the wrong type is answered with false and logs nothing, as the count below
    // shows.
    EXPECT_FALSE(Asset<Clip>("dust").IsFound());
    EXPECT_FALSE(Asset<SkeletonData>("hop").IsFound());
    EXPECT_EQ(logged, 0);
    object.AddComponent<Animator>().motion = Asset<StateMachine>("dust");
    object.SetActive(false);
    object.SetActive(true);
    // The wrong sort is told once, although the object was switched off and on.
    EXPECT_EQ(logged, 1);
    Tween::Play(object, "dust");
    scene.Step(1);
    Assets::Close();
    // The listener writes to a local variable, so it must stop before the test returns.
    base::StopListening(listener);
}
