/*
 * Turns a level's uid into a Level that can be played. StartDataOf joins the config row with the
 * player's saved state, and LoadLevel completes that data, waits for the board's file and builds
 * the level with the shared spawners. The asset kinds at the end teach the asset system to read
 * levels and spawner lists.
 */
#include "level/LevelLoader.h"

#include "base/File.h"
#include "base/Json.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "core/context/Services.h"
#include "engine/assets/Assets.h"
#include "level/LevelHelper.h"
#include "level/SimulationSettingsTables.h"
#include "match3/rules/levels/SpawnerSettingsText.h"

#include <nlohmann/json.hpp>

namespace Zelk {

SERVICE(LevelLoader, ILevelLoader);

void LevelLoader::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
    // The next call of Settings reads them anew. Whoever still holds the old ones keeps them
    // unchanged.
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate&) { _settings.reset(); });
}

std::shared_ptr<const SimulationSettings> LevelLoader::Settings() {
    if (!_settings) _settings = ReadSimulationSettings(*_config, *engine::Asset<SpawnerList>("Spawners"));
    return _settings;
}

// The saved state stays as it is, also when another stage is to be played: it may be saved at any moment.
LevelRemoteData LevelLoader::StartDataOf(const std::string& levelUid) {
    auto location = _playerManager->CurrentLocation();
    LevelRemoteData data{_config->Get<ProgressionLevelConfig>(levelUid), location->GetLevelState(levelUid)};
    if (!data.Config || !data.State) throw base::NotFound("there is no level " + levelUid);
    // A stage dictated by PlayOnlyStage beats the saved one: with 2 saved and 0 dictated, 0 is
    // played and it is no replay.
    data.PlayedStage = int(LevelHelper::PlayOnlyStage().value_or(Stage(data.State->Stage)));
    data.IsReplay = data.PlayedStage > 0;
    return data;
}

base::Async<std::shared_ptr<Level>> LevelLoader::LoadLevel(LevelRemoteData data) {
    // The config may have changed since StartDataOf. If the row is gone by now, the one handed in
    // still serves.
    if (auto newest = _config->Get<ProgressionLevelConfig>(data.Config->Uid)) data.Config = std::move(newest);
    data.ViewConfig = _config->Get<LevelViewConfig>(data.Config->Uid);
    const auto location = _config->Get<LocationConfig>(data.Config->LocationUid);
    data.IsSideMapLevel = location && location->IsSideMapLocation;
    // The file depends on the stage too, so the name is made only after the row is up to date.
    const std::string name = LevelConfigExtension::GetLevelFullName(*data.Config, data.PlayedStage);
    auto file = co_await engine::Assets::Load<LevelFile>(name);
    // The service may have lost its config during the wait, and Settings below needs it.
    if (!_config) throw base::Cancelled("the game has ended meanwhile");
    if (!file) throw base::NotFound("Cannot find Level: " + name);
    co_return std::make_shared<Level>(*file, std::move(data), Settings()->Spawners);
}

static engine::AssetKind LevelKind() {
    engine::AssetKind kind;
    kind.name = "level";
    kind.load = [](const engine::AssetEntry& entry) -> engine::AssetKind::Finish {
        auto bytes = base::ReadFile(entry.file);
        if (!bytes) throw base::NotFound("Cannot find Level: " + entry.name);
        // The level is parsed before this function is returned, so broken data shows up in the
        // load; the function only hands over the result.
        return [level = std::make_shared<LevelFile>(LevelBinarySerializer::Deserialize(*bytes))] { return level; };
    };
    return kind;
}

static engine::AssetKind SpawnersKind() {
    engine::AssetKind kind;
    kind.name = "settings";
    kind.load = [](const engine::AssetEntry& entry) -> engine::AssetKind::Finish {
        auto list = std::make_shared<SpawnerList>(SpawnerList{ReadSpawnerSettings(base::ReadJson(entry.file))});
        return [list] { return list; };
    };
    kind.placeholder = [](const std::string&) -> engine::AssetKind::Value { return std::make_shared<SpawnerList>(); };
    return kind;
}

}  // namespace Zelk

DEFINE_ASSET_KIND(Zelk::LevelFile, Zelk::LevelKind())
DEFINE_ASSET_KIND(Zelk::SpawnerList, Zelk::SpawnersKind())
