#pragma once

#include <string>

namespace Zelk {

// A level of the main map was passed for the first time, and the profile has its trophy: the moment for the
// leaderboards to count it.
struct TrophyWonEvent {
    std::string levelUid;
};

}  // namespace Zelk
