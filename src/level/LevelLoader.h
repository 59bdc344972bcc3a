/*
 * Hands out levels ready to play, along with the simulation settings they share; start data is
 * fetched first and then given to the loading, and the service must be initialized before either.
 */
#pragma once

#include "config/IConfig.h"
#include "core/context/IContext.h"
#include "engine/assets/Asset.h"
#include "level/ILevelLoader.h"
#include "player/IPlayerManager.h"

namespace Zelk {

class LevelLoader : public base::Service, public ILevelLoader, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;
    LevelRemoteData StartDataOf(const std::string& levelUid) override;
    base::Async<std::shared_ptr<Level>> LoadLevel(LevelRemoteData data) override;
    std::shared_ptr<const SimulationSettings> Settings() override;

private:
    base::Ref<IConfig> _config;
    base::Ref<IPlayerManager> _playerManager;
    // Null until first asked for and again after each config update.
    std::shared_ptr<const SimulationSettings> _settings;
};

// What all spawners of the game may make.
struct SpawnerList : std::vector<SpawnerSettings> {};

}  // namespace Zelk

ASSET_KIND(Zelk::LevelFile);    // Asset<LevelFile>("main_1/level_07_01.M3L")
ASSET_KIND(Zelk::SpawnerList);  // Asset<SpawnerList>("Spawners")
