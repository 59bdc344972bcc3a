/*
 * Adds up a weight for every cell, where more means a board further from being done.
 * EvaluateGridWeight takes the cell's layers and the tile's kind, and asks the helpers for extra
 * layers, for specials next to each other and for the way out of drop items. Negative parts are
 * rewards. Blocked spawners and dead columns are so heavy that they outweigh a great many ordinary
 * tiles.
 */
#include "match3/rules/TileMapper.h"
#include "match3/rules/assist/MovePickers.h"

// What is still to do on a board, in one number. The figures mean something only beside each other.
namespace Zelk::OptimalMovePicker {

using enum TileSpeciality;
using P = TileParamEnum;

static constexpr float BlockedSpawner = 1800, DeadColumn = 1000, TeleportColumn = 5, EmptyCell = 2;
static constexpr int ManyBoosters = 6;
static constexpr float TooManyBoosters = 5;

// An ordinary tile costs 0.5 and a line breaker 0.2, so making a special already lowers the weight
// by 0.3 before its neighbours are looked at.
static float WeightOf(TileSpeciality speciality) {
    switch (speciality) {
    case DynamiteBox:
        return 8;
    case Bowling:
    case JellyFish:
        return 7;
    case Bush:
    case IceBar:
    case MetalBar:
    case Shelf:
    case SlotMachine:
        return 5;
    case Toad:
    case Safe:
    case Soda:
        return 4;
    case GiantPinata:
    case Sand:
        return 3;
    case FireWorks:
        return 2;
    case None:
    case Banana:
    case Chicken:
    case Bird:
        return 0.5f;
    case RowBreaker:
    case ColumnBreaker:
    case Bomb:
    case Propeller:
        return 0.2f;
    case ColorBomb:
    case BlinkingTile:
    case Tornado:
    case GoldenScarab:
    case Gondola:
    case TukTuk:
        return 0;
    case Bee:
        return -2;
    default:
        return 1;
    }
}

static float WeightOfLayers(const Tile& tile) {
    const auto count = [&](P param) { return static_cast<float>(tile.GetParam(param)); };
    const auto has = [&](TileState state) { return tile.IsAnyOf(state); };
    // Layers of different sorts add up: two of chain and one of ice make 5 * 3 = 15. The size
    // counts by area, so 2 by 3 costs 48, and nothing if either side is 0.
    float weight = 5 * (count(P::ChainLayerCount) + count(P::IceLayerCount) + count(P::TickingCount)) +
                   4 * count(P::VaseLayerCount) + 2 * (count(P::EggLayerCount) + count(P::FlowerPotLayerCount)) +
                   2 * count(P::SquidsCount) + 8 * count(P::SizeX) * count(P::SizeY);
    // The factors multiply: 3 hit points cost 3 as they are, 12 with HenMod and 6 with MonkeyMod.
    weight += count(P::AdjacentHp) * (has(TileState::HenMod) ? 4 : 1) * (has(TileState::MonkeyMod) ? 2 : 1);
    if (tile.Speciality == Hive && count(P::BeeHiveOutOfBeesFlag) == 0) weight += 1;
    if (tile.Speciality == MagicHat && count(P::MagicHatOutOfRabbitsFlag) == 0) weight += 1;
    if (has(TileState::AnimalMod)) weight += 1;
    // A tile of the kind Sand has got its 3 from WeightOf, so it is left out here.
    if (has(TileState::SandMod) && tile.Speciality != Sand) weight += 3;
    return weight;
}

// Specials side by side are worth something.
static float WeightOfNeighbors(const Grid& grid, const Cell& cell) {
    static constexpr float TwoBolts = -25, BombAndLine = -10, BoltAndBooster = -5, TwoBoosters = -3, StuckBolt = 6;
    bool hasBolt = false, hasBomb = false, hasLine = false, hasPropeller = false, canMove = false;
    for (const Coords step : {Coords(0, 1), Coords(1, 0), Coords(0, -1), Coords(-1, 0)}) {
        const Cell* beside = grid.GetCell(cell.Coords() + step);
        if (!beside || !beside->HasTile()) continue;
        const TileSpeciality speciality = beside->Tile.Speciality;
        hasBolt |= speciality == ColorBomb;
        hasBomb |= speciality == Bomb;
        hasLine |= speciality == RowBreaker || speciality == ColumnBreaker;
        hasPropeller |= speciality == Propeller;
        canMove |= beside->IsBaseCellSwappable() && !beside->Tile.HasAnyArmor() &&
                   beside->Tile.IsNoneOf(TileState::NotSwappable);
    }
    const bool isBomb = cell.Tile.Speciality == Bomb;
    if (cell.Tile.Speciality == ColorBomb) {
        // A colour bomb needs a neighbour to be swapped with. Armoured or shut in, it costs
        // weight, whatever specials lie beside it.
        if (cell.Tile.HasAnyArmor() || !canMove) return StuckBolt;
        return hasBolt ? TwoBolts : hasBomb || hasLine || hasPropeller ? BoltAndBooster : 0;
    }
    if (hasBolt) return BoltAndBooster;
    if (isBomb) return hasBomb || hasPropeller ? TwoBoosters : hasLine ? BombAndLine : 0;
    if (hasBomb) return cell.Tile.Speciality == Propeller ? TwoBoosters : BombAndLine;
    return hasLine || hasPropeller ? TwoBoosters : 0;
}

// Straight down: sliding is not counted on.
static float WeightOfWayOut(const Grid& grid, Coords at) {
    using enum CardinalDirections;
    // The step down comes before the look, so the item's own cell is not tested. From (2, 3) it
    // goes to (2, 2), (2, 1) and (2, 0), then leaves the board, which counts as a dead column.
    while (const Cell* cell = grid.GetCell(at = at - Coords(0, 1))) {
        if (cell->Is(CellState::Despawner)) return 0;
        // The path is not followed through a teleport; a small fixed cost stands for the
        // uncertainty.
        if (cell->IsAnyOf(CellState::TeleportStart | CellState::TeleportEnd)) return TeleportColumn;
        if (HasAny(cell->Walls | cell->InvisibleWalls, N | S) ||
            (cell->DestructibleWalls.GetCount(N) > 0 && cell->DestructibleWalls.GetCount(S) > 0))
            break;
    }
    return DeadColumn;
}

float EvaluateGridWeight(const Grid& grid) {
    float weight = 0;
    int boosters = 0;
    for (const Cell& cell : grid.Cells()) {
        const Tile& tile = cell.Tile;
        // Counted before the test for a tile, so layers under an empty cell still weigh.
        weight += static_cast<float>(cell.BackgroundCount + cell.IvyCount);
        if (!cell.HasTile()) {
            weight += EmptyCell;
            continue;
        }
        weight += WeightOf(tile.Speciality);
        // Both states add weight even on a tile without params, so they have to be asked for as
        // well.
        if (tile.HasParams() || tile.IsAnyOf(TileState::AnimalMod | TileState::SandMod)) weight += WeightOfLayers(tile);
        if (tile.IsBoost()) {
            ++boosters;
            weight += WeightOfNeighbors(grid, cell);
        }
        if (tile.Speciality == DropItem) weight += WeightOfWayOut(grid, cell.Coords());
        // An empty spawner does not get here and costs just EmptyCell.
        if (cell.Is(CellState::Spawner) &&
            (tile.IsAnyOf(TileState::ArmorMod | TileState::ZeroGravity) || !TileMapper::IsMatchable(tile)))
            weight += BlockedSpawner;
    }
    // The surcharge is added once: 6 boosters cost the same 5 as 20 do.
    return boosters < ManyBoosters ? weight : weight + TooManyBoosters;
}

}  // namespace Zelk::OptimalMovePicker
