#pragma once

namespace Zelk {

class IConfig;
namespace PBGame {
struct PBPlayer;
}

// When a clock is wrong for a while, the moments in the save lie as far from now as they did: a jump back takes them
// along, and the way forward brings them home, so that a wait, a gift or an offer has what was left of it. What a jump
// forward has ended goes on if the clock comes back, in whatever steps. A moment that still lies further ahead than it
// can counts as noted now, so nothing stays shut until a far day.
//
// This is done for each player who takes the record's place, and whenever the time jumps, so features simply compare
// what they have stored with base::Clock::ServerNow. `before` is the time by the clock until then. A new moment in the
// record gets a line in the source. A jump of less than a day moves nothing.
void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before);

}  // namespace Zelk
