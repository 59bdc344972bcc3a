#pragma once

#include "base/Clock.h"
#include "base/Random.h"
#include "config/tables/Events.h"

namespace Zelk::server {

// A rival's score, and since when it is that, in seconds after the start of the race.
struct RivalProgress {
    int score = 0;
    double since = 0;
};

// How one made-up rival runs a race: a function of the dice and the clock, so nothing ticks and nothing is stored.
class RivalRun {
public:
    // Of somebody who wins so many levels a day. The stage's two times to reach its goal bound it.
    RivalRun(const RaceGameEventConfig& race, const RaceStageConfig& stage, double pace, base::Random dice);

    RivalProgress After(double seconds) const;

private:
    void RunToGoal(int goal, int winsBeforeFall, double seconds, base::Random& dice);
    void Collect(int goal, double secondsPerGoal, int window, base::Random& dice);

    std::vector<RivalProgress> _steps;  // in the order of time
};

}  // namespace Zelk::server
