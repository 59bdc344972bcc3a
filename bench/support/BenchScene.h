#pragma once

#include "base/Clock.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Window.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/ui/Canvas.h"

#include <unistd.h>

#include <cstdlib>
#include <ctime>
#include <fstream>
#include <functional>

namespace Zelk {

inline double SecondsOf(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

// What this thread has computed: neither waits nor other programs count.
inline double ThreadSeconds() { return SecondsOf(CLOCK_THREAD_CPUTIME_ID); }

inline double MegabytesResident() {
    double pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return resident * double(sysconf(_SC_PAGESIZE)) / 1e6;
}

// An empty scene in a window of its own, in simulated time, for what needs no running game.
class BenchScene {
    struct Opened {
        Opened() {
            setenv("SDL_VIDEODRIVER", "offscreen", 0);
            base::Clock::Simulate(base::Moment{});
            engine::Assets::Open(engine::Folders::Data());
        }
        ~Opened() {
            engine::Assets::Close();
            base::Clock::Reset();
        }
    } _opened;
    engine::Window _window{{.width = 1080, .height = 1920}};

public:
    ~BenchScene() { _scene.Unload(); }

    engine::SceneObject& Show(const std::string& view) {
        if (!_canvas) _canvas = &engine::SceneObject::Create("Canvas").AddComponent<engine::Canvas>().Owner();
        return engine::Asset<engine::Template>(view)->Instantiate(_canvas);
    }

    // What the main thread computes for a frame: play, layout and the list of what to draw. What the graphics card does
    // with that is not measured, and small so that it is quick without one. `before` belongs to it, as a tap would.
    double Frame(const std::function<void()>& before = {}, double passed = 1 / 60.0) {
        const double begun = ThreadSeconds();
        if (before) before();
        _scene.Step(passed);
        engine::Drawing::Draw(_renderer);
        const double spent = ThreadSeconds() - begun;
        _renderer.Render({108, 192});
        return spent;
    }

private:
    engine::Renderer _renderer;
    engine::Scene _scene;
    engine::SceneObject* _canvas = nullptr;
};

}  // namespace Zelk
