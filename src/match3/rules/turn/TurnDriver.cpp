/*
 * Plays one turn directly on the level it was given: the input is applied, then the board falls,
 * spawns, reacts and matches until it rests, and each happening is recorded at the current step.
 * Three loops are nested for this. The main loop decides what follows once the board rests, the
 * cascade alternates falling with matching, and the gravity loop runs single steps. WouldChange
 * takes the same path but stops at the first difference from a copy of the level. Begin has to
 * come first in both, because the systems keep their memory from turn to turn.
 */
#include "match3/rules/turn/TurnDriver.h"

#include "base/Error.h"
#include "base/Log.h"
#include "match3/rules/BoardText.h"
#include "match3/rules/M3Constants.h"

#include <algorithm>

namespace Zelk {

using namespace Match3AssistSettings;

// The random state and the tile counter are copied before the turn draws or creates anything, so
// Describe can name the state to replay from and new tiles can be told from older ones.
TurnDriver::TurnDriver(GravitySystem::Memory& memory, LevelState& level, const SimulationInputParams& params,
                       GameSimulation& record, const AssistParamsProvider* assist)
    : _memory(memory),
      _turn{level,
            level.grid,
            level.goals,
            level.spawn,
            level.random,
            params,
            record,
            memory.queue,
            memory.hits,
            memory.pop,
            memory.reactions,
            memory.settle,
            memory.targeting,
            memory.assist,
            memory.lastSettled,
            memory.immuneTiles},
      _grid(level.grid),
      _assist(assist),
      _startWords(level.random.GetRandomGenerationValues()),
      _firstNewTileId(level.grid.TilesSpawnedCount),
      _remainingMoves(level.remainingMoves) {}

// Clears what the last turn left in the shared memory. Hits name their immune tiles by index, so
// lists that stayed would shift the numbers of the new turn.
void TurnDriver::Begin(const PlayerInput& input) {
    _turn.isInitialLoop = input.Type == PlayerInputType::None;
    _grid.SortCells();
    _grid.ForgetLastTurn();
    _grid.RefreshMultiSizeMarks();
    _tilesAtStart = _grid.CountAllTiles([](const Tile&) { return true; });
    _memory.queue.Clear();
    _memory.pop.Clear();
    _memory.reactions.Clear();
    _memory.settle.Clear();
    _memory.lastSettled.Clear();
    _memory.immuneTiles.clear();
    _memory.targeting.Init(_grid, _turn.goals);
    _turn.spawn.UpdateSpawnerCache(_turn);
    _turn.goals.StartNewTurn();
}

bool TurnDriver::WouldChange(const PlayerInput& input) {
    Begin(input);
    // Copied after Begin, so that its housekeeping does not count as a change.
    const LevelState before = _turn.level;
    _before = &before;
    if (!ApplyInput(input)) return false;
    if (!HasChanged()) RunGravitySimulation();
    return HasChanged();
}

// Needs _before, which only WouldChange sets. Progress on a goal counts even where the board looks
// the same.
bool TurnDriver::HasChanged() const {
    return !_grid.LooksLike(_before->grid) || _turn.goals.GoalProgressLeft() != _before->goals.GoalProgressLeft();
}

void TurnDriver::Play(const PlayerInput& input) {
    Begin(input);
    for (const Coords coords : input.AffectedCoordinates())
        if (_grid.HasSpecAt(coords, TileSpeciality::ColorBomb)) {
            _turn.AddAction(ActionPureHapticFeedback{ImpactPreset::LightImpact});
            break;
        }
    if (!ApplyInput(input)) {
        // What is refused leaves no trace.
        _turn.record.Actions.Clear();
    } else {
        // Only swaps and taps count as moves here: after an item, cracks stay, tornadoes rest and
        // no ticking tile loses time.
        const bool isMove = input.Type != PlayerInputType::None && input.Type != PlayerInputType::Item;
        if (isMove) PreProcess();
        if (MainSimulationLoop() && isMove) PostProcess();
        if (_turn.record.MatchesHappened >= 2) _turn.AddAction(ActionAward{_turn.record.MatchesHappened});
        _turn.record.TilesSpawnedCount = _grid.TilesSpawnedCount;
    }
    _grid.SortCells();
}

// The goals write their visual actions first, so that these are recorded in the step that caused
// them and not in the next.
void TurnDriver::IncrementCurrentTurn() {
    _turn.goals.PushGeneratedVisualActions(_turn);
    ++_turn.currentTurn;
}

// Searches the whole board afresh, so a match that is filtered out here is found again later if it
// still stands. The falling steps filter; the swap and the search after DefineTiles do not.
bool TurnDriver::ProcessNewMatches(const CoordsList& preferredCoords, bool filterUndefined) {
    SearchMatchesSystem::Matches& matches = _memory.matches;
    matches.clear();
    SearchMatchesSystem::FindAllMatches(_grid, matches);
    // A tile without a colour may still join the match beside it.
    if (filterUndefined)
        std::erase_if(matches, [&](const Match& match) {
            CellSet around;
            match.GetMatchAdjacentCoords(around);
            for (const Coords coords : around)
                if (_grid.IsKindAt(coords, TileKinds::Undefined)) return true;
            return false;
        });
    _turn.record.MatchesHappened += static_cast<int>(matches.size());
    return _memory.pop.ProcessNewMatches(_turn, matches, preferredCoords);
}

bool TurnDriver::MainSimulationLoop() {
    SimulationResult& result = _turn.record.Result;
    // PostProcess may run this loop a second time, so the result and the end game start anew.
    result = SimulationResult::Success;
    _endGame.Clear();
    _isWon = false;
    bool isBonusTimeOver = false;
    for (int iteration = 0;;) {
        if (!Cascade(iteration)) return false;
        if (!_endGame.IsEmpty()) {
            // One action for each pass, with a full cascade before it. An action that returns
            // false stays at the front and is called again after the board has settled.
            if (Execute(_endGame[0])) _endGame.RemoveAt(0);
            if (_endGame.IsEmpty()) {
                _remainingMoves = 0;
                isBonusTimeOver = true;
            }
            CountPass(iteration);
        } else if (isBonusTimeOver) {
            // Until the last booster is gone. Where each brings new ones for ever, they stay.
            if (!SearchMatchesSystem::AreAnyBoost(_grid) || iteration > M3Constants::LoopDetectorValue / 2) return true;
            _endGame.Add(EndGameAction::DestroyBoosts);
        } else if (_grid.HasAnyDefinedTile() && !SearchMatchesSystem::SearchForAnyPossibleMove(_grid, true) &&
                   TryShuffle()) {
            continue;
        } else if (_turn.goals.HasCompletedGoals()) {
            Win();
            CountPass(iteration);
        } else {
            return true;
        }
    }
}

// The board has no move. Without a shuffle the level is lost, unless a booster is left or all is done already.
bool TurnDriver::TryShuffle() {
    ++_turn.record.ShuffleCount;
    if (_turn.assist.Shuffle(_turn, false)) return true;
    if (!_turn.goals.HasCompletedGoals() && !SearchMatchesSystem::AreAnyBoost(_grid))
        _turn.record.Result = SimulationResult::SuccessShuffleLose;
    return false;
}

void TurnDriver::CountPass(int& iteration) const {
    if (++iteration > M3Constants::LoopDetectorValue + 1)
        throw base::BadCall("[GravitySystem] Looped in MainSimulationLoop on new matches:\n" + Describe());
}

// With the board on which the turn began, this is enough to play it again.
std::string TurnDriver::Describe() const {
    return _turn.record.Input.ToString() + "\nSeed values: " + _startWords.ToString() + "\n" + WriteBoard(_grid) +
           _turn.queue.ToString();
}

// Falls and matches until nothing matches any more. False when tiles fall for ever.
bool TurnDriver::Cascade(int& iteration) {
    for (;; CountPass(iteration)) {
        if (!RunGravitySimulation()) {
            const std::string message = "[GravitySystem] Looped in RunGravitySimulation:\n" + Describe();
            if (!_turn.params.SimulateLoopException) throw base::BadCall(message);
            base::LogError("{}", message);
            return false;
        }
        // Open tiles get their colours when the board is at rest. The search right after this can
        // use them, so it runs without the filter.
        DefineTiles(iteration);
        if (!ProcessNewMatches({}, false)) return true;
    }
}

void TurnDriver::DefineTiles(int iteration) {
    if (!_assist) {
        _turn.assist.DefineTiles(_turn, nullptr, iteration);
        return;
    }
    const AssistState& start = _turn.params.LevelStart;
    const AssistState now(_turn.goals.GoalProgressLeft(), _grid);
    // With 10 moves left the provider is asked for 9. It also gets the difference between the
    // start of the level and now, and the start itself.
    const AssistParams params = (*_assist)(_remainingMoves - 1, start - now, start);
    _turn.assist.DefineTiles(_turn, &params, iteration);
}

bool TurnDriver::RunGravitySimulation() {
    // All flags start as true, so at least one step runs before the board can count as quiet.
    SettleTilesSystem::Step settled{true, true, true};
    bool isSpawned = true, isPopped = true, isAlmostEmpty = true;
    for (int step = 0; step <= M3Constants::LoopDetectorValue + 1; ++step) {
        // Quiet means that the step before did nothing. End tiles and cached reactions wait for
        // that, so a quiet board runs further steps while any of them are left.
        const bool isQuiet = !_turn.queue.HasSomething() && !settled.IsTileMoved && !settled.IsTileFrozen &&
                             !settled.IsTileSettled && !isSpawned && !isPopped && !isAlmostEmpty;
        if (isQuiet && !_turn.queue.HasEndTilesToBlow() && _turn.reactions.IsReactionCacheEmpty()) return true;

        _memory.routes.Update(_grid);
        if (step > 0) _turn.queue.Shift(_grid);
        settled = _turn.settle.SettleOneTurn(_turn, _memory.routes);
        isSpawned = _turn.spawn.TrySpawnNewTilesFromSpawners(_turn, _isWon);
        // A step in which tiles settled and none froze puts off the match search. The flag is then
        // true and keeps the loop running, so that the search can come later.
        isPopped = (settled.IsTileSettled && !settled.IsTileFrozen) || ProcessNewMatches({}, true);

        _turn.reactions.HandleScheduledReactions(_turn, isQuiet);
        _turn.reactions.HandleDelayedReactions(_turn);
        _turn.reactions.HandleIceBar(_turn);
        _turn.reactions.HandleMetalBar(_turn);
        // Cells that reactions made busy are handed to the queue once; without the Clear the next
        // step would add them again.
        for (const Coords coords : _turn.reactions.NewBusyCells) _turn.queue.AddBusyCell(coords);
        _turn.reactions.NewBusyCells.Clear();
        if (isQuiet && _turn.reactions.IsReactionCacheEmpty()) isPopped = _turn.pop.DamageEndTileAndCell(_turn);
        isAlmostEmpty = AlmostEmptyRemoveAllTiles();
        IncrementCurrentTurn();
        if (_before && HasChanged()) return true;
    }
    return false;
}

// The cooldown starts at 3, so the third call is the first that looks at the board. After a
// clearing it starts again from its maximum. A board that began the turn with too few tiles is
// left alone.
bool TurnDriver::AlmostEmptyRemoveAllTiles() {
    if (--_almostEmptyCooldown > 0 || _tilesAtStart < AlmostEmptyMinimalStartingTilesCount) return false;
    const int tiles = _grid.CountAllTiles([](const Tile&) { return true; });
    if (static_cast<float>(tiles) > AlmostEmptyRemoveAllTilesLeft * static_cast<float>(_grid.CellCount())) return false;
    ActionTweenShakeBoard shake{.ShakeSettingsType = ShakeSettingsType::ClearBoard};
    for (const Cell& cell : _grid.Cells())
        if (!cell.HasTile()) shake.EmptyCells.Add(cell.Coords());
    SpecialTileSystem::AlmostEmptyRemoveAllTiles(_turn, _turn.queue);
    _almostEmptyCooldown = AlmostEmptyRemoveAllTilesCooldownMax;
    _turn.AddAction(shake);
    return true;
}

}  // namespace Zelk
