#include "server/races/RaceRivals.h"

#include <algorithm>
#include <cmath>

namespace Zelk::server {

static constexpr float chanceToFall = 0.6f;
static constexpr double secondsPerLevel = 150;

RivalRun::RivalRun(const RaceGameEventConfig& race, const RaceStageConfig& stage, int part, int parts,
                   base::Random dice) {
    const int goal = std::max(1, stage.ScoreGoal), fastest = std::max(1, stage.MinBotTimeToReachGoalInSeconds);
    const int span = std::max(0, stage.MaxBotTimeToReachGoalInSeconds - fastest);
    const double seconds = fastest + span * (part + double(dice.Range(0.0f, 1.0f))) / parts;
    if (stage.RoundTimeLimit > 0) {
        Collect(goal, seconds, stage.RoundTimeLimit, dice);
    } else {
        const bool falls = race.RaceEventType == "Streak" && goal > 1 && dice.Chance(chanceToFall);
        RunToGoal(goal, falls ? dice.Range(1, goal) : 0, seconds, dice);
    }
}

// The pauses between wins grow, so that the player sees the others move in the first sitting.
void RivalRun::RunToGoal(int goal, int winsBeforeFall, double seconds, base::Random& dice) {
    for (int score = 1; score <= winsBeforeFall; score++) _steps.push_back({score});
    for (int score = winsBeforeFall > 0 ? 0 : 1; score <= goal; score++) _steps.push_back({score});
    double way = 0;
    for (RivalProgress& step : _steps) step.since = way += dice.Range(0.5f, 1.5f);
    for (RivalProgress& step : _steps) step.since = seconds * std::pow(step.since / way, 2.4);
}

void RivalRun::Collect(int goal, double secondsPerGoal, int window, base::Random& dice) {
    RivalProgress step;
    while ((step.since += secondsPerLevel * dice.Range(0.5f, 1.5f)) < window) {
        step.score += std::max(1, int(goal * secondsPerLevel / secondsPerGoal * dice.Range(0.5f, 1.5f)));
        _steps.push_back(step);
    }
}

RivalProgress RivalRun::After(double seconds) const {
    const auto next = std::ranges::upper_bound(_steps, seconds, {}, &RivalProgress::since);
    return next == _steps.begin() ? RivalProgress() : next[-1];
}

}  // namespace Zelk::server
