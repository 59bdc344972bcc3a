#pragma once

#include <string_view>

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}

// From the first move on an attempt is lost unless its result gets booked: the next start books the loss of one that
// has ended with the game. What events have at stake they park by themselves (IGameEventMatch3Manager).
struct UnfinishedAttempt {
    static void Note(PBGame::PBPlayer& player, std::string_view levelUid);
    static void Forget(PBGame::PBPlayer& player);
};

}  // namespace Zelk
