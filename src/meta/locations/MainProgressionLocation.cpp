/*
 * Presents the main progression as a place like the cities. Its levels and their count come from
 * the level tables and SystemConfig, while its name follows the scene the player is in.
 */
#include "meta/locations/MainProgressionLocation.h"

#include "config/tables/System.h"
#include "level/LevelsOrderingManager.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

// The level states share ownership of the player's record, so they stay valid with it. The limit
// is read once, so a config change takes effect only in a new object.
MainProgressionLocation::MainProgressionLocation(const IConfig& config, ILevelsOrderingManager& levelsOrdering,
                                                 std::shared_ptr<PBGame::PBLocation> source, const Player& player)
    : Location(config, levelsOrdering, std::move(source), {player.SharedRecord(), &player.PlayerDO().LevelStates}),
      _player(player.SharedRecord()) {
    if (const auto system = config.TryGetDefaultFromDictionary<SystemConfig>()) {
        _maxProgressionLevel = system->MaxProgressionLevel;
    }
}

std::string MainProgressionLocation::LevelPrefix() const { return LevelsOrderingManager::MainLevelPrefix; }
std::string MainProgressionLocation::NamePrefix() const { return _player->CurrentEpisodeScene.Or(""); }

std::string MainProgressionLocation::LocalizedName(ILocalizationManager& localization) const {
    return localization.getLocalizedText(TextId("_NAME"));
}

// Never more than there are rows, or the progression could not be completed.
int MainProgressionLocation::TotalLevelNumber() {
    const int rows = Location::TotalLevelNumber();
    // A limit of 50 with 40 rows gives 40; a limit of 0 means no limit.
    return _maxProgressionLevel > 0 ? std::min(_maxProgressionLevel, rows) : rows;
}

std::string MainProgressionLocation::GetHighestPassedLevelUid() {
    // The count of passed levels serves as the number of the highest one: 7 passed gives level 7,
    // and none passed still gives level 1.
    return LevelPrefix() + std::to_string(std::max(1, BronzeLevelsPassedNumber()));
}

}  // namespace Zelk
