/*
 * Keeps the count of open goals and the score of a level. Board events lower _goalsProgressLeft
 * through the reduce methods, while _originalGoals and _dynamicGoals stay as the totals against
 * which progress is measured. Scoring takes another path: a GoalAction goes to OnGoalsReceived,
 * GetScore turns it into points, and CollectScore gathers these by cell until
 * PushGeneratedVisualActions writes them to the turn and empties the gathering. RefreshForLevel
 * has to come before the level is played, and StartNewTurn before the matches of a turn, or the
 * combo runs on.
 */
#include "match3/rules/turn/GoalsSystem.h"

#include "match3/rules/search/RoutingCellSystem.h"
#include "match3/rules/turn/Turn.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace Zelk {

// Assigning an empty value also drops the score, the combo, the dynamic goals and points not yet
// pushed, so nothing of the last level leaks into this one.
void GoalsSystem::RefreshForLevel(const GoalState& goals) {
    *this = {};
    _goalsProgressLeft = _originalGoals = goals;
}

// Goals

bool GoalsSystem::TryReduceGoalIfNeeded(GoalType goal) {
    // Asked before the reduction, because a goal that reaches zero loses its entry; asked
    // afterwards, the hit that completes a goal would answer false.
    const bool exists = _goalsProgressLeft.DoesGoalExist(goal);
    _goalsProgressLeft.Reduce(goal);
    return exists;
}

void GoalsSystem::TryAddGoalIfNeeded(GoalType goal) {
    // Reducing by -1 adds one. Both states must rise together: GetGoalProgressValues takes the
    // total from the dynamic goals, and the open count alone would push progress down too far.
    for (GoalState* goals : {&_goalsProgressLeft, &_dynamicGoals}) {
        goals->AddNewGoal(goal, 0);
        goals->Reduce(goal, -1);
    }
}

GoalType GoalsSystem::ReduceGoalOnCellBackgroundDamageIfNeeded(const Cell& cell) {
    const auto reduce = [&](CellState layer, GoalType goal) { return cell.Is(layer) && TryReduceGoalIfNeeded(goal); };
    // What lies under ivy is not hit.
    if (cell.IvyCount == 1) return reduce(CellState::Ivy, GoalType::Ivy) ? GoalType::Ivy : GoalType::None;
    // The call comes before the layer goes, so a count of 1 means that this hit takes the last
    // one. With 2 layers left no goal moves yet.
    if (cell.BackgroundCount != 1) return GoalType::None;
    if (reduce(CellState::BackOne, GoalType::Backgrounds)) return GoalType::Backgrounds;
    return reduce(CellState::Petal, GoalType::Petal) ? GoalType::Petal : GoalType::None;
}

// A layer counts for one goal, the first in their order.
GoalType GoalsSystem::ReduceGoalOnModRemoveIfNeeded(TileState mod) {
    // The pair is copied and the loop ends right after Reduce. Both matter, since an entry that
    // reaches zero disappears from the list being walked.
    for (const auto [goal, left] : _goalsProgressLeft)
        if (left > 0 && GoalState::IsModStateRelatedToGoal(mod, goal)) {
            _goalsProgressLeft.Reduce(goal);
            return goal;
        }
    return GoalType::None;
}

// A tile counts for every goal that it fits.
GoalsSystem::AffectedGoals GoalsSystem::ReduceGoalsOnTileDestroyIfNeeded(const Tile& tile, const Turn& turn) {
    AffectedGoals goals;
    // Goals are gathered first and lowered in a second loop, as lowering one may remove its entry
    // under the iteration.
    for (const auto& [goal, left] : _goalsProgressLeft)
        if (left > 0 && GoalState::IsTileGridBasedGoalRelatedItem(tile, goal)) goals.Add(goal);
    for (const GoalType goal : goals) _goalsProgressLeft.Reduce(goal);
    // The event score is only reported to the caller; no open goal is lowered for it.
    if (tile.IsAnyOf(TileState::GameEventLabel) ||
        (tile.Speciality == TileSpeciality::None && AreBeingCollectedByGameEvent(tile.Kind, turn)) ||
        turn.params.PowerUpsCollectedByEvents.Contains(tile.Speciality))
        goals.AddOnce(GoalType::GameEventScore);
    return goals;
}

int GoalsSystem::NumberOfOverAllGoalsLeft() const {
    int left = 0;
    for (const auto& [goal, count] : _originalGoals)
        if (count != 0) left += GetLeftGoalCount(goal);
    return left;
}

// Goals whose total is zero are left out, which also avoids a division by zero. With 10 original,
// 2 added later and 3 left, the value is 1 - 3 / 12 = 0.75.
FixedList<GoalsSystem::GoalProgress, GoalCounts::MaxGoals> GoalsSystem::GetGoalProgressValues() const {
    FixedList<GoalProgress, GoalCounts::MaxGoals> values;
    for (const GoalType goal : GoalTypeExtensions::GetAllSingularGoals())
        if (const int all = GetOriginalGoalCount(goal) + _dynamicGoals.GetGoalValue(goal); all != 0)
            values.Add({goal, 1 - static_cast<float>(GetLeftGoalCount(goal)) / static_cast<float>(all)});
    return values;
}

int GoalsSystem::GetTilesLeftToFly(TileKinds kind, const SimulationInputParams& params) const {
    // An event has no upper limit, so its colours get the largest int in place of a goal count.
    return params.KindsCollectedByEvents.Contains(kind) ? std::numeric_limits<int>::max()
                                                        : GetLeftGoalCount(ToGoalType(kind));
}

std::string GoalsSystem::ToString() const {
    return " OriginalGoals: " + _originalGoals.ToString() + " GoalsLeft: " + _goalsProgressLeft.ToString();
}

bool GoalsSystem::AreBeingCollectedByGameEvent(TileKinds kind, const Turn& turn) const {
    return turn.params.KindsCollectedByEvents.Contains(kind);
}

// Takes two passes over the board, because a counter may stand behind the tiles of its colour in
// the walk. The first gathers the awaited colours as bit masks, the second tests each cell against
// the open goals.
CellSet GoalsSystem::CalculateGoalRelatedCoords(Grid& grid) const {
    CellSet coords;
    const auto addWithCovered = [&](const Cell& cell) {
        coords.Add(cell.Coords());
        for (const Cell* covered : grid.ReferencedCells(cell)) coords.Add(covered->Coords());
    };
    // The colours that counters on the board wait for.
    uint32_t tntKinds = 0, tukTukKinds = 0;
    // Colour number 3 gives 1 << 3 = 8. Zero and numbers out of range give an empty mask, which
    // matches no counter and keeps the shift defined.
    const auto bit = [](int kind) { return kind > 0 && kind < static_cast<int>(TileKinds::COUNT) ? 1u << kind : 0u; };
    for (const Cell& cell : grid.Cells()) {
        if (cell.Is(CellState::Tnt) && cell.TntCount > 0) tntKinds |= bit(static_cast<int>(cell.TntKind));
        if (cell.Tile.Speciality == TileSpeciality::TukTuk)
            tukTukKinds |= bit(cell.Tile.GetParam(TileParamEnum::TukTukColor));
    }
    for (const Cell& cell : grid.Cells()) {
        const uint32_t kind = bit(static_cast<int>(cell.Tile.Kind));
        for (const auto& [goal, left] : _goalsProgressLeft) {
            if (GoalState::IsCellContainsGridBasedGoalRelatedItem(&cell, goal)) {
                // A drop item contributes the coordinates of its path, not just the cell where it
                // is now.
                if (goal == GoalType::DropItems)
                    RoutingCellSystem::CollectCoordsInCellPath(grid, cell, coords);
                else
                    addWithCovered(cell);
            } else if ((goal == GoalType::Tnt && (kind & tntKinds)) ||
                       (goal == GoalType::TukTuk && (kind & tukTukKinds)) ||
                       (goal == GoalType::Animal && cell.Tile.Speciality == TileSpeciality::Frame)) {
                addWithCovered(cell);
            }
        }
        // Skunks are added whatever goals are open.
        if (cell.Tile.IsAnyOf(TileState::SkunkMod)) coords.Add(cell.Coords());
    }
    return coords;
}

// Score

GoalAction GoalActionMatch(Coords display, const Match& match) {
    const bool isShort = match.Length <= 3 && match.MatchType != MatchType::Square;
    return {.Type = GoalActionType::Match,
            .DisplayCoords = isShort ? match.GetCoords(1) : display,
            .TileKind = match.Kind,
            .Match = match};
}

GoalAction GoalActionRemovedTile(Coords display, const Tile& tile, DamageSource source) {
    return {.Type = GoalActionType::TileRemove,
            .DisplayCoords = display,
            .TileKind = tile.Kind,
            .DamageSource = source,
            .TileState = tile.State,
            .TileSpeciality = tile.Speciality};
}

GoalAction GoalActionRemoveAdjacentLayer(TileSpeciality speciality, Coords display) {
    return {.Type = GoalActionType::RemoveAdjacentLayer, .DisplayCoords = display, .TileSpeciality = speciality};
}

GoalAction GoalActionBackgroundDamaged(Coords cell, int layersLeft) {
    return {.Type = GoalActionType::BackgroundDamaged, .DisplayCoords = cell, .Number = layersLeft};
}

GoalAction GoalActionSpecial(Coords display, GoalActionType type, TileKinds kind) {
    return {.Type = type, .DisplayCoords = display, .TileKind = kind};
}

GoalAction GoalActionComet(int index, Coords display) {
    return {.Type = GoalActionType::Comet, .DisplayCoords = display, .Number = index};
}

// The first two matches of a turn count once, the next ones more and more.
static float GetComboMultiplier(int comboCount) { return static_cast<float>(std::clamp(comboCount, 1, 6)); }

static int GetScore(const GoalAction& action, const GoalScoreRules& rules, float stageMultiplier, int comboCount) {
    // Each part is cut to a whole number by itself: with a multiplier of 1.5, two parts of 5
    // points give 7 + 7 = 14, not 15. Adding before scaling would change scores.
    const auto scaled = [&](int points) { return static_cast<int>(static_cast<float>(points) * stageMultiplier); };
    const auto of = [](const auto& scores, auto name) { return scores[static_cast<size_t>(name)]; };
    switch (action.Type) {
    case GoalActionType::None:
        return 0;
    // With a tile score of 10, a stage multiplier of 1.5, ComboMult 0.5 and a combo count of 3,
    // combo is 1 + 2 * 0.5 = 2. A match of four then gives 15 * 2 * 4 = 120.
    case GoalActionType::Match: {
        const float combo = 1 + (GetComboMultiplier(comboCount) - 1) * rules.ComboMult;
        const float points = static_cast<float>(scaled(rules.NormalTileScore)) * combo;
        return static_cast<int>(std::nearbyint(points * static_cast<float>(action.Match.Length)));
    }
    case GoalActionType::TileRemove:
        return scaled(rules.GetMaxDamageSourceBonusScore(action.DamageSource)) +
               scaled(of(rules.TileSpecDestroyScores, action.TileSpeciality)) +
               scaled(rules.GetTileStateDestroyScore(action.TileState));
    case GoalActionType::RemoveAdjacentLayer:
        return scaled(of(rules.TileSpecAdjacentDamage, action.TileSpeciality));
    case GoalActionType::BackgroundDamaged:
        // Zero layers left means that the background is gone, which earns the removal score on
        // top.
        return scaled(rules.BackgroundDamagedScore) + (action.Number == 0 ? scaled(rules.BackgroundRemovedScore) : 0);
    case GoalActionType::Comet:
        // The index starts at 0, so the third comet brings three times the base score.
        return scaled(rules.CometBaseScore) * (action.Number + 1);
    default:
        // SpecialScores is indexed by the action type itself, so it needs a place for each type
        // that ends up here.
        return scaled(of(rules.SpecialScores, action.Type));
    }
}

void GoalsSystem::OnGoalsReceived(const GoalAction& action, const Turn& turn) {
    // Counted before the score is computed: starting from -1, the first match of a turn has count
    // 0, the third has 2 and is the first to get a higher multiplier. A match worth no points
    // still counts.
    if (action.Type == GoalActionType::Match) ++_comboCount;
    const int score = GetScore(action, turn.params.Settings->Score, turn.params.StageScoreMultiplier, _comboCount);
    if (score == 0) return;
    _goalsProgressLeft.Reduce(GoalType::Score, score);
    _score += score;
    CollectScore(action, score);
}

void GoalsSystem::CollectScore(const GoalAction& action, int score) {
    _vizoScore.Score += score;
    // Once set, the flag stays until the push. The comparison relies on the order of
    // GoalActionType: types declared after BackgroundDamaged animate, the comet excepted.
    _vizoScore.ShouldAnimateVizo |=
        action.Type == GoalActionType::TileRemove
            ? HasAny(action.DamageSource, DamageSource::PowerUp)
            : action.Type > GoalActionType::BackgroundDamaged && action.Type != GoalActionType::Comet;
    // Points shown off the table are already in the total but get no text; IndexOf below needs a
    // cell on the table.
    if (!IsOnTable(action.DisplayCoords)) return;
    ActionScoreText& text = _scoreTexts[IndexOf(action.DisplayCoords)];
    // _scoredCells tells which entries of _scoreTexts are in use. An entry outside it may hold old
    // points and is overwritten whole.
    if (!_scoredCells.Contains(action.DisplayCoords)) {
        const bool isMatch = action.Type == GoalActionType::Match;
        text = {.Coords = action.DisplayCoords,
                .TileKind = action.TileKind,
                .AssignRandomColor = action.Type == GoalActionType::Comet,
                .ComboMultiplier = isMatch ? GetComboMultiplier(_comboCount) : 0};
        _scoredCells.Add(action.DisplayCoords);
    }
    text.Score += score;
    if (action.Type != GoalActionType::Match) return;
    // Texts on other cells of the match are folded into this one. A match of 60 with 20 and 10
    // waiting on two of its cells shows a single 90, and removing those cells keeps their points
    // from being shown twice.
    for (const Coords coords : action.Match.GetAllCoords())
        if (coords != action.DisplayCoords && _scoredCells.Contains(coords)) {
            text.Score += _scoreTexts[IndexOf(coords)].Score;
            _scoredCells.Remove(coords);
        }
}

// Texts go out column by column, so their order does not depend on which cell scored first, and
// the total follows them. Clearing _scoredCells is enough to retire the texts.
void GoalsSystem::PushGeneratedVisualActions(Turn& turn) {
    if (_vizoScore.Score == 0) return;
    for (int x = 0; x < MaxDimensionX; ++x)
        for (int y = 0; y < MaxDimensionY; ++y)
            if (_scoredCells.Contains({x, y})) turn.AddAction(_scoreTexts[IndexOf({x, y})]);
    turn.AddAction(_vizoScore);
    _scoredCells = {};
    _vizoScore = {};
}

}  // namespace Zelk
