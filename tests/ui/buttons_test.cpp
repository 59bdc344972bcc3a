/*
 * Taps, holds and drags the project's buttons, lists and sliders and checks which callbacks
 * answer. Handlers append words to one shared story, and Tap returns and empties it, so a check
 * sees only what happened since the last one. Most taps hit the middle of the screen, where a view
 * without a position of its own stands.
 */
#include "WidgetStage.h"
#include "engine/ui/Image.h"
#include "support/ExpectedErrors.h"
#include "ui/buttons/BuildButton.h"
#include "ui/buttons/ButtonStates.h"
#include "ui/buttons/TouchAreas.h"

using namespace Zelk;
using engine::Button;

namespace {

class Buttons : public WidgetStage {
protected:
    // The handler keeps its own copy of the word but writes to the fixture, so it must not be
    // called after the test ends.
    base::Delegate<> Note(const std::string& what) {
        return [this, what] { story += what + " "; };
    }
    std::string Tap(double seconds = 0.05) {
        Press(middle, seconds);
        return std::exchange(story, {});
    }
    std::string story;
};

TEST_F(Buttons, AListWithoutTouchInputMovesOnlyByCode) {
    for (const std::string kind : {"ScrollView", "ScrollRectNoTouchInput"}) {
        // Either kind is found as a ScrollView. The content is 3000 high in a window of 800, so
        // there is room to move.
        auto& list = Add<engine::ScrollView>(R"({"rect": {"size": [800, 800]}, "Image": {}, ")" + kind +
                                             R"(": {}, "children": [{"rect": {"size": [800, 3000]}}]})");
        Play(0.05);
        list.SetVerticalPosition(0.25f);
        engine::Touches::Press(0, middle);
        // The comma puts the waiting inside the loop, so each move gets frames of its own.
        for (float way : {100.0f, 200.0f, 300.0f}) engine::Touches::Move(0, middle + engine::Vec2{0, way}), Play(0.05);
        engine::Touches::Release(0, middle + engine::Vec2{0, 300});
        engine::Touches::Wheel(middle, {0, -1});
        Play(0.3);
        // Compares two truths: the plain list must have left 0.25, and the other must still be
        // there.
        EXPECT_EQ(std::abs(list.VerticalPosition() - 0.25f) > 0.01f, kind == "ScrollView") << kind;
        // The first list must go before the next one is made in the same place.
        list.Owner().DestroyNow();
    }
}

TEST_F(Buttons, BuildingTakesOneTapAtATime) {
    auto& button = Add<BuildButton>("BuildButton");
    // A step is played before reading, so that a trigger just set can change the state.
    const auto state = [&] { return Play(0.05), button.GetComponent<engine::Animator>()->State(); };
    button.OnHammerClick(Note("build"));
    button.NotEnoughStarsClicked.Add(Note("stars"));
    button.NotReadyTaskClicked.Add([&](auto*) { story += "later "; });

    button.ShowCamera(false, false);
    EXPECT_EQ(state(), "CameraIntroInactive");
    EXPECT_EQ(Tap(), "");
    button.SetClickLockState(false);
    EXPECT_EQ(Tap(), "stars ");
    button.ResetLock();
    EXPECT_EQ(Tap(), "later ");
    button.ShowHammer(true, true);
    EXPECT_EQ(state(), "HammerIntro");
    button.ShowHammerInfo();
    EXPECT_EQ(state(), "HammerIntroInfo");
    button.ResetLock();
    EXPECT_EQ(Tap(), "build ");
    // The accepted tap locked the button, so a second one is dropped until ResetLock.
    EXPECT_EQ(Tap(), "");

    button.Hide();
    Play(0.3);
    button.ResetLock();
    button.ShowBatchHammer(true, BatchBuildMode::Moments);
    // Press would let extra frames pass first; this tap has to fall into the growing phase.
    PressAtOnce(middle);
    EXPECT_EQ(story, "") << "it still grows";
    Play(0.4);
    EXPECT_EQ(state(), "Shine");
    EXPECT_EQ(TextOf(button, "Body/Title"), "BUILD_MOMENTS");
    EXPECT_EQ(Tap(), "build ");
    EXPECT_EQ(Tap(), "");

    button.Show(Note("shown"));
    // Hiding at once cancels the showing: its callback stays untold and the button ends at scale
    // 0.
    button.Hide();
    Play(1);
    EXPECT_EQ(story, "");
    EXPECT_THAT(button.Owner().LocalScale(), IsAt(0, 0));
    EXPECT_THAT(errors, testing::IsEmpty());
}

TEST_F(Buttons, AShortTapGoesOnToWhatIsBeneath) {
    Add<Button>("Button").Clicked.Add(Note("tap"));
    auto& detector =
        Add<PressedDetector>(R"({"TouchableExtention": {"_top": 960, "_bottom": 940}, "PressedDetector": {}})");
    detector.Init(Note("long"), Note("release"));
    EXPECT_EQ(Tap(0.3), "tap ");
    EXPECT_EQ(Tap(0.3), "tap ");  // two short ones make no long one
    // A hold of 1.5 seconds counts as long, and the button beneath then gets no tap.
    EXPECT_EQ(Tap(1.5), "long release ");
    detector.GetComponent<TouchableExtention>()->SetAnchors(959.5f, 940);
    EXPECT_EQ(Tap(1.5), "tap ");
}

TEST_F(Buttons, TheyTakeNoTapWhileTheyFadeOrWait) {
    support::ExpectError("nobody awaited this: no network");
    auto& button = Add<Button>("FadingButton");
    button.Clicked.Add(Note("tap"));
    // A reference, so later checks read the current alpha during the fade.
    const float& grey = button.Owner().Find("Off")->GetComponent<engine::Image>()->color.a;
    EXPECT_EQ(grey, 0);
    ButtonActiveStateSwitcher::SetInteractableAnimated(button, false);
    Play(0.15);
    EXPECT_NEAR(grey, 0.5, 0.1);
    ButtonActiveStateSwitcher::SetInteractableAnimated(button, true);
    EXPECT_EQ(Tap(), "");
    Play(0.3);
    // Asking for the state that it already has begins no new fade, so the tap right after it
    // counts.
    ButtonActiveStateSwitcher::SetInteractableAnimated(button, true);
    EXPECT_EQ(Tap(), "tap ");
    button.Owner().DestroyNow();

    auto& waiting = Add<WaitingButton>("WaitButton");
    waiting.GetComponent<Button>()->Clicked.Add(Note("tap"));
    const base::Promise<> answer;
    waiting.WaitFor(answer.Future());
    EXPECT_EQ(Tap(), "");
    // A failure ends the waiting just as an answer would. Nobody handles the rejection, hence the
    // error expected at the top.
    answer.Reject(base::Unavailable("no network"));
    EXPECT_EQ(Tap(), "tap ");
}

TEST_F(Buttons, SlidersTellWhereTheFingerLeftThem) {
    auto& slider = Add<SliderWrapper>("Slider");
    slider.OnStartDragEvent.Add([&](float) { story += "start "; });
    slider.OnEndDragEvent.Add([&](float value) { story += fmt::format("{:.1f}", value); });
    // The finger does not move, so start and end both come from one tap in the middle, at half the
    // range.
    EXPECT_EQ(Tap(), "start 0.5");
}

}  // namespace
