/*
 * Tells whether a thing is locked and which level opens it, by searching the config's lock rows.
 */
#include "level/LevelLockManager.h"

#include "config/tables/Map.h"
#include "core/context/Services.h"
#include "player/Location.h"

namespace Zelk {

SERVICE(LevelLockManager, ILockManager);

// Up to two words before it only keep the rows apart: "booster_1_shovel".
static std::string_view ItemOf(std::string_view rowUid) {
    // "booster_1_shovel" becomes "1_shovel", then "shovel". Without an underscore find gives npos,
    // npos + 1 wraps to 0, and nothing is cut.
    for (int word = 0; word < 2; word++) rowUid.remove_prefix(rowUid.find('_') + 1);
    return rowUid;
}

void LevelLockManager::InitializeByContext(IContext& context) {
    _config = context.Resolve<IConfig>();
    _playerManager = context.Resolve<IPlayerManager>();
}

bool LevelLockManager::IsLocked(std::string_view uid, LockItemType type) const {
    const std::string level = GetLockingLevel(uid, type);
    // What no level locks is open; otherwise the level must have reached stage 1.
    return !level.empty() && _playerManager->CurrentLocation()->GetLevelStage(level) < 1;
}

std::string LevelLockManager::GetLockingLevel(std::string_view uid, LockItemType type) const {
    for (const auto& [rowUid, row] : _config->Get<LockItemConfig>()) {
        // The first row that fits decides, and rows with other conditions are passed over.
        const bool isMeant = ItemOf(rowUid) == uid && row->ItemType == base::NameOf(type);
        if (isMeant && row->ConditionType == "Match3Level" && !row->Args.empty()) return row->Args[0];
    }
    return "";
}

}  // namespace Zelk
