#pragma once

#include "base/OrderedMap.h"
#include "match3/rules/GoalType.h"
#include "match3/rules/Match.h"

#include <span>

// What matches would do for the goals, by an estimate. No level weighs its goals for this so far, so Automatches goes
// by length alone.
namespace Zelk::AutomatchConsequences {

using GoalValueWeights = base::OrderedMap<GoalType, float>;

// All goals that they would serve.
GoalType AnalyzeConsequences(const Grid& grid, std::span<const Match> matches);
// Without weights, their length. Else the weight of the dearest goal that they serve, or their length if that is more
// and they make a special.
float Score(const Grid& grid, std::span<const Match> matches, const GoalValueWeights* weights);

}  // namespace Zelk::AutomatchConsequences
