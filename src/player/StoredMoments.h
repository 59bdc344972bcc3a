#pragma once

namespace Zelk {

class IConfig;
namespace PBGame {
struct PBPlayer;
}

// The start of 2026. A machine with an empty battery shows an earlier date until it has asked the network.
constexpr double FirstRelease = 1767225600;

// A clock may have run ahead when the game noted a moment, or shown a date before there was a game, and be right again
// now. A moment that lies further ahead than it can, or before the first release, counts as noted now: nothing stays
// shut until that far day, nothing has run out since 2010, and nothing opens by a clock that goes back. This is done
// for each player who takes the record's place, and whenever the time goes back or leaves the years before the release,
// so features simply compare what they have stored with base::Clock::ServerNow. `before` is the time by the clock until
// then. A new moment in the record gets a line in the source.
void PutFarMomentsRight(PBGame::PBPlayer& player, const IConfig& config, double now, double before);

}  // namespace Zelk
