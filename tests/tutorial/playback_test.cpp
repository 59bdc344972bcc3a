/*
 * Tests the controller that plays tutorials one after another, with small steps and setups of its
 * own in place of the real ones. The steps and setups are registered under names, and Teach writes
 * config rows that refer to those names, then starts the controller. Each step adds its name to a
 * shared list, which is what the tests compare. The last test leaves the controller aside and
 * checks how elements are lifted above the rest and put back.
 */
#include "config/Config.h"
#include "config/tables/System.h"
#include "hud/flow/FlowController.h"
#include "hud/tutorial/TutorialElementsHighlighter.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "support/game/Playing.h"
#include "tutorial/TutorialPlaybackController.h"

namespace Zelk {

namespace {

// Names in the order in which they were played. It lies outside the fixture because the steps are
// free functions; Teach empties it, so nothing is carried over from an earlier test.
std::vector<std::string> played;
bool isWanted = false, isPast = false;  // of the one that waits

bool IsAtHome(const TutorialSetup& setup) { return setup.IsOnMap(); }
bool IsNeverOver(const TutorialSetup&) { return false; }
TUTORIAL_SETUP("TestSetup", IsAtHome, IsNeverOver);
// Reads the two flags anew at each check, so a test can change them while the controller is
// waiting.
TUTORIAL_SETUP(
    "TestWaiting", [](const TutorialSetup&) { return isWanted; }, [](const TutorialSetup&) { return isPast; });

base::Async<> Work(TutorialStep& step) {
    played.push_back(step.Setup.Name);
    co_await base::NextFrame();
}
TUTORIAL_STEP("TestWork", Work);

// Throws in its second frame, while it holds back the map and the hud. The hold is a local, so the
// exception releases it on the way out, and the test can demand that nothing stays blocked.
base::Async<> Fail(TutorialStep& step) {
    const base::Hold alone = step.HoldBack(TutorialHold::Map | TutorialHold::Hud);
    played.push_back(step.Setup.Name);
    co_await base::NextFrame();
    throw base::BadData("it has failed");
}
TUTORIAL_STEP("TestFail", Fail);

// Asks for a hand on an element that no one has registered. It holds back the map as well, so a
// step that ends this way must also free it.
base::Async<> PointAtNothing(TutorialStep& step) {
    const base::Hold alone = step.HoldBack(TutorialHold::Map);
    played.push_back(step.Setup.Name);
    const auto hand = step.PointAt({.element = "nothing", .text = "TUTORIAL_MENU"});
    co_await hand;
}
TUTORIAL_STEP("TestMissing", PointAtNothing);

class PlaybackTest : public Playing {
protected:
    // Each with its place in the order, its step and its setup.
    void Teach(std::vector<std::tuple<std::string, int, std::string, std::string>> rows) {
        played.clear();
        isWanted = isPast = false;
        ConfigDict<TutorialConfig>::Rows table;
        for (const auto& [name, order, step, setup] : rows) {
            auto row = std::make_shared<TutorialConfig>();
            row->Uid = row->Name = name;
            row->Enabled = true;
            row->Order = order;
            row->Prefab = step;
            row->Type = setup;
            table[name] = row;
        }
        // Marking them as completed before the start keeps the list of played names to the rows of
        // the test.
        for (const auto& [name, order, entry] : base::Registry<JustInTimeTutorial>::All()) {
            Service<IPlayerManager>()->Player()->CompleteTutorialStep(name);  // they would come in between
        }
        // Replaces the whole table, so the real rows are gone. The cast to a reference throws if
        // the service isn't a Config, rather than going on with the wrong table.
        dynamic_cast<Config&>(*Service<IConfig>().Get()).SetRows<TutorialConfig>(table);
        Play("tutorial on");
        Controller().StartTutorial();
    }
    TutorialPlaybackController& Controller() { return *Service<TutorialPlaybackController>(); }
    bool IsCompleted(const char* name) { return Service<IPlayerManager>()->Player()->HasCompletedTutorialStep(name); }
};

}  // namespace

TEST_F(PlaybackTest, OneThatFailsIsOverAndTheNextPlays) {
    support::ExpectError("it has failed");
    support::ExpectError("Couldn't find tutorial element of type: nothing");
    support::ExpectError("nothing to point at");
    Start();
    // Listed out of order on purpose of the check: the numbers 1, 2 and 9 decide, not the place in
    // the list.
    Teach({{"last", 9, "TestWork", "TestSetup"},
           {"fails", 1, "TestFail", "TestSetup"},
           {"misses", 2, "TestMissing", "TestSetup"}});
    Wait(6);
    EXPECT_THAT(played, testing::ElementsAre("fails", "misses", "last"));
    // Failing counts as completed too. That is why the second StartTutorial below finds nothing to
    // do and the count stays at three.
    EXPECT_TRUE(IsCompleted("fails") && IsCompleted("misses") && IsCompleted("last"));
    EXPECT_FALSE(scene.FindComponent<TutorialOverlay>());
    EXPECT_FALSE(Service<FlowController>()->IsBlockedByTutorial());
    Controller().StartTutorial();
    Wait(1);
    EXPECT_EQ(played.size(), 3u);
}

TEST_F(PlaybackTest, OneThatWaitsHoldsUpTheLaterOnesUntilItIsPast) {
    Start();
    Teach({{"waits", 1, "TestWork", "TestWaiting"}, {"later", 2, "TestWork", "TestSetup"}});
    Wait(1);
    EXPECT_TRUE(played.empty());
    // Only past and not wanted: the waiting one is marked as completed without being played, and
    // the way is free for the later one.
    isPast = true;
    Wait(1);
    EXPECT_THAT(played, testing::ElementsAre("later"));
    EXPECT_TRUE(IsCompleted("waits"));

    // Where both come to hold while it waits, it plays.
    Teach({{"both", 1, "TestWork", "TestWaiting"}});
    Wait(1);
    // Teach has set both flags back, so this one waits at first. When both turn true at once,
    // being wanted wins over being past.
    isWanted = isPast = true;
    Wait(1);
    EXPECT_THAT(played, testing::ElementsAre("both"));
}

TEST_F(PlaybackTest, NothingPlaysWhileItIsSwitchedOff) {
    Start();
    Teach({{"one", 1, "TestWork", "TestSetup"}});
    // Comes right after Teach, before any time has passed. The row isn't lost by it: switching on
    // again plays it without another call of StartTutorial.
    Play("tutorial off; wait 1");
    EXPECT_TRUE(played.empty());
    Play("tutorial on; wait 1");
    EXPECT_THAT(played, testing::ElementsAre("one"));
}

TEST_F(PlaybackTest, RowsThatNameNothingAreReported) {
    support::ExpectError("Couldn't find tutorial step setup of type: TestNone");
    support::ExpectError("Couldn't find tutorial step setup prefab with name: TestNone");
    Start();
    // The first row names an unknown setup, the second an unknown step. Each is reported and
    // passed over, and neither holds up the third.
    Teach({{"a", 1, "TestWork", "TestNone"}, {"b", 2, "TestNone", "TestSetup"}, {"c", 3, "TestWork", "TestSetup"}});
    Wait(1);
    EXPECT_THAT(played, testing::ElementsAre("c"));
}

TEST_F(PlaybackTest, ElementsAreLiftedByTheirTypeAlsoThoseThatComeLater) {
    auto& canvas = engine::SceneObject::Create("Canvas").AddComponent<engine::Canvas>();
    // The return type is written out because the lambda would otherwise return a copy instead of
    // the canvas in the scene.
    const auto add = [&](const char* type) -> engine::Canvas& {
        auto& element = engine::SceneObject::Create(type, &canvas.Owner()).AddComponent<engine::Canvas>();
        element.Owner().AddComponent<TutorialElementsHighlighter>().SetElementType(type);
        return element;
    };
    engine::Canvas& first = add("lamp");
    // Gives the first lamp a sorting of its own, so that putting it back can be told from merely
    // switching the sorting off.
    first.overrideSorting = true;
    first.order = 7;
    const auto isLifted = [](const engine::Canvas& one) {
        return one.overrideSorting && one.order == 200 && one.sortingLayer.Name() == "Overlay";
    };
    base::Hold hold = TutorialElementsHighlighter::Highlight("lamp");
    const base::Hold another = TutorialElementsHighlighter::Highlight("lamp");
    // Created while the highlight is already held: the new lamp is lifted by its type, the chair
    // isn't.
    engine::Canvas &later = add("lamp"), &other = add("chair");
    EXPECT_TRUE(isLifted(first) && isLifted(later));
    EXPECT_FALSE(isLifted(other));
    // Two holds lie on the same type, and releasing one of them must not lower anything.
    hold.LetGo();
    EXPECT_TRUE(isLifted(first));
    // Resting puts each canvas back to what it had before, order 7 for the first and no sorting of
    // its own for the second, though a hold is still there. When the rest ends, that hold lifts
    // both again.
    TutorialElementsHighlighter::SetResting(true);
    EXPECT_TRUE(first.overrideSorting);
    EXPECT_EQ(first.order, 7);
    EXPECT_FALSE(later.overrideSorting);
    TutorialElementsHighlighter::SetResting(false);
    EXPECT_TRUE(isLifted(first) && isLifted(later));
}

}  // namespace Zelk
