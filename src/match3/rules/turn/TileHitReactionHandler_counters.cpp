/*
 * Dying tiles and cell overlays are matched here against the TNT and tuk-tuks on the board, and
 * every match lowers a count by one and records an action. A count that reaches zero does not go
 * off on the spot: a record without a tile joins _deaths, and HandleCounterDieReaction then reads
 * the cell afresh to explode the TNT or drive the tuk-tuk. A tuk-tuk damages nothing directly; it
 * queues blows for the cells on its way. Counter and bar cells are looked up on first use and
 * kept, so every pass over them tests the present state of the cell again.
 */
#include "match3/rules/GridLines.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/TileRules.h"
#include "match3/rules/turn/TileHitReactionHandler.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>

// TNT and tuk-tuks count dying tiles until they go off. Bars free the cells that they leave.
namespace Zelk {

// Large objects count for no TNT.
TileAsset AssetOfTarget(TntTargetType target) {
    using T = TntTargetType;
    using enum TileAsset;
    static constexpr std::pair<TntTargetType, TileAsset> assets[] = {{T::DropItem, DropItem},
                                                                     {T::Litter, Litter},
                                                                     {T::Pinata, Pinata},
                                                                     {T::Sticker, Sticker},
                                                                     {T::ColorCrate, ColorCrate},
                                                                     {T::Watermelon, Watermelon},
                                                                     {T::MoneyBag, MoneyBag},
                                                                     {T::Egg, Egg},
                                                                     {T::Bird, Bird},
                                                                     {T::Sheep, Sheep},
                                                                     {T::Banana, Banana},
                                                                     {T::Monkey, Monkey},
                                                                     {T::Hen, Hen},
                                                                     {T::Chicken, Chicken},
                                                                     {T::Bee, Bee},
                                                                     {T::Mole, Mole},
                                                                     {T::Squid, Squid},
                                                                     {T::FlowerPot, FlowerPot}};
    // Targets that stand for more than one asset or for an overlay, such as BoosterAny, Ivy or
    // Grass, are not in the table and end as Undefined.
    for (const auto& [known, asset] : assets)
        if (known == target) return asset;
    return Undefined;
}

// Reads only TntTarget and TntKind. Whether the cell still has TNT with a count above zero is for
// the caller to test first.
bool IsTileMatchTargetType(const Cell& tnt, TileAsset asset, TileKinds kind) {
    const bool isLineBreaker = asset == TileAsset::RowBreaker || asset == TileAsset::ColumnBreaker;
    switch (tnt.TntTarget) {
    case TntTargetType::Simple:
        // Undefined and None both mean that any colour counts. The colour plays no part for the
        // other targets.
        return asset == TileAsset::Simple &&
               (tnt.TntKind == TileKinds::Undefined || tnt.TntKind == TileKinds::None || tnt.TntKind == kind);
    case TntTargetType::BoosterAny:
        return isLineBreaker || asset == TileAsset::Bomb || asset == TileAsset::ColorBomb ||
               asset == TileAsset::Propeller;
    case TntTargetType::BoosterLineBreaker:
        return isLineBreaker;
    case TntTargetType::BoosterBomb:
        return asset == TileAsset::Bomb;
    case TntTargetType::BoosterBolt:
        return asset == TileAsset::ColorBomb;
    default:
        // Without the first test, a tile with an Undefined asset would equal the Undefined that
        // AssetOfTarget gives for an Ivy or Grass target, and would count for that TNT.
        return asset != TileAsset::Undefined && asset == AssetOfTarget(tnt.TntTarget);
    }
}

// While _counters is filled, the grid passed in is not looked at again. A cell stays in the set
// after its counter has run out, so callers must check state and count themselves.
const CellSet& TileHitReactionHandler::GetCounters(const Grid& grid) {
    if (!_counters) {
        _counters.emplace();
        for (const Cell& cell : grid.Cells())
            if (cell.Is(CellState::Tnt) || cell.Tile.Speciality == TileSpeciality::TukTuk)
                _counters->Add(cell.Coords());
    }
    return *_counters;
}

// The count test keeps a tuk-tuk that has reached zero from taking more tiles before it drives.
static bool IsTukTukFor(const Cell& cell, TileKinds kind) {
    return cell.Tile.Speciality == TileSpeciality::TukTuk && cell.Tile.GetParam(TileParamEnum::TukTukCount) > 0 &&
           cell.Tile.GetParam(TileParamEnum::TukTukColor) == static_cast<int>(kind);
}

// The counter that is nearest to its end takes the tile; among equals the one highest up, then furthest left.
bool TileHitReactionHandler::NotifyCollectorsOnTileDie(Turn& turn, const TileReactRecord& record) {
    const Tile& tile = record.Tile;
    Cell* tnt = nullptr;
    Cell* tukTuk = nullptr;
    // The first candidate is taken without a comparison. With counts of 3 at Y 2 and 3 at Y 5, the
    // one at Y 5 wins; a count of 1 at Y 0 would beat both. On equal count and equal Y the one met
    // first stays, so that tie rests on the order of the set.
    const auto choose = [](Cell*& best, Cell& cell, int count, int bestCount) {
        if (!best || count < bestCount || (count == bestCount && cell.Coords().Y > best->Coords().Y)) best = &cell;
    };
    // The 0 for a null cell never decides anything, because choose tests for a missing best first.
    const auto countOf = [](const Cell* cell) { return cell ? cell->Tile.GetParam(TileParamEnum::TukTukCount) : 0; };
    for (const Coords coords : GetCounters(turn.grid)) {
        Cell& cell = *turn.grid.GetCell(coords);
        // Tuk-tuks and TNT are chosen apart from each other, so one tile can lower one of each,
        // but never two of the same sort.
        if (tile.Asset == TileAsset::Simple && IsTukTukFor(cell, tile.Kind))
            choose(tukTuk, cell, countOf(&cell), countOf(tukTuk));
        if (cell.Is(CellState::Tnt) && cell.TntCount > 0 && IsTileMatchTargetType(cell, tile.Asset, tile.Kind))
            choose(tnt, cell, cell.TntCount, tnt ? tnt->TntCount : 0);
    }
    if (tnt) ReduceTnt(turn, *tnt, record.TileCoords, {});
    if (tukTuk) ReduceTukTuk(turn, *tukTuk, record.TileCoords, record.Hit);
    return tnt || tukTuk;
}

// The count must be at least 1 on entry: only the step from 1 to 0 adds the record that sets the
// TNT off, while a step from 0 to -1 would add none. The callers test for this.
void TileHitReactionHandler::ReduceTnt(Turn& turn, Cell& cell, Coords source, const OptionalHit& hit) {
    if (--cell.TntCount == 0) _deaths.push_back({.TileCoords = cell.Coords()});
    turn.AddAction(ActionReduceTntCount{cell.Coords(), source, cell.SizeX, cell.SizeY, hit});
}

// Works like ReduceTnt, but the count lives in a parameter of the tile, so it has to be read,
// lowered and written back.
void TileHitReactionHandler::ReduceTukTuk(Turn& turn, Cell& cell, Coords source, const OptionalHit& hit) {
    const int left = cell.Tile.GetParam(TileParamEnum::TukTukCount) - 1;
    cell.Tile.SetParam(TileParamEnum::TukTukCount, left);
    if (left == 0) _deaths.push_back({.TileCoords = cell.Coords()});
    turn.AddAction(ActionReduceTukTukCount{cell.Coords(), source, hit});
}

// Unlike a dying tile, which goes to the nearest counter alone, a dying overlay lowers every TNT
// that waits for it. Tuk-tuks take no part.
void TileHitReactionHandler::NotifyCollectorsOnCellOverlayDie(Turn& turn, Coords coords, CellState cellState,
                                                              const OptionalHit& hit) {
    constexpr CellState grass = CellState::BackOne | CellState::BackDouble | CellState::Petal;
    for (const Coords counter : GetCounters(turn.grid)) {
        Cell& cell = *turn.grid.GetCell(counter);
        if (!cell.Is(CellState::Tnt) || cell.TntCount < 1) continue;
        // The state may hold several flags at once. BackOne together with Petal still lowers a
        // Grass TNT by one for this call, not by two.
        if ((cell.TntTarget == TntTargetType::Ivy && HasAny(cellState, CellState::Ivy)) ||
            (cell.TntTarget == TntTargetType::Grass && HasAny(cellState, grass)))
            ReduceTnt(turn, cell, coords, hit);
    }
}

int TileHitReactionHandler::GetTilesLeftToCollect(const Grid& grid, TileKinds kind) {
    int tukTuks = 0, tnts = 0;
    for (const Coords coords : GetCounters(grid)) {
        const Cell& cell = *grid.GetCell(coords);
        if (IsTukTukFor(cell, kind)) tukTuks += cell.Tile.GetParam(TileParamEnum::TukTukCount);
        if (cell.Is(CellState::Tnt) && cell.TntCount > 0 && IsTileMatchTargetType(cell, TileAsset::Simple, kind))
            tnts += cell.TntCount;
    }
    // One tile can serve a tuk-tuk and a TNT together, so the two sums overlap and the larger one
    // is enough. Tuk-tuks that want 4 and 2 beside a TNT that wants 5 give max(6, 5) = 6.
    return std::max(tukTuks, tnts);
}

// The two tests are independent, since the TNT belongs to the cell and the tuk-tuk to the tile on
// it.
void TileHitReactionHandler::HandleCounterDieReaction(Turn& turn, const TileReactRecord& record) {
    Cell& cell = *turn.grid.GetCell(record.TileCoords);
    if (cell.Is(CellState::Tnt) && cell.TntCount < 1) ExplodeTnt(turn, cell);
    if (cell.Tile.Speciality == TileSpeciality::TukTuk && cell.Tile.GetParam(TileParamEnum::TukTukCount) < 1)
        DriveTukTuk(turn, cell, record.Hit);
}

void TileHitReactionHandler::ExplodeTnt(Turn& turn, Cell& cell) {
    const ActionReduceTntCount action{cell.Coords(), cell.Coords(), cell.SizeX, cell.SizeY, {}};
    CellSet covered;
    action.AddAffectedCoords(covered);
    // Sand is looked for before the action is applied, while the grid still shows what the covered
    // cells held.
    for (const Coords coords : covered)
        if (turn.grid.HasStateAt(coords, TileState::SandMod)) turn.grid.IsSandDestroyed = true;
    // ReduceTnt lowers the count itself and only records its action; here the action is applied to
    // the grid as well. Its source is the TNT's own cell.
    action.Apply(turn.grid);
    turn.AddAction(action);
    turn.goals.TryReduceGoalIfNeeded(GoalType::Tnt);
    // IsBusy is a counter, so this adds to whatever else holds the cell. The entry in NewBusyCells
    // tells the driver about it.
    ++cell.IsBusy;
    NewBusyCells.AddOnce(cell.Coords());
}

// As many blows as all that a cell carries can take.
static int CountBlows(const Cell& cell) {
    // With AdjacentHp 1, armour values that add up to 2 and an IvyCount of 1, the result is 1 + 2
    // + 1 + 1 = 5. The third term is the extra blow that goes with any armour.
    int blows = 0;
    if (cell.HasTile()) {
        const Tile& tile = cell.Tile;
        blows = tile.GetParam(TileParamEnum::AdjacentHp);
        if (tile.HasAnyArmor()) {
            for (const TileParamEnum armor : Tile::ArmorParams) blows += tile.GetParam(armor);
            ++blows;
        }
        // Counts one more only where the parameter is present and still 0; a missing parameter
        // must not pass for a closed one.
        blows += tile.HasParam(TileParamEnum::BowlingOpened) && tile.GetParam(TileParamEnum::BowlingOpened) == 0;
        blows += tile.IsBoost();
        if (tile.Speciality == TileSpeciality::Monkey) blows += tile.GetParam(TileParamEnum::RestoresCount);
        if (tile.Speciality == TileSpeciality::Squid) blows += tile.GetParam(TileParamEnum::SquidsCount);
        // A tile for which nothing has been counted so far takes one blow, except a DropItem,
        // which takes none.
        if (blows == 0) blows = tile.Speciality != TileSpeciality::DropItem;
        // Sand takes the first blow. Whatever else it shelters may stay, but a tuk-tuk drives only once.
        blows += tile.Speciality == TileSpeciality::TukTuk && tile.IsAnyOf(TileState::SandMod);
    }
    // Overlays count even where there is no tile. A negative count is taken as zero, so it cannot
    // use up the blows meant for the tile.
    return blows + std::max<int>(cell.IvyCount, 0) + std::max<int>(cell.BackgroundCount, 0);
}

static CardinalDirections GetTukTukDirection(const Tile& tile) {
    // The angle runs counterclockwise from east: 0 is E, 90 is N, 180 is W and 270 is S. Any other
    // value also drives east.
    switch (tile.GetParam(TileParamEnum::TukTukOrientation)) {
    case 90:
        return CardinalDirections::N;
    case 180:
        return CardinalDirections::W;
    case 270:
        return CardinalDirections::S;
    default:
        return CardinalDirections::E;
    }
}

// Walks the cells in the tuk-tuk's direction and queues the blows for them; the grid itself is not
// changed here. Since no blow lands during the walk, CountBlows gives the same number each time
// the way meets the same large tile.
void TileHitReactionHandler::DriveTukTuk(Turn& turn, const Cell& cell, const OptionalHit& hit) {
    const CardinalDirections direction = GetTukTukDirection(cell.Tile);
    ActionMoveTukTuk action{.TuktukId = turn.level.TakeEffectId(),
                            .TuktukColor = cell.Tile.GetParam(TileParamEnum::TukTukColor),
                            .Coords = cell.Coords(),
                            .Direction = direction,
                            .Hit = hit};
    // The blows on one cell are sources of their own. Where the way crosses a tile twice, the queue keeps each once.
    const auto queueBlows = [&](const Cell& target, int blows, int delay) {
        // Source ids start again at TuktukId + 1 for every target, which is what makes blows from
        // a second crossing equal to the first. With TuktukId 10, three blows use 11 to 13 and
        // push nextEffectId to at least 14; a later cell with one blow asks for 12, and the
        // maximum keeps 14.
        turn.level.nextEffectId = std::max(turn.level.nextEffectId, action.TuktukId + blows + 1);
        for (int i = 1; i <= blows; ++i) {
            Hit blow = CellHit(target.Coords(), DamageSource::TukTuk, 1);
            blow.BoostInfo = TukTukInfo(action.TuktukId, direction);
            blow.HitSourceUid = action.TuktukId + i;
            turn.queue.AppendHit(delay, blow);
        }
        if (blows > 0) NewBusyCells.AddOnce(target.Coords());
    };

    // A position without a cell still goes into AllCoords, but gets no blows.
    for (const Coords coords : CardinalDirectionsHelper::GetCoordsInDirection(cell.Coords(), direction, turn.grid)) {
        action.AllCoords.Add(coords);
        const Cell* passed = turn.grid.GetCell(coords);
        if (!passed) continue;
        const Cell& mainCell = turn.grid.GetMainCellReference(*passed, false);
        queueBlows(mainCell, CountBlows(mainCell), 1);
        // CountBlows has seen only the overlays of the main cell, so a further cell of a large
        // tile gets blows for its own ivy and background, one step of delay later. Tiles with a
        // SpawnsAround death are left out.
        if (passed != &mainCell && RulesOf(mainCell.Tile.Speciality).Death != TileDeath::SpawnsAround)
            queueBlows(*passed, std::max<int>(passed->IvyCount, 0) + std::max<int>(passed->BackgroundCount, 0), 2);
    }
    turn.AddAction(action);
}

// Cells of both bar sorts share one set, filled on the first call, so each call has to sort out
// its own kind below.
void TileHitReactionHandler::FreeBar(Turn& turn, TileSpeciality speciality) {
    if (!_bars) {
        _bars.emplace();
        for (const Cell& cell : turn.grid.Cells())
            if (cell.IsAnyOf(CellState::IceBar | CellState::MetalBar) || cell.IceBarStatus || cell.MetalBarStatus)
                _bars->Add(cell.Coords());
    }
    for (const Coords coords : *_bars) {
        const Cell& cell = *turn.grid.GetCell(coords);
        const Tile& tile = turn.grid.GetMainCellReference(cell, false).Tile;
        // A cell stays taken as long as a bar of this sort lies on it, judged by the main cell
        // because a bar can span several.
        if (tile.Exists() && tile.Speciality == speciality) continue;
        const auto free = [&](const auto& action) {
            action.Apply(turn.grid);
            turn.AddAction(action);
        };
        // The state flag or the status alone is enough to need freeing. This test also keeps the
        // ice pass away from metal cells, which get past the check above.
        if (speciality == TileSpeciality::IceBar && (cell.Is(CellState::IceBar) || cell.IceBarStatus))
            free(ActionFreeUpIceBarCells{coords});
        if (speciality == TileSpeciality::MetalBar && (cell.Is(CellState::MetalBar) || cell.MetalBarStatus))
            free(ActionFreeUpMetalBarCells{coords});
    }
}

void TileHitReactionHandler::HandleIceBar(Turn& turn) { FreeBar(turn, TileSpeciality::IceBar); }

void TileHitReactionHandler::HandleMetalBar(Turn& turn) { FreeBar(turn, TileSpeciality::MetalBar); }

}  // namespace Zelk
