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

// Whose player this is. Decides which record is the current one: that of this device or one from the server.
class IAccountManager {
public:
    virtual ~IAccountManager() = default;

    virtual std::shared_ptr<Player> LocalPlayer() const = 0;  // null before the first is loaded
    virtual std::string UserId() const = 0;
    // Both come right before a save and may put the record in order.
    virtual void ValidatePlayerState(Player& player) = 0;
    virtual std::optional<int> TryGetPlayerProgress(Player& player) = 0;
    // Takes it to the server, if there is one.
    virtual base::Async<> LocalGameSaved(PlayerSavedGame savedGame) = 0;
};

}  // namespace Zelk
