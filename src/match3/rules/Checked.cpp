/*
 * Guards the way from loaded numbers to a board: values that fail a test throw BadData, the rest
 * come back in the type the rules use. Single values can be tested as they are read, but
 * CompleteLoadedBoard needs the whole grid, because walls and teleports refer to other cells.
 */
#include "match3/rules/Checked.h"

#include "match3/rules/kinds/TileHit.h"

namespace Zelk {

TileKinds CheckedKind(int kind) {
    // Undefined passes by its own test, whatever its number; for other values COUNT itself is
    // already too high.
    if (kind != static_cast<int>(TileKinds::Undefined) && (kind < 0 || kind >= static_cast<int>(TileKinds::COUNT)))
        throw base::BadData("there is no colour " + std::to_string(kind));
    return static_cast<TileKinds>(kind);
}

Coords CheckedCoords(Coords coords) {
    if (!IsOnTable(coords)) throw base::BadData("Cell off the board: " + coords.ToString());
    return coords;
}

CellTeleport CheckedTeleport(Coords start, Coords end, int colorId) {
    const auto orNone = [](Coords coords) { return IsOnTable(coords) ? coords : Coords::OutOfGrid; };
    return {orNone(start), orNone(end), CheckedCount<int8_t>(colorId)};
}

static void CheckTile(const Tile& tile) {
    using P = TileParamEnum;
    const int sizeX = CheckedCount<int>(tile.GetParam(P::SizeX), MaxDimensionX);
    const int sizeY = CheckedCount<int>(tile.GetParam(P::SizeY), MaxDimensionY);
    CheckedKind(tile.GetParam(P::TukTukColor));
    CheckedKind(tile.GetParam(P::JellyFishColor));
    CheckedName<SlotMachineRewardType>(tile.GetParam(P::SlotMachineOutcome));
    CheckedName<TileAsset>(tile.GetParam(P::TileToSpawnFromReaction));
    CheckedCount<int>(tile.GetParam(P::TileCreateCountForReaction), MaxCells);
    // Both sizes are at most 11 by now, so the product cannot overflow.
    if (tile.HasParam(P::SquidsState) && sizeX * sizeY > ColorSlots::Squids)
        throw base::BadData("at most " + std::to_string(ColorSlots::Squids) + " squids sit together");
}

static void CompleteWalls(Grid& grid, Cell& cell) {
    for (const CardinalDirections side : CardinalDirectionsHelper::AllStraight) {
        const int hits = cell.DestructibleWalls.GetCount(side);
        // Where the grid returns false, this cell's count drops to 0 and the wall is gone.
        if (hits > 0 && !grid.SetDestructibleWallBetween(cell.Coords(), side, hits)) cell.SetDestructibleWall(side, 0);
    }
}

void CompleteLoadedBoard(Grid& grid) {
    for (Cell& cell : grid.Cells()) {
        CompleteWalls(grid, cell);
        // The flag decides which end is tested: a start cell needs its EndCoords, an end cell its
        // StartCoords.
        const bool isLost = (cell.Is(CellState::TeleportStart) && !grid.Contains(cell.Teleport.EndCoords)) ||
                            (cell.Is(CellState::TeleportEnd) && !grid.Contains(cell.Teleport.StartCoords));
        if (isLost) throw base::BadData("a teleport ends where there is no cell");
        if (cell.HasTile()) CheckTile(cell.Tile);
    }
}

}  // namespace Zelk
