/*
 * Builds the services in stages and leads from the loading screen to the first screen. The steps
 * share the controller's members: one step resolves a manager and keeps it, and later ones use it
 * unchecked, so their order matters. New services can be resolved once their context has been
 * registered. The login runs beside the steps: OnConfigLoaded() sends it,
 * OnLoadingCommandsCompleted() waits a limited time for the answer, and a last command then builds
 * the player's context on top of the game's.
 */
#include "app/AppController.h"
#include "app/GameSettings.h"
#include "app/ServiceSlots.h"
#include "app/StartupChain.h"
#include "app/account/LoginManager.h"
#include "app/commands/AsyncCommandManager.h"
#include "app/monitors/AnalyticsStartup.h"
#include "app/monitors/LoadingProcessTracker.h"
#include "backend/account/AccountManager.h"
#include "backend/rpc/GameServerCalls.h"
#include "backend/transport/Transport.h"
#include "base/Clock.h"
#include "base/Patience.h"
#include "config/ConfigsLoader.h"
#include "config/tables/System.h"
#include "core/analytics/FunnelTracker.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/device/GameFacts.h"
#include "core/device/MultiDevice.h"
#include "core/device/ResetPlayer.h"
#include "core/log/BDebug.h"
#include "core/messages/GameMessenger.h"
#include "core/messages/MessageDispatcher.h"
#include "core/text/LanguageHelper.h"
#include "core/time/UpdateTickSystem.h"
#include "engine/assets/Assets.h"
#include "engine/assets/Folders.h"
#include "engine/audio/Audio.h"
#include "player/Player.h"
#include "player/PlayerManager.h"
#include "ui/audio/AudioContextSettings.h"
#include "ui/audio/AudioProxy.h"
#include "ui/audio/StandardAudioPlayer.h"
#include "ui/audio/UserSettings.h"
#include "ui/images/ImageContentCacheSystem.h"
#include "ui/modals/ModalsManager.h"
#include "ui/screens/ScreensManager.h"
#include "ui/themes/ThemeManager.h"
#include "ui/views/ContextedUiBehaviour.h"

namespace Zelk {

DESCRIBE(DebugLogConfig, FIELD(_logMask));

namespace {

// WaitForConfig() and WaitForLogin() each start a Patience of their own with this, so the two
// waits can add up to twice as long.
constexpr double longestWaitForServer = 10;
// LoadGenericResources() loads these and SetupAudio() asks for them again by name, so both go
// through the one list.
constexpr const char* genericSounds[] = {"GenericSoundsContextSettings", "GenericVoiceoverContextSettings",
                                         "GenericMusicContextSettings"};

}  // namespace

void AppController::AddFirstServices(BuildFlags flags, EnvType environment) {
    const auto& saved = engine::Folders::Writable();
    auto facts = std::make_shared<GameFacts>();
    facts->flags = flags;
    facts->environment = environment;
    facts->writableFolder = saved;
    auto multiDevice = std::make_shared<MultiDevice>(_preferences);
    auto messenger = std::make_shared<GameMessenger>();
    _config = std::make_shared<Config>();
    // Two folders for the tables: one comes with the game's data, the other lies beside the saves,
    // where it can be written to.
    _configsLoader = std::make_shared<ConfigsLoader>(
        _config, _preferences, ConfigFolders{engine::Folders::Data() / "Configs", saved / "Configs"});
    _loadingCommands = std::make_shared<ProgressCommandsManager>();
    _tracker = std::make_shared<LoadingProcessTracker>(_preferences);

    _gameContext.AddServiceToRegister<GameFacts>(facts);
    // The controller belongs to the Launcher's unique_ptr, so it goes in as a plain pointer,
    // without shared ownership. Its destructor releases the context that holds this entry.
    _gameContext.AddServiceToRegister<IRestartable>(this);
    _gameContext.AddServiceToRegister<IUrlOpener>(this);
    _gameContext.AddServiceToRegister<Preferences>(_preferences);
    _gameContext.AddServiceToRegister<MultiDevice>(multiDevice);
    std::vector<std::string> settings(std::begin(UserSettings::Names), std::end(UserSettings::Names));
    settings.emplace_back(LanguageHelper::CurrentLanguageKey);
    _gameContext.AddServiceToRegister<ResetPlayer>(std::make_shared<ResetPlayer>(_preferences, std::move(settings)));
    _gameContext.AddServiceToRegister<MessageDispatcher>(std::make_shared<MessageDispatcher>());
    _gameContext.AddServiceToRegister<GameMessenger>(messenger);
    _gameContext.AddServiceToRegister<ITickSystem>(std::make_shared<UpdateTickSystem>());
    _gameContext.AddServiceToRegister<IConfig>(_config);
    _gameContext.AddServiceToRegister<ConfigsLoader>(_configsLoader);
    _gameContext.AddServiceToRegister<ITransport>(Transport::OfGame(*facts, *_preferences));
    AddMeasuringServices(_gameContext, saved);
    _gameContext.AddServiceToRegister<ILoadingProcessTracker>(_tracker);
    _gameContext.AddServiceToRegister<ProgressCommandsManager>(_loadingCommands);
    _gameContext.RegisterContext();
}

base::Async<> AppController::LoadVitalConfigs() { return _configsLoader->InitAsync(); }

// The manager of the screens can be resolved only after RegisterContext(). It is kept because
// ShowLoadingScreen() and the later steps use _screens without asking whether it is there.
base::Async<> AppController::LoadPriorityManagers() {
    AddServices(ServiceStage::Priority, _gameContext, _gameContext);
    _gameContext.RegisterContext();
    _screens = _gameContext.Resolve<ScreensManager>();
    _tracker->Follow(*_screens);
    co_return;
}

base::Async<> AppController::LoadPriorityResources() {
    _loadingIndicator = co_await engine::Assets::Load<engine::Template>("ImageLoadingActivity_P");
}

base::Async<> AppController::ShowLoadingScreen() {
    _gameContext.Resolve<ThemeManager>()->Initialize();  // it wears what the season brings
    _gameContext.Resolve<FunnelTracker>()->SendFunnels();
    _screens->Show({.type = ScreenType::LoadingScreen, .source = "CmdShowLoadingScreen"});
    // Not awaited, so the chain moves on while this loads.
    _firstView = engine::Assets::Load<engine::Template>("screens/EpisodeScreen");
    co_return;
}

// Connects what the later steps rely on: ConfigMessage reaches the loader, the ticks drive the
// messenger, and ConfigLoadedEvent, which TellConfigLoaded() sends, leads to OnConfigLoaded().
base::Async<> AppController::Bootstrap() {
    _gameContext.Resolve<MessageDispatcher>()->AddListener(this, &AppController::OnConfigLoaded);
    auto messenger = _gameContext.Resolve<GameMessenger>();
    messenger->Subscribe<ConfigMessage>(_configsLoader.get());
    _gameContext.Resolve<ITickSystem>()->Add(messenger.Get());
    co_return;
}

base::Async<> AppController::StartConfigLoader() {
    _gameContext.Resolve<GameServerCalls>()->SendLoadConfigsCommand(true);
    co_return;
}

base::Async<> AppController::SetupUserRelated() {
    _gameContext.AddServiceToRegister<UserSettings>(std::make_shared<UserSettings>(_preferences));
    const SaveFolder folder(engine::Folders::Writable(), engine::Asset<GameSettings>("Game")->saveTagKey);
    // The callback lets the save throw away the cached pictures in the writable folder, which is
    // also how FolderOfGame() makes room on a full disk.
    _gameContext.AddServiceToRegister<LocalGameSave>(std::make_shared<LocalGameSave>(
        folder, _preferences, [] { ImageContentCacheSystem::DropAllFiles(engine::Folders::Writable()); }));
    _gameContext.RegisterContext();
    co_return;
}

// They ask for the player's manager, so they are initialised together with it, by the next step.
base::Async<> AppController::AddStartupManagers() {
    AddServices(ServiceStage::Startup, _gameContext, _gameContext);
    co_return;
}

// Registers the services of the step before along with its own. From here on SavePlayer() has a
// player to save and Restart() a queue to stop; until then both skip that part.
base::Async<> AppController::AddInitialManagers() {
    AddServices(ServiceStage::Initial, _gameContext, _gameContext);
    _gameContext.RegisterContext();
    _account = _gameContext.Resolve<AccountManager>();
    _playerManager = _gameContext.Resolve<PlayerManager>();
    _asyncCommandManager = _gameContext.Resolve<AsyncCommandManager>();
    co_return;
}

// Ends with the first of three things: the tables are loaded, the server is known to be silent, or
// the patience is used up.
base::Async<> AppController::WaitForConfig() {
    const auto server = _gameContext.Resolve<GameServerCalls>();
    base::Patience patience("the server's tables", longestWaitForServer);
    while (!_config->Loaded() && !server->IsServerSilent() && patience.Lasts()) co_await base::NextFrame();
    // Called however the wait has ended, so a start without the server goes on with the tables at
    // hand.
    _config->SetLoaded();
}

base::Async<> AppController::RegisterGlobalContext() {
    AddServices(ServiceStage::Global, _gameContext, _gameContext);
    _gameContext.RegisterContext();
    co_return;
}

// The event comes a frame later, so _login is still empty when this step returns. ComeBack() takes
// an empty _login as the sign that the start has yet to ask for everything.
base::Async<> AppController::TellConfigLoaded() {
    _gameContext.Resolve<MessageDispatcher>()->TriggerEventNextFrame(ConfigLoadedEvent{});
    co_return;
}

void AppController::OnConfigLoaded(const ConfigLoadedEvent&) {
    // The table gives minutes, and five of them are the least: 10 become 600 s, while 2 would be
    // 120 s and are raised to 300. Zero or less leaves the 300 that _maxSleptTime starts with.
    const float minutes = _config->GetDefault<SystemConfig>()->BackgroundRestartTime;
    if (minutes > 0) _maxSleptTime = std::max(300.0f, minutes * 60);
    Analytics::SetSessionTimeout(_maxSleptTime);
    // Only sent here. The answer stays in _login for WaitForLogin().
    _login = _account->SendLoginCommand(false);
    _tracker->UpdateSettings(*_config);
}

// All the loads are begun before the first is awaited, so they run side by side.
base::Async<> AppController::LoadGenericResources() {
    std::vector<base::Async<engine::Asset<AudioContextSettings>>> lists;
    for (const char* name : genericSounds) lists.push_back(engine::Assets::Load<AudioContextSettings>(name));
    co_await base::All(lists);
}

base::Async<> AppController::SetupAudio() {
    using namespace engine;
    // With a simulated clock no audio device is opened, but the player and its contexts are set up
    // all the same.
    if (!base::Clock::IsSimulated()) Audio::Open();
    StandardAudioPlayer::Create(AudioMixer::Load(Folders::Data() / "settings/mixers.json")).Configure(*_config);
    for (const char* name : genericSounds) AudioProxy::AddContext(*Asset<AudioContextSettings>(name));
    // Comes once the player and its contexts exist. ComeBack() does the same after a pause.
    _gameContext.Resolve<UserSettings>()->RefreshSettingApplication();
    co_return;
}

// The answer to the login is awaited behind the loading screen: which screen comes first depends on whose save wins.
base::Async<> AppController::OnLoadingCommandsCompleted() {
    // In spite of the name this is itself a step of the start, not a listener to its end.
    co_await WaitForLogin();
    while (_screens->IsTransitionInProgress()) co_await base::NextFrame();
    // Added only when no transition is running, or the end of the one to the loading screen would
    // pass for the first screen. The next transition to finish sets _hasStarted.
    _screens->OnScreenTransitionComplete.Add(this, [this](ScreenType) { _hasStarted = true; });
    // This step is not in the chain: LoginManager gets it as a command and with it the making of
    // the player's context.
    const StartupStep login{"LoginQuillonCommand", &AppController::ScenePreInstantiate};
    LoginManager::Login(_gameContext, _appContext, login.MakeCommand(*this));
}

// Passes the transition's progress on once a frame, until the listener from
// OnLoadingCommandsCompleted() has set the flag.
base::Async<> AppController::WaitForFirstScreen() {
    while (!_hasStarted) {
        co_await base::Progress(_screens->TransitionProgress());
        co_await base::NextFrame();
    }
    RunGameHooks(GameMoment::FirstScreenShown, WidestContext());
}

// A server that keeps silent keeps nobody from playing; its answer still counts when it comes.
base::Async<> AppController::WaitForLogin() {
    const auto server = _gameContext.Resolve<GameServerCalls>();
    base::Patience patience("the server's answer to the login", longestWaitForServer);
    while (!_login.IsDone() && !server->IsServerSilent() && patience.Lasts()) co_await base::NextFrame();
}

base::Async<> AppController::ScenePreInstantiate() {
    InitializeAppContext();
    PostAppContextSetup();
    co_return;
}

// The order counts: the account comes first, then the player's services are added and registered
// with the game's context as parent. Hooks for PlayerServicesMade run before screens, modals and
// views are given the new context, so no view works with it until they are through.
void AppController::InitializeAppContext() {
    _account->LoginQuillon(_appContext);
    AddServices(ServiceStage::Player, _appContext, _gameContext);
    _appContext.RegisterContext(&_gameContext);
    RunGameHooks(GameMoment::PlayerServicesMade, _appContext);

    _screens->SetDefaultContext(_appContext);
    _gameContext.Resolve<ModalsManager>()->SetDefaultContext(_appContext);
    ContextedUiBehaviour::SetupRootContext(&_appContext);
}

void AppController::PostAppContextSetup() {
    // Raised before the hooks run, so one that asks for WidestContext() already gets the player's.
    // Until then it answers with the game's, even while the player's is being built.
    _hasPlayerServices = true;
    RunGameHooks(GameMoment::PlayerReady, _appContext);
}

}  // namespace Zelk
