#include "match3/playback/Match3SimulationPlayer.h"

#include "base/Clock.h"
#include "match3/view/GridController.h"

namespace Zelk {

DESCRIBE(Match3SimulationPlayer, BASE(engine::Component));

static SharedTurn Compute(GravitySystem& rules, const LevelState& level, const PlayerInput& input,
                          const SimulationInputParams& params, int follows) {
    auto turn = std::make_shared<ComputedTurn>();
    turn->follows = follows;
    turn->record.Clear(input);
    turn->after = level;
    turn->after.grid = level.grid.Clone();
    turn->after.grid.RefrehsAllCellsMultisizeCaches();
    rules.CreateSimulation(turn->after, input, params, turn->record);
    return turn;
}

void Match3SimulationPlayer::OnCreate() { _board = GetComponent<GridController>(); }

void Match3SimulationPlayer::RunInitializeBoardProcess(const LevelState& level, SimulationInputParams params) {
    Complete();
    _params = std::move(params);
    _level = Compute(FreeRules(), level, PlayerInputNone(), _params, 0)->after;
    _changes++;
    _shown = _level.grid;
    _board->Clear();
    _board->SetupGrid(_shown);
    _board->Tiles().Update(_shown);
}

base::Async<SharedTurn> Match3SimulationPlayer::Simulate(PlayerInput input) {
    FreeRules();
    auto work = [rules = _rules, level = std::make_shared<LevelState>(_level), input, params = _params,
                 follows = _changes] { return Compute(*rules, *level, input, params, follows); };
    SharedTurn turn = co_await base::Work(std::move(work));
    co_return turn;
}

SharedTurn Match3SimulationPlayer::SimulateSync(const PlayerInput& input) {
    return Compute(FreeRules(), _level, input, _params, _changes);
}

// One belongs to one thread: those that still compute elsewhere are left to it.
GravitySystem& Match3SimulationPlayer::FreeRules() {
    if (!_rules || _rules.use_count() > 1) _rules = std::make_shared<GravitySystem>();
    return *_rules;
}

// Whether a new turn finds the board just as the last one has left it. Some kinds fill up again in between, and what
// covers several cells is marked anew: such boards come to rest first.
static bool GoesOnUnchanged(const Grid& grid) {
    for (const Cell& cell : grid.Cells())
        if (cell.HasMultiSizeCellReference()) return false;
    return grid.Clone().IsSameAs(grid);
}

// Where the turn begins, be it with a finger or with an item. What is for the whole board waits for it anyway.
static FixedList<Coords, 2> TouchedCells(const PlayerInput& input) {
    if (input.Type != PlayerInputType::Item) return input.AffectedCoordinates();
    if (HasAny(input.Item, BoosterItem::Reshuffle | BoosterItem::Rain)) return {};
    FixedList<Coords, 2> cells{input.First};
    if (input.Item == BoosterItem::Wind) cells.Add(input.Second);
    return cells;
}

bool Match3SimulationPlayer::Play(SharedTurn turn) {
    if (turn->follows != _changes) {
        base::LogError("The level has changed since this turn was computed: {}", turn->record.Input.ToString());
        return false;
    }
    _changes++;
    // The two tiles of a swap have changed places already.
    const auto touched = TouchedCells(turn->record.Input);
    const bool mayOverlap =
        GoesOnUnchanged(_level.grid) && std::all_of(touched.begin(), touched.end(), [&](Coords cell) {
            const TileView* view = _board->Tiles().GetTileViewByCoord(_shown, cell);
            return IsFinal(cell) &&
                   (!view || (!view->Motion.IsFalling() && touched.Contains(view->Motion.CurrentlyOnCoords())));
        });
    if (!mayOverlap) Complete();
    int firstPlace = 0;
    if (IsPlaying()) {
        const PlayedTurn& last = *_playing.back();
        firstPlace = last.FirstPlace() + last.Record().Actions.Count();
    } else {
        _shown = _shown.Clone();
        _shown.RefrehsAllCellsMultisizeCaches();
    }
    _level = turn->after;
    const SharedTurn played = turn;
    _playing.push_back(std::make_unique<PlayedTurn>(std::move(turn), firstPlace, _shown, *_board, Events));
    SimulationStarted(*played);
    if (_playing.size() == 1) _playing.front()->Step(0, nullptr);  // without waiting for the next frame
    return true;
}

void Match3SimulationPlayer::Change(const std::function<void(LevelState&)>& change) {
    Complete();
    change(_level);
    _changes++;
    _shown = _level.grid;
    _board->Tiles().Update(_shown);
}

void Match3SimulationPlayer::OnUpdate() {
    // Nobody likes to see tiles hang in the air because others come first: then all goes faster and faster.
    const bool isHeldUp = std::any_of(_playing.begin(), _playing.end(), [](auto& turn) { return turn->IsHeldUp(); });
    _heldUpFor = isHeldUp ? _heldUpFor + base::Clock::Delta() : 0;
    const float seconds = base::Clock::Delta() * std::min(1 + 10 * _heldUpFor, 8.0f);
    CellSet earlier;
    for (size_t i = 0; i < _playing.size(); i++) {
        _playing[i]->Step(seconds, i > 0 ? &earlier : nullptr);
        if (_playing.size() > 1) earlier = earlier | _playing[i]->PendingCells();
    }
    if (_board) _board->Ticks().Update(seconds);
    while (_playing.size() > 1 && _playing.front()->IsDone()) _playing.erase(_playing.begin());
    if (_playing.size() != 1 || !_playing.front()->IsDone() || !_board->Ticks().AllFrozen()) return;
    if (const std::string difference = _shown.FirstDifference(_level.grid); !difference.empty())
        base::LogError("The screen has played another board than the rules: {}", difference);
    Complete();
}

void Match3SimulationPlayer::Complete() {
    if (_playing.empty()) return;
    const auto done = std::exchange(_playing, {});
    _shown = _level.grid;
    if (_board) {
        _board->Ticks().Clear();
        _board->Tiles().Update(_shown);
        _board->DimBoard(false);
    }
    SimulationEnded.Guarded(done.back()->Turn());
}

bool Match3SimulationPlayer::IsFinal(Coords cell) const {
    const Cell* shown = _shown.GetCell(cell);
    const Cell* then = _level.grid.GetCell(cell);
    return shown && then && shown->Tile.Id == then->Tile.Id;
}

bool Match3SimulationPlayer::IsSettled(Coords cell) const {
    if (!IsPlaying()) return true;
    const TileView* view = _board->Tiles().GetTileViewByCoord(_shown, cell);
    return IsFinal(cell) && (!view || (view->Motion.IsFrozen() && view->Motion.CurrentlyOnCoords() == cell));
}

}  // namespace Zelk
