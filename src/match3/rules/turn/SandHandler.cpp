/*
 * Spreads sand by one cell when a turn has destroyed none. GrowSand looks at the grid's flag and
 * then at the turn's recorded actions, lets FindCellToGrow pick a neighbour of a random piece of
 * sand, and changes the grid, the record and the goals together. The random draws come from the
 * turn, so their number and order also shape what is drawn after them.
 */
#include "match3/rules/turn/SandHandler.h"

#include "match3/rules/TileFactory.h"
#include "match3/rules/turn/Turn.h"

namespace Zelk::SandHandler {

static bool WasSandDestroyed(const Turn& turn) {
    if (turn.grid.IsSandDestroyed) return true;
    for (int place = 0; place < turn.record.Actions.Count(); ++place) {
        const auto* tile = turn.record.Actions.As<ActionRemoveTile>(place);
        const auto* state = turn.record.Actions.As<ActionRemoveState>(place);
        if ((tile && HasAny(tile->TileState, TileState::SandMod)) ||
            (state && HasAny(state->State, TileState::SandMod)))
            return true;
    }
    return false;
}

static bool IsCellExpandableBySand(const Grid& grid, const Cell& from, const Cell* cell) {
    constexpr TileState resistant = TileState::ChainMod | TileState::TickingMod | TileState::WatermelonMod |
                                    TileState::BirdMod | TileState::BananaMod | TileState::ZeroGravity |
                                    TileState::NotSwappable | TileState::NotTornadoble | TileState::HenMod |
                                    TileState::ChickenMod | TileState::HiveMod | TileState::BeeMod;
    // Pins the numeric value of the mask: adding a flag above, or giving one another bit, stops
    // the build until this number is adapted.
    static_assert(static_cast<uint64_t>(resistant) == 0xF00036845);
    if (!cell || cell->HasMultiSizeCellReference() || from.HasMultiSizeCellReferenceWithCellOverlay() ||
        cell->IsAnyOf(CellState::Water | CellState::FlagEnd) || grid.HasWallBetween(from.Coords(), cell->Coords()))
        return false;
    // An empty cell has to pass only the checks above; those below need a tile.
    if (!cell->HasTile()) return true;
    const Tile& tile = cell->Tile;
    return tile.IsNoneOf(TileState::SandMod | resistant) && cell->IsBaseCellSwappable() &&
           tile.Speciality != TileSpeciality::Litter && tile.Speciality != TileSpeciality::Pinata;
}

static Cell* FindCellToGrow(Turn& turn) {
    Grid::CellPointers sand;
    for (Cell& cell : turn.grid.CellsReversed())
        if (cell.HasTile() && cell.Tile.IsAnyOf(TileState::SandMod)) sand.Add(&cell);
    if (sand.IsEmpty()) return nullptr;

    // A first draw of 1 gives X 0, and only then a second draw picks Y: 0 makes -1 and 1 makes 1.
    // Other draws leave Y at 0, so the step is not diagonal.
    Coords step(turn.random.Next(0, 3) - 1, 0);
    if (step.X == 0) step.Y = turn.random.Next(0, 2) * 2 - 1;
    // Each piece of sand is tried at most once, as it leaves the list when drawn. The first
    // neighbour that can take sand ends the search.
    while (!sand.IsEmpty()) {
        const int place = turn.random.Next(sand.Count());
        const Cell& from = *sand[place];
        sand.RemoveAt(place);
        for (int i = 0; i < 4; ++i, step = step.Perp())
            if (Cell* cell = turn.grid.GetCell(from.Coords() + step); IsCellExpandableBySand(turn.grid, from, cell))
                return cell;
    }
    return nullptr;
}

bool GrowSand(Turn& turn) {
    const bool isDestroyed = WasSandDestroyed(turn);
    // Cleared after it has been read and before any return, so the flag holds back one call only.
    turn.grid.IsSandDestroyed = false;
    Cell* cell = isDestroyed ? nullptr : FindCellToGrow(turn);
    if (!cell) return false;

    turn.AddAction(ActionEndTurnCheckpoint{});
    if (cell->HasTile()) {
        cell->Tile.Add(TileState::SandMod);
        turn.AddAction(ActionAddModifier{cell->Coords(), Coords::OutOfGrid, cell->Tile.Id, TileState::SandMod});
    } else {
        // The count serves as the id of the new tile and moves on, so that the next tile gets
        // another one.
        cell->AddTile(TileFactory::CreateTileByAsset(turn.grid.TilesSpawnedCount++, TileAsset::Sand,
                                                     {Creator::SpecialTile, cell->Coords()}, TileKinds::None));
        turn.AddAction(ActionAddTile{cell->Coords(), cell->Tile});
    }
    turn.goals.TryIncreaseGoalIfNeeded(GoalType::Sand);
    return true;
}

}  // namespace Zelk::SandHandler
