#pragma once

#include "app/ProgressCommandsManager.h"
#include "base/Clock.h"
#include "core/context/IncrementalContext.h"
#include "core/context/RigwellContext.h"
#include "core/device/BuildFlags.h"
#include "core/device/IRestartable.h"
#include "core/device/IUrlOpener.h"
#include "core/device/Preferences.h"
#include "engine/scene/Template.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class AccountManager;
class AsyncCommandManager;
class Config;
class ConfigsLoader;
class LoadingProcessTracker;
class PlayerManager;
class ScreensManager;
struct StartupStep;
struct Unasked;

// The tables are there, with what the server had for them in time.
struct ConfigLoadedEvent {};

// The running game: its services in two contexts, that of the game and that of the player, and the way there from the
// first picture to the first screen. StartupChain() has the steps in their order; ServiceSlots.h has the services.
class AppController : public base::Object, public IRestartable, public IUrlOpener {
public:
    // `begun`: when the program or the restart began, by the stopwatch.
    AppController(std::shared_ptr<Preferences> preferences, const std::shared_ptr<Unasked>& unasked, BuildFlags flags,
                  EnvType environment, double begun);
    // All of the player is on the disk afterwards.
    ~AppController() override;

    // For whoever ends the program, once the player has his services.
    base::Async<> SendLastSave();

    // At the end of this frame, by whoever keeps the game running.
    void Restart() override;
    bool IsRestarting() const { return _isRestarting; }

    IncrementalContext& GameContext() { return _gameContext; }
    // The player's once there is one, which answers for the game's too.
    IContext& WidestContext() { return _hasPlayerServices ? static_cast<IContext&>(_appContext) : _gameContext; }
    bool HasPlayerServices() const { return _hasPlayerServices; }
    // The first screen is there.
    bool HasStarted() const { return _hasStarted; }

private:
    friend std::vector<StartupStep> StartupChain(BuildFlags flags);

    void AddFirstServices(BuildFlags flags, EnvType environment);
    void ShowFirstPicture();
    void OnFirstPicture();
    void StartChain(BuildFlags flags);
    void OnStepDone(const CommandBase& step);
    void TellTimes();

    // --- The steps ---
    base::Async<> LoadVitalConfigs();
    base::Async<> LoadPriorityManagers();
    base::Async<> LoadPriorityResources();
    base::Async<> ShowLoadingScreen();
    base::Async<> Bootstrap();
    base::Async<> StartConfigLoader();
    base::Async<> SetupUserRelated();
    base::Async<> AddStartupManagers();
    base::Async<> AddInitialManagers();
    base::Async<> WaitForConfig();
    base::Async<> RegisterGlobalContext();
    base::Async<> TellConfigLoaded();
    base::Async<> LoadGenericResources();
    base::Async<> SetupAudio();
    base::Async<> OnLoadingCommandsCompleted();
    base::Async<> WaitForFirstScreen();

    // --- The player's part ---
    void OnConfigLoaded(const ConfigLoadedEvent&);
    base::Async<> WaitForLogin();
    base::Async<> ScenePreInstantiate();
    void InitializeAppContext();
    void PostAppContextSetup();
    void SavePlayer();

    // --- What the device tells ---
    void OpenWebAddress(const std::string& url) override;
    void OnApplicationPause(bool paused);
    void GoToBackground();
    void ComeBack();

    std::shared_ptr<Preferences> _preferences;
    std::shared_ptr<Config> _config;
    std::shared_ptr<ConfigsLoader> _configsLoader;
    std::shared_ptr<ProgressCommandsManager> _loadingCommands;
    std::shared_ptr<LoadingProcessTracker> _tracker;
    IncrementalContext _gameContext;
    RigwellContext _appContext;
    base::Ref<ScreensManager> _screens;
    base::Ref<AccountManager> _account;
    base::Ref<PlayerManager> _playerManager;
    base::Ref<AsyncCommandManager> _asyncCommandManager;

    // Held for as long as the game runs.
    engine::Asset<engine::Template> _loadingIndicator;
    base::Async<engine::Asset<engine::Template>> _firstView;  // loaded while other things go on

    base::Async<bool> _login;  // the first one

    const double _begun;
    double _firstPicture = 0, _lastStepEnd = 0;
    std::string _times;                           // of the steps, for the log
    std::optional<base::Moment> _pauseStartTime;  // while it is in the background
    double _maxSleptTime = 300;                   // seconds in the background after which the servers are asked anew
    bool _isRestarting = false, _hasStarted = false, _hasPlayerServices = false;
};

}  // namespace Zelk
