#pragma once

#include "base/Async.h"
#include "core/commands/CommandBase.h"
#include "ui/views/ScreenType.h"

namespace Zelk {

class IConfig;
class Player;
struct Unasked;

// The end of the start: picks the first screen. A player who has never won goes straight into the first level.
class LoginManager {
public:
    static ScreenType FirstScreen(const Player& player, const IConfig& config, const Unasked& unasked);
    // The first scene that waits to be opened, if any does.
    static std::optional<std::string> TryGetNextScene(const Player& player, const IConfig& config);
    // `login` makes the player's services in `playerContext`, behind the curtain.
    static void Login(IContext& game, IContext& playerContext, std::shared_ptr<CommandBase> login);
};

}  // namespace Zelk
