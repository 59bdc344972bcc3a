/*
 * A level is searched for faults in two stages. First the spawners, cells, tiles, exits and goals
 * are inspected without playing, with the numbers compared to what the hit rules do with them.
 * Only a level that passes is then played on copies of its board: once to see whether it comes to
 * rest with a move, and once to see whether its goals can be reached. The findings gather as
 * sentences in one list. Spawners come first, because later checks ask what they drop.
 */
#include "base/Error.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/levels/LevelFile.h"
#include "match3/rules/levels/LevelIssuesDoctor.h"
#include "match3/rules/turn/GravitySystem.h"

#include <fmt/format.h>

#include <algorithm>
#include <limits>

// What makes a level one that nobody could play or win.
namespace Zelk {

namespace {

using P = TileParamEnum;
using S = TileSpeciality;

// An inspector serves for one call of Inspect, since its sets and its list are filled on the way
// and not reset. It keeps references to the level and the spawners, which must outlive it.
class Inspector {
public:
    Inspector(const LevelFile& level, std::span<const SpawnerSettings> spawners)
        : _level(level), _grid(level.Grid), _spawners(spawners) {
        const auto settings = std::make_shared<SimulationSettings>();
        // The trial games get their own copy of the spawners, while the inspection works on the
        // caller's.
        settings->Spawners.assign(spawners.begin(), spawners.end());
        _params = {.Settings = settings, .UsedKinds = level.UsedKinds};
    }

    // The goals are taken by value because the mandatory ones are added to them. They get the
    // target 0, which stands for as many as the board has; a goal that the caller has given keeps
    // its number.
    std::vector<LevelFault> Inspect(base::OrderedMap<GoalType, int> goals) {
        for (const GoalType goal : GoalTypeExtensions::GridBasedTypes())
            if (IsAnyOf(goal, GoalState::MandatoryGoals(_grid))) goals.try_emplace(goal, 0);
        if (_level.UsedKinds.Count() < 3) Tell("with fewer than three colours a board never comes to rest");
        // Fills _used, without which IsSpawning would answer no to everything.
        InspectSpawners();
        for (const Cell& cell : _grid.Cells()) {
            if (cell.Is(CellState::IsCracked)) TellAbout("crack", cell, "would be gone with the first move");
            if (cell.Is(CellState::Tnt)) InspectTnt(cell);
            // Cracks and TNT belong to the cell and are checked even without a tile; what follows
            // needs one.
            if (!cell.HasTile()) continue;
            InspectRoom(cell);
            InspectColors(cell);
            InspectNumbers(cell);
        }
        InspectExits();
        for (const auto& [goal, target] : goals) InspectGoal(goal, target);
        try {
            // The trials run only on a level without faults so far, and the second only if the
            // first found nothing.
            if (_faults.empty()) TryToStart();
            if (_faults.empty()) TryToReach(goals);
        } catch (const base::BadCall&) {
            Tell("the board never comes to rest");
        }
        // The list is a member, so it is moved out explicitly and is not to be read afterwards.
        return std::move(_faults);
    }

private:
    template <class... Args>
    void Tell(fmt::format_string<Args...> format, Args&&... args) {
        _faults.push_back({fmt::format(format, std::forward<Args>(args)...)});
    }
    template <class... Args>
    void TellOfGoal(GoalType goal, fmt::format_string<Args...> format, Args&&... args) {
        _faults.push_back({fmt::format(format, std::forward<Args>(args)...), goal});
    }
    void TellAbout(std::string_view what, const Cell& cell, std::string_view fault) {
        Tell("the {} at {},{} {}", what, cell.Coords().X, cell.Coords().Y, fault);
    }
    // The fault may view a temporary string, which lives until the call ends; Tell has formatted
    // it into a string of its own by then. Callers build the text even when the condition holds.
    void Require(bool holds, const Cell& cell, std::string_view fault) {
        if (!holds)
            TellAbout(cell.Tile.Asset == TileAsset::Simple ? "tile" : base::NameOf(cell.Tile.Asset), cell, fault);
    }

    bool Uses(TileKinds kind) const { return _level.UsedKinds.Contains(kind); }
    int Count(S speciality) const {
        return _grid.CountAllTiles([&](const Tile& tile) { return tile.Speciality == speciality; });
    }
    template <class Condition>
    bool IsAnyCell(Condition condition) const {
        for (const Cell& cell : _grid.Cells())
            if (condition(cell)) return true;
        return false;
    }
    bool HasAny(CellState state) const {
        return IsAnyCell([&](const Cell& cell) { return cell.IsAnyOf(state); });
    }
    // Asks only the spawners that some cell uses, so one that is defined but not placed does not
    // count.
    bool IsSpawning(GoalType goal) const {
        return std::ranges::any_of(_used, [&](auto* spawner) { return spawner->IsSpawningAnyTileRelatedToGoal(goal); });
    }

    // A spawner needs one thing that it may always drop.
    bool Starves(const SpawnerSettings& spawner) const {
        // A drop counts as reliable if it neither stops at a goal nor has a cap, and if its colour
        // is left open or used by the level. A spawner with an empty list is not called starving.
        const auto isAlwaysAllowed = [&](const TileSpawnSettings& tile) {
            return !tile.SpawnUntilGoalReached && !tile.IsCapped() &&
                   (tile.Asset != TileAsset::Simple || tile.Kind == TileKinds::Undefined || Uses(tile.Kind));
        };
        return !spawner.TilesSettings.empty() && std::ranges::none_of(spawner.TilesSettings, isAlwaysAllowed);
    }

    void InspectSpawners() {
        if (!HasAny(CellState::Spawner)) Tell("nothing falls from above: no cell has a spawner");
        for (const Cell& cell : _grid.Cells()) {
            if (!cell.Is(CellState::Spawner)) continue;
            const SpawnerSettings* spawner = SpawnerSettings::FindSpawnerByUid(_spawners, cell.SpawnerUid);
            // The number is compared once more, so that a spawner with another one is not accepted
            // in its place.
            if (!spawner || spawner->Uid != cell.SpawnerUid)
                TellAbout("spawner", cell, fmt::format("is number {}, and there is no such one", cell.SpawnerUid));
            else if (_used.AddOnce(spawner) && Starves(*spawner))
                TellAbout("spawner", cell, "runs dry: all that it drops has a limit, or a colour that is not used");
        }
    }

    void InspectExits() {
        // Without any exit one sentence is enough, so the search for each single item is skipped.
        if ((Count(S::DropItem) > 0 || IsSpawning(GoalType::DropItems)) && !HasAny(CellState::Despawner))
            return Tell("things to bring down have no way out");
        for (const Cell& cell : _grid.Cells())
            if (cell.Tile.Speciality == S::DropItem) Require(MayReachExit(cell), cell, "can never reach an exit");
    }

    // Only a plain wall between two plain cells is sure to stop everything for ever.
    bool IsWalled(Coords from, Coords to) const {
        // A missing cell is not plain, so a wall at the edge of a hole is never taken as certain.
        const auto isPlain = [&](Coords coords) {
            const Cell* cell = _grid.GetCell(coords);
            return cell && cell->IsNoneOf(CellState::DestructibleWall | CellState::InvisibleWall | CellState::Water |
                                          CellState::FlagEnd);
        };
        return isPlain(from) && isPlain(to) && _grid.HasWallBetween(from, to);
    }

    // With all the luck in the world: every obstacle goes and every swap matches. So a no is certain, a yes is not.
    bool MayReachExit(const Cell& start) const {
        // The list is both the queue and the memory of the search. It grows while the loop runs,
        // and AddOnce keeps out cells that are already there, so the search ends once no new cell
        // turns up.
        CoordsList reached{start.Coords()};
        const auto reach = [&](Coords coords) {
            if (_grid.Contains(coords)) reached.AddOnce(coords);
        };
        for (int next = 0; next < reached.Count(); ++next) {
            const Coords from = reached[next], below = from - Coords(0, 1);
            const Cell& cell = *_grid.GetCell(from);
            if (cell.Is(CellState::Despawner)) return true;
            if (cell.Is(CellState::TeleportStart)) reach(cell.Teleport.EndCoords);
            // Swaps can carry an item to each side, even upwards, as long as no lasting wall is
            // between.
            for (const CardinalDirections side : CardinalDirectionsHelper::AllStraight)
                if (const Coords to = from + CardinalDirectionsHelper::ToXY(side); !IsWalled(from, to)) reach(to);
            // A slide goes round a corner in one of two ways. From 3,5 to 4,4 it passes 3,4 or
            // 4,5, and it is ruled out only if both ways have a wall.
            for (const int step : {-1, 1}) {
                const Coords beside = from + Coords(step, 0), to = below + Coords(step, 0);
                if (!(IsWalled(from, below) || IsWalled(below, to)) ||
                    !(IsWalled(from, beside) || IsWalled(beside, to)))
                    reach(to);
            }
            // Falling skips holes: from 2,6 with nothing at 2,5 and 2,4 the item lands at 2,3. If
            // the cell right below exists, the sides above have dealt with it, walls included. A
            // column that ends in a hole gives Y = -1, which reach ignores.
            Coords landing = below;
            while (landing.Y >= 0 && !_grid.Contains(landing)) --landing.Y;
            if (landing != below) reach(landing);
        }
        return false;
    }

    // The reach is an offset with a sign, so tiles may extend either way. A reach of -2,0 covers
    // three cells, from two to the left up to the cell itself.
    template <class Function>
    static void ForEachCovered(const Cell& cell, Coords reach, Function function) {
        for (int x = std::min(reach.X, 0); x <= std::max(reach.X, 0); ++x)
            for (int y = std::min(reach.Y, 0); y <= std::max(reach.Y, 0); ++y) function(cell.Coords() + Coords(x, y));
    }

    // The set of covered cells grows from tile to tile, so an overlap is told at the later of the
    // two.
    void InspectRoom(const Cell& cell) {
        bool isOnBoard = true, isAlone = true;
        ForEachCovered(cell, cell.Tile.Reach(), [&](Coords coords) {
            isOnBoard &= _grid.Contains(coords);
            isAlone &= !_covered.Contains(coords);
            _covered.Add(coords);
        });
        Require(isOnBoard, cell, "reaches beyond the board");
        Require(isAlone, cell, "shares a cell with another tile");
    }

    void InspectColors(const Cell& cell) {
        const Tile& tile = cell.Tile;
        bool areUsed = !IsColored(tile.Kind) || Uses(tile.Kind);
        // Ten slots are read whatever the parameter holds, the most that any of them has. A single
        // colour sits in slot 0, and empty slots read as 0 and are skipped.
        for (const P colors : {P::SodaColors, P::DynamiteBoxColors, P::SquidsState, P::TukTukColor, P::JellyFishColor})
            for (int slot = 0; slot < ColorSlots::Squids; ++slot)
                if (const int color = ColorSlots::Get(tile.GetParam(colors), slot); color != 0)
                    areUsed &= Uses(static_cast<TileKinds>(color));
        Require(areUsed, cell, "has a colour that the level does not use");
        if (tile.Speciality == S::ColorCrate) Require(tile.Kind != TileKinds::None, cell, "needs a colour");
    }

    // The colours 1 and 3 in the first two slots make 1 + 3 * 8 = 25. Two slots are filled, so
    // both the count and AdjacentHp must be 2. With four slots allowed, the bits from the twelfth
    // on must be 0.
    void InspectBox(const Cell& cell, P colors, P count, int slots) {
        const int state = cell.Tile.GetParam(colors), filled = ColorSlots::CountFilled(state);
        Require(filled > 0 && state >> 3 * slots == 0, cell,
                fmt::format("needs {} with 1 to {} colours", base::NameOf(colors), slots));
        Require(cell.Tile.GetParam(count) == filled && cell.Tile.GetParam(P::AdjacentHp) == filled, cell,
                fmt::format("needs as many {} and AdjacentHp as colours", base::NameOf(count)));
    }

    // What no rule fills in, and what would leave a tile on the board for ever.
    void InspectNumbers(const Cell& cell) {
        const Tile& tile = cell.Tile;
        const auto needs = [&](P param) { Require(tile.GetParam(param) >= 1, cell, "needs " + base::ToText(param)); };
        const int layers = tile.GetParam(P::AdjacentHp);
        // A missing or zero size counts as 1, so a tile without sizes has one cell.
        const int cells = std::max(tile.GetParam(P::SizeX), 1) * std::max(tile.GetParam(P::SizeY), 1);
        Require(tile.HasParam(P::SizeX) == tile.HasParam(P::SizeY), cell, "needs both SizeX and SizeY");
        if (tile.IsAnyOf(TileState::ChainMod)) needs(P::ChainLayerCount);
        if (tile.IsAnyOf(TileState::IceCubeMod)) needs(P::IceLayerCount);
        if (tile.IsAnyOf(TileState::TickingMod)) needs(P::TickingCount);
        switch (tile.Speciality) {
        case S::Soda:
            return InspectBox(cell, P::SodaColors, P::SodaBottlesCount, ColorSlots::SodaBottles);
        case S::DynamiteBox:
            return InspectBox(cell, P::DynamiteBoxColors, P::DynamiteSticksCount, ColorSlots::DynamiteSticks);
        case S::Squid: {
            const int filled = ColorSlots::CountFilled(tile.GetParam(P::SquidsState));
            // With layers the tile is treated as one squid, without them as one for each cell: 2
            // by 2 then needs four colours and a SquidsCount of 4.
            const int squids = layers > 0 ? 1 : cells;
            return Require(filled >= squids && tile.GetParam(P::SquidsCount) == squids, cell,
                           "needs a colour in SquidsState for each of its cells, and SquidsCount to match");
        }
        case S::IceBar:
        case S::MetalBar:
            // A hit on a bar sets its length to the layers it had before. A bar of three cells
            // with five layers would become five long.
            return Require(layers <= cells, cell, "would grow: it has more AdjacentHp than cells");
        case S::Shelf: {
            int mugs = 0;
            // A hit takes two layers and clears the mug of its cell, so three mugs can take off
            // six at most. More would leave layers with nothing to strike.
            ForEachCovered(cell, tile.Reach(),
                           [&](Coords c) { mugs += _grid.Contains(c) && _grid.GetCell(c)->ShelfMugCount > 0; });
            return Require(layers <= 2 * mugs, cell, "would stay when its mugs are gone: each takes two AdjacentHp");
        }
        case S::TukTuk:
            needs(P::TukTukColor);
            return needs(P::TukTukCount);
        case S::Monkey:
            return needs(P::RestoresCount);
        case S::GoldenScarab:
            return needs(P::GoldenScarabCount);
        case S::SlotMachine:
            // The machine spins only while its outcome is None, so one set beforehand would skip
            // the draw.
            return Require(tile.GetParam(P::SlotMachineOutcome) == static_cast<int>(SlotMachineRewardType::None), cell,
                           "never spins: it has an outcome already");
        case S::Gondola: {
            // The count must be tested first, both because a gondola needs three cells to move and
            // because the last cell of an empty way cannot be read.
            const CoordsList way = PathFactory::GetGondolaPath(_grid, cell.Coords());
            return Require(way.Count() >= 3 && _grid.GetCell(way[way.Count() - 1])->Is(CellState::FlagEnd), cell,
                           "needs water that leads to a flag, two cells away or more");
        }
        default:
            return;
        }
    }

    // The asset may lie on the board, be the stored prize of another tile, or come from a spawner
    // in use.
    bool IsEverThere(TileAsset asset) const {
        const auto brings = [&](const Tile& tile) {
            return tile.Asset == asset || tile.GetParam(P::TileToSpawnFromReaction) == static_cast<int>(asset);
        };
        const auto drops = [&](const SpawnerSettings* spawner) {
            return std::ranges::count(spawner->TilesSettings, asset, &TileSpawnSettings::Asset) > 0;
        };
        return _grid.IsAnyTile(brings) || std::ranges::any_of(_used, drops) ||
               (asset == TileAsset::DropItem && IsSpawning(GoalType::DropItems));
    }

    bool CanCount(const Cell& tnt) const {
        if (tnt.TntTarget == TntTargetType::Simple) return !IsColored(tnt.TntKind) || Uses(tnt.TntKind);
        // Relies on the order of the enum: Simple is dealt with above, and the targets up to
        // BoosterBolt are boosters, which play can always make.
        if (tnt.TntTarget <= TntTargetType::BoosterBolt) return true;
        if (tnt.TntTarget == TntTargetType::Ivy) return HasAny(CellState::Ivy);
        if (tnt.TntTarget == TntTargetType::Grass)
            return HasAny(CellState::BackOne | CellState::BackDouble) || Count(S::Bush) > 0;
        const TileAsset asset = AssetOfTarget(tnt.TntTarget);
        // A target without an asset of its own counts as one that never comes.
        return asset != TileAsset::Undefined && IsEverThere(asset);
    }

    void InspectTnt(const Cell& cell) {
        if (cell.TntCount < 1) TellAbout("TNT", cell, "has nothing to count");
        if (!CanCount(cell)) TellAbout("TNT", cell, "waits for something that never comes");
        bool fits = true;
        // TNT spreads to the right and upwards from its cell. It has a set of its own because it
        // may share cells with tiles, but not with other TNT.
        ForEachCovered(cell, {std::max(cell.SizeX - 1, 0), std::max(cell.SizeY - 1, 0)}, [&](Coords coords) {
            fits &= _grid.Contains(coords) && !_underTnt.Contains(coords);
            _underTnt.Add(coords);
        });
        if (!fits) TellAbout("TNT", cell, "reaches beyond the board or over another one");
    }

    void InspectGoal(GoalType goal, int target) {
        const std::string name = base::ToText(goal);
        if (IsTileKind(goal) && !Uses(ToTileKind(goal)))
            TellOfGoal(goal, "the goal {} is a colour that the level does not use", name);
        // Colours and score are not counted on the board, so the numbers below do not apply to
        // them.
        if (!IsGridBased(goal) || IsTileKind(goal) || goal == GoalType::Score) return;
        const int items = GoalState::CountGoalItems(_grid, goal, target);
        // A goal without a number needs at least one item. A goal of 12 with 8 on the board is a
        // fault unless a spawner in use brings more.
        if (target < 1 && items < 1)
            TellOfGoal(goal, "nothing on the board counts for the goal {}, and it has no number", name);
        else if (items < target && !IsSpawning(goal))
            TellOfGoal(goal, "the goal {} wants {}, and the board has {}", name, target, items);
    }

    // The board has to come to rest with a move on it, whatever colours are drawn.
    void TryToStart() {
        // The seeds are fixed from 1 to 8, so the findings do not change from run to run.
        static constexpr uint32_t Tries = 8;
        GoalState endless;
        // A score that stays out of reach keeps the trial from ending as a won game.
        endless.AddNewGoal(GoalType::Score, std::numeric_limits<int>::max());
        for (uint32_t seed = 1; seed <= Tries; ++seed) {
            LevelState level = LevelFor(endless, seed);
            Play(level, PlayerInputNone());
            if (!SearchMatchesSystem::SearchForAnyPossibleMove(level.grid, false))
                return Tell("the board may begin without a move, and no shuffle finds one");
        }
    }

    // Whoever strikes every row again and again, and moves in between, gets in the end whatever the board can give.
    // Only things to bring down may need better moves.
    void TryToReach(const base::OrderedMap<GoalType, int>& goals) {
        static constexpr int Patience = 10, Strikes = 3;  // so many for whatever heals by itself
        GoalState wanted;
        // A goal without a number is given what the board holds now, so that the trial has
        // something to count down.
        for (const auto& [goal, target] : goals)
            if (IsGridBased(goal) && goal != GoalType::DropItems)
                wanted.AddNewGoal(goal, target < 1 ? GoalState::CountGoalItems(_grid, goal) : target);
        LevelState level = LevelFor(wanted, 1);
        Play(level, PlayerInputNone());
        SearchMatchesSystem::Moves moves;
        int left = level.goals.NumberOfOverAllGoalsLeft(), idle = 0;
        do {  // at least once: it also shows whether the board still comes to rest
            // The loop walks the original board while the strikes change the copy, so the same
            // rows are struck each round.
            for (const Cell& cell : _grid.Cells()) {
                // Strikes only at the left end of an unbroken stretch; a row with a hole in it is
                // struck once for each part.
                if (cell.Coords().X > 0 && _grid.Contains(cell.Coords() - Coords(1, 0))) continue;
                for (int i = 0; i < Strikes; ++i)
                    Play(level, PlayerInputItemSingleCell(BoosterItem::Horizontal, cell.Coords()));
            }
            moves.clear();
            SearchMatchesSystem::SearchForAllPossibleMoves(level.grid, moves);
            if (!moves.empty()) Play(level, SearchMatchesSystem::ToPlayerInput(moves[0]));
            if (const int now = level.goals.NumberOfOverAllGoalsLeft(); now < left) {
                left = now;
                // The loop condition adds one at once, so progress brings the count back to 0 and
                // allows ten more rounds without any.
                idle = -1;
            }
        } while (left > 0 && ++idle < Patience);
        for (const auto& [goal, target] : wanted)
            if (const int never = level.goals.GetLeftGoalCount(goal); never > 0)
                TellOfGoal(goal, "the goal {} wants {}, and {} can never be had, whatever hits the board",
                           base::ToText(goal), target, never);
    }

    // The grid is copied, so each trial starts from the untouched board.
    LevelState LevelFor(const GoalState& goals, uint32_t seed) const {
        LevelState level{.grid = _grid, .random = RandomSystem(seed)};
        // Any booster can be made, though it may take a while.
        for (Cell& cell : level.grid.Cells())
            if (cell.TntTarget <= TntTargetType::BoosterBolt) cell.TntTarget = TntTargetType::Simple;
        level.goals.RefreshForLevel(goals);
        return level;
    }
    // The level carries the state from one play to the next; the record is shared by all of them
    // and not read here.
    void Play(LevelState& level, const PlayerInput& input) { _rules.CreateSimulation(level, input, _params, _record); }

    const LevelFile& _level;
    const Grid& _grid;
    std::span<const SpawnerSettings> _spawners;
    // Pointers into the caller's spawners, filled by InspectSpawners and read by IsSpawning and
    // IsEverThere.
    FixedList<const SpawnerSettings*, MaxCells> _used;
    CellSet _covered, _underTnt;
    SimulationInputParams _params;
    GravitySystem _rules;
    GameSimulation _record;
    std::vector<LevelFault> _faults;
};

}  // namespace

// An empty list means that nothing was found. Each call uses a new inspector, so no state is
// carried over.
std::vector<LevelFault> FindFaults(const LevelFile& level, const base::OrderedMap<GoalType, int>& goals,
                                   std::span<const SpawnerSettings> spawners) {
    return Inspector(level, spawners).Inspect(goals);
}

}  // namespace Zelk
