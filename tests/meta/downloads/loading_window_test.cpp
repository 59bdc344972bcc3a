/*
 * Drives the window that covers the wait for a place's download, both by a direct call and from
 * the home screen. The awaited answer tells whether the player goes on to the place, and leaving
 * by a button or losing the network must make it false. The last test watches the canvas while one
 * screen gives way to another.
 */
#include "engine/ui/Canvas.h"
#include "hud/downloads/AwaitDownload.h"
#include "meta/episodes/HomeFixture.h"
#include "ui/animators/ScaleAnimators.h"

namespace Zelk {

class LoadingWindow : public HomeFixture {
protected:
    LoadingWindow() { engine::Assets::Open(engine::Folders::Data()); }

    base::Async<bool> Await(const std::string& place) {
        return AwaitLocation(Screens(), &launcher->Game().WidestContext(), place);
    }
    bool IsFull() {
        return WaitUntil([&] { return TextOf("Content/Bar/Text") == "100%"; }, 10);
    }
    // Waits up to 30 seconds for the window's answer and passes it on.
    bool GoesOn(const base::Async<bool>& waiting) {
        EXPECT_TRUE(WaitUntil([&] { return waiting.IsDone(); }, 30));
        return waiting.Get();
    }
};

TEST_F(LoadingWindow, NeitherLeavingEarlyNorTheCloseButtonLeadsOn) {
    StartFrom(2);
    // A slow network keeps the download unfinished while the first window is left.
    Network::Latency = 0.45;
    auto waiting = Await("newyork");
    ASSERT_TRUE(Tap("Content/Go"));
    EXPECT_FALSE(GoesOn(waiting));

    waiting = Await("mountains");
    ASSERT_TRUE(IsFull());
    float largest = 0;
    // The size swings, so one frame could catch it at rest. The largest of 60 frames has to exceed
    // 1.05.
    for (int frame = 0; frame < 60; frame++, Step())
        largest = std::max(largest, scene.FindComponent<ThrobbingAnimator>()->Owner().LocalScale().x);
    EXPECT_GT(largest, 1.05f);
    ASSERT_TRUE(Tap("Panel/Close"));
    EXPECT_FALSE(GoesOn(waiting));
    // Nothing waits here before Get, so the place must already be present.
    EXPECT_TRUE(Await("newyork").Get()) << "its download has gone on";
}

TEST_F(LoadingWindow, GivesWayToTheNoticeWhenTheNetworkGoes) {
    StartFrom(2);
    const auto waiting = Await("newyork");
    Play("wait 0.6; offline");
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::NoConnectionModal); }, 2));
    Play("push NoConnectionModal/Panel/Close");
    EXPECT_FALSE(GoesOn(waiting));
}

TEST_F(LoadingWindow, ComesBetweenAFinishedSceneAndTheNextOne) {
    ComeHome(12);
    SetStars(30);
    // Tasks 1 to 6 are completed without the screen, which leaves Task7 to be tapped. The reload
    // below makes the screen show this state.
    for (char task = '1'; task < '7'; task++) Scenes()->CompleteTask(std::string("coast_") + task);
    Screens().ReloadScreen({});
    ASSERT_TRUE(Arrive());
    ASSERT_TRUE(Tap("Story"));
    ASSERT_TRUE(OffersTasks());
    TouchOn("Task7");
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::SnapshotTaskModal); }, 10));
    ASSERT_TRUE(WaitUntil([&] { return !IsModalOpen(ModalsType::SnapshotTaskModal); }, 10));
    ASSERT_TRUE(Tap("Foot/Next"));
    ASSERT_TRUE(IsFull());
    ASSERT_TRUE(Tap("Panel/Close"));

    // Who has closed the window goes on by the story button.
    ASSERT_TRUE(Tap("Story"));
    EXPECT_TRUE(WaitUntil([&] { return IsShown("Scene/mountains_scene"); }, 10));
}

TEST_F(LoadingWindow, ScreensAreNotDrawnBehindAClosedCurtain) {
    StartFrom(2);
    const auto* canvas = Screens().GetComponent<engine::Canvas>();
    // This preparation stretches the change of screens by 0.2 seconds, so that the disabled canvas
    // can be observed.
    Screens().AddPreparation([]() -> base::Async<> { co_await base::Seconds(0.2); });
    Screens().ReloadScreen({});
    EXPECT_TRUE(WaitUntil([&] { return !canvas->Enabled(); }, 3));
    ASSERT_TRUE(Arrive());
    EXPECT_TRUE(canvas->Enabled());
}

}  // namespace Zelk
