#include "app/Launcher.h"

#include "base/Clock.h"
#include "base/Frame.h"
#include "core/Connectivity.h"
#include "core/Rx.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Scene.h"
#include "services/local/LocalServer.h"

namespace Zelk {

namespace {

const double processBegun = base::Clock::Stopwatch();

double Begun() { return base::Clock::IsSimulated() ? base::Clock::Stopwatch() : processBegun; }

}  // namespace

Launcher::Launcher()
    : _preferences(std::make_shared<Preferences>(engine::Folders::Writable() / "preferences.json")),
      _game(std::make_unique<AppController>(_preferences, Begun())) {
    base::Frame::CleanUp.Add(this, &Launcher::OnFrameEnd);
    AddToPlayScript();
}

// What the game can do by a script, beside what the engine knows.
void Launcher::AddToPlayScript() {
    using engine::PlayScript;
    PlayScript::Add("restart", [launcher = base::Ref<Launcher>(this)](engine::App&, const std::string&) {
        launcher->Game().Restart();
    });
    for (bool online : {true, false}) {
        PlayScript::Add(online ? "online" : "offline", [online](engine::App&, const std::string&) {
            LocalServer::IsOnline = Connectivity::Reachable = online;
        });
    }
}

Launcher::~Launcher() { End(); }

// A restart is asked for by code of the very game that ends, so it waits until all of that has returned.
void Launcher::OnFrameEnd() {
    if (!_game->IsRestarting()) return;
    base::LogInfo("Restarting Game");
    const double begun = base::Clock::Stopwatch();
    End();
    engine::Assets::FreeUnused();
    _game = std::make_unique<AppController>(_preferences, begun);
}

void Launcher::End() {
    _game.reset();
    engine::Scene::Current().Unload();
    base::Frame::DropWaits();
    Rx::Reset();
    engine::Tween::Reset();
    base::Clock::SetScale(1);
}

}  // namespace Zelk
