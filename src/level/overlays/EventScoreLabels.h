#pragma once

#include "base/Async.h"
#include "match3/rules/actions/MatchActions.h"
#include "match3/view/GridController.h"

#include <map>

namespace Zelk {

// The "+ 3" that rises where tiles were collected for an event: one for a match, from its middle, and one for each
// event that collects a power-up. Beside the board.
class EventScoreLabels : public engine::Component {
public:
    DESCRIBED;
    void OnCollected(const ActionCollectGoal& action, Coords cell);

private:
    base::Async<> ShowMatch(ActionCollectGoal first);
    base::Async<> Show(std::string picture, engine::Vec2 place, int count);

    float _gatherSeconds = 0.05f;
    float _collectEventTileDelay = 0.3f;          // of a label that would cover the one before
    std::map<int, std::vector<Coords>> _matches;  // by colour
    engine::Vec2 _lastSpawnPos{-1, -1};
};

}  // namespace Zelk
