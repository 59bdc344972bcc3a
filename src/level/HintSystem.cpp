/*
 * Runs two kinds of hint from countdowns in OnUpdate: possible moves, shown one after another, and
 * a single pulse that points at the shovel. Events from the game, the board and the swap machine
 * cancel what is shown or restart the countdowns through RefreshHintsActiveState and
 * SetHintsActive. The move search is awaited, so _resets tells whether its answer still fits the
 * board. The shovel hint is armed by TryLaunchSpecialHint, fired by HighlightAction and counted as
 * spent in _isShovelHinted until EndLevel.
 */
#include "level/HintSystem.h"

#include "base/Clock.h"
#include "base/Log.h"
#include "config/IConfig.h"
#include "match3/rules/assist/MovePickers.h"

namespace Zelk {

DESCRIBE(HintSystem, BASE(ContextedUiBehaviour));

static const std::string shovel = "shovel";

// Looks at the largest count left, not at the sum. Goals with 2 and 1 left give 2, which passes; 3
// and 1 give 3, which does not; with nothing left the result is 0 and there is nothing to hint at.
bool ShovelGoalTargetCondition::IsSatisfiedBy(const GoalsSystem& goals) {
    constexpr int threshold = 2;
    int most = 0;
    for (const GoalType goal : GoalTypeExtensions::GridBasedTypes())
        if (goal != GoalType::DropItems) most = std::max(most, goals.GetLeftGoalCount(goal));
    return most > 0 && most <= threshold;
}

// What a shovel is needed for neither falls nor mixes as plain tiles do.
static bool IsObstacle(const Tile& tile) {
    using enum TileState;
    return tile.IsAnyOf(IceCubeMod | AnimalMod | ZeroGravity | NotShufflable | NotSwappable | NotTornadoble |
                        NotMatchable);
}

CellSet ShovelGoalTargetCondition::FindTargetCoords(const Grid& grid) {
    CellSet targets;
    for (const Cell& cell : grid.Cells()) {
        // The state is read from the main cell but the cell's own coordinates are added, so an
        // obstacle that covers several cells is lit as a whole.
        const Cell& main = grid.GetMainCellReference(cell, false);
        if (main.IvyCount > 0 || main.BackgroundCount > 0 || (main.HasTile() && IsObstacle(main.Tile)))
            targets.Add(cell.Coords());
    }
    return targets;
}

// --- When hints run ---

void HintSystem::InitWithContextInternal(IContext& context) {
    _userSettings = context.Resolve<UserSettings>();
    _userSettings->HintsSettingsChanged.Add(this, &HintSystem::RefreshHintsActiveState);
    // Without this row _config stays empty, RefreshHintsActiveState returns at once and no
    // countdown is ever started.
    if (const auto config = context.Resolve<IConfig>()->Get<HintSystemConfig>("default"))
        _config = *config;
    else
        base::LogError("HintConfig is not found");
}

// The events reset to different depths. A change of moves restarts the countdowns, a press drops
// what is shown but lets _untilHint run on, and a turn or a finished swap cancels only the move
// hint.
void HintSystem::OnStart() {
    _game = GetComponent<GameController>();
    _board = GetComponent<GridController>();
    _input = GetComponent<SwapMachine>();
    _game->MovesChanged.Add(this, [this](int) {
        // Needed besides the refresh, which returns early while hints are disabled and would leave
        // the old hint on the board.
        ResetAllHints();
        RefreshHintsActiveState();
    });
    _game->Ended.Add(this, [this](LevelOutcome) { EndLevel(); });
    // Also a booster's turn, which costs no move, makes another board.
    _game->Player().SimulationStarted.Add(this, [this](const ComputedTurn&) { CancelShowPossibleMove(); });
    _board->Pressed.Add(this, [this](Coords) { ResetAllHints(); });
    _input->OnSwapAnimationEnded.Add(this, [this](Coords, Coords, bool) { CancelShowPossibleMove(); });
}

void HintSystem::EndLevel() {
    SetHintsActive(false);
    // Must follow SetHintsActive, which sets this flag when it drops a pending shovel hint; the
    // other way round the next level would go without one.
    _isShovelHinted = false;
    // Makes the next unlocked update look like an unlocking, and that starts the countdowns of a
    // new level.
    _wasLocked = true;
}

// The choice is stored, so later refreshes by moves, settings or unlocking cannot turn the hints
// back on.
void HintSystem::SetHintsActiveAndEnabled(bool activeAndEnabled) {
    _enabled = activeAndEnabled;
    activeAndEnabled ? RefreshHintsActiveState() : SetHintsActive(false);
}

void HintSystem::RefreshHintsActiveState() {
    if (!_config || !_enabled || !_game) return;
    SetHintsActive(_game->RemainingMoves() > 0 && !_game->GameEnded() && _userSettings->HintsOn());
}

// ResetAllHints may start _untilHighlightReset when it drops a pending shovel hint. The inactive
// path therefore calls ResetHighlight once more, so that no countdown is left.
void HintSystem::SetHintsActive(bool active) {
    ResetAllHints();
    _untilHint.reset();
    if (!active) return ResetHighlight();
    _untilHint = _config->InitialHintTime;
    TryLaunchSpecialHint();
}

// True once, when its time is over.
static bool RunsOut(std::optional<float>& seconds) {
    // The subtraction is part of the test, so call this once a frame for a countdown. With 0.03
    // left and frames of 0.02 it gives false at 0.01, then true at -0.01, and false from then on
    // because the value is emptied.
    if (!seconds || (*seconds -= base::Clock::Delta()) > 0) return false;
    seconds.reset();
    return true;
}

void HintSystem::OnUpdate() {
    const bool isLocked = _game->IsInputLocked();
    if (std::exchange(_wasLocked, isLocked) && !isLocked) RefreshHintsActiveState();
    // Stands before the return below, so a highlight also fades while the board is locked or
    // playing. BoosterHintStopped is raised only by ResetHighlight, not when the time simply runs
    // out.
    if (RunsOut(_untilHighlightReset)) _board->Highlights().Reset();
    if (isLocked || _input->RunningSwapNow() || _game->Player().IsPlaying()) return;
    // Comes before the move hint: when both run out in one frame, HighlightAction sets
    // _untilHighlightReset and the check below holds the move back.
    if (RunsOut(_untilSpecialHint)) HighlightAction();
    if (!RunsOut(_untilHint)) return;
    // Rearmed even if no hint is shown this time, so a move held back by the shovel gets another
    // chance after a full interval.
    _untilHint = _config->HintTime + M3Settings::Get().Hints.AdditionalHintDelay;
    if (!_untilSpecialHint && !_untilHighlightReset) Start(ShowHint());
}

// --- Moves ---

base::Async<> HintSystem::ShowHint() {
    const int resets = _resets;
    // Level and parameters are captured by value, so the search has its own copies while the game
    // goes on.
    const auto search = [level = _game->Player().Level(), params = _game->Player().Params()] {
        std::pair<SearchMatchesSystem::Moves, bool> best{{}, true};
        HintSystemMovePicker::GetBestPossibleMoves(level, params, best.first, best.second);
        return best;
    };
    auto work = base::Work(search);
    const auto best = co_await work;
    // CancelShowPossibleMove has run during the search, so these moves may belong to a board that
    // is gone.
    if (resets != _resets) co_return;
    if (best.first.empty()) {
        base::LogWarning("Hint not found");
        co_return;
    }
    // With three moves the hints go 0, 1, 2 and back to 0. The list is searched anew each time and
    // may have become shorter than the index.
    if (_index >= best.first.size()) _index = 0;
    const HintSettings& looks = M3Settings::Get().Hints;
    ShowPossibleMove(best.first[_index++], best.second, looks.MoveDistance, looks.Loops);
}

void HintSystem::ShowPossibleMove(const PossibleMove& move, bool shouldHighlight, float hintMoveDistance, int loops) {
    _currentMove = move;
    // A booster breathes all the time, so that its swelling alone would hardly be seen.
    const bool isTap = move.Type == PossibleMoveType::DoubleTap;
    _board->Outline(shouldHighlight || isTap ? move.GetAllInvolvedCoords() : CellSet());
    const Coords first = move.FirstCell, second = move.SecondCell;
    const engine::Vec2 way = TileMotionController::ToPoint(second) - TileMotionController::ToPoint(first);
    for (const Coords cell : move.GetAllInvolvedCoords()) {
        // The first tile moves along the way and the second against it, so they lean towards each
        // other; the others get a zero vector and stay in place.
        const float side = cell == first ? 1.0f : cell == second ? -1.0f : 0.0f;
        if (TileView* view = _board->Tiles().GetTileViewByCoord(_game->Player().ShownGrid(), cell))
            view->Animator.Hint(way * side, hintMoveDistance, loops);
    }
}

void HintSystem::ResetAllHints() {
    if (!_board) return;
    // Whoever is busy before the shovel was hinted at has no need of it, nor of other hints for as long.
    const bool wasPending = std::exchange(_untilSpecialHint, std::nullopt).has_value();
    // Has to come before the countdown is set below, or it would clear it again at once.
    ResetHighlight();
    if (wasPending) {
        _isShovelHinted = true;
        _untilHighlightReset = M3Settings::Get().Hints.PowerUpHintTime();
    }
    CancelShowPossibleMove();
}

void HintSystem::CancelShowPossibleMove() {
    _index = 0;
    // Counted even when no move is shown, since a search may still be under way and its answer
    // must be dropped.
    _resets++;
    if (!std::exchange(_currentMove, std::nullopt)) return;  // an outline may be that of a booster in hand
    for (TileView* view : _board->Tiles().GetAllTileViews()) view->Animator.StopHint();
    _board->Highlights().ResetHighlightCells();
}

// --- The shovel ---

void HintSystem::TryLaunchSpecialHint() {
    // Both tables need an entry for the shovel. With a limit of 5 the hint is armed at five moves
    // left, but not at six.
    if (_isShovelHinted || _game->IsInputLocked() || !IsBoosterAvailable || !IsBoosterAvailable(shovel)) return;
    const auto delay = _config->PowerUpHintTimes.find(shovel);
    const auto movesLeft = _config->PowerUpHintMovesLeft.find(shovel);
    if (delay == _config->PowerUpHintTimes.end() || movesLeft == _config->PowerUpHintMovesLeft.end()) return;
    if (_game->RemainingMoves() <= movesLeft->second && ShovelGoalTargetCondition::IsSatisfiedBy(_game->Goals()))
        _untilSpecialHint = delay->second;
}

void HintSystem::HighlightAction() {
    const HintSettings& looks = M3Settings::Get().Hints;
    _isShovelHinted = true;
    _untilHighlightReset = looks.PowerUpHintTime();
    _board->Highlights().Highlight(ShovelGoalTargetCondition::FindTargetCoords(_game->Player().Level().grid),
                                   looks.PowerUpHintCycleTime, looks.PowerUpHintCyclesCount);
    BoosterHinted(shovel, looks.PowerUpHintCycleTime, looks.PowerUpHintCyclesCount);
}

// Acts only while the countdown runs, so repeated calls raise BoosterHintStopped once and leave
// other highlights alone.
void HintSystem::ResetHighlight() {
    if (!std::exchange(_untilHighlightReset, std::nullopt) || !_board) return;
    _board->Highlights().Reset();
    BoosterHintStopped();
}

}  // namespace Zelk
