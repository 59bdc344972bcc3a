/*
 * Collects what tiles do when they die or are hit, and carries it out later.
 * RegisterTileShouldReactOnDie fills _deaths, HandleScheduledReactions works through it and _hits,
 * and HandleDelayedReactions counts down spawns that come some turns later.
 */
#include "match3/rules/turn/TileHitReactionHandler.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"

#include "match3/rules/turn/Turn.h"

namespace Zelk {

void TileHitReactionHandler::Clear() {
    _deaths.clear();
    _hits.clear();
    _delayedSpawns.clear();
    _hasHiveSpawned = false;
    _lastTurn = 0;
    _counters.reset();
    _bars.reset();
    NewBusyCells.Clear();
}

bool TileHitReactionHandler::RegisterTileShouldReactOnDie(Turn& turn, const TileReactRecord& record) {
    const bool isCollected = NotifyCollectorsOnTileDie(turn, record);
    _deaths.push_back(record);
    return isCollected;
}

// From the newest to the oldest. What a reaction sets off in its turn waits for the next step.
template <class Condition, class Handle>
static void TakeEach(std::vector<TileReactRecord>& records, Condition condition, Handle handle) {
    // Walking down from the end keeps the index valid while records are erased and leaves out
    // those that a handler appends. The record is copied and erased before the call, because
    // appending may move the vector's storage.
    for (size_t i = records.size(); i-- > 0;) {
        if (!condition(records[i])) continue;
        const TileReactRecord record = records[i];
        records.erase(records.begin() + static_cast<std::ptrdiff_t>(i));
        handle(record);
    }
}

void TileHitReactionHandler::HandleScheduledReactions(Turn& turn, bool allowHitReactions) {
    const auto isTile = [](const TileReactRecord& record) { return record.Tile.Exists(); };
    TakeEach(_deaths, isTile, [&](const TileReactRecord& record) { HandleReaction(turn, record); });
    // TNT and tuk-tuks wait until the board is at rest.
    if (allowHitReactions)
        TakeEach(_deaths, std::not_fn(isTile),
                 [&](const TileReactRecord& record) { HandleCounterDieReaction(turn, record); });
    TakeEach(_hits, isTile, [&](const TileReactRecord& record) {
        if (RulesOf(record.Tile.Speciality).Is(TileTrait::CountsEachHit)) HandleCollectGoal(turn, record);
    });
    if (_hasHiveSpawned) MarkHivesOnGridOutOfBeesIfNeeded(turn);
    _hasHiveSpawned = false;
}

void TileHitReactionHandler::HandleDelayedReactions(Turn& turn) {
    constexpr int lastTry = -49;
    if (_lastTurn >= turn.currentTurn) return;
    _lastTurn = turn.currentTurn;
    // Runs once a turn. A spawn with delay 2 is first tried on the second turn, at 0, and again
    // each turn while it finds no place; when the try at -50 fails as well, it is dropped and
    // counted for the goal.
    for (size_t i = _delayedSpawns.size(); i-- > 0;) {
        const int delay = --_delayedSpawns[i].delay;
        if (delay > 0) continue;
        const DelayedSpawn spawn = _delayedSpawns[i];
        const bool isPlaced = TryDoSpawnTileAtPosition(turn, spawn);
        if (!isPlaced && delay >= lastTry) continue;
        _delayedSpawns.erase(_delayedSpawns.begin() + static_cast<std::ptrdiff_t>(i));
        // One that finds no place counts as if it had been there.
        if (!isPlaced)
            HandleCollectGoal(turn,
                              {.TileCoords = spawn.from, .Tile = CreateTileFromReaction(spawn.sourceTile.Id, spawn)});
    }
}

}  // namespace Zelk
