/*
 * Waits frame by frame; a network that goes and comes back cuts the growing pause short.
 */
#include "core/device/AskingAgain.h"

#include "base/Clock.h"
#include "core/device/Connectivity.h"

#include <algorithm>
#include <cmath>

namespace Zelk {

base::Async<> UntilWorthAskingAgain(int failures) {
    constexpr double shortestPause = 4, longestPause = 60;
    constexpr double untilSignedIn = 1;  // when the network is back, the account comes first
    // One to four failures give 4, 8, 16 and 32 seconds; from the fifth on it is 60.
    const double end = base::Clock::RealTime() + std::min(shortestPause * std::exp2(failures - 1), longestPause);
    bool wasAway = false;
    while (!Connectivity::Reachable || (!wasAway && base::Clock::RealTime() < end)) {
        co_await base::NextFrame();
        wasAway |= !Connectivity::Reachable;
    }
    if (wasAway) co_await base::RealSeconds(untilSignedIn);
}

}  // namespace Zelk
