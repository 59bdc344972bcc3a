#pragma once

namespace Zelk {

class IConfig;
namespace PBGame {
struct PBPlayer;
}

// A clock may have run ahead when the game noted a moment, and be right again now. A moment that lies further ahead
// than it can counts as noted now: nothing stays shut until that far day, and nothing opens by a clock that goes back.
// This is done for each player who takes the record's place, and whenever the time jumps, so features simply compare
// what they have stored with base::Clock::ServerNow. `before` is the time by the clock until then. A new moment in the
// record gets a line in the source. What lasts for a time, such as endless hearts, an offer or a quest, also keeps what
// is left of it while the clock is days behind, or has no date.
void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before);

}  // namespace Zelk
