#include "match3/playback/Match3SimulationPlayer.h"

#include "base/Clock.h"
#include "match3/view/GridController.h"

namespace Zelk {

DESCRIBE(Match3SimulationPlayer, BASE(engine::Component));

static SharedTurn Compute(GravitySystem& rules, const LevelState& level, const PlayerInput& input,
                          const SimulationInputParams& params, const AssistParamsProvider* assist, int follows) {
    auto turn = std::make_shared<ComputedTurn>();
    turn->follows = follows;
    turn->record.Clear(input);
    turn->after = level;
    turn->after.grid = level.grid.Clone();
    turn->after.grid.RefreshMultiSizeMarks();
    rules.CreateSimulation(turn->after, input, params, turn->record, assist);
    return turn;
}

void Match3SimulationPlayer::OnCreate() {
    _board = GetComponent<GridController>();
    _board->Felt.Add(this, [this](ImpactPreset impact) { Events.Haptic(impact); });
}

void Match3SimulationPlayer::RunInitializeBoardProcess(const LevelState& level, SimulationInputParams params) {
    Complete();
    _params = std::move(params);
    _assist = nullptr;
    auto settings = std::make_shared<SimulationSettings>(*_params.Settings);
    M3Settings::Get().ApplyTo(*settings);
    _params.Settings = settings;
    _level = SettleNewBoard(level)->after;
    _changes++;
    _shuffleCount = 0;
    _shown = _level.grid;
    _board->Clear();
    _board->SetupGrid(_shown);
    _board->Prepare(settings->Spawners);
    _board->Tiles().Update(_shown);
}

// With other colours a board without a move may get one. If none does, the level begins with the last.
SharedTurn Match3SimulationPlayer::SettleNewBoard(LevelState level) {
    constexpr int attempts = 10;
    const auto settle = [&] { return Compute(FreeRules(), level, PlayerInputNone(), _params, nullptr, 0); };
    const auto hasFailed = [](const SharedTurn& turn) {
        return turn->record.Result == SimulationResult::SuccessShuffleLose;
    };
    SharedTurn turn = settle();
    if (!hasFailed(turn)) return turn;
    const std::string& uid = _params.LevelUid;
    base::LogError("Failed to start game due to failed shuffle. Trying to restart {} times. (levelUid={})", attempts,
                   uid);
    for (int attempt = 1; attempt <= attempts; attempt++) {
        level.random = turn->after.random;
        turn = settle();
        if (!hasFailed(turn)) {
            base::LogError("Restart success at attempt {}. (levelUid={})", attempt, uid);
            return turn;
        }
        base::LogError("Failed restart attempt {}. (levelUid={})", attempt, uid);
    }
    base::LogError("All {} restart attempts failed due to failed shuffle. Level is not playable.", attempts);
    return turn;
}

void Match3SimulationPlayer::SetAssist(AssistParamsProvider assist) {
    _assist = std::make_shared<const AssistParamsProvider>(std::move(assist));
}

base::Async<SharedTurn> Match3SimulationPlayer::Simulate(PlayerInput input) {
    InputTaken(input);
    FreeRules();
    auto work = [rules = _rules, level = std::make_shared<LevelState>(_level), input, params = _params,
                 assist = _assist,
                 follows = _changes] { return Compute(*rules, *level, input, params, assist.get(), follows); };
    SharedTurn turn = co_await base::Work(std::move(work));
    co_return turn;
}

SharedTurn Match3SimulationPlayer::SimulateSync(const PlayerInput& input) {
    return Compute(FreeRules(), _level, input, _params, _assist.get(), _changes);
}

// One belongs to one thread: those that still compute elsewhere are left to it.
GravitySystem& Match3SimulationPlayer::FreeRules() {
    if (!_rules || _rules.use_count() > 1) _rules = std::make_shared<GravitySystem>();
    std::atomic_thread_fence(std::memory_order_acquire);  // what the last one wrote there is seen here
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
    turn->record.DebugValidate();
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
        _shown.RefreshMultiSizeMarks();
    }
    _level = turn->after;
    const SharedTurn played = turn;
    _playing.push_back(std::make_shared<PlayedTurn>(std::move(turn), firstPlace, _shown, *_board, Events));
    _shuffleCount += played->record.ShuffleCount;
    SimulationStarted.Guarded(*played);
    if (!IsActive())
        Complete();  // no frames come to a board that is switched off
    else if (_playing.size() == 1)
        std::shared_ptr(_playing.front())->Step(0, nullptr);  // without waiting for the next frame
    return true;
}

void Match3SimulationPlayer::Change(const std::function<void(LevelState&)>& change) {
    Complete();
    change(_level);
    _changes++;
    _shown = _level.grid;
    _board->Tiles().Update(_shown);
}

// Each action waits for others to the next step, so a slow machine takes several steps a frame: a turn lasts as long
// everywhere. After a hitch the board goes on where it was.
void Match3SimulationPlayer::OnUpdate() {
    constexpr float longestStep = 1 / 60.0f, longestFrame = 0.25f;
    const float frame = std::min(base::Clock::Delta(), longestFrame);
    const int steps = std::max(1, static_cast<int>(std::ceil(frame / longestStep - 0.1f)));
    for (int step = 0; step < steps; step++) Advance(frame / static_cast<float>(steps));
}

void Match3SimulationPlayer::Advance(float seconds) {
    // Nobody likes to see tiles hang in the air because others come first: then all goes faster and faster.
    const bool isHeldUp = std::any_of(_playing.begin(), _playing.end(), [](auto& turn) { return turn->IsHeldUp(); });
    _heldUpFor = isHeldUp ? _heldUpFor + seconds : 0;
    const float pace = std::min(1 + 10 * _heldUpFor, 8.0f) * (IsPlaying() ? _playing.front()->Pace() : 1);
    seconds *= pace;
    _board->SetPace(pace);
    if (!IsPlaying()) return;
    // Whoever hears of an action may complete the turn in the middle of its step.
    const auto playing = _playing;
    CellSet earlier;
    for (const auto& turn : playing) {
        if (_playing != playing) return;
        turn->Step(seconds, turn != playing.front() ? &earlier : nullptr);
        if (playing.size() > 1) earlier = earlier | turn->PendingCells();
    }
    if (_playing != playing) return;
    _board->Ticks().Update(seconds);
    while (_playing.size() > 1 && _playing.front()->IsDone() && !_playing.front()->IsGivenUp()) {
        _playing.front()->Finish();
        _playing.erase(_playing.begin());
    }
    if (_playing.front()->IsGivenUp()) return Complete();
    if (_playing.size() != 1 || !_playing.front()->IsDone() || !_board->Ticks().AllFrozen()) return;
    if (const std::string difference = _shown.FirstDifference(_level.grid); !difference.empty())
        base::LogError("The screen has played another board than the rules: {}", difference);
    Complete();
}

// The level has its board already, so nothing is applied twice and nothing is lost.
SharedTurn Match3SimulationPlayer::CompleteBoard() {
    if (_playing.empty()) return nullptr;
    const auto done = std::exchange(_playing, {});
    _shown = _level.grid;
    if (!_board) return done.back()->Turn();
    if (!done.back()->IsDone() || done.size() > 1) _board->OnSkip();
    _board->Ticks().Clear();
    _board->Tiles().Update(_shown);
    for (const auto& turn : done) turn->Finish();
    return done.back()->Turn();
}

void Match3SimulationPlayer::Complete() {
    if (const SharedTurn last = CompleteBoard()) SimulationEnded.Guarded(*last);
}

void Match3SimulationPlayer::Hide() {
    CompleteBoard();
    _changes++;  // a turn that is still being computed is for a level that is gone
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
