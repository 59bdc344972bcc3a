#include "server/races/RaceRivals.h"

#include <algorithm>
#include <cmath>

namespace Zelk::server {

static constexpr float chanceToFall = 0.6f, chanceToLose = 0.3f;
static constexpr double secondsPerLevel = 150, secondsPerDay = 24 * 60 * 60;
// A rival's time to the goal against the one that their pace would give.
static constexpr float quickest = 0.15f, slackest = 1.9f;
// Whoever has a streak at stake plays on.
static constexpr double eagernessInStreak = 0.55;

// How many wins it usually takes to win so many in a row.
static double WinsForStreak(int goal) {
    return eagernessInStreak * (1 - chanceToLose) * (std::pow(1 - chanceToLose, -goal) - 1) / chanceToLose;
}

RivalRun::RivalRun(const RaceGameEventConfig& race, const RaceStageConfig& stage, double pace, base::Random dice) {
    const int goal = std::max(1, stage.ScoreGoal);
    const float fastest = float(std::max(1, stage.MinBotTimeToReachGoalInSeconds));
    const float slowest = std::max(fastest, float(stage.MaxBotTimeToReachGoalInSeconds));
    const bool isStreak = race.RaceEventType == "Streak";
    if (stage.RoundTimeLimit > 0) {
        Collect(goal, dice.Range(fastest, slowest), stage.RoundTimeLimit, dice);
    } else {
        const double usual = secondsPerDay * (isStreak ? WinsForStreak(goal) : goal) / pace;
        const double seconds = std::clamp(usual * dice.Range(quickest, slackest), double(fastest), double(slowest));
        const bool falls = isStreak && goal > 1 && dice.Chance(chanceToFall);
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
