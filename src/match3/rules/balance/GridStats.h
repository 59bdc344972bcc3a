#pragma once

#include "match3/rules/Grid.h"
#include "match3/rules/balance/ConsequenceState.h"

namespace Zelk {

// What stands on a board, and from that what moves on it can bring about. It does not follow later changes.
class GridStats {
public:
    explicit GridStats(const Grid& grid);
    // By kinds, then by the layers over them, then by cells, and last what any board allows.
    std::vector<ConsequenceType> GetConsequences() const;

private:
    base::OrderedSet<TileSpeciality> _specialities;
    TileState _layers = TileState::None;
    int _ivyCount = 0;
};

// A drop item that waits for its turn at these spawners.
struct StashedDropItem {
    std::vector<Coords> Spawners;
    int Moves = 0;
};

}  // namespace Zelk
