/*
 * Shakes the scene tree at random to see whether component hooks keep their order. Each Chaos
 * checks its own state in its hooks and may then call DoSomething, which creates, moves, clones,
 * switches or destroys objects and so sets off more hooks inside the running one. Three globals,
 * set anew for each seed, tie this together: dice makes a run repeatable, depth limits the
 * nesting, and alive counts components created but not yet destroyed.
 */
#include "engine/scene/Scene.h"

#include <gtest/gtest.h>

#include <random>

using namespace engine;

namespace {

std::mt19937 dice;
int depth = 0, alive = 0;

// Gives 0 to sides - 1, so sides must be above zero.
int Roll(int sides) { return int(dice() % unsigned(sides)); }

void DoSomething();

// Checks the order of its own hooks, and does something wild in each.
class Chaos : public Component {
public:
    DESCRIBED;
    // Assigned but never followed here; it gives clones and destroyed components a reference to
    // cope with.
    base::Ref<Chaos> friendly;

    ~Chaos() override {
        EXPECT_FALSE(_isOn);
        // A component that never became active had no OnCreate, so no OnDestroy is due either.
        EXPECT_TRUE(!_created || _destroyed);
    }

protected:
    void OnCreate() override {
        EXPECT_FALSE(_created);
        // The hooks set their flags before DoSomething, since that may call further hooks of this
        // same component.
        _created = true;
        alive++;
        DoSomething();
    }
    void OnEnable() override {
        EXPECT_TRUE(_created && !_isOn && !_destroyed);
        _isOn = true;
        Start(Sleep());
        DoSomething();
    }
    void OnStart() override {
        EXPECT_TRUE(_isOn && !_started);
        _started = true;
        DoSomething();
    }
    void OnUpdate() override {
        EXPECT_TRUE(_isOn && _started);
        if (Roll(10) == 0) DoSomething();
    }
    void OnDisable() override {
        EXPECT_TRUE(_isOn && !_destroyed);
        _isOn = false;
        DoSomething();
    }
    void OnDestroy() override {
        EXPECT_TRUE(_created && !_isOn && !_destroyed);
        _destroyed = true;
        alive--;
        DoSomething();
    }
    void OnParentChanged() override {
        EXPECT_TRUE(_created);
        if (Roll(4) == 0) DoSomething();
    }

private:
    base::Async<> Sleep() {
        for (int i = 0; i < 3; i++) {
            co_await base::NextFrame();
            // A coroutine must not be resumed once its component has been destroyed.
            EXPECT_FALSE(_destroyed);
            if (Roll(8) == 0) DoSomething();
        }
    }

    bool _created = false, _isOn = false, _started = false, _destroyed = false;
};
DESCRIBE(Chaos, BASE(Component), FIELD(friendly));

SceneObject* Pick() {
    std::vector<SceneObject*> all;
    Scene::Current().Visit([&](SceneObject& object) { all.push_back(&object); });
    return all.empty() ? nullptr : all[size_t(Roll(int(all.size())))];
}

void DoSomething() {
    // Calls act at depth 0 to 3, so at most four nest, and one in three does nothing.
    if (depth > 3 || Roll(3) == 0) return;
    depth++;
    SceneObject *one = Pick(), *other = Pick();
    // An empty tree can only be given a new object. Otherwise both picks are set, as nothing
    // changes the tree between them.
    switch (one ? Roll(12) : 0) {
    case 0:
    case 1:
        // From 100 living components on, new objects go to the top level instead of deeper into
        // the tree.
        SceneObject::Create("new", alive < 100 ? one : nullptr).AddComponent<Chaos>();
        break;
    case 2:
        one->Destroy();
        break;
    case 3:
        one->DestroyNow();
        break;
    case 4:
    case 5:
        one->SetActive(!one->Active());
        break;
    case 6:
        // Moving an object below itself would close a circle, which SetParent refuses with an
        // exception.
        if (!other->IsInside(*one))
            one->SetParent(other, Roll(2) ? SceneObject::Keep::World : SceneObject::Keep::Local);
        break;
    case 7:
        one->SetParent(nullptr);
        break;
    case 8:
        if (alive < 100) one->Clone(other->IsInside(*one) ? nullptr : other);
        break;
    case 9:
        if (auto* chaos = one->GetComponent<Chaos>()) chaos->SetEnabled(!chaos->Enabled());
        break;
    case 10:
        if (auto* chaos = one->GetComponent<Chaos>()) chaos->friendly = other->GetComponent<Chaos>();
        break;
    case 11:
        if (auto* chaos = one->GetComponent<Chaos>()) chaos->Destroy();
        break;
    }
    depth--;
}

}  // namespace

// Whatever hooks and coroutines do to the tree in the middle of things, every component hears of its life in order, and
// nothing is used after it has gone.
TEST(SceneChaos, HooksStayInOrder) {
    base::SetLogToConsole(false);
    for (unsigned seed = 1; seed <= 200; seed++) {
        dice.seed(seed);
        alive = depth = 0;
        {
            // The end of this block destroys what is left of the scene, so alive must be back at 0
            // after it.
            Scene scene;
            for (int frame = 0; frame < 60; frame++) {
                DoSomething();
                scene.Step(0.016);
            }
        }
        EXPECT_EQ(alive, 0) << seed;
        if (HasFailure()) break;
    }
    base::SetLogToConsole(true);
}
