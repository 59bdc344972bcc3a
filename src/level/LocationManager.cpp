/*
 * Builds the main road from the local player's saved record and keeps it until the config changes
 * or another player takes over.
 */
#include "level/LocationManager.h"

#include "core/context/Services.h"
#include "player/Player.h"

namespace Zelk {

SERVICE(LocationManager, ILocationManager);

void LocationManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _accounts = context.Resolve<IAccountManager>();
    _ordering = context.Resolve<LevelsOrderingManager>();
    _config->OnConfigUpdated.Add(this, [this](const ConfigUpdate&) { _mainRoad.reset(); });
}

std::shared_ptr<Location> LocationManager::GetLocation(std::string_view uid) {
    const auto player = _accounts->LocalPlayer();
    if (!player || uid != LevelsOrderingManager::MainLevelPrefix) return nullptr;
    if (_mainRoad && _player.lock() == player) return _mainRoad;
    _player = player;
    auto& record = player->PlayerDO();
    // Creates the entry in the record if the player has none yet, so the Location works on saved
    // data.
    auto& source = record.Locations[std::string(uid)];
    if (!source) source = std::make_shared<PBGame::PBLocation>();
    source->UId = std::string(uid);
    // Points at the level states inside the record but shares ownership of the whole record, which
    // therefore stays alive with it.
    std::shared_ptr<PBGame::LevelStateList> states(player->SharedRecord(), &record.LevelStates);
    return _mainRoad = std::make_shared<Location>(*_config, *_ordering, source, states);
}

}  // namespace Zelk
