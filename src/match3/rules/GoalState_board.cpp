/*
 * Ties goals to the board: decides which cells and tiles belong to a goal, counts them and sets
 * targets from the counts. The set-up order matters: SetupRemoteData drops entries at 0, while
 * InitializeTargetGoalCountsIfNotManuallySpecified adds entries at 0 and then fills them. The
 * counting is a chain from CountGoalItems through ItemsIn and the cell test down to the test on a
 * tile's speciality, state and kind.
 */
#include "match3/rules/GoalState.h"

#include "base/Log.h"
#include "match3/rules/TileRules.h"

#include <algorithm>

// Which parts of a board belong to which goal.
namespace Zelk {

using enum GoalType;

void GoalState::SetupRemoteData(const Grid& grid, std::span<const TileKinds> usedKinds,
                                const LevelRemoteGoalData& remoteGoalData) {
    for (const auto& [goal, target] : remoteGoalData.TileKindGoals) {
        // The colour test comes first because ToTileKind throws for other goals. An unused colour
        // is logged and gets no entry.
        if (IsTileKind(goal) && std::find(usedKinds.begin(), usedKinds.end(), ToTileKind(goal)) == usedKinds.end())
            base::LogError("Goal for level {} of type '{}' found in goals, but not found in used kinds.",
                           remoteGoalData.Uid, base::ToText(goal));
        else
            _counts.Set(goal, target < 1 ? CountGoalItems(grid, goal) : target);
    }
    // A goal whose items were counted and not found goes away here, with no message.
    RemoveNonPositiveValues();
}

void GoalState::InitializeTargetGoalCountsIfNotManuallySpecified(const Grid& grid, std::string_view levelUid,
                                                                 GoalType automaticGoals) {
    // 0 marks a target still to be counted. AddNewGoal leaves existing targets as they are, and
    // those above 0 are passed over below.
    for (const GoalType goal : GoalTypeExtensions::GridBasedTypes())
        if (IsAnyOf(goal, automaticGoals)) AddNewGoal(goal, 0);
    const GoalCounts before = _counts;
    for (const auto& [goal, target] : before) {
        if (target > 0) continue;
        const int count = CountGoalItems(grid, goal);
        // DropItems may start at 0 without a complaint; a goal that is not found keeps its entry,
        // at 0.
        if (count < 1 && goal != DropItems)
            base::LogError("Failed to initialize starting goals count on level '{}' for automatic goal: {}", levelUid,
                           base::ToText(goal));
        _counts.Set(goal, count);
    }
}

bool GoalState::IsShortOfSpawners(const Grid& grid, const AssistPair& goal) const {
    // IsSpawnable also accepts colours, so they are excluded separately.
    if (!IsSpawnable(goal.Key) || IsTileKind(goal.Key)) return false;
    int present = 0;
    // Counts cells, not the items in them: 4 cells against a target of 10 are short, even if each
    // holds 3 items.
    for (const Cell& cell : grid.Cells()) present += IsCellContainsGridBasedGoalRelatedItem(&cell, goal.Key);
    return present < goal.Value;
}

void GoalState::ResetTarget(const Grid& grid, std::string_view levelUid, GoalType goal) {
    const int target = CountGoalItems(grid, goal);
    // Must stand before Set, since the message shows the old target.
    base::LogError(
        "Level '{}' doesn't contain required spawners for goal {}.\nReset goal target count from '{}' to '{}' "
        "to make it not require spawner",
        levelUid, base::ToText(goal), GetGoalValue(goal), target);
    _counts.Set(goal, target);
}

// The state flags by which a tile counts for a goal: the marks of its kinds, or a layer.
static TileState ModStateOf(GoalType goal) {
    switch (goal) {
    case IceCubes:
        return TileState::IceCubeMod;
    case Animal:
        return TileState::AnimalMod;
    case Sand:
        return TileState::SandMod;
    case Vase:
        return TileState::VaseMod;
    case Chains:
        return TileState::ChainMod;
    case GameEventScore:
        return TileState::GameEventLabel;
    case StealingHatScore:
        return TileState::StealingHatLabel;
    default:
        return MarksOf(goal);
    }
}

bool GoalState::IsModStateRelatedToGoal(TileState state, GoalType goal) { return HasAny(state, ModStateOf(goal)); }

bool GoalState::IsTileGridBasedGoalRelatedItem(TileSpeciality speciality, TileState state, TileKinds kind,
                                               GoalType goal) {
    // Egg and Bird share their items: either goal accepts either speciality.
    if (goal == Egg || goal == Bird) return speciality == TileSpeciality::Egg || speciality == TileSpeciality::Bird;
    // A ColorCrate tile is left out even when its kind is the goal's colour.
    if (IsTileKind(goal)) return ToGoalType(kind) == goal && speciality != TileSpeciality::ColorCrate;
    // Without the test for None, that goal would match any speciality whose rules name no goal.
    return (goal != None && RulesOf(speciality).Goal == goal) || IsModStateRelatedToGoal(state, goal);
}

bool GoalState::IsTileGridBasedGoalRelatedItem(const Tile& tile, GoalType goal) {
    return tile.Exists() && IsTileGridBasedGoalRelatedItem(tile.Speciality, tile.State, tile.Kind, goal);
}

bool GoalState::IsCellContainsGridBasedGoalRelatedItem(const Cell* cell, GoalType goal) {
    if (!cell) return false;
    // The layers need both a count above 0 and their state. Backgrounds and Petal read the same
    // BackgroundCount, so only the state tells them apart.
    switch (goal) {
    case Backgrounds:
        return cell->BackgroundCount > 0 && cell->IsBackState();
    case Ivy:
        return cell->IvyCount > 0 && cell->Is(CellState::Ivy);
    case Petal:
        return cell->BackgroundCount > 0 && cell->IsPetal();
    case Tnt:
        return cell->TntCount > 0 && cell->Is(CellState::Tnt);
    case DestructibleWall:
        return cell->HasDestructibleWall() && cell->Is(CellState::DestructibleWall);
    default:
        return IsTileGridBasedGoalRelatedItem(cell->Tile, goal);
    }
}

bool GoalState::HasCellRelatedToGoal(const Grid& grid, GoalType goal) {
    for (const Cell& cell : grid.Cells())
        if (IsCellContainsGridBasedGoalRelatedItem(&cell, goal)) return true;
    return false;
}

GoalType GoalState::MandatoryGoals(const Grid& grid) {
    GoalType goals = grid.HasDropItems() ? DropItems : None;
    for (const GoalType goal : {Backgrounds, Petal, DestructibleWall, Pinata, Animal})
        if (HasCellRelatedToGoal(grid, goal)) goals |= goal;
    return goals;
}

// How many items of the goal this cell gives before it is empty.
static int ItemsIn(const Cell& cell, GoalType goal) {
    // Both cells beside a wall know it; that below or at the left counts for the other.
    if (goal == DestructibleWall)
        return (cell.DestructibleWalls.GetCount(CardinalDirections::N) > 0) +
               (cell.DestructibleWalls.GetCount(CardinalDirections::E) > 0);
    // A speciality with its own counter may report several items, both for its goal and for what
    // it holds; otherwise the cell gives 1 or 0.
    const TileRules& rules = RulesOf(cell.Tile.Speciality);
    if (rules.ItemsIn && HasAny(goal, rules.Goal | rules.Holds)) return rules.ItemsIn(cell.Tile);
    return GoalState::IsCellContainsGridBasedGoalRelatedItem(&cell, goal);
}

int GoalState::CountGoalItems(const Grid& grid, GoalType goal, int targetValue) {
    const TileState producer = goal == Bee        ? TileState::HiveMod
                               : goal == MagicHat ? TileState::MagicHatMod
                               : goal == Toad     ? TileState::ToadMod
                                                  : TileState::None;
    int count = 0;
    bool hasProducer = false;
    for (const Cell& cell : grid.Cells()) {
        count += ItemsIn(cell, goal);
        hasProducer |= cell.Tile.IsAnyOf(producer);
    }
    // With a hive on the board, a count of 3 for Bee and a targetValue of 20, the answer is 20;
    // without the hive, or with the default targetValue of 0, it is 3.
    return hasProducer ? std::max(count, targetValue) : count;
}

void GoalState::GetAffectedGoalCoordsForCell(Grid& grid, const Cell* cell, GoalType goal, CellSet& affectedCoords) {
    if (!cell || goal == AssistRedefinedTypes || goal == AdjacentGoalTypes) return;
    // Goals in neither group, such as Pinata or the colours, add nothing.
    if (IsAnyOf(goal, AdjacentGoalTypes)) {
        const Grid::CellPointers covered = grid.ReferencedCells(*cell);
        for (const CardinalDirections direction : CardinalDirectionsHelper::AllStraight)
            for (const Cell* part : covered) {
                const Coords beside = CardinalDirectionsHelper::GoSingleCardinalDirection(part->Coords(), direction);
                if (!grid.IsOutsideGridBounds(beside.X, beside.Y)) affectedCoords.Add(beside);
            }
        // Only after all neighbours are in, since parts can be neighbours of each other. Four
        // parts in a 2 by 2 square, away from the edge, leave the 8 cells at its sides. Positions
        // that the caller's set already had go too if a part covers them.
        for (const Cell* part : covered) affectedCoords.Remove(part->Coords());
    } else if (IsAnyOf(goal, OnCellGoalType)) {
        affectedCoords.Add(cell->Coords());
    }
}

}  // namespace Zelk
