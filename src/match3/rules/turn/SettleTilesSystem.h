#pragma once

#include "match3/rules/search/RoutingCellSystem.h"

#include <vector>

namespace Zelk {

struct Turn;

// Lets tiles fall, slide and teleport by one step.
class SettleTilesSystem {
public:
    struct Step {
        bool IsTileMoved = false;
        bool IsTileFrozen = false;   // a lock is held: nothing moves
        bool IsTileSettled = false;  // some tile came to rest and stays there
    };

    // Forgets the last turn, also locks that a broken one has left.
    void Clear();
    Step SettleOneTurn(Turn& turn, const FallRoutes& routes);

    void AddFreezeLock(int lockId);
    void RemoveFreezeLock(int lockId);

private:
    void Teleport(Turn& turn, Cell& cell);
    void Fall(Turn& turn, Cell& cell, const FallRoutes& routes);
    void Rest(Turn& turn, Cell& cell);
    bool HasSettledTiles(const Grid& grid) const;

    struct Teleportations {
        int tileId;
        int count;
    };

    std::vector<int> _freezeLocks;
    std::vector<Teleportations> _teleportations;  // in this turn
    bool _isTileMoved = false;                    // in this step
    CellSet _settledTiles;                        // in this step
};

}  // namespace Zelk
