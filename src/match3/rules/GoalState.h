#pragma once

#include "base/OrderedMap.h"
#include "match3/rules/Grid.h"

#include <span>

namespace Zelk {

// Counts by goal, in order of insertion; a plain value without heap, since every trial turn copies a few.
class GoalCounts {
public:
    static constexpr int MaxGoals = 55;

    // Writes an entry, at the end when it is new. Only single goals have counts.
    void Set(GoalType goal, int value);
    void Add(GoalType goal, int value) { Set(goal, Get(goal) + value); }
    void Remove(GoalType goal);
    int Get(GoalType goal) const;
    bool Has(GoalType goal) const { return Find(goal) >= 0; }
    void RemoveNonPositiveValues();
    void Clear() { _entries.Clear(); }

    int Count() const { return _entries.Count(); }
    const AssistPair* begin() const { return _entries.begin(); }
    const AssistPair* end() const { return _entries.end(); }
    friend bool operator==(const GoalCounts&, const GoalCounts&) = default;

private:
    int Find(GoalType goal) const;

    FixedList<AssistPair, MaxGoals> _entries;
};

// What the level table says about a level's goals.
struct LevelRemoteGoalData {
    std::string Uid;
    base::OrderedMap<GoalType, int> TileKindGoals;  // a target below 1: as many as stand on the board
};

// The goals of a level with what is left of each. An entry may stand at 0; an open goal has 1 or more.
class GoalState {
public:
    // Counts
    bool DoesGoalExist(GoalType goal) const { return _counts.Has(goal); }
    int GetGoalValue(GoalType goal) const { return _counts.Get(goal); }
    bool AnyGoalsLeft() const { return NonZeroTypesCount() > 0; }
    int NonZeroTypesCount() const;
    // The goal that is furthest from done, compared with the start; the earlier of equals.
    GoalType GetHighestValueGoal(const GoalState& originalGoals) const;
    int GetRevealStepsCount() const;
    const AssistPair* begin() const { return _counts.begin(); }
    const AssistPair* end() const { return _counts.end(); }
    std::string ToString() const;

    // An existing entry stays as it is.
    void AddNewGoal(GoalType goal, int value);
    // Below 1 removes the entry.
    void SetGoalValue(GoalType goal, int value);
    // What was taken. A negative number raises the goal; a goal that is not there stays away.
    int Reduce(GoalType goal, int reduceOn = 1);
    void RemoveNonPositiveValues() { _counts.RemoveNonPositiveValues(); }
    void RemoveGoalsExceptScore();
    void RemoveAllGoals() { _counts.Clear(); }
    // Rounds half to even; no goal gets lost above 0.01.
    void Multiply(float value);
    friend GoalState operator+(GoalState first, const GoalState& second);
    // What is left of the first, above 0.
    friend GoalState operator-(const GoalState& first, const GoalState& second);
    friend bool operator==(const GoalState&, const GoalState&) = default;

    // Level set-up, in this order.
    void SetupRemoteData(const Grid& grid, std::span<const TileKinds> usedKinds,
                         const LevelRemoteGoalData& remoteGoalData);
    void InitializeTargetGoalCountsIfNotManuallySpecified(const Grid& grid, std::string_view levelUid,
                                                          GoalType automaticGoals);
    // Lowers goals to what the board holds when no spawner brings more. The question: does this spawner cell make items
    // of this goal?
    template <class IsSpawning>
    void ResetGoalsWithMissingSpawnersIfNeeded(const Grid& grid, std::string_view levelUid, IsSpawning isSpawning);

    // What on the board belongs to a goal.
    // How many items can be collected from the board. Producers of such items count for the whole target.
    static int CountGoalItems(const Grid& grid, GoalType goal, int targetValue = 0);
    static bool HasCellRelatedToGoal(const Grid& grid, GoalType goal);
    // What lies on the board and cannot be passed over is a goal, whatever the table says.
    static GoalType MandatoryGoals(const Grid& grid);
    static bool IsCellContainsGridBasedGoalRelatedItem(const Cell* cell, GoalType goal);
    static bool IsTileGridBasedGoalRelatedItem(const Tile& tile, GoalType goal);
    static bool IsTileGridBasedGoalRelatedItem(TileSpeciality speciality, TileState state, TileKinds kind,
                                               GoalType goal);
    static bool IsModStateRelatedToGoal(TileState state, GoalType goal);
    // Adds the positions where a hit reaches what the goal wants of this cell.
    static void GetAffectedGoalCoordsForCell(Grid& grid, const Cell* cell, GoalType goal, CellSet& affectedCoords);

private:
    bool IsShortOfSpawners(const Grid& grid, const AssistPair& goal) const;
    void ResetTarget(const Grid& grid, std::string_view levelUid, GoalType goal);

    GoalCounts _counts;
};

template <class IsSpawning>
void GoalState::ResetGoalsWithMissingSpawnersIfNeeded(const Grid& grid, std::string_view levelUid,
                                                      IsSpawning isSpawning) {
    const GoalCounts before = _counts;
    for (const AssistPair& goal : before) {
        if (!IsShortOfSpawners(grid, goal)) continue;
        bool isFed = false;
        for (const Cell& cell : grid.Cells())
            isFed = isFed || (cell.Is(CellState::Spawner) && isSpawning(cell, goal.Key));
        if (!isFed) ResetTarget(grid, levelUid, goal.Key);
    }
}

}  // namespace Zelk
