#pragma once

#include "base/Json.h"
#include "player/IPlayerKeeper.h"
#include "player/IPlayerManager.h"
#include "player/LocalGameSave.h"
#include "player/Player.h"

#include <nlohmann/json.hpp>

namespace Zelk {

// What a game that is killed in this moment forgets of the player, as a JSON patch; empty for nothing.
inline std::string Unsaved(const IContext& game) {
    const auto toJson = [](const PBGame::PBPlayer& player) {
        return base::ToJson(base::TypeOf<PBGame::PBPlayer>(), &player);
    };
    const auto stored = game.Resolve<LocalGameSave>()->Load(game.Resolve<IPlayerKeeper>()->UserId());
    const base::Json patch =
        base::Json::diff(toJson(*stored), toJson(game.Resolve<IPlayerManager>()->Player()->PlayerDO()));
    return patch.empty() ? "" : patch.dump();
}

}  // namespace Zelk
