#pragma once

#include "match3/rules/Grid.h"
#include "match3/rules/balance/ConsequenceState.h"

namespace Zelk {

// What stands on a board, and from that what moves on it can bring about. It does not follow later changes.
class GridStats {
public:
    explicit GridStats(const Grid& grid);
    // By specialities, then by modifiers, then by cells, and last what any board allows. A type may come twice.
    std::vector<ConsequenceType> GetConsequences() const;

private:
    base::OrderedMap<TileSpeciality, int> _specCounts;
    TileState _mods = TileState::None;
    int _ivyCount = 0;
};

// A drop item that waits for its turn at these spawners.
struct StashedDropItem {
    std::vector<Coords> Spawners;
    int Moves = 0;
};

}  // namespace Zelk
