/*
 * Carries one game from its construction to its end. The constructor registers the first services,
 * shows a loading picture and hands the start's steps to _loadingCommands, whose events report
 * back when a step is done and when the chain is through. Restart() only raises a flag and stops
 * the queued commands; the owner then replaces the whole object. The destructor runs hooks and
 * saves while the services stand, and then releases the contexts.
 */
#include "app/AppController.h"

#include "app/GameSettings.h"
#include "app/StartupChain.h"
#include "app/commands/AsyncCommandManager.h"
#include "app/monitors/LoadingProcessTracker.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "config/CurrentBundleVersion.h"
#include "core/analytics/CrashLoggerService.h"
#include "core/context/GameHooks.h"
#include "core/device/PlatformUtil.h"
#include "core/device/Unasked.h"
#include "core/log/BDebug.h"
#include "engine/app/Application.h"
#include "engine/assets/Assets.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "player/PlayerManager.h"
#include "ui/Interface.h"
#include "ui/audio/AudioProxy.h"
#include "ui/screens/ScreensManager.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

namespace {

constexpr const char* SessionCountKey = "user/sessionCount";

// Takes the present facts, changes three of them and sets them again, so the others stay. A build
// code without leading digits becomes 0.
void StampBuild() {
    PlatformFacts facts = PlatformUtil::Facts();
    facts.appVersion = CurrentBundleVersion::GetVersion();
    facts.buildCode = std::atoi(CurrentBundleVersion::GetBuildCode().c_str());
    facts.launchedUrl = engine::Application::LaunchLink;
    PlatformUtil::SetFacts(std::move(facts));
}

}  // namespace

AppController::AppController(std::shared_ptr<Preferences> preferences, const std::shared_ptr<Unasked>& unasked,
                             BuildFlags flags, EnvType environment, double begun)
    : _preferences(std::move(preferences)), _begun(begun) {
    BDebug::Initialize(engine::Asset<DebugLogConfig>("DebugLogConfig")->_logMask);
    StampBuild();
    // A restart makes a new controller, so it counts as a session too.
    _preferences->SetInt(SessionCountKey, _preferences->GetInt(SessionCountKey) + 1);
    _preferences->Save();
    engine::Application::Paused.Add(this, &AppController::OnApplicationPause);
    _gameContext.AddServiceToRegister<Unasked>(unasked);
    AddFirstServices(flags, environment);
    // _tracker is made by AddFirstServices(), so nothing can be logged to it earlier.
    _tracker->LogStep("AppController_Awake");
    ShowFirstPicture();
    _tracker->LogStep("AppController_Start");
    StartChain(flags);
}

AppController::~AppController() {
    AudioProxy::StopMusicImmediately();
    if (_screens) _screens->Restart();
    RunGameHooks(GameMoment::Ending, WidestContext());
    // The screens have given back what they held of the player's, and all services still stand.
    SavePlayer();
    // Cleared before the context it points to is released. The player's context goes before the
    // game's, on which it was registered.
    ContextedUiBehaviour::SetupRootContext(nullptr);
    _appContext.ReleaseContext();
    _gameContext.ReleaseContext();
}

// The flag is never lowered in this object, so a second call only logs an error. Before
// AddInitialManagers() there is no command queue to stop, but the flag is up and the restart still
// happens.
void AppController::Restart() {
    if (std::exchange(_isRestarting, true))
        return base::LogError("Restart Trying to restart game while game is restarting");
    CrashLoggerService::Log("Restarting Game");
    if (!_asyncCommandManager) return;
    _asyncCommandManager->Pause();
    _asyncCommandManager->DropCommands();
}

void AppController::SavePlayer() {
    if (_playerManager) _playerManager->SaveSync();
    _preferences->Save();
}

// The canvases, and on them the loading screen: it is there before anything else is loaded.
void AppController::ShowFirstPicture() {
    using namespace engine;
    SceneObject::Create("Camera").AddComponent<Camera>();
    Interface::AddTo(_gameContext);
    auto* screens = Scene::Current().FindComponent<ScreensManager>();
    Assets::LoadAtOnce<Template>("screens/LoadingScreen")->Instantiate(&screens->Owner());
    base::Frame::CleanUp.Add(this, &AppController::OnFirstPicture);
}

// Removes itself, so only the first frame counts. _lastStepEnd moves along, and the next step to
// finish is not charged for the time before the picture.
void AppController::OnFirstPicture() {
    base::Frame::CleanUp.Remove(this, &AppController::OnFirstPicture);
    _firstPicture = _lastStepEnd = base::Clock::Stopwatch();
}

void AppController::StartChain(BuildFlags flags) {
    _loadingCommands->Init(_gameContext);
    for (const auto& step : StartupChain(flags)) _loadingCommands->AddCommand(step.MakeCommand(*this));
    // Both listeners are there before Start(), so that no step can finish unheard.
    _loadingCommands->OnCommandDone.Add(this, &AppController::OnStepDone);
    _loadingCommands->OnCompletedEvent.Add(this, &AppController::TellTimes);
    _lastStepEnd = base::Clock::Stopwatch();
    _loadingCommands->Start();
}

// A step's time includes the frame that it has waited for, so that all add up to the whole.
void AppController::OnStepDone(const CommandBase& step) {
    // If the last step ended at 2.10 s and this one ends at 2.35 s, it gets 250 ms, and the next
    // one counts from 2.35 s.
    const double now = base::Clock::Stopwatch(), seconds = now - std::exchange(_lastStepEnd, now);
    _times += fmt::format("\n    {:4.0f} ms  {}", seconds * 1000, step.GetTrackingName());
    if (step.CurrentStatus() == CommandStatus::Success) return;
    BDebug::LogError(LogCat::General, "{} has failed: {}", step.GetTrackingName(), step.StatusMessage());
}

void AppController::TellTimes() {
    base::LogInfo("First picture after {:.2f} s, first screen after {:.2f} s:{}", _firstPicture - _begun,
                  base::Clock::Stopwatch() - _begun, _times);
}

}  // namespace Zelk
