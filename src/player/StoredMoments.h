#pragma once

namespace Zelk {

class IConfig;
namespace PBGame {
struct PBPlayer;
}

// What the save notes keeps its age while the clock is wrong, so that a task, a gift or an offer has what was left of
// it once the clock is right again; the source has the rule. Short waits may be over then. A moment that still lies
// further ahead than it can counts as noted now, so nothing stays shut until a far day.
//
// This is done for each player who takes the record's place, and whenever the time jumps, so features simply compare
// what they have stored with base::Clock::ServerNow. `before` is the time by the clock until then. A new moment in the
// record gets a line in the source.
void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before);

}  // namespace Zelk
