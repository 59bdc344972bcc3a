#pragma once

#include "match3/rules/turn/Queue.h"

namespace Zelk {

struct Turn;

// What special tiles do when they go off. Each adds its damage to a queue and records what the screen shows.
namespace SpecialTileSystem {

// Takes a special off its cell as it fires.
void ClearAndBusyCell(Turn& turn, Queue& queue, Cell& cell, const OptionalHit& hit, int busyTime,
                      bool applyCellStateHit);

// Lines, bombs and crosses
void PopRowBreaker(Turn& turn, Queue& queue, int immuneTiles, Cell& cell, const OptionalHit& hit);
void PopColumnBreaker(Turn& turn, Queue& queue, int immuneTiles, Cell& cell, const OptionalHit& hit);
void PopCross(Turn& turn, Queue& queue, int immuneTiles, Cell& targetCell, Cell& otherCell);
void PopSquareClearer(Turn& turn, Queue& queue, Cell& targetCell, Cell* otherCell, int radius, const OptionalHit& hit);
void PopTripleCross(Turn& turn, Queue& queue, int immuneTiles, Cell& targetCell, Cell& otherCell);

// Colour bombs, whirlpools, dynamite (SpecialTileSystem_colorBomb.cpp)
void RemoveAllColorTiles(Turn& turn, Queue& queue, int immuneTiles, Cell& colorBombCell, FixedList<TileKinds, 8> kinds);
void WhirlpoolAllTiles(Turn& turn, Queue& queue, Cell& firstCell, Cell& secondCell);
void DynamiteBlastAllTiles(Turn& turn, Queue& queue, Cell& firstCell);
void ChangeAllColorTilesIntoAndHit(Turn& turn, Queue& queue, int immuneTiles, Cell& colorBombCell,
                                   Cell& specialTileCell, TileSpeciality speciality);
void AlmostEmptyRemoveAllTiles(Turn& turn, Queue& queue);

// What flies to a target of its own choice (SpecialTileSystem_flights.cpp)
void PopSmallCross(Turn& turn, Queue& queue, int immuneTiles, Cell& cell, bool noRealDamage, const OptionalHit& hit);
void RemoveWithPropellerAttack(Turn& turn, Queue& queue, int immuneTiles, int sourceTileId, Coords sourceCoords,
                               const OptionalHit& hit, int propellerComboIndex);
void AttackWithPropellerCombo(Turn& turn, Queue& queue, Coords propeller, Coords partner, Cell* targetCell,
                              TileSpeciality speciality);
void RemoveWithFireWorks(Turn& turn, Queue& queue, Cell& cell);
void RemoveWithSkunkHit(Turn& turn, Queue& queue, const Tile& skunk, const Hit& hit, Cell& cell);

// Nothing falls until the hits that are due with the lock have landed.
void AddFreezeLock(Turn& turn, Queue& queue, int delay);

}  // namespace SpecialTileSystem

}  // namespace Zelk
