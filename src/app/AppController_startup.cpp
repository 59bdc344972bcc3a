#include "app/AppController.h"
#include "app/GameSettings.h"
#include "app/LocalizationManager.h"
#include "app/Services.h"
#include "app/StartupChain.h"
#include "app/monitors/AnalyticsPropertiesMonitor.h"
#include "app/monitors/CurrencyMonitors.h"
#include "app/monitors/LoadingProcessTracker.h"
#include "base/Clock.h"
#include "config/ConfigsLoader.h"
#include "config/tables/System.h"
#include "core/BDebug.h"
#include "core/GameMessenger.h"
#include "core/MessageDispatcher.h"
#include "core/MultiDevice.h"
#include "core/ResetPlayer.h"
#include "core/UpdateTickSystem.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/audio/Audio.h"
#include "player/BoostersManager.h"
#include "player/LivesManager.h"
#include "player/OfflineAccount.h"
#include "player/Player.h"
#include "player/PlayerManager.h"
#include "player/wallet/WalletManager.h"
#include "services/local/LocalAnalytics.h"
#include "services/local/LocalServer.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"
#include "ui/audio/StandardAudioPlayer.h"
#include "ui/audio/UserSettings.h"
#include "ui/core/ContextedUiBehaviour.h"
#include "ui/modals/ModalsManager.h"
#include "ui/screens/ScreensManager.h"

namespace Zelk {

DESCRIBE(GameSettings, FIELD(saveTagKey));

namespace {

constexpr double longestWaitForServer = 10;

}  // namespace

void AppController::AddFirstServices() {
    const auto& saved = engine::Folders::Writable();
    auto multiDevice = std::make_shared<MultiDevice>(_preferences);
    auto messenger = std::make_shared<GameMessenger>();
    _config = std::make_shared<Config>();
    _configsLoader = std::make_shared<ConfigsLoader>(
        _config, _preferences, ConfigFolders{engine::Folders::Data() / "Configs", saved / "Configs"});
    _server = std::make_shared<LocalServer>(saved / "server.db", multiDevice);
    _loadingCommands = std::make_shared<ProgressCommandsManager>();
    _tracker = std::make_shared<LoadingProcessTracker>(_preferences);

    _gameContext.AddServiceToRegister<IRestartable>(this);
    _gameContext.AddServiceToRegister<Preferences>(_preferences);
    _gameContext.AddServiceToRegister<MultiDevice>(multiDevice);
    _gameContext.AddServiceToRegister<ResetPlayer>(std::make_shared<ResetPlayer>(_preferences));
    _gameContext.AddServiceToRegister<MessageDispatcher>(std::make_shared<MessageDispatcher>());
    _gameContext.AddServiceToRegister<GameMessenger>(messenger);
    _gameContext.AddServiceToRegister<ITickSystem>(std::make_shared<UpdateTickSystem>());
    _gameContext.AddServiceToRegister<IConfig>(_config);
    _gameContext.AddServiceToRegister<ConfigsLoader>(_configsLoader);
    _gameContext.AddServiceToRegister<IBackend>(_server);
    _gameContext.AddServiceToRegister<IGameServer>(_server);
    _gameContext.AddServiceToRegister<IAnalytics>(std::make_shared<LocalAnalytics>());
    _gameContext.AddServiceToRegister<ILoadingProcessTracker>(_tracker);
    _gameContext.AddServiceToRegister<ProgressCommandsManager>(_loadingCommands);
    _gameContext.RegisterContext();
}

base::Async<> AppController::LoadVitalConfigs() { return _configsLoader->InitAsync(); }

base::Async<> AppController::LoadPriorityManagers() {
    _gameContext.AddServiceToRegister<ILocalizationManager>(std::make_shared<LocalizationManager>());
    _gameContext.RegisterContext();
    _screens = _gameContext.Resolve<ScreensManager>();
    _tracker->Follow(*_screens);
    co_return;
}

base::Async<> AppController::SetupAudio() {
    using namespace engine;
    if (!base::Clock::IsSimulated()) Audio::Open();
    StandardAudioPlayer::Create(AudioMixer::Load(Folders::Data() / "settings/mixers.json")).Configure(*_config);
    for (const char* context :
         {"GenericSoundsContextSettings", "GenericVoiceoverContextSettings", "GenericMusicContextSettings"}) {
        AudioProxy::AddContext(*Asset<AudioContextSettings>(context));
    }
    auto settings = std::make_shared<UserSettings>(_preferences);
    settings->RefreshSettingApplication();
    _gameContext.AddServiceToRegister<UserSettings>(settings);
    _gameContext.RegisterContext();
    co_return;
}

base::Async<> AppController::ShowLoadingScreen() {
    _screens->ShowScreen(ScreenType::LoadingScreen);
    co_return;
}

base::Async<> AppController::Bootstrap() {
    auto messenger = _gameContext.Resolve<GameMessenger>();
    messenger->Subscribe<ConfigMessage>(_configsLoader.get());
    _gameContext.Resolve<ITickSystem>()->Add(messenger.Get());
    co_return;
}

base::Async<> AppController::StartConfigLoader() {
    _firstView = engine::Assets::Load<engine::Template>("screens/EpisodeScreen");
    RequestConfigs();
    co_return;
}

// Whatever the answer, the game goes on with what it has.
base::Async<> AppController::RequestConfigs() {
    ConfigMessage message;
    _configsLoader->SetWaitForRPCCallFlag(true);
    try {
        message.configs = co_await _server->LoadConfigs(_configsLoader->GetExistingMetaConfigs());
    } catch (const base::Unavailable& error) {
        BDebug::LogWarning(LogCat::Config, "no newer tables: {}", error.what());
    }
    _configsLoader->SetWaitForRPCCallFlag(false);
    _gameContext.Resolve<GameMessenger>()->TriggerMessage(message);
}

base::Async<> AppController::LoadPlayer() {
    const std::string key = engine::Asset<GameSettings>("Game")->saveTagKey;
    auto save = std::make_shared<LocalGameSave>(SaveFolder(engine::Folders::Writable(), key), _preferences);
    auto account = std::make_shared<OfflineAccount>(
        save, std::static_pointer_cast<MultiDevice>(_gameContext.Resolve<MultiDevice>()->shared_from_this()));
    account->Load();
    _gameContext.AddServiceToRegister<LocalGameSave>(save);
    _gameContext.AddServiceToRegister<IAccountManager>(account);
    _gameContext.RegisterContext();
    co_return;
}

base::Async<> AppController::WaitForConfig() {
    const double end = base::Clock::RealTime() + longestWaitForServer;
    while (!_config->Loaded() && base::Clock::RealTime() < end) co_await base::NextFrame();
    _config->SetLoaded();
}

base::Async<> AppController::RegisterGlobalContext() {
    AddServices(GlobalServices(), _gameContext, _gameContext);
    _gameContext.RegisterContext();
    co_return;
}

base::Async<> AppController::TellConfigLoaded() {
    const int minutes = _config->GetDefault<SystemConfig>()->BackgroundRestartTime;
    _tracker->UpdateSettings(*_config);
    if (minutes > 0) _maxSleptTime = std::max(300, minutes * 60);
    co_return;
}

// The login runs behind the curtain, and with it comes all that needs the player.
base::Async<> AppController::OnLoadingCommandsCompleted() {
    while (_screens->IsTransitionInProgress()) co_await base::NextFrame();
    _screens->OnScreenTransitionComplete.Add(this, [this](ScreenType) { _hasStarted = true; });
    const StartupStep login{"LoginQuillonCommand", &AppController::Login};
    _screens->ShowScreen(ScreenType::EpisodeScreen, login.MakeCommand(*this));
}

base::Async<> AppController::WaitForFirstScreen() {
    while (!_hasStarted) co_await base::NextFrame();
}

base::Async<> AppController::Login() {
    auto account = _gameContext.Resolve<IAccountManager>();
    try {
        auto progress = account->TryGetPlayerProgress(*account->LocalPlayer());
        co_await _server->RequestAuthentication(progress.value_or(0));
        base::Moment now = co_await _server->ReadServerTime();
        base::Clock::SetServerTime(now);
    } catch (const base::Unavailable& error) {
        BDebug::LogWarning(LogCat::Login, "playing without the servers: {}", error.what());
    }
    if (!_playerManager) InitializeAppContext();
}

void AppController::InitializeAppContext() {
    AddServices(PlayerServices(), _appContext, _gameContext);
    _appContext.RegisterContext(&_gameContext);
    _playerManager = _appContext.Resolve<PlayerManager>();
    dynamic_cast<WalletManager&>(*_appContext.Resolve<IWalletManager>())
        .Init(_appContext.Resolve<AnalyticsWalletMonitor>().Get(),
              _appContext.Resolve<AnalyticsPropertiesMonitor>().Get());
    _playerManager->Init();
    dynamic_cast<BoostersManager&>(*_appContext.Resolve<IBoosterManager>()).Init();
    dynamic_cast<LivesManager&>(*_appContext.Resolve<ILivesManager>()).Init();

    _screens->SetDefaultContext(_appContext);
    _gameContext.Resolve<ModalsManager>()->SetDefaultContext(_appContext);
    ContextedUiBehaviour::SetupRootContext(&_appContext);
}

}  // namespace Zelk
