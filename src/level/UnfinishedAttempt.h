#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Zelk {

namespace PBGame {
struct PBPlayer;
}

// From the first move on an attempt is lost unless its result gets booked: the next start books the loss of one that
// has ended with the game, and tells of it. Before that it has not taken place, and the boosters on its board come
// back. What events have at stake they park by themselves (IGameEventMatch3Manager).
struct UnfinishedAttempt {
    struct Stakes {
        bool life = false, events = false;
    };
    static void Note(PBGame::PBPlayer& player, std::string_view levelUid, Stakes stakes);
    static void Forget(PBGame::PBPlayer& player);

    // A booster that was taken along and is on the board.
    static void NoteBooster(PBGame::PBPlayer& player, const std::string& booster);
    static std::vector<std::string> TakeBoosters(PBGame::PBPlayer& player);

    // What was given for more moves comes back at the next start, unless a move is made first. Note it in the save of
    // the payment.
    static void NotePayment(PBGame::PBPlayer& player, const std::vector<std::pair<std::string, int64_t>>& price);
    // False if there is none.
    static bool ForgetPayment(PBGame::PBPlayer& player);
};

}  // namespace Zelk
