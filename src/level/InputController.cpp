/*
 * Turns presses, swipes and lifts from the board into swaps and taps for the swap machine, or into
 * steps of the booster in hand. OnPressed decides which of the two a gesture is and keeps that in
 * _state.IsAiming; OnSwiped and OnLifted follow it. Booster steps pass through BoostFor, which
 * checks the cell afresh, and Aim, which uses the booster or marks its first cell.
 */
#include "level/InputController.h"

#include "base/Clock.h"
#include "match3/view/M3Settings.h"

namespace Zelk {

DESCRIBE(InputController, BASE(engine::Component), FIELD(_beside));

void InputController::OnCreate() {
    _game = GetComponent<GameController>();
    _swapMachine = GetComponent<SwapMachine>();
    _board = GetComponent<GridController>();
    _board->Pressed.Add(this, &InputController::OnPressed);
    _board->Swiped.Add(this, &InputController::OnSwiped);
    _board->Tapped.Add(this, &InputController::OnLifted);
    _swapMachine->OnTapInput.Add(this, [this](Coords, bool isMove) {
        if (isMove) UnselectTileAndClearState();
    });
    _beside->Clicked.Add(this, [this] {
        if (_game->IsAllowedToUseBooster(Coords::OutOfGrid)) _messages->TriggerEventNextFrame(BoosterInputCancelled{});
    });
}

void InputController::InitializeByContext(IContext& context) {
    _boostButtons = context.Resolve<BoostButtonsController>();
    _messages = context.Resolve<MessageDispatcher>();
    _state = {};
}

// A finger that is down keeps its meaning.
void InputController::UnselectTileAndClearState() {
    // Cell, lift time and tap count fall back to their defaults, so the next press counts as a
    // first tap.
    _state = {.StartTime = _state.StartTime, .IsAiming = _state.IsAiming};
    OnTileUnselected();
}

void InputController::OnPressed(Coords cell) {
    if (!_boostButtons) return;
    const double now = base::Clock::Time();
    // After a lift at 10.0, a press on the same cell at 10.4 is the second tap; at 10.6 the count
    // starts again at 1.
    const bool goesOn = cell == _state.FirstCoords && now - _state.LastUpTime <= TapMaxDuration;
    // IsAiming is set even if BoostFor refuses the cell, so a refused aim does not turn into a
    // swap or tap.
    _state = {cell, now, _state.LastUpTime, goesOn ? _state.TapCount + 1 : 1, bool(_boostButtons->CurrentBoost())};
    OnTileUnselected();
    if (const auto boost = BoostFor(cell)) Aim(*boost, boost->OnStart(_game->Player().Level().grid, cell));
}

void InputController::OnSwiped(Coords from, Coords towards) {
    // A swipe ends the series of taps: the next press on this cell is a first one.
    _state.FirstCoords = Coords::OutOfGrid;
    if (!_state.IsAiming) return AutoSwap(from, towards);
    if (const auto boost = BoostFor(from)) Aim(*boost, boost->OnDown(towards));
}

// The finger has left the cell on which it came down.
void InputController::OnLifted(Coords cell) {
    _state.LastUpTime = base::Clock::Time();
    if (_state.IsAiming) {
        if (const auto boost = BoostFor(cell)) boost->OnUp(cell);
        return;
    }
    if (_board->HasSwappableTile(cell)) OnTileSelected(cell);
    // Short and long holds leave a gap: after 0.7 seconds the tile is selected, but neither a tap
    // nor a long hold follows.
    const double held = _state.LastUpTime - _state.StartTime;
    // Where the first tap has set something off, the second meant the same.
    if (held <= TapMaxDuration && _state.TapCount == 2 && !_game->Player().IsPlaying()) OnTileDoubleTapEvent(cell);
    if (held <= TapMaxDuration) Tap(cell, _state.TapCount);
    if (held >= LongHoldTapDuration) OnTileLongHoldEvent(cell);
}

void InputController::AutoSwap(Coords first, Coords second) {
    if (!_game->GameEnded() && _game->AreTilesAllowedToSwap(first, second)) _swapMachine->ProcessSwap(first, second);
}

// Any tap beyond those that it takes fires too.
void InputController::Tap(Coords cell, int count) {
    if (_game->GameEnded() || !_game->IsTileAllowedToTap(cell)) return;
    _swapMachine->ProcessTap(cell, std::min(count, M3Settings::Get().TapsToFire));
}

// --- With a booster in hand ---

// None for a cell whose tile is about to go: the player would hit what he has not seen yet.
std::shared_ptr<BoostHandlerBase> InputController::BoostFor(Coords cell) const {
    const bool mayAim =
        !_game->IsInputLocked() && _game->IsAllowedToUseBooster(cell) && _game->Player().IsSettled(cell);
    // Null means either no booster or a cell that may not be aimed at; callers do nothing in both
    // cases.
    return mayAim ? _boostButtons->CurrentBoost() : nullptr;
}

// An aim with a value is complete and is spent at once. Otherwise a first cell that the handler
// has kept is highlighted and selected while the player picks the next.
void InputController::Aim(const BoostHandlerBase& boost, const BoostHandlerBase::Aim& aim) {
    if (aim) {
        OnTileUnselected();
        _boostButtons->Use(*aim);
    } else if (boost.FirstCoords) {
        CellSet first;
        first.Add(*boost.FirstCoords);
        _board->Highlights().HighlightCells(first);
        OnTileSelected(*boost.FirstCoords);
    }
}

}  // namespace Zelk
