#pragma once

#include "app/ProgressCommandsManager.h"
#include "core/IncrementalContext.h"
#include "core/Preferences.h"
#include "core/RigwellContext.h"
#include "engine/scene/Template.h"
#include "ui/core/IRestartable.h"
#include "ui/core/ScreenType.h"

namespace Zelk {

class Config;
class ConfigsLoader;
class LoadingProcessTracker;
class LocalServer;
class PlayerManager;
class ScreensManager;
struct StartupStep;

// The running game: its services in two contexts, that of the game and that of the player, and the way there from the
// first picture to the first screen. StartupChain() has the steps in their order; Services.h has the services.
class AppController : public base::Object, public IRestartable {
public:
    // `begun`: when the program or the restart began, by the stopwatch.
    AppController(std::shared_ptr<Preferences> preferences, double begun);
    // All of the player is on the disk afterwards.
    ~AppController() override;

    // At the end of this frame, by whoever keeps the game running.
    void Restart() override { _isRestarting = true; }
    bool IsRestarting() const { return _isRestarting; }

    IContext& GameContext() { return _gameContext; }
    // The first screen is there.
    bool HasStarted() const { return _hasStarted; }

private:
    friend const std::vector<StartupStep>& StartupChain();

    void AddFirstServices();
    void ShowFirstPicture();
    void OnFirstPicture();
    void StartChain();
    void OnStepDone(const CommandBase& step, double seconds);
    void TellTimes();

    // --- The steps ---
    base::Async<> LoadVitalConfigs();
    base::Async<> LoadPriorityManagers();
    base::Async<> SetupAudio();
    base::Async<> ShowLoadingScreen();
    base::Async<> Bootstrap();
    base::Async<> StartConfigLoader();
    base::Async<> LoadPlayer();
    base::Async<> WaitForConfig();
    base::Async<> RegisterGlobalContext();
    base::Async<> TellConfigLoaded();
    base::Async<> OnLoadingCommandsCompleted();
    base::Async<> WaitForFirstScreen();

    // --- The player's part ---
    base::Async<> RequestConfigs();
    base::Async<> Login();
    void InitializeAppContext();

    // --- What the device tells ---
    void OnApplicationPause(bool paused);
    void SavePlayer();

    std::shared_ptr<Preferences> _preferences;
    std::shared_ptr<Config> _config;
    std::shared_ptr<ConfigsLoader> _configsLoader;
    std::shared_ptr<LocalServer> _server;
    std::shared_ptr<ProgressCommandsManager> _loadingCommands;
    std::shared_ptr<LoadingProcessTracker> _tracker;
    IncrementalContext _gameContext;
    RigwellContext _appContext;
    base::Ref<ScreensManager> _screens;
    base::Ref<PlayerManager> _playerManager;
    base::Async<engine::Asset<engine::Template>> _firstView;  // loaded while other things go on

    const double _begun;
    double _firstPicture = 0;
    std::string _times;  // of the steps, for the log
    double _pauseStart = 0;
    double _maxSleptTime = 300;  // seconds in the background after which the servers are asked anew
    bool _isRestarting = false, _hasStarted = false;
};

}  // namespace Zelk
