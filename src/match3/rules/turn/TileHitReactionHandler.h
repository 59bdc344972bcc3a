#pragma once

#include "match3/rules/turn/Queue.h"

#include <optional>
#include <vector>

namespace Zelk {

struct Turn;

// A tile that has died or was hit, with what its reaction needs. The tile is a copy: it may be gone by then.
struct TileReactRecord {
    OptionalHit Hit;
    SmallCoords TileCoords;
    SmallCoords CoordsOffset = Coords::Zero;  // of the cell that was hit, seen from the main cell
    std::optional<int> Skin;
    Zelk::Tile Tile;  // without one: a counter that ran out
};

// What the board does in reaction to the hits of a turn, at fixed points of every step: items fly to the goals, tiles
// bring other tiles, layers spread, counters count.
class TileHitReactionHandler {
public:
    // Forgets the last turn.
    void Clear();

    // True when a counter on the board takes the tile, which then needs no death of its own on the screen.
    bool RegisterTileShouldReactOnDie(Turn& turn, const TileReactRecord& record);
    void RegisterTileShouldReactOnHit(const TileReactRecord& record) { _hits.push_back(record); }
    bool IsReactionCacheEmpty() const { return _deaths.empty() && _hits.empty() && _delayedSpawns.empty(); }

    void HandleScheduledReactions(Turn& turn, bool allowHitReactions);
    void HandleDelayedReactions(Turn& turn);
    void HandleIceBar(Turn& turn);
    void HandleMetalBar(Turn& turn);

    void NotifyCollectorsOnCellOverlayDie(Turn& turn, Coords coords, CellState cellState, const OptionalHit& hit);
    int GetPendingGoalCollectionReactionsForGoal(GoalType goal) const;
    // How many hits on hives can still bring a bee that somebody wants.
    int CanHitBeehive(const Turn& turn, Coords coords) const;
    // How many tiles of a colour the counters on the board still want.
    int GetTilesLeftToCollect(const Grid& grid, TileKinds kind);
    void RemoveAllScarabs(Turn& turn);

    // Cells made busy since the driver last took them.
    CoordsList NewBusyCells;

private:
    // A tile on its way to a free place.
    struct DelayedSpawn {
        SmallCoords from;
        TileAsset asset;
        int8_t skin;
        int delay;
        Tile sourceTile;
    };

    // Goals (TileHitReactionHandler_goals.cpp)
    void HandleReaction(Turn& turn, const TileReactRecord& record);
    void HandleCollectGoal(Turn& turn, const TileReactRecord& record);
    void MarkHivesOnGridOutOfBeesIfNeeded(Turn& turn);
    void MarkMagicHatsOnGridOutOfRabbitsIfNeeded(Turn& turn);
    void MarkAll(Turn& turn, TileState mod, TileParamEnum flag);
    void KillAll(Turn& turn, TileState mod);

    // TNT and tuk-tuks (TileHitReactionHandler_counters.cpp)
    const CellSet& GetCounters(const Grid& grid);
    bool NotifyCollectorsOnTileDie(Turn& turn, const TileReactRecord& record);
    void ReduceTnt(Turn& turn, Cell& cell, Coords source, const OptionalHit& hit);
    void ReduceTukTuk(Turn& turn, Cell& cell, Coords source, const OptionalHit& hit);
    void HandleCounterDieReaction(Turn& turn, const TileReactRecord& record);
    void ExplodeTnt(Turn& turn, Cell& cell);
    void DriveTukTuk(Turn& turn, const Cell& cell, const OptionalHit& hit);
    void FreeBar(Turn& turn, TileSpeciality speciality);

    // New tiles and layers (TileHitReactionHandler_spawns.cpp)
    void HandleSpawnTileAtRandomPosition(Turn& turn, const TileReactRecord& record);
    bool TryDoSpawnTileAtPosition(Turn& turn, const DelayedSpawn& spawn);
    static Tile CreateTileFromReaction(int id, const DelayedSpawn& spawn);
    void HandleSpawnSquareTile(Turn& turn, const TileReactRecord& record);

    std::vector<TileReactRecord> _deaths;
    std::vector<TileReactRecord> _hits;
    std::vector<DelayedSpawn> _delayedSpawns;
    bool _hasHiveSpawned = false;      // in this step
    int _lastTurn = 0;                 // whose delayed spawns have been handled
    std::optional<CellSet> _counters;  // cells with TNT or a tuk-tuk; looked up once, they never move
    std::optional<CellSet> _bars;      // cells that an ice or metal bar keeps, likewise
};

// Whether the TNT of a cell counts tiles like this one.
bool IsTileMatchTargetType(const Cell& tnt, TileAsset asset, TileKinds kind);
// The one sort of blocker that such a TNT waits for, or Undefined.
TileAsset AssetOfTarget(TntTargetType target);

}  // namespace Zelk
