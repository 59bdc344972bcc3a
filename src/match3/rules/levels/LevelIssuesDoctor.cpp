/*
 * Inspects one stage of a level for things that would make it unplayable and returns them as texts
 * with a severity; an empty list means nothing was found. The checks cover tile states, teleports,
 * goals, ways out for drop items, and targets that need tiles. They keep no state between them and
 * only read the level, so they can run in any order or alone. The supply checks share one idea:
 * first gather the spawners that the grid really uses, then accept a demand if a spawner can feed
 * it or if enough tiles already lie on the board.
 */
#include "match3/rules/levels/LevelIssuesDoctor.h"

#include "match3/rules/GridQueries.h"
#include "match3/rules/TileMapper.h"
#include "match3/rules/kinds/TileHit.h"
#include "match3/rules/turn/TileHitReactionHandler.h"

#include <algorithm>
#include <bit>

namespace Zelk {

namespace {

using P = TileParamEnum;
using S = TileSpeciality;
using Spawners = FixedList<const SpawnerSettings*, MaxCells>;

// The format text is checked against the argument types at compile time, so it has to be a
// constant; a text chosen at run time will not build here.
template <class... Args>
void Tell(LevelIssues& issues, base::LogLevel severity, fmt::format_string<Args...> text, Args&&... args) {
    issues.push_back({severity, fmt::format(text, std::forward<Args>(args)...)});
}
template <class... Args>
void TellError(LevelIssues& issues, fmt::format_string<Args...> text, Args&&... args) {
    Tell(issues, base::LogLevel::Error, text, std::forward<Args>(args)...);
}

// Stages count from 0 in the data but from 1 in messages: stage 0 of level 120 reads "120.1".
std::string FullName(const ExaminedLevel& level) { return fmt::format("{}.{}", level.Uid, level.Stage + 1); }

// --- Teleports ---

struct TeleportGroup {
    int color;
    Coords start = Coords::Zero, end = Coords::Zero;
};

// Builds one entry per colour, in the order in which the grid first shows them. The two ends of a
// teleport sit in different cells, and each cell supplies one half of the entry, so cells are
// matched by ColorId.
std::vector<TeleportGroup> TeleportsOf(const Grid& grid) {
    std::vector<TeleportGroup> groups;
    for (const Cell& cell : grid.Cells()) {
        if (!cell.IsAnyOf(CellState::TeleportStart | CellState::TeleportEnd)) continue;
        const CellTeleport& teleport = cell.Teleport;
        auto group = std::ranges::find(groups, int(teleport.ColorId), &TeleportGroup::color);
        if (group == groups.end()) group = groups.insert(group, {teleport.ColorId});
        const Coords start = teleport.StartCoords;
        // A cell with a valid StartCoords fills in the start of its group; one with a negative
        // StartCoords fills in the end from its EndCoords.
        if (start.X >= 0 && start.Y >= 0)
            group->start = start;
        else
            group->end = teleport.EndCoords;
    }
    return groups;
}

// What comes out above its own entrance falls in again, unless new tiles from above push it aside.
bool HasSpawnerAbove(const Grid& grid, Coords place) {
    // Row 0 is the bottom, so the search goes up by raising Y. Gaps in the column are stepped over
    // and do not end it.
    for (int y = place.Y + 1; y < grid.Height; ++y)
        if (const Cell* cell = grid.GetCell({place.X, y}); cell && cell->Is(CellState::Spawner)) return true;
    return false;
}

// --- Things to bring down ---

bool AreAllEmptyUnder(const Grid& grid, Coords place) {
    // In row 0 the loop has nothing to visit and the answer is true, which lets the caller treat
    // the board's lower edge like the end of a shorter column.
    for (int y = place.Y - 1; y >= 0; --y)
        if (grid.Contains({place.X, y})) return false;
    return true;
}

bool CanSlideInto(const Grid& grid, Coords place) {
    const Cell* cell = grid.GetCell(place);
    return cell && !cell->Is(CellState::NotAcceptingTiles) && !cell->HasMultiSizeCellReference();
}

// Down its column, through teleports and round the end of a column, as if nobody ever moved it aside.
void FollowDropItem(const ExaminedLevel& level, std::string_view file, Coords start, LevelIssues& issues) {
    const Grid& grid = level.File.Grid;
    const auto isStuck = [&](std::string_view obstacle, Coords place) {
        TellError(issues, "Level: {} -- {}.\nDropItem from position {} cannot reach a despawner due to a {} at {}!",
                  level.Uid, file, start.ToString(), obstacle, place.ToString());
    };
    const auto isLost = [&](Coords place) {
        TellError(issues,
                  "Level: {} -- {}.\nDropItem from position {} reached the end of its path at {} without any "
                  "despawners!",
                  level.Uid, file, start.ToString(), place.ToString());
    };
    // Holds the cells already visited. Steps through gaps only lead down or sideways into a cell,
    // and no cell is passed twice, so the walk must end.
    CellSet passed;
    Coords at = start;
    while (at.Y >= 0) {
        const Cell* cell = grid.GetCell(at);
        // A gap with cells further down is simply fallen through. With nothing beneath, the item
        // moves to a neighbour column in the same row, west first. Say column 2 has no cells below
        // row 2: at (2,1) the item goes on from (1,1) if that cell takes tiles, else from (3,1),
        // and if neither does the path ends.
        if (!cell && AreAllEmptyUnder(grid, at)) {
            const Coords west = at - Coords(1, 0), east = at + Coords(1, 0);
            if (!CanSlideInto(grid, west) && !CanSlideInto(grid, east)) break;
            at = CanSlideInto(grid, west) ? west : east;
        } else if (!cell) {
            --at.Y;
        } else {
            // The despawner comes first, since an item that has reached one is out, whatever walls
            // the cell has.
            if (cell->Is(CellState::Despawner)) return;
            if (cell->HasAnyWall(CardinalDirections::S)) return isStuck("Wall", at);
            if (cell->Tile.Speciality == S::Hive) return isStuck("Hive", at);
            if (passed.Contains(at)) return isLost(at);  // its teleports lead in a ring
            passed.Add(at);
            // The walk goes on from the exit cell itself, not from the one below it, so the exit
            // gets the same tests as other cells.
            at = cell->Is(CellState::TeleportStart) ? Coords(cell->Teleport.EndCoords) : at - Coords(0, 1);
        }
    }
    // By now the position is one step below the board. An item that falls through row 0 stops at Y
    // -1, and the message names Y 0.
    isLost(at + Coords(0, 1));
}

// --- Targets that wait for tiles ---

Spawners SpawnersOf(const ExaminedLevel& level) {
    // Starts from the cells, not from the settings, so a spawner that is configured but not placed
    // feeds nothing. Several cells with the same settings give one entry. The list holds pointers,
    // so the settings must outlive it.
    Spawners used;
    for (const Cell& cell : level.File.Grid.Cells()) {
        if (!cell.Is(CellState::Spawner)) continue;
        if (const auto* one = SpawnerSettings::FindSpawnerByUid(level.Spawners, cell.SpawnerUid)) used.AddOnce(one);
    }
    return used;
}

// A spawn entry of kind Undefined counts as a source of whatever kind is asked for. Amounts are
// not looked at: one matching entry is enough.
bool IsEverSpawned(const Spawners& spawners, TileKinds kind) {
    return std::ranges::any_of(spawners, [&](const SpawnerSettings* spawner) {
        return std::ranges::any_of(spawner->TilesSettings, [&](const TileSpawnSettings& tile) {
            return tile.Asset == TileAsset::Simple && (tile.Kind == kind || tile.Kind == TileKinds::Undefined);
        });
    });
}

int CountOfColor(const Grid& grid, TileKinds kind) {
    return grid.CountAllTiles([&](const Tile& tile) { return tile.Kind == kind; });
}

// Boosters, and what comes out of other tiles: the board says nothing about how many there will be.
bool IsMadeByMoves(TntTargetType target) {
    using enum TntTargetType;
    // Simple must be answered before the range test below, which relies on the enum's order: a
    // value added between BoosterAny and BoosterBolt is taken for a booster too.
    if (target == Simple) return false;
    return (target >= BoosterAny && target <= BoosterBolt) || target == Banana || target == Bird || target == Chicken ||
           target == Bee || target == MoneyBag || AssetOfTarget(target) == TileAsset::Undefined;
}

struct ColoredTarget {
    std::vector<TileKinds> colors;
    // Needed of each listed colour, not of all together.
    int count = 0;
};

ColoredTarget TargetOf(const Tile& tile) {
    const auto unpack = [&](P colors, int slots) {
        std::vector<TileKinds> kinds;
        // One parameter packs the colours of several slots. A slot that holds 0 has no colour and
        // turns into Undefined.
        for (int slot = 0; slot < slots; ++slot) {
            const int color = ColorSlots::Get(tile.GetParam(colors), slot);
            kinds.push_back(color == 0 ? TileKinds::Undefined : static_cast<TileKinds>(color));
        }
        return kinds;
    };
    const auto box = [&](P colors, P countParam) {
        // The same number serves twice: as the number of slots to unpack and as the amount needed
        // per colour. A box with 3 sticks yields 3 colours, each with a demand of 3.
        const int count = tile.GetParam(countParam);
        return ColoredTarget{unpack(colors, count), count};
    };
    switch (tile.Speciality) {
    case S::ColorCrate:
        return {{tile.Kind}, 1};
    case S::Squid: {
        const int count = tile.GetParam(P::SquidsCount);
        // A size of 0 counts as 1. A 2 by 2 squid tile has 4 cells: with a count of 3 it unpacks 3
        // slots, with a count of 9 only 4, while the demand stays 9.
        const int cells = std::max(tile.GetParam(P::SizeX), 1) * std::max(tile.GetParam(P::SizeY), 1);
        return {unpack(P::SquidsState, std::min(cells, count)), count};
    }
    case S::Soda:
        return box(P::SodaColors, P::SodaBottlesCount);
    case S::DynamiteBox:
        return box(P::DynamiteBoxColors, P::DynamiteSticksCount);
    case S::TukTuk:
        return {{static_cast<TileKinds>(tile.GetParam(P::TukTukColor))}, tile.GetParam(P::TukTukCount)};
    default:
        return {};
    }
}

}  // namespace

namespace LevelIssuesDoctor {

LevelIssues CheckInvalidTilesStates(const ExaminedLevel& level) {
    const Grid& grid = level.File.Grid;
    LevelIssues issues;
    for (const Cell& cell : grid.Cells()) {
        const Tile& tile = cell.Tile;
        if (!cell.HasTile()) continue;
        if (tile.Speciality == S::None && tile.Kind == TileKinds::None) {
            TellError(issues, "Level '{}' has wrong tile state at coord {} TileSpeciality={} TileKind={}", level.Uid,
                      cell.Coords().ToString(), base::NameOf(tile.Speciality), base::NameOf(tile.Kind));
        }
        if (tile.Is(TileState::SkunkMod) && tile.HasParam(P::RestoresCount)) {
            Tell(issues, base::LogLevel::Warning, "Level '{}' contains Skunk with {} HP parameter", level.Uid,
                 tile.GetParam(P::RestoresCount));
            break;
        }
    }
    // A separate pass over the whole grid, because the loop above may stop early. This is only
    // worth an Info, not an error.
    if (grid.IsAnyTile([](const Tile& tile) { return tile.IsAnyOf(TileState::ArmorMod) && tile.IsBoost(); }))
        Tell(issues, base::LogLevel::Info, "Chained booster found on level '{}'", level.Uid);
    return issues;
}

LevelIssues CheckTeleportsInLevel(const ExaminedLevel& level) {
    const Grid& grid = level.File.Grid;
    LevelIssues issues;
    for (const auto& [color, start, end] : TeleportsOf(grid)) {
        for (const auto& [name, place] : {std::pair("start", start), {"end", end}}) {
            // A coordinate of -1 means that this end is not set, so only positions that claim to
            // be on the board are looked up.
            if (place.X != -1 && place.Y != -1 && !grid.Contains(place)) {
                TellError(issues, "Level {} has TELEPORT with {} coord {} but cell does not exist", level.Uid, name,
                          place.ToString());
            }
        }
        // A loop needs the exit above the entrance, at most one column away, with a free route
        // between them. An entrance at (3,2) with its exit at (3,6) sends a tile round for ever;
        // with the two heights swapped the tile just falls on.
        if (start.Y >= end.Y || std::abs(start.X - end.X) > 1 || IsRouteBlocked(grid, end, start)) continue;
        const bool isDirect = start.X == end.X;
        if (!isDirect && HasSpawnerAbove(grid, start)) continue;
        TellError(issues, "Teleport {} loop detected on level '{}' Start={} End={}",
                  isDirect ? "direct" : "potential indirect (diagonal)", level.Uid, start.ToString(), end.ToString());
        break;
    }
    return issues;
}

LevelIssues CheckGoalsInLevel(const ExaminedLevel& level) {
    const std::string name = FullName(level);
    LevelIssues issues;
    const size_t regular = level.TileKindGoals.size();
    // Optional goals are bits of a mask, so their number is the number of set bits. Two regular
    // goals and a mask of binary 101 make 4, which still passes.
    const int optional = std::popcount(static_cast<uint64_t>(level.OptionalGoals));
    if (regular + size_t(optional) > 4) {
        TellError(issues, "Level '{}' has more than 4 goals! (Regular: {}; optional: {})", name, regular, optional);
    } else if (regular + size_t(optional) == 0) {
        TellError(issues, "Level '{}' does not have any goals in remote config!", name);
    }
    if (!level.Goals.AnyGoalsLeft()) TellError(issues, "Level '{}' does not have goals!", name);

    // Compares the configured goals with those left after preprocessing. A configured 0 stands for
    // whatever lies on the board, so its final value may differ; a configured 20 that became 18 is
    // reported.
    for (const auto& [goal, configured] : level.TileKindGoals) {
        const int value = level.Goals.GetGoalValue(goal);
        if (!level.Goals.DoesGoalExist(goal)) {
            TellError(issues,
                      "Level '{}: Remote data contains goal {},but it was removed on level preprocess due to grid "
                      "state\n(grid doesn't contain related tile and it will not spawn during gameplay).",
                      name, base::ToText(goal));
        } else if (configured >= 1 && configured != value) {
            TellError(issues,
                      "Level '{}: '{}' goal has remote config value {}\nbut it is changed to {} during level "
                      "preprocess.",
                      name, base::ToText(goal), configured, value);
        }
    }
    const Spawners spawners = SpawnersOf(level);
    for (const auto& [goal, value] : level.Goals) {
        // Tile colours, score and skunks are not matched against items on the grid, so they are
        // left out here.
        if (IsTileKind(goal) || goal == GoalType::Score || goal == GoalType::Skunk || value < 1) continue;
        const int onBoard = GoalState::CountGoalItems(level.File.Grid, goal, value);
        const bool isFed = IsSpawnable(goal) && std::ranges::any_of(spawners, [&](auto* spawner) {
                               return spawner->IsSpawningAnyTileRelatedToGoal(goal);
                           });
        // Without a spawner the numbers must match exactly: a goal of 10 with 12 counted on the
        // grid is reported just like one of 12 with 10. With a fitting spawner the difference does
        // not matter.
        if (value == onBoard || isFed) continue;
        TellError(issues, "Level '{}': Number of '{}' goals is not equal to items on grid. LevelConfig: {}. Grid: {}.",
                  name, base::ToText(goal), value, onBoard);
    }
    return issues;
}

// Items are followed one by one, as if alone on the board, and each adds at most one error. The
// file name is used only in the message.
LevelIssues CheckDropItemsHaveExit(const ExaminedLevel& level, std::string_view file) {
    LevelIssues issues;
    for (const Cell& cell : level.File.Grid.Cells())
        if (cell.Tile.Speciality == S::DropItem) FollowDropItem(level, file, cell.Coords(), issues);
    return issues;
}

LevelIssues CheckTntTargets(const ExaminedLevel& level) {
    const Grid& grid = level.File.Grid;
    const Spawners spawners = SpawnersOf(level);
    LevelIssues issues;
    for (const Cell& tnt : grid.Cells()) {
        if (!tnt.Is(CellState::Tnt) || IsMadeByMoves(tnt.TntTarget)) continue;
        // Generic because it judges both tiles on the grid and spawn entries, which share the
        // Asset and Kind members.
        const auto counts = [&](const auto& tile) { return IsTileMatchTargetType(tnt, tile.Asset, tile.Kind); };
        const bool isOfColor = tnt.TntTarget == TntTargetType::Simple && IsColored(tnt.TntKind);
        // A colour that the level does not use fails at once, even if the board holds enough tiles
        // of it.
        const bool isUsed = !isOfColor || level.File.UsedKinds.Contains(tnt.TntKind);
        const bool isSpawned = isOfColor ? IsEverSpawned(spawners, tnt.TntKind)
                                         : std::ranges::any_of(spawners, [&](const SpawnerSettings* spawner) {
                                               return std::ranges::any_of(spawner->TilesSettings, counts);
                                           });
        // Any fitting spawner satisfies the TNT, whatever its count. Without one, a count of 15
        // needs at least 15 matching tiles on the board at the start.
        if (isUsed && (isSpawned || grid.CountAllTiles(counts) >= tnt.TntCount)) continue;
        TellError(issues, "Level {}:\nThere are not enough board tiles or matching spawners for TNT at {}({}).",
                  FullName(level), tnt.Coords().ToString(), base::NameOf(tnt.TntKind));
    }
    return issues;
}

LevelIssues CheckForColoredTargets(const ExaminedLevel& level) {
    const Grid& grid = level.File.Grid;
    const Spawners spawners = SpawnersOf(level);
    LevelIssues issues;
    for (const Cell& cell : grid.Cells()) {
        // Tiles that are no coloured target give an empty colour list, so the inner loop skips
        // them.
        const auto [colors, count] = TargetOf(cell.Tile);
        for (const TileKinds color : colors) {
            const bool isFed = IsEverSpawned(spawners, color) || CountOfColor(grid, color) >= count;
            // Supply alone is not enough: the colour must also be among the level's used kinds.
            // Slots are judged separately, so a colour that fills two slots and fails is reported
            // twice.
            if (isFed && level.File.UsedKinds.Contains(color)) continue;
            TellError(issues, "Level {}:\nThere are not enough board tiles or matching spawners for {} at {}({}).",
                      FullName(level), base::NameOf(cell.Tile.Speciality), cell.Coords().ToString(),
                      base::NameOf(color));
        }
    }
    return issues;
}

}  // namespace LevelIssuesDoctor

}  // namespace Zelk
