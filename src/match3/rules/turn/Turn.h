#pragma once

#include "match3/rules/GameSimulation.h"
#include "match3/rules/assist/AssistSystem.h"
#include "match3/rules/turn/GoalsSystem.h"
#include "match3/rules/turn/M3SpawnSystem.h"
#include "match3/rules/turn/MechanicTargeting.h"
#include "match3/rules/turn/PopSystem.h"
#include "match3/rules/turn/SettleTilesSystem.h"
#include "match3/rules/turn/SimulationInputParams.h"
#include "match3/rules/turn/TileHitReactionHandler.h"

namespace Zelk {

// A level as it stands between two turns, all of it by value. A turn changes the copy that it is given; whoever keeps
// the copy has played the turn, whoever drops it has only tried.
struct LevelState {
    // Smaller numbers are free for hits that one source counts by itself.
    static constexpr int FirstEffectId = 1000;

    Grid grid;
    GoalsSystem goals;
    M3SpawnSystem spawn;
    RandomSystem random;
    AssistMemory assist;
    int remainingMoves = 0;
    int nextEffectId = FirstEffectId;

    // Hits, locks and flying objects of one level all take their ids here.
    int TakeEffectId() { return nextEffectId++; }
};

// Tiles that a hit must not touch: those that a batch of matches turns into specials, and the specials.
using TileIds = FixedList<int, 32>;

// What all systems of a running turn share. Every rule gets this one argument for the world around it.
struct Turn {
    LevelState& level;
    Grid& grid;
    GoalsSystem& goals;
    M3SpawnSystem& spawn;
    RandomSystem& random;
    const SimulationInputParams& params;
    GameSimulation& record;

    Queue& queue;
    HitPool& hits;  // for follow-up queues
    PopSystem& pop;
    TileHitReactionHandler& reactions;
    SettleTilesSystem& settle;
    MechanicTargetingManager& targeting;
    AssistSystem& assist;
    LastSettledTiles& lastSettled;
    std::vector<TileIds>& immuneTiles;  // by the number that hits carry

    bool isInitialLoop = false;       // a fresh board settles: no layer takes damage
    int currentTurn = 0;              // the step at which actions are recorded
    CellSet sameTileMatches[8] = {};  // cells matched in this step, by colour

    template <class Action>
    void AddAction(const Action& action) {
        record.AddLogicalAction(currentTurn, action);
    }
    template <class Action>
    void AddActionWithDelay(const Action& action, int delay) {
        record.AddLogicalAction(currentTurn + delay, action);
    }

    // For everything that chooses its own target.
    MechanicTargetingManager::Search TargetSearch() const { return {grid, goals, random, *params.Settings}; }

    // A tile of open colour has got one.
    void OnTileKindDefined(int tileId, TileKinds kind) { record.DefineTileKind(tileId, kind); }
    // A tile on its way, and at its end: marks it and keeps its recorded path.
    void HandleMovementAction(Tile& tile, Coords from, int teleportations);
    void FinalHandleMovementAction(Tile& tile, Coords coords);
    // A gondola has gone one cell; ahead is the cell after that.
    void HandleGondolaMovementAction(const Tile& gondola, Coords from, Coords to, Coords ahead, int orientation,
                                     bool goalCollected, const OptionalHit& hit);
    // What had been fired at an open target has one now.
    void DeferredTargetSelected(int effectId, Coords target);
};

}  // namespace Zelk
