/*
 * Weighs the cells of the board and picks the one where a flying hit lands. Work runs in two
 * stages: Inspect gathers facts about a cell that hold for whatever table, and DetermineWeight
 * turns them into a number with the table of the damage source. SelectTarget reads facts through a
 * cache that Init empties and OnHitToCell refreshes, so Init has to come first in a turn.
 * SelectComboTarget bypasses that cache, inspects the live board and compares whole damage areas.
 * Ties are broken by visiting cells in random order and keeping the first of equals.
 */
#include "match3/rules/turn/MechanicTargeting.h"

#include "match3/rules/TileMapper.h"
#include "match3/rules/turn/Turn.h"

#include <limits>

namespace Zelk {

// The most negative float, unlike min(), which is the smallest positive one. Starting from it lets
// a cell of negative weight still become the best so far.
static constexpr float Lowest = std::numeric_limits<float>::lowest();

// Only what the level began with counts.
static GoalType OpenGoals(const GoalsSystem& goals) {
    GoalType open = GoalType::None;
    // Goals are bit flags gathered into one mask; a goal with nothing left to collect drops out of
    // it.
    for (const auto& [goal, count] : goals.OriginalGoals())
        if (goals.GetLeftGoalCount(goal) >= 1) open |= goal;
    return open;
}

// Emptying _inspected is what makes the old entries of _contents stale, so that array needs no
// clearing itself. Resetting _counters makes GetCounters scan the new copy.
void MechanicTargetingManager::Init(const Grid& grid, const GoalsSystem& goals) {
    _start = grid;
    _goalsAtStart = OpenGoals(goals);
    _hasDropItems = grid.HasDropItems();
    _counters.reset();
    _inspected = {};
}

// Takes the live grid and the goals open now. Marking the cell as inspected keeps GetKnownContents
// from overwriting this with the state at the start.
void MechanicTargetingManager::OnHitToCell(const Search& search, const Cell& cell) {
    _contents[IndexOf(cell.Coords())] = Inspect(search.grid, cell, OpenGoals(search.goals));
    _inspected.Add(cell.Coords());
}

// Kinds 1 to 31 get a bit of their own, so kind 3 gives 8. Anything else gives 0, which matches no
// mask and keeps the shift within its defined range.
static uint32_t BitOf(int kind) { return kind > 0 && kind < 32 ? 1u << kind : 0; }

// Scans the starting board at the first request and returns the same result until Init resets it.
const MechanicTargetingManager::Counters& MechanicTargetingManager::GetCounters() {
    if (_counters) return *_counters;
    _counters.emplace();
    for (const Cell& cell : _start.Cells()) {
        if (cell.Is(CellState::Tnt)) _counters->tnts.Add(cell.Coords());
        if (cell.Tile.Speciality == TileSpeciality::TukTuk)
            _counters->tukTukKinds |= BitOf(cell.Tile.GetParam(TileParamEnum::TukTukColor));
    }
    return *_counters;
}

// The coordinates must belong to a cell of the grid, as the pointer is used unchecked. The
// reference points into the cache, so a later hit to that cell changes what it shows.
const MechanicTargetingManager::Contents& MechanicTargetingManager::GetKnownContents(Coords coords) {
    Contents& contents = _contents[IndexOf(coords)];
    if (!_inspected.Contains(coords)) contents = Inspect(_start, *_start.GetCell(coords), _goalsAtStart);
    _inspected.Add(coords);
    return contents;
}

// Weights

// Upwards, through teleports and holes, to the next item that is to come down here.
static int CountStepsToDropItem(const Grid& grid, Coords at) {
    // Bounds the climb where teleports lead round in a circle. A jump counts as a step too, since
    // continue still advances the loop.
    static constexpr int FarthestStep = 100;
    Coords exit = Coords::OutOfGrid;
    for (int step = 0; step <= FarthestStep && at.Y < grid.Height; ++step) {
        const Cell* cell = grid.GetCell(at);
        if (cell && cell->Is(CellState::TeleportEnd)) {
            // Coming back to the exit used last means that the column feeds itself, so no item can
            // come from outside it.
            if (exit == at) return 0;
            exit = at;
            at = cell->Teleport.StartCoords;
            continue;
        }
        // An item in the starting cell itself gives 0, the same as none above; one that lies two
        // cells up gives 2.
        if (cell && cell->Tile.Speciality == TileSpeciality::DropItem) return step;
        ++at.Y;
    }
    return 0;
}

MechanicTargetingManager::Contents MechanicTargetingManager::Inspect(const Grid& grid, const Cell& cell,
                                                                     GoalType openGoals) const {
    Contents contents{.layers = CellLayerAnalyzer::GetGeneralizedLayers(grid, cell)};
    // Takes the open goals one bit at a time: left & -left isolates the lowest, and left & (left -
    // 1) removes it. A mask of 6 thus yields 2, then 4.
    for (auto left = static_cast<uint64_t>(openGoals); left; left &= left - 1)
        if (const auto goal = static_cast<GoalType>(left & -left);
            GoalState::IsCellContainsGridBasedGoalRelatedItem(&cell, goal))
            contents.servedGoals |= goal;
    if (_hasDropItems) contents.stepsToDropItem = CountStepsToDropItem(grid, cell.Coords());
    // Without a tile, the layers and goals of the cell still count, while asset, kind and colour
    // goal keep their empty defaults.
    if (!cell.HasTile()) return contents;
    contents.asset = cell.Tile.Asset;
    contents.kind = cell.Tile.Kind;
    contents.colorGoal = ToGoalType(cell.Tile.Kind) & openGoals;
    return contents;
}

// Layers and served goals set counts as well as adding weight. Colour, drop items, TNT and
// tuk-tuks merely add to the sum, and SelectTarget ignores that sum unless counts is set.
MechanicTargetingManager::Weight MechanicTargetingManager::DetermineWeight(const Contents& contents,
                                                                           const TargetingWeights& table,
                                                                           const GoalsSystem& goals) {
    Weight weight;
    for (const GeneralizedLayer layer : contents.layers)
        if (const auto& known = table.WeightTable[static_cast<size_t>(layer)]) {
            weight.all += *known;
            weight.counts = true;
        }
    for (const auto& [goal, count] : goals.OriginalGoals()) {
        if (HasAny(contents.servedGoals, goal)) {
            weight.all += table.WeightOf(goal);
            weight.counts = true;
        }
        if (goal == contents.colorGoal) weight.all += table.AnyColorGoalWeight;
    }
    // The bonus shrinks with distance: with 10 under the item and a diminishing step of 2, a cell
    // three steps below gets 10 - 6 = 4. Far enough down it turns negative.
    if (const int steps = contents.stepsToDropItem; steps > 0)
        weight.all += table.WeightUnderDropItem - table.DropItemWeightDiminishStep * static_cast<float>(steps);
    // Several TNTs that wait for the same tile add the weight once, hence the break.
    const Counters& counters = GetCounters();
    for (const Coords tnt : counters.tnts)
        if (IsTileMatchTargetType(*_start.GetCell(tnt), contents.asset, contents.kind)) {
            weight.all += table.TntGoalWeight;
            break;
        }
    if (contents.asset == TileAsset::Simple && (BitOf(static_cast<int>(contents.kind)) & counters.tukTukKinds))
        weight.all += table.TukTukGoalWeight;
    return weight;
}

// One target

static Cell* AnyCell(const MechanicTargetingManager::Search& search) {
    // A plain draw over the whole board that heeds neither CanBeTarget nor a caller's exclusions.
    // A negative place gives null.
    const int place = search.random.PlaceIn(search.grid.CellCount());
    return place < 0 ? nullptr : &search.grid.CellAt(place);
}

// What no flight is wasted on.
static bool CanBeTarget(const MechanicTargetingManager::Search& search, const Cell& cell, TileSpeciality skip) {
    const Cell& main = search.grid.GetMainCellReference(cell, false);
    const Tile& tile = cell.Tile;
    // A large tile is aimed at through its main cell; its other cells are refused as long as that
    // main cell is not busy.
    if ((&main != &cell && main.IsBusy == 0) || cell.HasMultiSizeCellReferenceWithCellOverlay()) return false;
    if (!cell.HasTile()) return true;
    // An invincible tile is worth a flight if there is armour on it or background under it to hit.
    if (tile.Is(TileState::Invincible) && !tile.HasAnyArmor() && cell.BackgroundCount < 1) return false;
    // These counts are read live, so a goal met earlier in the turn already rules the tile out
    // here, although the cached weights may still include it.
    if (tile.IsAnyOf(TileState::HiveMod) && search.goals.GetLeftGoalCount(GoalType::Bee) <= 0) return false;
    if (tile.IsAnyOf(TileState::MagicHatMod) && search.goals.GetLeftGoalCount(GoalType::MagicHat) <= 0) return false;
    if (tile.IsAnyOf(TileState::GondolaMod) && tile.GetParam(TileParamEnum::GondolaReached) > 0) return false;
    return skip == TileSpeciality::None || tile.Speciality != skip;
}

Cell* MechanicTargetingManager::SelectTarget(const Search& search, DamageSource source, Coords from,
                                             TileSpeciality skip) {
    const TargetingWeights* table = search.settings.MechanicTargeting.Find(source);
    if (!table) return AnyCell(search);
    Cell* best = nullptr;
    float bestWeight = Lowest;
    for (Cell* cell : search.grid.GetCellsInRandomOrder(search.random)) {
        const Coords coords = cell->Coords();
        if (coords == from || !CanBeTarget(search, *cell, skip)) continue;
        const auto [all, counts] = DetermineWeight(GetKnownContents(coords), *table, search.goals);
        // A cell with nothing but bonuses weighs 0, so one whose colour goal adds 5 ranks level
        // with a bare cell. A counted cell at -2 ranks below both.
        const float weight = counts ? all : 0;
        if (weight <= bestWeight) continue;
        best = cell;
        bestWeight = weight;
    }
    return best ? best : AnyCell(search);
}

// An area

namespace {

// A rectangle with both ends included. It may reach past the board, and ForEachCell passes over
// places without a cell.
struct DamageArea {
    int fromX = 0, toX = 0, fromY = 0, toY = 0;

    DamageArea(TileSpeciality speciality, Coords seed, const Grid& grid) {
        static constexpr int BombReach = 2;
        // A bomb at (4, 4) covers 2 to 6 both ways, 25 cells. At (0, 0) it spans -2 to 2, so the
        // middle is still the seed.
        if (speciality == TileSpeciality::RowBreaker)
            *this = {0, grid.Width - 1, seed.Y, seed.Y};
        else if (speciality == TileSpeciality::ColumnBreaker)
            *this = {seed.X, seed.X, 0, grid.Height - 1};
        else if (speciality == TileSpeciality::Bomb)
            *this = {seed.X - BombReach, seed.X + BombReach, seed.Y - BombReach, seed.Y + BombReach};
    }
    // Anywhere in a line but at its last cell; in the middle of a square.
    Coords GetTargetCoords(TileSpeciality speciality, RandomSystem& random) const {
        if (speciality == TileSpeciality::RowBreaker) return {random.Next(toX), fromY};
        if (speciality == TileSpeciality::ColumnBreaker) return {fromX, random.Next(toY)};
        return speciality == TileSpeciality::Bomb ? Coords((fromX + toX) / 2, (fromY + toY) / 2) : Coords::OutOfGrid;
    }
    template <class Function>
    void ForEachCell(Grid& grid, Function function) const {
        for (int x = fromX; x <= toX; ++x)
            for (int y = fromY; y <= toY; ++y)
                if (Cell* cell = grid.GetCell({x, y})) function(*cell);
    }

private:
    DamageArea(int fromX, int toX, int fromY, int toY) : fromX(fromX), toX(toX), fromY(fromY), toY(toY) {}
};

}  // namespace

Cell* MechanicTargetingManager::SelectComboTarget(const Search& search, DamageSource source,
                                                  TileSpeciality boosterSpeciality, const CoordsList& exclude) {
    const TargetingWeights* table = search.settings.MechanicTargeting.Find(source);
    if (!table || search.grid.CellCount() == 0) return AnyCell(search);
    Grid& grid = search.grid;
    // Left uninitialised, so read it just for cells of the grid, which the loop below fills.
    // Weighing them once turns the area sums into lookups.
    std::array<float, NoCell + 1> weights;
    const GoalType openGoals = OpenGoals(search.goals);
    for (const Cell& cell : grid.Cells())
        weights[IndexOf(cell.Coords())] = DetermineWeight(Inspect(grid, cell, openGoals), *table, search.goals).all;
    // A large tile counts once.
    const auto sumDamage = [&](const DamageArea& area) {
        // Cells are counted by their main cell: a 2x2 tile wholly inside adds its weight once, and
        // a part inside adds the full weight even if the main cell lies outside.
        CellSet counted;
        float sum = 0;
        area.ForEachCell(grid, [&](Cell& cell) {
            const Coords main = grid.GetMainCellReference(cell, false).Coords();
            if (!counted.Contains(main)) sum += weights[IndexOf(main)];
            counted.Add(main);
        });
        return sum;
    };
    const Cell* seed = nullptr;
    float best = Lowest;
    for (const Cell* cell : grid.GetCellsInRandomOrder(search.random)) {
        // An excluded or negative cell cannot be the seed, but its weight still enters the sums of
        // other seeds.
        if (exclude.Contains(cell->Coords()) || weights[IndexOf(cell->Coords())] < 0) continue;
        const float sum = sumDamage(DamageArea(boosterSpeciality, cell->Coords(), grid));
        if (sum <= best) continue;
        seed = cell;
        best = sum;
    }
    if (!seed) return AnyCell(search);

    const DamageArea area(boosterSpeciality, seed->Coords(), grid);
    Cell* target = grid.GetCell(area.GetTargetCoords(boosterSpeciality, search.random));
    // A bomb returns its seed here, since its middle is the seed. In a line the random place may
    // be a hole or weigh less than zero, and then the heaviest cell of the line is taken.
    if (target && weights[IndexOf(target->Coords())] >= 0) return target;
    target = nullptr;
    area.ForEachCell(grid, [&](Cell& cell) {
        if (!target || weights[IndexOf(cell.Coords())] > weights[IndexOf(target->Coords())]) target = &cell;
    });
    return target ? target : AnyCell(search);
}

}  // namespace Zelk
