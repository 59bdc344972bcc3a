#pragma once

#include "app/Launcher.h"
#include "base/Clock.h"
#include "base/Random.h"
#include "engine/app/App.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/assets/LatePictures.h"
#include "engine/scene/Drawable.h"
#include "engine/scene/Screen.h"
#include "player/Journey.h"
#include "support/BenchScene.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/IScreensManager.h"

#include <GLES2/gl2.h>
#include <unistd.h>

#include <thread>

namespace Zelk {

// Simulated time would soon be far ahead of the threads that load.
inline void WaitForPictures() {
    if (engine::LatePictures::AreUnderWay()) std::this_thread::sleep_for(std::chrono::milliseconds(16));
}

// The whole game in simulated time, for a player who has come as far as a level and whom nothing interrupts. Each frame
// is drawn and measured, but for the graphics card's share.
class RunningGame : public base::Object {
public:
    struct Cost {
        double main = 0;  // seconds that the main thread computed: neither waits nor other programs count
        double all = 0;   // with what other threads computed for it, such as loading
        double wall = 0;  // as a clock shows them
        void operator+=(const Cost& other) { main += other.main, all += other.all, wall += other.wall; }
    };

    // The steps are played before the game begins: "date 2026-05-05".
    explicit RunningGame(int nextLevel, const std::string& steps = {}, engine::Vec2 pixels = {270, 480})
        : _folder(std::filesystem::temp_directory_path() / ("bench-game-" + std::to_string(getpid()))),
          _window((Prepare(_folder), engine::Window::Options{.width = int(pixels.x), .height = int(pixels.y)})) {
        engine::Screen::SetPixels(_window.PixelSize());
        base::Frame::Input.Add(this, &RunningGame::Resume);
        base::Frame::Draw.Add(this, &RunningGame::Draw);
        base::Frame::CleanUp.Add(this, &RunningGame::End);
        Play(steps);
        Journey::GoOnFrom(nextLevel);
        const auto unasked = Unasked::Nothing();
        unasked->startsInLevel = unasked->foldsIcons = true;
        _launcher.emplace(BuildFlags{}, unasked);
        while (!HasArrived()) Step();
        AudioProxy::SetInstances(nullptr, nullptr, nullptr);  // without speakers it decodes within the frame
        Rest();
    }

    ~RunningGame() override {
        _launcher.reset();
        std::filesystem::remove_all(_folder);
    }

    // What the frame took; `before` belongs to it, as a tap would.
    Cost Step(const std::function<void()>& before = {}) {
        if (before) {
            Resume();
            before();
            Add();
        }
        _app.Step(1 / 60.0);
        return _last;
    }
    void Rest(int frames = 120) {
        for (; frames > 0; frames--) Step();
    }
    void Play(const std::string& steps) { engine::PlayScript::Run(_app, steps); }

    IContext& Services() { return _launcher->Game().WidestContext(); }
    template <class T>
    base::Ref<T> Service() {
        return Services().Resolve<T>();
    }

    // Off, while what is to be measured is still to come: a driver without a card takes far longer than the game.
    bool IsDrawn = true;
    // Raised after each frame, also while a script plays.
    base::Event<const Cost&> FrameMeasured;

private:
    static void Prepare(const std::filesystem::path& folder) {
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        setenv("SDL_NO_SIGNAL_HANDLERS", "1", 0);  // SIGTERM ends it; nobody reads the window's events
        engine::Folders::SetWritable(folder);
        base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
        base::Random::Shared() = base::Random(1);
        base::SetLogToConsole(getenv("MOSSGATE_LOG") != nullptr);
        engine::Assets::Open(engine::Folders::Data());
        engine::LatePictures::AreAllowed = true;  // as when it is played
    }

    bool HasArrived() {
        return _launcher->Game().HasStarted() && !Service<IScreensManager>()->IsTransitionInProgress();
    }

    static Cost Now() { return {ThreadSeconds(), SecondsOf(CLOCK_PROCESS_CPUTIME_ID), SecondsOf(CLOCK_MONOTONIC)}; }

    void Resume() { _begun = Now(); }
    void Add() {
        const Cost now = Now();
        _frame += {now.main - _begun.main, now.all - _begun.all, now.wall - _begun.wall};
    }
    void Draw() {
        if (!IsDrawn) return;
        engine::Drawing::Draw(_renderer);
        Add();
        _renderer.Render(_window.PixelSize());
        glFinish();  // or a driver without a card would pile up work and memory
        Resume();
    }
    void End() {
        Add();
        WaitForPictures();
        _last = std::exchange(_frame, {});
        FrameMeasured(_last);
    }

    std::filesystem::path _folder;
    engine::Window _window;
    engine::Renderer _renderer;
    engine::App _app{_window};
    std::optional<Launcher> _launcher;
    Cost _begun, _frame, _last;
};

}  // namespace Zelk
