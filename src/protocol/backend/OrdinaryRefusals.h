#pragma once

namespace Zelk {

// The reason codes of refusals that a game may get without a fault of anybody's.

// A question about a running of an event that has not begun, or is over without the sender: a clock may have been set
// back a moment ago.
inline constexpr int PeriodRefused = 40950;
// Others were faster, or the player on another device: the team, a rank or a message is no longer what the sender sees.
inline constexpr int Overtaken = 40951;

}  // namespace Zelk
