#pragma once

namespace Zelk {

// The reason code for a question about a running of an event that has not begun, or is over without the sender. It is
// no fault: a clock may have been set back a moment ago.
inline constexpr int PeriodRefused = 40950;

}  // namespace Zelk
