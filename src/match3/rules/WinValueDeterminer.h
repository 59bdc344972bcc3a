#pragma once

#include "match3/rules/AssistState.h"

namespace Zelk {

// How near a level is to being won, as one number: the weighted mean of what has been achieved of each quantity.
class WinValueDeterminer {
public:
    // The level's own weights by goal name; without any, all quantities of the level weigh the same.
    void SetupLevel(const base::OrderedMap<std::string, float>* goalAssistWeights, const GoalState& goals,
                    const Grid& grid);
    float GetWinValue(AssistState progress, AssistState original) const;

private:
    base::OrderedMap<GoalType, float> _selectedWeights;
};

}  // namespace Zelk
