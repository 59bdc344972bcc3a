#pragma once

#include <functional>

// What the game server may demand in either of its protocols, as messages for the MessageDispatcher.
namespace Zelk {

// The account fetches the tables and logs in again; the player sees nothing of it.
struct ForceSyncEvent {};

// The session has ended: the game stands still until the player has confirmed, and then restarts.
struct ServerSyncRequiredEvent {
    std::function<void()> confirmed;
};

}  // namespace Zelk
