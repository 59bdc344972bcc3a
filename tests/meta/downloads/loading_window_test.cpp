#include "engine/ui/Canvas.h"
#include "hud/downloads/AwaitDownload.h"
#include "support/game/Playing.h"
#include "ui/animators/ScaleAnimators.h"

namespace Zelk {

class LoadingWindow : public Playing {
protected:
    LoadingWindow() { engine::Assets::Open(engine::Folders::Data()); }

    base::Async<bool> Await(const std::string& place) {
        return AwaitLocation(Screens(), &launcher->Game().WidestContext(), place);
    }
    bool IsFull() {
        return WaitUntil([&] { return TextOf("Content/Bar/Text") == "100%"; }, 10);
    }
    bool GoesOn(const base::Async<bool>& waiting) {
        EXPECT_TRUE(WaitUntil([&] { return waiting.IsDone(); }, 30));
        return waiting.Get();
    }
};

TEST_F(LoadingWindow, NeitherLeavingEarlyNorTheCloseButtonLeadsOn) {
    StartFrom(2);
    Network::Latency = 0.45;
    auto waiting = Await("newyork");
    ASSERT_TRUE(Tap("Content/Go"));
    EXPECT_FALSE(GoesOn(waiting));

    waiting = Await("mountains");
    ASSERT_TRUE(IsFull());
    float largest = 0;
    for (int frame = 0; frame < 60; frame++, Step())
        largest = std::max(largest, scene.FindComponent<ThrobbingAnimator>()->Owner().LocalScale().x);
    EXPECT_GT(largest, 1.05f);
    ASSERT_TRUE(Tap("Panel/Close"));
    EXPECT_FALSE(GoesOn(waiting));
    EXPECT_TRUE(Await("newyork").Get()) << "its download has gone on";
}

TEST_F(LoadingWindow, GivesWayToTheNoticeWhenTheNetworkGoes) {
    StartFrom(2);
    const auto waiting = Await("newyork");
    Play("wait 0.6; offline");
    EXPECT_FALSE(GoesOn(waiting));
    EXPECT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::NoConnectionModal); }, 2));
}

TEST_F(LoadingWindow, ScreensAreNotDrawnBehindAClosedCurtain) {
    StartFrom(2);
    const auto* canvas = Screens().GetComponent<engine::Canvas>();
    Screens().AddPreparation([]() -> base::Async<> { co_await base::Seconds(0.2); });
    Screens().ReloadScreen({});
    EXPECT_TRUE(WaitUntil([&] { return !canvas->Enabled(); }, 3));
    ASSERT_TRUE(Arrive());
    EXPECT_TRUE(canvas->Enabled());
}

}  // namespace Zelk
