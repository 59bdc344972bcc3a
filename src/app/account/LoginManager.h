#pragma once

#include "base/Async.h"
#include "core/commands/CommandBase.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class IConfig;
class Player;

// The end of the start: picks the first screen. A player who has never won goes straight into the first level.
class LoginManager {
public:
    // For tests: as if a new player had left the first level at once.
    static inline bool StartsAtHome = false;

    static ScreenType FirstScreen(const Player& player, const IConfig& config);
    // The first scene that waits to be opened, if any does.
    static std::optional<std::string> TryGetNextScene(const Player& player, const IConfig& config);
    // `login` makes the player's services in `playerContext`, behind the curtain.
    static void Login(IContext& game, IContext& playerContext, std::shared_ptr<CommandBase> login);
};

}  // namespace Zelk
