/*
 * Takes swipes and taps, has the player compute the turn they stand for, and moves the two tiles
 * of a swap meanwhile. A swipe on a tile becomes a wish, which TryWish grants at once or OnUpdate
 * tries again each frame until its patience runs out. A granted wish goes on to TrySwap or Tap,
 * and these end in Simulate and Play. While _isBusy is set or a lock is held, MayBegin refuses to
 * start anything new.
 */
#include "match3/view/SwapMachine.h"

#include "base/Clock.h"
#include "engine/motion/Tween.h"
#include "match3/view/M3Settings.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

using engine::Vec2;

DESCRIBE(SwapMachine, BASE(engine::Component), FIELD(listensToBoard));

void SwapMachine::OnCreate() {
    _board = GetComponent<GridController>();
    _player = GetComponent<Match3SimulationPlayer>();
    // With the flag off, ProcessSwap and ProcessTap are left for others to call, but tiles still
    // react to being pressed.
    if (listensToBoard) {
        _board->Swiped.Add(this, &SwapMachine::ProcessSwap);
        _board->Tapped.Add(this, [this](Coords cell) { ProcessTap(cell, 1); });
        _board->DoubleTapped.Add(this, [this](Coords cell) { ProcessTap(cell, 2); });
    }
    _board->Pressed.Add(this, [this](Coords cell) { Press(cell, true); });
    _board->Released.Add(this, [this](Coords cell) { Press(cell, false); });
}

void SwapMachine::Press(Coords cell, bool isPressed) const {
    if (TileView* view = _board->TileMeant(cell)) view->Animator.Press(isPressed);
}

// Locks are counted: with two holders, input stays shut until both have let go. Calls must come in
// pairs, since MayBegin asks for exactly 0. Locking also drops the waiting wish, which would
// otherwise come true after the unlock.
void SwapMachine::LockInput(bool locked) {
    _locks += locked ? 1 : -1;
    if (locked) _wish = {};
}

bool SwapMachine::MayBegin(Coords cell) const {
    return !_isBusy && _locks == 0 && _player->Level().grid.GetCell(cell) && _player->IsSettled(cell);
}

void SwapMachine::ProcessSwap(Coords first, Coords second) {
    const TileView* view = _board->TileMeant(first);
    if (!view) {
        // Without a tile under the finger there is no id to remember, so such a swap happens now
        // or not at all.
        if (MayBegin(first) && MayBegin(second)) TrySwap(first, second);
        return;
    }
    const Coords way = second - first;
    // The neighbour is looked for beside the place where the tile is at this moment, which may lie
    // between cells while it falls. Its id is kept so that TryWish can tell whether the two are
    // still neighbours later.
    const TileView* other = _board->Tiles().Under(view->Motion.Position() + TileMotionController::ToPoint(way));
    const Wish wish{view->TileId(), other ? other->TileId() : Tile::NoId, way, M3Settings::Get().WishPatience};
    const Wish earlier = std::exchange(_wish, wish);
    // Waiting makes sense while a turn is computed or played. On a board at rest nothing would
    // change, so the wish is given up at once and the tile is nudged.
    const bool mayWait = _locks == 0 && (_isBusy || _player->IsPlaying());
    if (TryWish()) {
        // TryWish has emptied _wish. A tap that was waiting is put back, so a swap elsewhere does
        // not cost the player his power-up; an older swap is forgotten.
        if (earlier.IsTap()) _wish = earlier;
    } else if (!mayWait) {
        GiveUpWish();
    }
}

void SwapMachine::ProcessTap(Coords coords, int count) {
    // A hasty second tap means the power-up that has just gone off, not the one that falls into its place.
    constexpr double doubleTap = 0.3;
    if (coords == _firedFrom && base::Clock::Time() - _firedAt < doubleTap) return;
    const int enough = M3Settings::Get().TapsToFire;
    // With TapsToFire at 2, the first tap goes on as a single tap and the second fires. With 1,
    // the first one fires and the report of a double tap ends here.
    if (count > enough) return;
    TileView* view = _board->TileMeant(coords);
    // A tile drawn over this cell may still belong to another one. Without this check the tap
    // would go to whatever the grid has here instead of the tile under the finger.
    const bool isThere = !view || view->Motion.CurrentlyOnCoords() == coords;
    if (isThere && MayBegin(coords)) return void(Tap(coords, count == enough));
    if (!view || _locks > 0) return;
    view->AnswerTap();
    if (count == enough && view->ShownTile().IsAnyOf(TileState::TriggerByDTap))
        _wish = {view->TileId(), view->TileId(), Coords::Zero, M3Settings::Get().TapPatience};
}

void SwapMachine::OnUpdate() {
    if (_wish.tileId == Tile::NoId || TryWish()) return;
    const bool isThere = _board->Tiles().GetTileViewById(_wish.tileId);
    if (!isThere || (_wish.patience -= base::Clock::Delta()) <= 0) GiveUpWish();
}

// True if it was granted, or never can be: the tile has got another neighbour.
bool SwapMachine::TryWish() {
    const TileView* view = _board->Tiles().GetTileViewById(_wish.tileId);
    if (!view || !view->Motion.IsFrozen()) return false;
    const Coords cell = view->Motion.CurrentlyOnCoords(), other = cell + _wish.way;
    if (!MayBegin(cell) || !MayBegin(other)) return false;
    // A tap has a zero way, so this compares the tile with its own cell. For a swap, another tile
    // on the neighbouring cell ends the wish.
    if (_player->ShownGrid().GetCell(other)->Tile.Id != _wish.otherId) {
        GiveUpWish();
    } else if (std::exchange(_wish, {}).IsTap()) {
        Tap(cell, true);
    } else {
        TrySwap(cell, other);
    }
    return true;
}

// A tap lapses without a sign, a swap shows a nudge.
void SwapMachine::GiveUpWish() {
    const Wish given = std::exchange(_wish, {});
    if (!given.IsTap()) Nudge(given.tileId, given.way);
}

// It would, but it cannot.
void SwapMachine::Nudge(int tileId, Coords way) const {
    TileView* view = _board->Tiles().GetTileViewById(tileId);
    if (view && view->Motion.IsFrozen())
        view->Animator.Play(TileGesture::ShortSwipe, {.direction = TileMotionController::ToPoint(way)});
}

// Seconds for one swap: a speed of 4 gives 0.25.
static float SwapTime() { return 1 / M3Settings::Get().SwapSpeed; }

void SwapMachine::Slide(TileView* view, Coords to) const {
    if (!view) return;
    // The slide back starts on the same view as the slide out, and two tweens would pull it both
    // ways.
    engine::Tween::KillAll(*view);
    view->Motion.SetMode(TileTransformMode::SwapControlled);
    const Vec2 from = view->Motion.Position(), end = TileMotionController::ToPoint(to);
    // The view may be gone or under another mode before the tween ends; then the tween no longer
    // moves it.
    engine::Tween::Value(view, 0.0f, 1.0f, SwapTime(), [moved = base::Ref(view), from, end](float share) {
        if (moved && moved->Motion.Mode() == TileTransformMode::SwapControlled)
            moved->Motion.QuadLerpPos(from, end, share);
    }).SetEase(engine::Ease::Linear);
}

// Crates, chains and walls do not even try.
void SwapMachine::TrySwap(Coords first, Coords second) {
    // One of the cells may be empty, but not both.
    if (_board->IsSwappableCell(first) && _board->IsSwappableCell(second) &&
        _board->IsSwapAllowedBetween(first, second) && (_board->HasTile(first) || _board->HasTile(second))) {
        Swap(first, second);
        return;
    }
    // A refused swap computes no turn and leaves _isBusy alone, yet listeners still hear of it.
    Nudge(_player->ShownGrid().GetCell(first)->Tile.Id, second - first);
    OnSwapAnimationEnded(first, second, false);
}

static bool IsCarried(TileSpeciality speciality) {
    using enum TileSpeciality;
    return speciality == RowBreaker || speciality == ColumnBreaker || speciality == Bomb;
}

// A propeller that is swapped with a rocket or a bomb rises over it, just as the two will fly.
static bool TakesOff(TileView& propeller, TileView& load) {
    // The order of the arguments decides who rises, so Swap asks both ways round.
    if (propeller.ShownTile().Speciality != TileSpeciality::Propeller || !IsCarried(load.ShownTile().Speciality))
        return false;
    const auto moveBy = [](float height, float degrees) {
        return [=](float share, TileAnimator::Pose& pose) {
            // The full height is reached at half the time. At a share of 0.25 the propeller is
            // 0.135 up and has turned by 180 degrees; from 0.5 on it stays at 0.27 and 360. As the
            // travel lasts two swap times, that is just when the slide ends.
            const float part = std::min(2 * share, 1.0f);  // and stays so until the turn begins
            pose.offset.y += height * part;
            pose.angle += degrees * part;
        };
    };
    propeller.Animator.Travel(2 * SwapTime(), moveBy(0.27f, -360));
    load.Animator.Travel(2 * SwapTime(), moveBy(-0.3f, 0));
    // The load goes first so that the propeller ends up in front of it.
    load.Owner().MoveToFront();
    propeller.Owner().MoveToFront();
    return true;
}

base::Async<> SwapMachine::Swap(Coords first, Coords second) {
    _lastSwapDirection = second - first;
    _isBusy = true;
    base::Ref<TileView> one = _board->Tiles().GetTileViewByCoord(_player->ShownGrid(), first);
    base::Ref<TileView> other = _board->Tiles().GetTileViewByCoord(_player->ShownGrid(), second);
    // Has to be asked before other may be cleared below, because both tiles are needed for it.
    const bool takesOff = one && other && (TakesOff(*one, *other) || TakesOff(*other, *one));
    // A booster joins another where that one stands.
    if (one && other && one->ShownTile().IsBoost() && other->ShownTile().IsBoost()) other = nullptr;
    AudioProxy::PlaySound("TileSwap");
    const Vec2 way = TileMotionController::ToPoint(second - first);
    if (!takesOff)
        _board->Fx().Spawn(FxType::Swap, TileMotionController::ToPoint(first) + way / 2,
                           {.angle = way.x == 0 ? 90.0f : 0});
    if (one && !takesOff) {
        one->Owner().MoveToFront();
        one->Animator.Play(TileGesture::Swap);
    }
    Slide(one.Get(), second);
    Slide(other.Get(), first);
    // Started before the wait, so that the slide covers the time the computation takes.
    auto computing = _player->Simulate(PlayerInputSwap(first, second));
    co_await base::Seconds(SwapTime());
    SharedTurn turn;
    try {
        turn = co_await computing;
    } catch (const std::exception& error) {
        // The turn stays empty, so a failure looks like a swap that did nothing: the tiles slide
        // back.
        base::LogError("A swap could not be played: {}", error.what());
    }
    bool isMove = turn && turn->record.IsNotEmpty();
    if (!isMove) {
        AudioProxy::PlaySound("TileSwapCancel");
        Slide(one.Get(), first);
        Slide(other.Get(), second);
        // _isBusy is still set here, so no other turn starts from cells whose tiles are on their
        // way back.
        co_await base::Seconds(SwapTime());
    }
    const auto place = [&](bool areSwapped) {
        if (one) one->Motion.SetPosAndFreeze(areSwapped ? second : first);
        if (other) other->Motion.SetPosAndFreeze(areSwapped ? first : second);
    };
    place(isMove);
    _isBusy = false;
    // Play can still refuse the turn. The tiles are then put back without a slide, and the event
    // reports no move.
    if (isMove && !_player->Play(turn)) {
        isMove = false;
        place(false);
    }
    OnSwapAnimationEnded(first, second, isMove);
}

base::Async<> SwapMachine::Tap(Coords coords, bool fires) {
    _isBusy = true;
    SharedTurn turn;
    try {
        turn = co_await _player->Simulate(fires ? PlayerInputDoubleTap(coords) : PlayerInputSingleTap(coords));
    } catch (const std::exception& error) {
        base::LogError("A tap could not be played: {}", error.what());
    }
    _isBusy = false;
    // Play is reached just for a turn that did something.
    const bool isMove = turn && turn->record.IsNotEmpty() && _player->Play(turn);
    if (isMove) {
        _firedFrom = coords;
        _firedAt = base::Clock::Time();
    }
    // After a move the tile may have gone off, so the answer is shown only when nothing happened.
    TileView* view = isMove ? nullptr : _board->Tiles().GetTileViewOver(_player->ShownGrid(), coords);
    if (view) view->AnswerTap();
    OnTapInput(coords, isMove);
}

}  // namespace Zelk
