#include "level/HintSystem.h"

#include "base/Clock.h"
#include "base/Random.h"
#include "config/IConfig.h"
#include "config/tables/Levels.h"
#include "match3/rules/assist/MovePickers.h"

namespace Zelk {

DESCRIBE(HintSystem, BASE(ContextedUiBehaviour));

static constexpr float hintLength = 2.5f;  // seconds, on top of the time between two hints

void HintSystem::InitWithContextInternal(IContext& context) {
    const auto times = context.Resolve<IConfig>()->GetDefault<HintSystemConfig>();
    _firstWait = times->InitialHintTime;
    _nextWait = times->HintTime + hintLength;
}

void HintSystem::OnStart() {
    _game = GetComponent<GameController>();
    _board = GetComponent<GridController>();
    _input = GetComponent<SwapMachine>();
}

bool HintSystem::IsPlayerThinking() const {
    return !_game->GameEnded() && !_input->IsInputLocked() && !_input->RunningSwapNow() && !_game->Player().IsPlaying();
}

void HintSystem::OnUpdate() {
    if (!IsPlayerThinking()) {
        _thoughtFor = 0;
        _due = _firstWait;
        _turn++;
        return;
    }
    _thoughtFor += base::Clock::Delta();
    if (_firstWait <= 0 || _thoughtFor < _due) return;
    _due += _nextWait;
    Start(ShowHint());
}

base::Async<> HintSystem::ShowHint() {
    const int turn = _turn;
    const auto search = [level = _game->Player().Level(), params = _game->Player().Params()] {
        SearchMatchesSystem::Moves moves;
        bool shouldHighlight = false;
        HintSystemMovePicker::GetBestPossibleMoves(level, params, moves, shouldHighlight);
        return moves;
    };
    auto work = base::Work(search);
    const auto moves = co_await work;
    if (turn != _turn || moves.empty()) co_return;
    Show(moves[base::Random::Shared().Range(0, int(moves.size()))]);
}

void HintSystem::Show(const PossibleMove& move) const {
    const Grid& grid = _game->Player().ShownGrid();
    const Coords first = move.FirstCell, second = move.SecondCell, way = second - first;
    for (const Coords cell : move.GetAllInvolvedCoords()) {
        TileView* view = _board->Tiles().GetTileViewByCoord(grid, cell);
        if (!view) continue;
        const int side = cell == first ? 1 : cell == second ? -1 : 0;
        if (side != 0 && first != second) {
            view->Animator.Hint({float(side * way.X), float(side * way.Y)});
        } else {
            view->Animator.Swell(0.12f, 0.7f);
        }
    }
}

}  // namespace Zelk
