/*
 * Checks the life of scene objects and their components: hooks, destruction, coroutines, the tree,
 * cloning and unloading. Teller components append their name and a short mark for each hook to the
 * global text told, and Told() hands that text out and empties it, so a check sees what happened
 * since the last one. The act of a Teller runs inside the hook, which lets a test change the tree
 * at that very moment. Destroy waits for a scene step, while DestroyNow works at once.
 */
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

std::string told;

class Teller : public Component {
public:
    DESCRIBED;
    std::function<void(const char*)> act;
    int value = 3;
    base::Ref<Teller> other;
    std::vector<base::Ref<SceneObject>> objects;

protected:
    void Tell(const char* what) {
        // For a component on 'a', creation adds 'a+' and enabling adds 'aon ', which together read
        // 'a+aon '.
        told += Name() + what;
        if (act) act(what);
    }
    void OnCreate() override { Tell("+"); }
    void OnEnable() override { Tell("on "); }
    void OnStart() override { Tell("! "); }
    void OnUpdate() override { Tell("u "); }
    void OnDisable() override { Tell("off "); }
    void OnDestroy() override { Tell("- "); }
};
DESCRIBE(Teller, BASE(Component), FIELD(value), FIELD(other), FIELD(objects));

class SceneObjects : public testing::Test {
protected:
    // Tellers left at the end of a test still tell of their destruction when its scene goes, so
    // the text may not be empty here.
    void SetUp() override { told.clear(); }
    std::string Told() { return std::exchange(told, {}); }
    Teller& Make(const char* name, SceneObject* parent = nullptr) {
        return SceneObject::Create(name, parent).AddComponent<Teller>();
    }
    Scene scene;
};

}  // namespace

TEST_F(SceneObjects, HooksComeInOrder) {
    auto& a = Make("a");
    EXPECT_EQ(Told(), "a+aon ");
    // OnStart waits for the first step and comes once: switching off and on again below brings no
    // second '! '.
    scene.Step(0.01);
    EXPECT_EQ(Told(), "a! au ");
    a.SetEnabled(false);
    scene.Step(0.01);
    a.SetEnabled(true);
    scene.Step(0.01);
    EXPECT_EQ(Told(), "aoff aon au ");

    auto& b = Make("b", &a.Owner());
    Told();
    // A parent is told before its child, here and when both are destroyed.
    a.Owner().SetActive(false);
    EXPECT_EQ(Told(), "aoff boff ");
    b.Owner().SetActive(false);
    // b is now switched off itself, so only a comes back.
    a.Owner().SetActive(true);
    EXPECT_EQ(Told(), "aon ");

    base::Ref<Teller> ref = &a;
    a.Owner().Destroy();
    EXPECT_TRUE(ref);
    // a still gets its update in this step and goes after it. b was off already and tells only of
    // its destruction.
    scene.Step(0.01);
    EXPECT_EQ(Told(), "au aoff a- b- ");
    EXPECT_FALSE(ref);
}

TEST_F(SceneObjects, WhatWasNeverActiveIsNeitherCreatedNorDestroyed) {
    auto& off = SceneObject::Create("off");
    off.SetActive(false);
    auto& a = Make("a", &off);
    scene.Step(0.01);
    a.Owner().Destroy();
    scene.Step(0.01);
    EXPECT_EQ(Told(), "");
}

// Every hook may destroy its own object, in both ways, while others of the tree still wait for theirs.
TEST_F(SceneObjects, AHookMayDestroyItsObject) {
    for (const char* hook : {"+", "on ", "! ", "u ", "off ", "- "}) {
        for (bool now : {false, true}) {
            auto& top = SceneObject::Create("top");
            // Built while hidden, so that the hooks of a, b and c come in one go when top is
            // switched on.
            top.SetActive(false);
            auto& a = Make("a", &top);
            Make("b", &a.Owner());
            Make("c", &top);
            a.act = [&, now](const char* what) {
                if (std::string_view(what) != hook) return;
                now ? a.Owner().DestroyNow() : a.Owner().Destroy();
            };
            base::Ref<SceneObject> ref = &a.Owner();
            top.SetActive(true);
            scene.Step(0.01);
            top.SetActive(false);
            scene.Step(0.01);
            // The hook '- ' comes only when something else destroys a, so in that case a lives
            // until top goes. Then top has 2 children, a and c, and otherwise only c.
            if (std::string_view(hook) != "- ") {
                EXPECT_FALSE(ref) << hook;
            }
            EXPECT_EQ(top.Children().size(), ref ? 2u : 1u);
            top.DestroyNow();
            EXPECT_FALSE(ref);
        }
    }
    scene.Step(0.01);
    EXPECT_TRUE(scene.Objects().empty());
}

TEST_F(SceneObjects, AHookMayDestroyWhatGoesAnyway) {
    for (const char* hook : {"off ", "- "}) {
        auto& parent = Make("parent");
        auto& child = Make("child", &parent.Owner());
        parent.act = [&](const char* what) {
            if (std::string_view(what) != hook) return;
            // The hooks of the parent run before those of the child, so the child still exists
            // here, though it is about to go with its parent.
            child.Destroy();
            parent.Owner().DestroyChildren();
        };
        parent.Owner().Destroy();
        scene.Step(0.01);
        scene.Step(0.01);
        EXPECT_TRUE(scene.Objects().empty());
    }
}

TEST_F(SceneObjects, AnObjectTakenOutInAHookSurvives) {
    auto& pool = SceneObject::Create("pool");
    auto& user = Make("user");
    auto& effect = Make("effect", &user.Owner());
    user.act = [&](const char* what) {
        // user hears of its end before its children do, which leaves time to move effect out of
        // the doomed tree.
        if (std::string_view(what) == "off ") effect.Owner().SetParent(&pool);
    };
    user.Owner().DestroyNow();
    scene.Step(0.01);
    ASSERT_EQ(pool.Children().size(), 1u);
    EXPECT_TRUE(effect.IsActive());
}

namespace {
struct Sleeper : Component {
    int steps = 0;
    // Runs up to its first wait as soon as it is called, so steps is 1 before any frame.
    base::Async<> Count() {
        while (true) {
            steps++;
            co_await base::NextFrame();
        }
    }
};
}  // namespace

TEST_F(SceneObjects, CoroutinesEndWithTheObjectsActivity) {
    auto& sleeper = SceneObject::Create("s").AddComponent<Sleeper>();
    auto started = sleeper.Start(sleeper.Count());
    auto free = sleeper.Count();
    scene.Step(0.01);
    // Two coroutines with one step at the call and one in the frame each make 4.
    EXPECT_EQ(sleeper.steps, 4);
    // Disabling the component leaves a started coroutine running, but switching its object off
    // ends it. The one that was not given to Start goes on until the component is destroyed.
    sleeper.SetEnabled(false);
    EXPECT_FALSE(started.IsDone());
    sleeper.Owner().SetActive(false);
    EXPECT_TRUE(started.IsDone());
    EXPECT_FALSE(free.IsDone());
    // On an inactive object a started coroutine ends at once.
    EXPECT_TRUE(sleeper.Start(sleeper.Count()).IsDone());
    sleeper.Owner().DestroyNow();
    EXPECT_TRUE(free.IsDone());
}

TEST_F(SceneObjects, TheTree) {
    auto& root = SceneObject::Create("root");
    auto& a = SceneObject::Create("a", &root);
    auto& b = SceneObject::Create("b", &root);
    auto& deep = SceneObject::Create("deep", &b);
    EXPECT_EQ(root.Find("b/deep"), &deep);
    // Goes up from deep to b and on to root, then down to a.
    EXPECT_EQ(deep.Find("../../a"), &a);
    // A single name is looked for among the direct children only.
    EXPECT_EQ(root.Find("deep"), nullptr);
    EXPECT_EQ(scene.Find("/root/b/deep"), &deep);
    EXPECT_EQ(deep.Path(), "/root/b/deep");
    // A negative index puts the object at the start instead of failing.
    b.SetSiblingIndex(-5);
    EXPECT_EQ(root.Children(), (std::vector<SceneObject*>{&b, &a}));
    // The front is the end of the list of children, here index 1 of 2.
    b.MoveToFront();
    EXPECT_EQ(b.SiblingIndex(), 1);
    EXPECT_THROW(root.SetParent(&deep), base::BadCall);
}

TEST_F(SceneObjects, ReparentingKeepsThePlaceInTheWorldOrTheLocalOne) {
    auto& parent = SceneObject::Create("parent");
    parent.SetLocalPosition({10, 20});
    parent.SetLocalAngle(90);
    parent.SetLocalScale({2, 2, 2});
    auto& child = SceneObject::Create("child");
    child.SetLocalPosition({1, 2, 3});
    // The mirrored x axis has to survive the move below a turned and scaled parent.
    child.SetLocalScale({-1, 1, 1});
    child.SetParent(&parent);
    // The position goes through a rotation and a scale and back, hence the tolerance.
    EXPECT_NEAR((child.Position() - Vec3{1, 2, 3}).Length(), 0, 1e-4);
    EXPECT_NEAR((child.WorldScale() - Vec3{-1, 1, 1}).Length(), 0, 1e-4);
    // Moving the parent by 1 moves the child by 1 in the world, as the parent's scale of 2 does
    // not apply to its own position.
    parent.SetLocalPosition({11, 20});
    EXPECT_NEAR((child.Position() - Vec3{2, 2, 3}).Length(), 0, 1e-4);

    child.SetLocalPosition({5, 0});
    child.SetParent(nullptr, SceneObject::Keep::Local);
    EXPECT_EQ(child.Position(), Vec3(5, 0));
}

TEST_F(SceneObjects, ACopyRefersToItself) {
    auto& panel = Make("panel");
    auto& play = Make("play", &panel.Owner());
    auto& outside = SceneObject::Create("outside");
    panel.value = 7;
    panel.other = &play;
    panel.objects = {&play.Owner(), &outside};
    // References into the cloned tree must point to the copies, so other becomes the new 'play'.
    // The object 'outside' is not part of that tree and stays the same.
    auto& copy = *panel.Owner().Clone().GetComponent<Teller>();
    EXPECT_EQ(copy.value, 7);
    EXPECT_EQ(copy.Name(), "panel");
    ASSERT_TRUE(copy.other);
    EXPECT_EQ(copy.other->Owner().Parent(), &copy.Owner());
    EXPECT_EQ(copy.objects, (std::vector<base::Ref<SceneObject>>{&copy.other->Owner(), &outside}));
}

TEST_F(SceneObjects, PersistentObjectsOutliveTheScene) {
    auto& music = SceneObject::Create("music");
    // Unload leaves this object alone and takes 'level', which is not marked.
    music.SetPersistent(true);
    Make("level");
    int unloaded = 0;
    scene.Unloaded.Add([&] { unloaded++; });
    scene.Unload();
    EXPECT_EQ(scene.Objects(), std::vector<SceneObject*>{&music});
    EXPECT_EQ(unloaded, 1);
}
