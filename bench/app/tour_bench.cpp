/*
 * Drives the game through a scripted round of its screens, ten times in one process, and records
 * the resident memory after each round. The script begins and ends at home, so the figures compare
 * like with like. Time is simulated, and Painter hooks into the frame events to draw now and then.
 * The folder, the clock and the environment are set before the app exists, and the folder is
 * deleted only after the inner block has destroyed the game and the app.
 */
#include "app/Launcher.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "engine/app/App.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/assets/LatePictures.h"
#include "engine/scene/Drawable.h"
#include "support/RunningGame.h"

#include <GLES3/gl3.h>
#include <benchmark/benchmark.h>
#include <fmt/format.h>
#include <unistd.h>

namespace Zelk {

namespace {

// From home to home again.
constexpr const char* tour = "push Coins/Body; wait 2; back; wait 1;"
                             "push Menu; wait 1; back; wait 1;"
                             "push Profile/Body; wait 2; back; wait 2;"
                             "push Bar/Ranks; wait 2; back; wait 1;"
                             "push Bar/Cards; wait 2; back; wait 1;"
                             "push Bar/Team; wait 2; back; wait 1;"
                             "push promo_menu/Body; wait 1; back; wait 1;"
                             "push Story; wait 2; back; wait 1;"
                             "push Bar/Journal; push Ways/Globe; wait 6; tap 96,96; wait 4;"
                             "push Bar/Journal; push Ways/Sights; wait 4; tap 984,72; wait 4;"
                             "push Level/Play; push Content/Play; board; wait 1; back; wait 1; tap 540,1180; wait 4";

// Pictures are made when they are first drawn, which in simulated time nobody else does.
struct Painter : base::Object {
    engine::Renderer renderer;

    Painter() {
        base::Frame::Draw.Add(this, &Painter::Paint);
        base::Frame::CleanUp.Add(this, [] { WaitForPictures(); });
    }
    void Paint() {
        // Frames 0, 10, 20 and so on are drawn and the nine between them are skipped, so that a
        // tour spends less of its time on drawing.
        if (base::Clock::Frame() % 10 != 0) return;
        engine::Drawing::Draw(renderer);
        renderer.Render({270, 480});
        // Blocks until the driver has carried out the drawing, so that commands do not pile up and
        // blur the memory figure.
        glFinish();
    }
};

// What stays in memory when a player has been everywhere, again and again.
void MemoryAfterTours(benchmark::State& state) {
    const auto folder = std::filesystem::temp_directory_path() / ("bench-tour-" + std::to_string(getpid()));
    engine::Folders::SetWritable(folder);
    base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
    base::SetLogToConsole(false);
    // The last argument 0 keeps a value that is already set, so another driver can be chosen from
    // outside.
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    setenv("SDL_AUDIODRIVER", "dummy", 0);
    engine::Assets::Open(engine::Folders::Data());
    engine::LatePictures::AreAllowed = true;  // as when it is played
    {
        engine::App app({.width = 270, .height = 480, .simulated = true});
        // Declared after the app and therefore destroyed before it, together with its renderer.
        Painter painter;
        const auto unasked = std::make_shared<Unasked>();
        unasked->lessons = false;
        Launcher game({}, unasked);
        app.Step(0);
        engine::PlayScript::Run(app, "popups off; from 45; wait 2");
        state.counters["home_MB"] = MegabytesResident();
        double afterFirst = 0;
        // The first tour sets the baseline, so its growth is 0. Later tours overwrite growth_MB,
        // and the last one counts: 60 MB after the first and 61.5 MB after the tenth give 1.5.
        for (int tours = 1; auto _ : state) {
            engine::PlayScript::Run(app, tour);
            const double resident = MegabytesResident();
            if (tours == 1) afterFirst = resident;
            state.counters[fmt::format("after_{:02}_MB", tours++)] = resident;
            state.counters["growth_MB"] = resident - afterFirst;
        }
    }
    std::filesystem::remove_all(folder);
    state.SetLabel("goal: below 2 MB of growth after the first tour");
}
BENCHMARK(MemoryAfterTours)->Unit(benchmark::kSecond)->UseRealTime()->Iterations(10);

}  // namespace

}  // namespace Zelk
