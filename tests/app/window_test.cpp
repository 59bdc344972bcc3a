// The whole program in a real window, with a real mouse and keyboard.
#include "app/Program.h"
#include "base/Async.h"
#include "engine/app/Application.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/TextInput.h"
#include "support/ExpectedErrors.h"

#include <gmock/gmock.h>

#include <csignal>
#include <cstdlib>

namespace Zelk {

namespace {

// Each test runs anew in a process of its own, with a display and a player that nobody else has.
class WindowTest : public testing::TestWithParam<int> {
protected:
    // The script below sets the variable, so it tells the process inside the display from the one
    // that only starts it.
    static bool IsInWindow() { return std::getenv("MOSSGATE_TEST_DISPLAY"); }

    // What the process ends with, its last moments included.
    static int GoOnInWindow() {
        const auto* test = testing::UnitTest::GetInstance()->current_test_info();
        const std::string name = fmt::format("{}.{}", test->test_suite_name(), test->name());
        // The running binary itself, wherever it was started from.
        const std::string program = std::filesystem::read_symlink("/proc/self/exe");
        setenv("TEST", name.c_str(), true);
        setenv("PROGRAM", program.c_str(), true);
        // Xvfb picks a free display and writes its number to descriptor 3, so tests that run side
        // by side do not meet. The loop waits for that number, or gives up if Xvfb has died. The
        // shard variables are reset because the inner process has to run this one test whatever
        // shard the outer one is. The result is a wait status, in which an exit code of 1 reads
        // 256, so it is only good for a comparison with 0.
        return std::system(R"(
            folder=$(mktemp -d)
            Xvfb -displayfd 3 -screen 0 1366x768x24 -nolisten tcp 3>$folder/display 2>$folder/log &
            server=$!
            until [ -s $folder/display ]; do
                kill -0 $server || { cat $folder/log; exit 1; }
                sleep 0.1
            done
            export MOSSGATE_TEST_DISPLAY=1 DISPLAY=:$(cat $folder/display) XDG_DATA_HOME=$folder
            export SDL_VIDEODRIVER=x11 SDL_AUDIODRIVER=dummy GTEST_TOTAL_SHARDS=1 GTEST_SHARD_INDEX=0
            export ASAN_OPTIONS=detect_leaks=0  # what the drivers of a display keep is theirs
            "$PROGRAM" --gtest_filter="$TEST" --gtest_brief=1
            result=$?
            kill $server
            rm -r $folder
            exit $result)");
    }

    // Until that is over, however it goes.
    static void RunGameFor(const base::Async<>& playing) {
        support::AllowError("");  // on a slow machine some wait or other runs out
        // Runs after a failure as well, since otherwise RunProgram would go on for ever. The 0
        // below also shows that the program takes SIGTERM as a request to close instead of dying
        // of it.
        playing.Then([](const base::Async<>&) { std::raise(SIGTERM); });
        std::string program = "mossgate";
        char* words[] = {program.data(), nullptr};
        EXPECT_EQ(RunProgram({}, 1, words), 0);
        EXPECT_TRUE(playing.Succeeded());
    }
};

// Counts frames, since nobody knows how fast the machine is.
base::Async<> Await(std::string what, std::function<bool()> test) {
    constexpr int most = 20'000;
    int frames = 0;
    while (!test() && frames++ < most) co_await base::NextFrame();
    // Running out leaves 20,001 here, because the last comparison still counts up. The failure is
    // only noted, and whoever awaits this goes on.
    EXPECT_LT(frames, most) << what;
}

// The mouse and the keyboard, as xdotool moves them.
void Desktop(const std::string& actions) {
    // The shell puts the window into the actions, which may therefore say $window. Only a visible
    // window is found.
    const std::string command = "window=$(xdotool search --onlyvisible --name Mossgate | tail -1); xdotool " + actions;
    EXPECT_EQ(std::system(command.c_str()), 0) << actions;
}

// The canvas counts points from the bottom, the desktop pixels from the top. With two pixels to a
// point and a height of 768, a centre at (100, 50) becomes 200 and 768 - 100 = 668. Ask again
// after each change of size.
std::string At(const engine::SceneObject& object) {
    const engine::Vec2 place = engine::Canvas::ScreenRect(*object.Rect()).Centre() * engine::Screen::PixelsPerPoint();
    return fmt::format("mousemove --window $window {} {}", int(place.x), int(engine::Screen::PixelSize().y - place.y));
}

base::Async<> UseTheDesktop() {
    using namespace engine;
    auto opening = Await("the game asks its new player something", [] {
        bool canTap = false;
        // The program is still starting in the first frames, so there may be no scene yet to look
        // through.
        if (Scene::Exists() && Touches::IsUiEnabled()) {
            Scene::Current().Visit([&](const SceneObject& object) {
                const auto* button = object.IsActive() ? object.GetComponent<Button>() : nullptr;
                canTap = canTap || (button && button->Reacts());
            });
        }
        return canTap;
    });
    co_await opening;
    auto& canvas = SceneObject::Create("Desk").AddComponent<Canvas>();
    canvas.sortingLayer = SortingLayer("Overlay");  // above what the device asks
    canvas.order = 10'000;
    auto& view = Asset<Template>("widgets/TextField")->Instantiate(&canvas.Owner());
    const auto field = base::Ref(view.GetComponent<TextInput>());
    // The new field gets a frame before its place is measured.
    co_await base::NextFrame();

    Desktop("windowfocus --sync $window " + At(view) + " click 1");
    auto clicking = Await("a click gives the keyboard to a field", [&] { return field->IsFocused(); });
    co_await clicking;
    Desktop("type 'Moss gate'");
    auto typing = Await("it takes a word", [&] { return field->Text() == "Moss gate"; });
    co_await typing;

    Desktop("windowsize $window 500 700");
    auto resizing = Await("it takes the window's size", [] { return Screen::PixelSize() == Vec2{500, 700}; });
    co_await resizing;

    std::vector<bool> pauses;
    Application::Paused.Add(field.Get(), [&](bool isPaused) { pauses.push_back(isPaused); });
    // The button stays down, so that the window disappears in the middle of a press. The touch has
    // to end without a release.
    Desktop(At(view) + " mousedown 1");
    auto pressing = Await("it is pressed", [] { return Touches::Count() == 1; });
    co_await pressing;
    Desktop("windowunmap $window");
    auto leaving =
        Await("nothing is pressed in the background", [&] { return !pauses.empty() && Touches::Count() == 0; });
    co_await leaving;
    // Desktop would not find the hidden window, hence the search without --onlyvisible. The mouse
    // is released before the window is back.
    std::system("xdotool mouseup 1 windowmap $(xdotool search --name Mossgate | tail -1)");
    // Exactly one pause and one return; a repeated report of either would never match.
    auto returning = Await("it comes back", [&] { return pauses == std::vector{true, false}; });
    co_await returning;

    // Counting starts only now, so the interrupted press plays no part in it.
    int taps = 0;
    Touches::SimpleTap.Add(field.Get(), [&](const Gesture&) { taps++; });
    Desktop(At(view) + " click 1");
    auto tapping = Await("the next click counts", [&] { return taps == 1; });
    co_await tapping;
}

TEST_F(WindowTest, TakesClicksWordsAndSizesAndGoesToTheBackground) {
    // The outer process only passes on the result of the inner one, which comes here again and
    // plays.
    if (!IsInWindow()) {
        EXPECT_EQ(GoOnInWindow(), 0);
        return;
    }
    RunGameFor(UseTheDesktop());
}

base::Async<> Frames(int count) {
    while (count-- > 0) co_await base::NextFrame();
}

// Other threads are busiest then.
TEST_P(WindowTest, ClosesCleanlyWhileItStarts) {
    if (!IsInWindow()) {
        EXPECT_EQ(GoOnInWindow(), 0);
        return;
    }
    RunGameFor(Frames(GetParam()));
}
// The number of frames after which the program is told to close, from the very first to half a
// second at 60 a second.
INSTANTIATE_TEST_SUITE_P(Frame, WindowTest, testing::Values(1, 8, 30));

}  // namespace

}  // namespace Zelk
