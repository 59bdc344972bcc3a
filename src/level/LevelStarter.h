#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "level/ILevelLoader.h"
#include "player/IBoosterManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "ui/screens/IScreensBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

class LoadLevelAsyncCommand;

// The way into a level, from wherever the player is.
class LevelStarter : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    virtual void StartLevel(const std::string& levelUid);
    // At that stage, whatever the player has reached in it: for the debug panel.
    void StartLevelWithStage(const std::string& levelUid, int stage);
    ScreenType GetTargetLevelScreen(const std::string& levelUid) const;

protected:
    // Null, and logged, if there is none.
    std::shared_ptr<const ProgressionLevelConfig> FindLevel(const std::string& levelUid) const;
    // With a state that is not the player's.
    void ShowFresh(LevelRemoteData data, std::string source);

private:
    void Show(const std::string& levelUid, std::shared_ptr<LoadLevelAsyncCommand> load, ScreenType fallback,
              std::string source);

    base::Ref<ILocationManager> _locationManager;
    base::Ref<IConfig> _config;
    base::Ref<IScreensManager> _screensManager;
    base::Ref<IScreensBuilder> _screensBuilder;
    base::Ref<ILevelLoader> _loader;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<IBoosterManager> _boosterManager;
};

// Into any level, reached or not. Winning it does not take the player further.
class DebugLevelStarter : public LevelStarter {
public:
    void StartLevel(const std::string& levelUid) override;
};

}  // namespace Zelk
