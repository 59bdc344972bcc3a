#pragma once

#include "base/Async.h"

#include <memory>
#include <optional>
#include <string>

namespace Zelk {

class Player;

// A state of the player on its way to the disk and the server.
struct PlayerSavedGame {
    std::shared_ptr<const std::string> Bytes;  // as in Game.bin
    std::optional<int> MaxLevel;               // how far the player has come, if that can be told
};

// Decides which record is the current one: that of this device or one from the server. It is all that saving needs of
// the account.
class IPlayerKeeper {
public:
    virtual ~IPlayerKeeper() = default;

    virtual std::shared_ptr<Player> LocalPlayer() const = 0;  // null before the first is loaded
    virtual std::string UserId() const = 0;                   // opens the account: never into a log
    // Puts the record in order, right before a save.
    virtual void ValidatePlayerState(Player& player) = 0;
    // Takes it to the server.
    virtual void LocalGameSaved(PlayerSavedGame savedGame) = 0;
};

}  // namespace Zelk
