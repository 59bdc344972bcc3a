#pragma once

#include "match3/rules/FixedList.h"
#include "match3/rules/GoalType.h"

namespace Zelk {

// How much of a goal stands on the board, for the assist.
struct AssistPair {
    GoalType Key;
    int Value;
    friend bool operator==(const AssistPair&, const AssistPair&) = default;
};
using AssistPairs = FixedList<AssistPair, 8>;

}  // namespace Zelk
