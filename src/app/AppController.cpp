#include "app/AppController.h"

#include "app/Services.h"
#include "app/StartupChain.h"
#include "base/Clock.h"
#include "base/Frame.h"
#include "config/CurrentBundleVersion.h"
#include "core/BDebug.h"
#include "core/PlatformUtil.h"
#include "core/ResetPlayer.h"
#include "engine/app/Application.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/audio/Audio.h"
#include "engine/scene/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "player/PlayerManager.h"
#include "services/local/LocalServer.h"
#include "ui/Interface.h"
#include "ui/core/ContextedUiBehaviour.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

namespace {

constexpr const char* SessionCountKey = "user/sessionCount";

void StampBuild() {
    PlatformFacts facts = PlatformUtil::Facts();
    facts.appVersion = CurrentBundleVersion::GetVersion();
    facts.buildCode = std::atoi(CurrentBundleVersion::GetBuildCode().c_str());
    PlatformUtil::SetFacts(std::move(facts));
}

}  // namespace

AppController::AppController(std::shared_ptr<Preferences> preferences, double begun)
    : _preferences(std::move(preferences)), _begun(begun) {
    BDebug::Initialize();
    StampBuild();
    _preferences->SetInt(SessionCountKey, _preferences->GetInt(SessionCountKey) + 1);
    engine::Application::Paused.Add(this, &AppController::OnApplicationPause);
    AddFirstServices();
    ShowFirstPicture();
    StartChain();
}

AppController::~AppController() {
    // First the player, as long as all services stand.
    SavePlayer();
    if (_screens) _screens->Restart();
    ContextedUiBehaviour::SetupRootContext(nullptr);
    _appContext.ReleaseContext();
    _gameContext.ReleaseContext();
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

void AppController::OnFirstPicture() {
    base::Frame::CleanUp.Remove(this, &AppController::OnFirstPicture);
    _firstPicture = base::Clock::Stopwatch();
}

void AppController::StartChain() {
    _loadingCommands->Init(_gameContext);
    for (const auto& step : StartupChain()) {
        if (auto command = step.MakeCommand(*this)) _loadingCommands->AddCommand(std::move(command));
    }
    _loadingCommands->OnCommandDone.Add(this, &AppController::OnStepDone);
    _loadingCommands->OnCompletedEvent.Add(this, &AppController::TellTimes);
    _loadingCommands->Start();
}

void AppController::OnStepDone(const CommandBase& step, double seconds) {
    _times += fmt::format("\n    {:4.0f} ms  {}", seconds * 1000, step.GetTrackingName());
    if (step.CurrentStatus() == CommandStatus::Success) return;
    BDebug::LogError(LogCat::General, "{} has failed: {}", step.GetTrackingName(), step.StatusMessage());
}

void AppController::TellTimes() {
    base::LogInfo("First picture after {:.2f} s, first screen after {:.2f} s:{}", _firstPicture - _begun,
                  base::Clock::Stopwatch() - _begun, _times);
}

// --- What the device tells ---

void AppController::SavePlayer() {
    if (_playerManager) _playerManager->SaveSync();
    _preferences->Save();
}

void AppController::OnApplicationPause(bool paused) {
    engine::Audio::SetPaused(paused);
    if (paused) {
        _pauseStart = base::Clock::Stopwatch();
        SavePlayer();
    } else if (_pauseStart > 0 && base::Clock::Stopwatch() - _pauseStart >= _maxSleptTime) {
        RequestConfigs();
        Login();
    }
}

}  // namespace Zelk
