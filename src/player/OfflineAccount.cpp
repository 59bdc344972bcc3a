#include "player/OfflineAccount.h"

#include "player/Player.h"

#include <algorithm>

namespace Zelk {

void OfflineAccount::Load() { _player = std::make_shared<Player>(_localGameSave->Load(UserId())); }

// Levels are passed in order, so all before a passed one count as passed. A gap never costs what lies behind it.
void OfflineAccount::ValidatePlayerState(Player& player) {
    auto& states = player.PlayerDO().LevelStates;
    bool isPassed = false;
    for (auto state = states.rbegin(); state != states.rend(); ++state) {
        if (!*state) *state = std::make_shared<PBGame::LevelState>();
        if (isPassed) (*state)->Stage = std::max((*state)->Stage, 1);
        isPassed = (*state)->Stage > 0;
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
