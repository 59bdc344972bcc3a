#pragma once

#include "app/Launcher.h"
#include "base/Clock.h"
#include "core/Connectivity.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/draw/Graphics.h"
#include "engine/draw_fixture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Screen.h"
#include "services/local/LocalServer.h"
#include "ui/screens/ScreensManager.h"

#include <gmock/gmock.h>
#include <unistd.h>

namespace Zelk {

// The real game with its real content, in simulated time and with a new player.
class Playing : public testing::Test {
protected:
    Playing() {
        engine::TestWindow();
        engine::Screen::SetPixels({270, 480});
        std::string name = std::filesystem::temp_directory_path() / "game-XXXXXX";
        folder = mkdtemp(name.data());
        engine::Folders::SetWritable(folder);
        base::Clock::Simulate(base::Moment(std::chrono::sys_days(std::chrono::year(2026) / 5 / 1)));
        base::SetLogToConsole(getenv("MOSSGATE_LOG") != nullptr);
        _listener = base::ListenToLog([this](const base::LogLine& line) {
            if (line.level == base::LogLevel::Error) errors.emplace_back(line.text);
        });
        engine::Assets::Open(engine::Folders::Data());
    }
    ~Playing() override {
        launcher.reset();
        LocalServer::IsOnline = Connectivity::Reachable = true;
        LocalServer::Latency = 0;
        Step();  // what other threads still bring finds those who wait for it
        scene.Unload();
        engine::Assets::Close();
        base::StopListening(_listener);
        base::SetLogToConsole(true);
        base::Frame::Reset();
        base::Clock::Reset();
        std::filesystem::remove_all(folder);
    }

    void Step(int frames = 1) {
        for (; frames > 0; frames--) {
            scene.Step(1 / 60.0);
            engine::DeleteLetGo();  // the renderer does it otherwise
        }
    }
    ScreensManager& Screens() { return *engine::Scene::Current().FindComponent<ScreensManager>(); }
    // Until the player can tap something; false if that takes more than so many seconds.
    bool Arrive(int seconds = 10) {
        for (int i = 0; i < seconds * 60; i++) {
            if (launcher->Game().HasStarted() && !Screens().IsTransitionInProgress()) return true;
            Step();
        }
        return false;
    }

    std::filesystem::path folder;
    engine::Scene scene;
    std::optional<Launcher> launcher;
    std::vector<std::string> errors;

private:
    int _listener;
};

}  // namespace Zelk
