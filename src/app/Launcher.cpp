/*
 * Owns the running game and replaces it by a new one. The constructor begins a game at once or,
 * with the debug flag, first asks for the servers. OnFrameEnd() looks whether servers were chosen
 * or a restart was asked for, and only then calls End() and Begin(). Preferences, flags, the
 * environment and Unasked are kept here, so they outlive each game. Script commands reach the game
 * through Game(), which throws while there is none.
 */
#include "app/Launcher.h"

#include "app/EnvSelection.h"
#include "app/StartupChain.h"
#include "backend/transport/LocalTransport.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "core/analytics/Analytics.h"
#include "core/analytics/metrics/LoadingTimeMetricsManager.h"
#include "core/time/Rx.h"
#include "engine/app/App.h"
#include "engine/app/PlayScript.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/motion/Tween.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"
#include "player/Journey.h"
#include "player/SaveFolder.h"
#include "ui/images/ImageContentCacheSystem.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

namespace {

// Set along with the program's static objects, so the time before the Launcher exists counts into
// the first start.
const double processBegun = base::Clock::Stopwatch();

// Where the folder could not be written to, the last game went on elsewhere. Now it comes back, unless it is behind.
std::filesystem::path FolderOfGame() {
    using engine::Folders;
    const std::filesystem::path folder = Folders::Writable(), elsewhere = Folders::LeftElsewhere();
    // On a full disk neither the preferences nor the server could do their work.
    if (!ImageContentCacheSystem::HasRoomFor(folder)) ImageContentCacheSystem::DropAllFiles(folder);
    if (elsewhere.empty()) return folder;
    base::Guard([&] {
        // A tie goes to the game from elsewhere: 12 against 12 is brought back, 11 against 12 is
        // not. It is forgotten in both cases, so the next start does not compare again.
        if (SaveFolder::ProgressIn(elsewhere) >= SaveFolder::ProgressIn(folder)) Folders::BringBack();
        Folders::ForgetElsewhere();
    });
    return folder;
}

double Begun() { return base::Clock::IsSimulated() ? base::Clock::Stopwatch() : processBegun; }

}  // namespace

Launcher::Launcher(BuildFlags flags, std::shared_ptr<Unasked> unasked)
    : _flags(flags),
      _unasked(std::move(unasked)),
      _preferences(std::make_shared<Preferences>(FolderOfGame() / "preferences.json")) {
    CheckRegistrations();
    Analytics::Reset();
    base::Frame::CleanUp.Add(this, &Launcher::OnFrameEnd);
    AddToPlayScript();
    if (_flags.ZelkDebug) {
        engine::SceneObject::Create("Camera").AddComponent<engine::Camera>();
        _selection = engine::Asset<engine::Template>("EnvSelection")->Instantiate().GetComponent<EnvSelection>();
    } else {
        Begin(Begun());
    }
}

AppController& Launcher::Game() const {
    if (!_game) throw base::BadCall("the game has not begun");
    return *_game;
}

// What the game can do by a script, beside what the engine knows.
void Launcher::AddToPlayScript() {
    using engine::PlayScript;
    PlayScript::Add("restart", [launcher = base::Ref<Launcher>(this)](engine::App&, const std::string&) {
        launcher->Game().Restart();
    });
    // Only the word off switches this off. Anything else, even nothing, switches it on.
    PlayScript::Add("popups", [unasked = _unasked](auto&, auto& how) { unasked->popups = how != "off"; });
    PlayScript::Add("tutorial", [unasked = _unasked](auto&, auto& how) { unasked->lessons = how != "off"; });
    PlayScript::Add("from", [launcher = base::Ref<Launcher>(this)](engine::App& app, const std::string& level) {
        launcher->GoOnFrom(app, std::atoi(level.c_str()));
    });
    PlayScript::Add(
        "server", [](engine::App&, const std::string& command) { fmt::print("{}", LocalTransport::Operate(command)); });
    // Both commands also take back what "hotel" has set.
    for (bool online : {true, false}) {
        PlayScript::Add(online ? "online" : "offline", [online](engine::App&, const std::string&) {
            Network::IsOnline = online;
            Network::AsksToSignIn = false;
        });
    }
    PlayScript::Add("hotel", [](engine::App&, const std::string&) { Network::AsksToSignIn = true; });
    PlayScript::Add("unanswered", [](auto&, auto& call) { Network::Unanswered = call; });
    PlayScript::Add("latency", [](engine::App&, const std::string& seconds) {  // of each request
        Network::Latency = std::atof(seconds.c_str());
    });
}

// Ends when the first screen is there.
void Launcher::GoOnFrom(engine::App& app, int level) {
    // The script's atoi() makes 0 of a text without a number, so that is refused here too.
    if (level < 1) throw base::BadData("there is no such level");
    Journey::GoOnFrom(level);
    if (Game().HasPlayerServices()) Game().Restart();
    // The old game still says that it has started until OnFrameEnd() replaces it, so
    // IsRestarting() has to be asked as well.
    const auto hasArrived = [this] {
        return !Game().IsRestarting() && Game().HasStarted() &&
               !Game().GameContext().Resolve<IScreensManager>()->IsTransitionInProgress();
    };
    // At most 3600 steps of 1/60 s, which is one minute of game time.
    for (int frames = 60 * 60; !hasArrived(); frames--) {
        if (frames == 0) throw base::BadData("the game does not start");
        app.Step(1 / 60.0);
    }
}

void Launcher::SendLastSave(engine::App& app) {
    constexpr double patience = 1;
    // The game's SendLastSave() uses _account unchecked, and that is set only in the course of the
    // start.
    if (!_game || !_game->HasPlayerServices()) return;
    const auto sending = _game->SendLastSave();
    // Measured in real time, because each Step() moves the game on by a fixed 1/60 s, however long
    // the server takes.
    const double end = base::Clock::RealTime() + patience;
    while (!sending.IsDone() && base::Clock::RealTime() < end) app.Step(1 / 60.0);
}

Launcher::~Launcher() { End(); }

// A restart is asked for by code of the very game that ends, so it waits until all of that has returned.
void Launcher::OnFrameEnd() {
    // Taken before End(), so that clearing away the old game counts into the new one's loading
    // time. isRestart must be read before End() too, which empties _game.
    const double begun = base::Clock::Stopwatch();
    const bool isRestart = _game != nullptr;
    if (_selection && _selection->Selected) {
        _environment = *_selection->Selected;
    } else if (_game && _game->IsRestarting()) {
        base::LogInfo("Restarting Game");
    } else {
        return;
    }
    End();
    // Between the two games, when the old one has let go of its assets and the new one holds none
    // yet.
    engine::Assets::FreeUnused();
    Begin(begun);
    if (isRestart) _game->GameContext().Resolve<LoadingTimeMetricsManager>()->LoadingStarted();
}

// _environment keeps the developer's choice, so a restart does not ask again.
void Launcher::Begin(double begun) {
    _game = std::make_unique<AppController>(_preferences, _unasked, _flags, _environment, begun);
}

// The game goes first, because its destructor still runs hooks and saves the player. The rest is
// shared state that would reach into the next game: motions, the scene, waits for frames, and a
// clock left slow or fast.
void Launcher::End() {
    _game.reset();
    engine::Tween::Reset();  // or whoever waits for the end of a motion would go on without the services
    engine::Scene::Current().Unload();
    base::Frame::DropWaits();
    Rx::Reset();
    base::Clock::SetScale(1);
}

}  // namespace Zelk
