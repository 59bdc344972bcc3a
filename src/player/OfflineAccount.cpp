#include "player/OfflineAccount.h"

#include "core/BDebug.h"
#include "player/Player.h"

#include <algorithm>

namespace Zelk {

void OfflineAccount::Load() { _player = std::make_shared<Player>(_localGameSave->Load(UserId())); }

// Levels are passed in order: what lies behind one that was not passed cannot have been.
void OfflineAccount::ValidatePlayerState(Player& player) {
    bool isPassed = true;
    for (const auto& state : player.PlayerDO().LevelStates) {
        if (!isPassed && state->Stage > 0) {
            BDebug::LogError(LogCat::Player, "Invalid level stage for {} level, it was completed in out of order",
                             state->SourceUid.View());
            state->Stage = 0;
        }
        isPassed = state->Stage > 0;
    }
}

std::optional<int> OfflineAccount::TryGetPlayerProgress(Player& player) {
    const auto& record = player.PlayerDO();
    if (record.LevelStates.empty()) return std::nullopt;
    auto passed = std::count_if(record.LevelStates.begin(), record.LevelStates.end(),
                                [](const auto& state) { return state->Stage > 0; });
    return int(passed) + int(record.RemovedLevelStatesIdsList.size());
}

}  // namespace Zelk
