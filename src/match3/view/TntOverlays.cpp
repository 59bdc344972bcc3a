/*
 * Lays one view over each TNT crate of the grid and then keeps comparing the two. SetGrid builds
 * the list; each Update refreshes a crate whose cell is still TNT, and starts a countdown for one
 * whose cell no longer is. When that runs out, Explode removes the view and spawns the effects. A
 * view remembers its last count, so that only a change is animated.
 */
#include "match3/view/TntOverlays.h"

#include "engine/assets/Assets.h"
#include "match3/view/GridController.h"

#include <algorithm>

namespace Zelk {

using engine::SceneObject;
using engine::Vec2;

// --- One of them ---

DESCRIBE(TntOverlayView, BASE(engine::Component), FIELD(_scaledPanel), FIELD(_badge), FIELD(_animator),
         FIELD(_targetImage), FIELD(_countText), FIELD(_revealDelay));

void TntOverlayView::Refresh(const std::string& target, int count) {
    if (_targetImage->sprite.Name() != target) _targetImage->sprite = engine::Asset<engine::Sprite>(target);
    const int before = std::exchange(_lastCount, count);
    // The count starts at -1: going from -1 to 5 only writes the text, while 5 to 4 also sets off
    // "collect".
    if (before == count) return;
    _countText->text = std::to_string(count);
    if (before >= 0) _animator->SetTrigger("collect");
}

// A wait that still runs is stopped first, or two of them would switch the panel. With a
// _revealDelay of 1, a delay of 0.3 waits 1 second and a delay of 2 waits 2.
void TntOverlayView::Reveal(float delay) {
    StopAll();
    if (IsActive()) Start(AppearAfter(std::max(delay, _revealDelay)));
}

base::Async<> TntOverlayView::AppearAfter(float delay) {
    _scaledPanel->SetActive(false);
    co_await base::Seconds(delay);
    _scaledPanel->SetActive(true);
    _animator->SetTrigger("appear");
}

void TntOverlayView::FinishReveal() {
    StopAll();
    // The stopped wait had hidden the panel and can no longer bring it back.
    _scaledPanel->SetActive(true);
}

void TntOverlayView::AnswerTap() { _animator->SetTrigger("collect"); }

void TntOverlayView::RunOut() {
    // The crate may run out before it has appeared.
    FinishReveal();
    _countText->text = "0";
    _animator->SetTrigger("destroy");
}

// --- All of a board ---

Vec2 TntOverlays::Overlay::Middle() const {
    // In cells: two by two from (3, 4) give (3.5, 4.5), which PlaceOf turns into (512, 640), the
    // corner where the four meet.
    return TileMotionController::ToPoint(cell) + TileMotionController::ToPoint(size - Coords(1, 1)) / 2;
}

void TntOverlays::SetGrid(const Grid* grid) {
    for (const Overlay& overlay : _overlays) {
        // Explode, which would stop this sound, never comes for a crate that is dropped here.
        if (overlay.untilBlast) _board.StopSound("tnt_ran_out");
        if (overlay.view) overlay.view->Owner().Destroy();
    }
    _overlays.clear();
    _grid = grid;
    // Update reads _grid without a check; that holds because the list stays empty when there is no
    // grid.
    if (!_grid || !_layer || !engine::Assets::IsOpen()) return;
    for (const Cell& cell : _grid->Cells()) {
        if (!cell.Is(CellState::Tnt) || cell.SizeX < 1) continue;
        const engine::Asset<engine::Template> look("board/Tnt");
        if (!look.IsFound()) return;
        SceneObject& object = look->Instantiate(_layer.Get());
        const Overlay overlay{
            cell.Coords(), {cell.SizeX, std::max<int>(cell.SizeY, 1)}, object.GetComponent<TntOverlayView>()};
        object.Rect()->SetAnchors({{0, 0}, {0, 0}});
        object.Rect()->SetSize(TileMotionController::ToPoint(overlay.size) * TileView::Side);
        object.SetLocalPosition({TileView::PlaceOf(overlay.Middle())});
        // The badge is drawn for two by two cells.
        const float scale = std::min(overlay.size.X, overlay.size.Y) < 2 ? 0.6f : 1;
        overlay.view->_badge->SetLocalScale({scale, scale, 1});
        Refresh(overlay, cell);
        _overlays.push_back(overlay);
    }
}

void TntOverlays::Refresh(const Overlay& overlay, const Cell& cell) const {
    TntOverlayView& view = *overlay.view;
    // What is still flying counts as not yet collected: a TntCount of 3 with 2 on their way shows
    // 5.
    const int count = cell.TntCount + view.Collecting.OnTheirWay();
    // Asked before the view takes the new count. A fresh view has -1 and so makes no sound.
    if (view.ShownCount() > 0 && view.ShownCount() != count) _board.PlaySound("tnt_tick0");
    view.Refresh(_board.Tiles().Resources.GetTntTargetGoalSprite(cell.TntTarget, cell.TntKind), count);
}

void TntOverlays::Update(float seconds) {
    std::erase_if(_overlays, [&](Overlay& overlay) {
        if (!overlay.view) return true;
        const Cell* cell = _grid->GetCell(overlay.cell);
        // Once it counts down, the grid is not asked again, whatever the cell has become.
        if (overlay.untilBlast) {
            if ((*overlay.untilBlast -= seconds) > 0) return false;
            Explode(overlay);
            return true;
        }
        if (cell && cell->Is(CellState::Tnt)) {
            Refresh(overlay, *cell);
        } else {
            // It is first reduced in the next call, so "destroy" is set off before the blast even
            // if this time is 0.
            overlay.untilBlast = M3Settings::Get().TntExplosionBusyTime;
            overlay.view->RunOut();
            _board.PlaySound("tnt_ran_out");
        }
        return false;
    });
}

void TntOverlays::Explode(const Overlay& overlay) const {
    overlay.view->Owner().Destroy();
    _board.StopSound("tnt_ran_out");
    _board.PlaySound("tnt_explosion");
    for (int x = 0; x < overlay.size.X; x++)
        for (int y = 0; y < overlay.size.Y; y++)
            _board.Fx().Spawn(FxType::TntDestroy, TileMotionController::ToPoint(overlay.cell + Coords(x, y)));
    // That effect is drawn for five by five cells.
    const float scale = static_cast<float>(std::max(overlay.size.X, overlay.size.Y) + 1) / 5;
    // The longer side counts: two by two cells give (2 + 1) / 5 = 0.6.
    _board.Fx().Spawn(FxType::DoubleBomb, overlay.Middle(), {.scale = scale});
    if (const float seconds = M3Settings::Get().TntShakeBoardDuration; seconds > 0)
        _board.DoTweenShakeBoard(ShakeSettingsType::ClearBoard, seconds);
}

void TntOverlays::Reveal(float delay) {
    for (const Overlay& overlay : _overlays)
        if (overlay.view) overlay.view->Reveal(delay);
}

void TntOverlays::FinishReveal() {
    for (const Overlay& overlay : _overlays)
        if (overlay.view) overlay.view->FinishReveal();
}

TntOverlayView* TntOverlays::At(Coords cell) const {
    for (const Overlay& overlay : _overlays) {
        const Coords within = cell - overlay.cell;
        // One that is about to blow up is no longer found. Two by two from (3, 4) hold (4, 5) but
        // not (5, 4).
        if (!overlay.untilBlast && within.X >= 0 && within.Y >= 0 && within.X < overlay.size.X &&
            within.Y < overlay.size.Y)
            return overlay.view.Get();
    }
    return nullptr;
}

}  // namespace Zelk
