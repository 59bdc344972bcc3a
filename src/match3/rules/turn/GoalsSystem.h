#pragma once

#include "match3/rules/GoalScoreRules.h"
#include "match3/rules/GoalState.h"
#include "match3/rules/Match.h"
#include "match3/rules/actions/GoalActions.h"

namespace Zelk {

struct SimulationInputParams;
struct Turn;

// One event that scores. Made by the functions below and booked at once.
struct GoalAction {
    GoalActionType Type = GoalActionType::None;
    Coords DisplayCoords;
    TileKinds TileKind = TileKinds::None;
    Zelk::DamageSource DamageSource = Zelk::DamageSource::None;
    Zelk::TileState TileState = Zelk::TileState::None;
    Zelk::TileSpeciality TileSpeciality = Zelk::TileSpeciality::None;
    Zelk::Match Match;
    int Number = 0;  // background layers left, or the comet's place
};

GoalAction GoalActionMatch(Coords display, const Match& match);
GoalAction GoalActionRemovedTile(Coords display, const Tile& tile, DamageSource source);
GoalAction GoalActionRemoveAdjacentLayer(TileSpeciality speciality, Coords display);
GoalAction GoalActionBackgroundDamaged(Coords cell, int layersLeft);
GoalAction GoalActionSpecial(Coords display, GoalActionType type, TileKinds kind);
GoalAction GoalActionComet(int index, Coords display);

// The goals and the score of the level being played: a value, so a trial has its own and nobody hears of it.
//
// A goal that is reached has no entry any more: more of it counts for nothing, unless it is added again.
class GoalsSystem {
public:
    void RefreshForLevel(const GoalState& goals);
    void ResetGoalsProgressLeft() { _goalsProgressLeft = _originalGoals; }
    void SetGoalsProgressLeft(const GoalState& left) { _goalsProgressLeft = left; }
    void RemoveRemainingGoalsExceptScore() { _goalsProgressLeft.RemoveGoalsExceptScore(); }

    void StartNewTurn() { _comboCount = -1; }
    void OnGoalsReceived(const GoalAction& action, const Turn& turn);
    // Records the points of the step that ends.
    void PushGeneratedVisualActions(Turn& turn);
    bool HasCompletedGoals() const { return !_goalsProgressLeft.AnyGoalsLeft(); }

    // False when there is no such goal.
    bool TryReduceGoalIfNeeded(GoalType goal);
    void TryIncreaseGoalIfNeeded(GoalType goal) { _goalsProgressLeft.Reduce(goal, -1); }
    // For items that come up during the level; also a goal that it never had.
    void TryAddGoalIfNeeded(GoalType goal);
    // Before the layer goes; the answer is the goal that this lowered, or None.
    GoalType ReduceGoalOnCellBackgroundDamageIfNeeded(const Cell& cell);
    GoalType ReduceGoalOnModRemoveIfNeeded(TileState mod);
    using AffectedGoals = FixedList<GoalType, 8>;
    // Also what events of the world collect.
    AffectedGoals ReduceGoalsOnTileDestroyIfNeeded(const Tile& tile, const Turn& turn);

    int GetLeftGoalCount(GoalType goal) const { return _goalsProgressLeft.GetGoalValue(goal); }
    bool IsGoalExist(GoalType goal) const { return _goalsProgressLeft.DoesGoalExist(goal); }
    int GetOriginalGoalCount(GoalType goal) const { return _originalGoals.GetGoalValue(goal); }
    int GetAchievedGoalCount(GoalType goal) const { return GetOriginalGoalCount(goal) - GetLeftGoalCount(goal); }
    GoalState ProgressAchieved() const { return _originalGoals - _goalsProgressLeft; }
    // Of the goals with which the level began.
    int NumberOfOverAllGoalsLeft() const;
    // From 0 to 1, for every goal that the level has had; in the order of the goal types.
    struct GoalProgress {
        GoalType Goal;
        float Value;
    };
    FixedList<GoalProgress, GoalCounts::MaxGoals> GetGoalProgressValues() const;
    // How many more tiles of a colour fly to the goals or to an event.
    int GetTilesLeftToFly(TileKinds kind, const SimulationInputParams& params) const;
    bool AreBeingCollectedByGameEvent(TileKinds kind, const Turn& turn) const;
    // The cells on which play brings the open goals forward.
    CellSet CalculateGoalRelatedCoords(Grid& grid) const;

    const GoalState& OriginalGoals() const { return _originalGoals; }
    const GoalState& GoalProgressLeft() const { return _goalsProgressLeft; }
    // What came up during the level.
    const GoalState& DynamicGoals() const { return _dynamicGoals; }
    // All points since the level began, also beyond a score goal.
    int AccumulativeNonLimitedScore() const { return _score; }
    std::string ToString() const;

private:
    void CollectScore(const GoalAction& action, int score);

    GoalState _goalsProgressLeft;
    GoalState _originalGoals;
    GoalState _dynamicGoals;
    int _score = 0;
    int _comboCount = -1;  // matches of this turn, less one
    ActionVizoScore _vizoScore;
    CellSet _scoredCells;  // in this step
    std::array<ActionScoreText, MaxCells> _scoreTexts;
};

}  // namespace Zelk
