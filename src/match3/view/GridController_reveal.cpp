/*
 * Brings the board in and lets it drop off when the level is lost. RevealGrid gives every tile its
 * delayed entrance at the start, then goes along frame by frame to spread the floor and play the
 * sounds, and ends with a wave from the middle. Its timing must agree with the delays in
 * StartTileReveal, as the two share only the settings. Raising _reveals, as Clear and
 * ForceFinishReveal do, stops it at its next frame.
 */
#include "base/Clock.h"
#include "match3/view/GridController.h"
#include "ui/audio/AudioProxy.h"

// How the board comes and goes. The tiles stand in their cells all the while: only their pictures travel.
namespace Zelk {

using engine::Vec2;
using Pose = TileAnimator::Pose;

// It grows as it falls, so that it has room behind the one before it, and is upright just as it lands.
static void SpinIn(TileAnimator& tile, float height, float seconds, float delay) {
    // The values are captured by copy, since the course is still used after this call has
    // returned. With height 4 the offset is 4 at first, 3 at half the time and 0 at the end, so it
    // falls faster and faster; it is fully opaque after a quarter.
    const auto course = [height, seconds](float share, Pose& pose) {
        const BoardRevealSettings& settings = M3Settings::Get().BoardRevealSettings;
        pose.offset.y += height * (1 - share * share);
        pose.angle -= settings.RotationSpeed * seconds * (1 - share);
        pose.scale *= engine::Lerp(settings.StartScale, 1.0f, share);
        pose.alpha *= engine::Clamp01(share * 4);
    };
    tile.Travel(seconds, course, delay);
    tile.Play(TileGesture::Settle, {.delay = delay + seconds});
}

float GridController::StartTileReveal() {
    const BoardRevealSettings& settings = M3Settings::Get().BoardRevealSettings;
    const int height = _floor.grid->Height;
    // Even without a falling tile, the reveal lasts until the floor has spread.
    float last = settings.BoardRevealTime;
    for (TileView* view : _tiles->GetAllTileViews()) {
        const int row = view->Motion.CurrentlyOnCoords().Y;
        const float delay = settings.BoardRevealTime + settings.RowsRevealDelay * static_cast<float>(row);
        // Such a tile appears in its place when its row is due, and does not prolong the reveal.
        if (!CanTileHaveAnimatedReactions(view->ShownTile())) {
            view->AppearAfter(delay);
            continue;
        }
        const float seconds = settings.FallingTime(row, height);
        // All start from just above the top row: on a board 9 high, row 0 falls 9 cells and row 8
        // falls 1.
        SpinIn(view->Animator, static_cast<float>(height - row), seconds, delay);
        last = std::max(last, delay + seconds);
    }
    return last;
}

void GridController::StartRevealShockwave() {
    const Vec2 middle = GetCenter();
    for (TileView* view : _tiles->GetAllTileViews()) {
        if (!CanTileHaveAnimatedReactions(view->ShownTile())) continue;
        const Vec2 way = view->Motion.Position() - middle;
        // The delay grows with the distance from the middle, and a corner waits the longest. On 9
        // by 9 cells a corner is 5.66 away, so a tile 4 away waits about 0.71 of that time.
        const float delay = M3Settings::Get().BoardRevealSettings.ShockwaveMaxDelay *
                            engine::InverseLerp(0, middle.Length(), way.Length());
        view->Animator.Play(TileGesture::Shockwave, {.direction = way.Normalized(), .strength = 0.4f, .delay = delay});
    }
    AudioProxy::PlaySound("Shockwave");
}

base::Async<> GridController::RevealGrid() {
    if (!_floor.grid) co_return;
    const BoardRevealSettings& settings = M3Settings::Get().BoardRevealSettings;
    const int reveal = ++_reveals;
    const float landed = StartTileReveal();
    _tnt->Reveal(settings.BoardRevealTime);
    AudioProxy::PlaySound("BoardRevealStart");
    int rows = 0;
    for (float time = 0; time < landed; time += base::Clock::Delta()) {
        _floor.revealed = engine::Eased(engine::Ease::OutQuad, engine::InverseLerp(0, settings.BoardRevealTime, time));
        // The same moment at which StartTileReveal lets this row go; at most one row sounds in a
        // frame.
        if (rows < _floor.grid->Height &&
            time >= settings.BoardRevealTime + settings.RowsRevealDelay * static_cast<float>(rows)) {
            AudioProxy::PlaySound("TileRowRevealSpawn");
            rows++;
        }
        co_await base::NextFrame();
        // Asked right after the wait, before the grid is used again, because Clear may have taken
        // it away meanwhile.
        if (reveal != _reveals) co_return;
    }
    _floor.revealed = 1;
    AudioProxy::PlaySound("BoardRevealTileSettle");
    StartRevealShockwave();
    co_await base::Seconds(settings.ShockwaveMaxDelay);
}

void GridController::ForceFinishReveal() {
    // The waiting RevealGrid then ends without its landing sound and its wave, so what it would
    // have left behind is set here.
    _reveals++;
    _floor.revealed = 1;
    _tnt->FinishReveal();
    for (TileView* view : _tiles->GetAllTileViews()) {
        view->Animator.FinishTravel();
        view->FinishAppearing();
        if (view->Animator.IsPlaying(TileGesture::Settle)) view->Animator.Settle();
    }
}

void GridController::PlayFallGridOnGameLose(bool returnBack) {
    const GridFallAnimSettings& settings = M3Settings::Get().GridFallAnim;
    bool isAnyFalling = false;
    for (TileView* view : _tiles->GetAllTileViews()) {
        // On the way back a ticking tile is treated like the others. One with Tornado stays where
        // it is both ways.
        if (Has(view->LayerState(), TileLayerState::Ticking) && !returnBack) {
            _fx->Spawn(FxType::TickingBombExplodeLose, view->Middle());
            view->Animator.Hide();
        } else if (!Has(view->LayerState(), TileLayerState::Tornado)) {
            view->Animator.AnimateFallGridOnLevelLose(settings, returnBack);
            isAnyFalling = true;
        }
    }
    if (isAnyFalling) AudioProxy::PlaySound(settings.StartSoundFxUid);
}

}  // namespace Zelk
