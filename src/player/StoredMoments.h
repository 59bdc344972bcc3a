#pragma once

namespace Zelk {

class IConfig;
namespace PBGame {
struct PBPlayer;
}

// A clock may have run ahead when the game noted a moment, and be right again now, or be set back on purpose. A moment
// that lies further ahead than it can counts as noted now: nothing stays shut until that far day, and nothing opens by
// a clock that goes back. This is done for each player who takes the record's place, and whenever the time goes back,
// so features simply compare what they have stored with base::Clock::ServerNow. A new moment in the record gets a line
// in the source.
void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now);

}  // namespace Zelk
