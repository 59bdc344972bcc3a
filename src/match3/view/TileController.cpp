/*
 * Keeps the views that show tiles and uses them again. A view from Take is listed in both _byId
 * and _tileViews while its tile is on the board. ReleaseTileWhenCan moves it to _leaving, where it
 * plays its ending, and Place hands it to _free once that is over. Ghosts go straight to _leaving.
 * Update brings the views in line with a grid, and Place moves them on by a frame.
 */
#include "match3/view/TileController.h"

#include "engine/motion/Tween.h"
#include "engine/ui/RectTransform.h"

#include <algorithm>

namespace Zelk {

using engine::Vec2;

TileView* TileController::GetTileViewById(int tileId) const {
    const auto found = _byId.find(tileId);
    return found == _byId.end() ? nullptr : found->second;
}

// Null for a cell outside the grid, an empty one, or a tile without a view yet.
TileView* TileController::GetTileViewByCoord(const Grid& grid, Coords coords) const {
    const Cell* cell = grid.GetCell(coords);
    return cell && cell->HasTile() ? GetTileViewById(cell->Tile.Id) : nullptr;
}

// Goes by way of the main cell that the grid gives for this one, so the view found may stand on
// another cell.
TileView* TileController::GetTileViewOver(const Grid& grid, Coords coords) const {
    const Cell* cell = grid.GetCell(coords);
    return cell ? GetTileViewByCoord(grid, grid.GetMainCellReference(*cell, false).Coords()) : nullptr;
}

TileView& TileController::GetOrCreateTileView(const Tile& tile) {
    TileView* view = GetTileViewById(tile.Id);
    if (!view) {
        view = &Take();
        _byId[tile.Id] = view;
        _tileViews.push_back(view);
    }
    // Done for a known tile too, so that its view takes on the tile's present state.
    view->UpdateView(tile);
    return *view;
}

const std::vector<TileView*>& TileController::GetAllTileViewsOrdered() {
    // They hardly change places from step to step.
    for (size_t i = 1; i < _tileViews.size(); i++) {
        // An insertion sort by y, then x: goals (1, 0), (0, 1), (0, 0) become (0, 0), (1, 0), (0,
        // 1). A list that is nearly in order takes little more than one pass. The member itself is
        // sorted, so the reference returned shows later changes too.
        TileView* view = _tileViews[i];
        const Vec2 goal = view->Motion.TargetPosition();
        size_t at = i;
        for (; at > 0; at--) {
            const Vec2 other = _tileViews[at - 1]->Motion.TargetPosition();
            if (other.y < goal.y || (other.y == goal.y && other.x <= goal.x)) break;
            _tileViews[at] = _tileViews[at - 1];
        }
        _tileViews[at] = view;
    }
    return _tileViews;
}

TileView* TileController::Under(Vec2 cells) const {
    TileView* nearest = nullptr;
    // The larger of the two distances counts. From (2, 3), a tile at (2.3, 3.5) is 0.5 away and is
    // found; one at (2.3, 3.6) is not.
    float least = 0.55f;  // in each direction: those that fall have a gap between them
    for (TileView* view : _tileViews) {
        const Vec2 away = view->Motion.Position() - cells;
        const float distance = std::max(std::abs(away.x), std::abs(away.y));
        if (distance >= least) continue;
        least = distance;
        nearest = view;
    }
    return nearest;
}

TileView* TileController::StandingOn(Coords cell) const {
    for (TileView* view : _tileViews)
        if (view->Motion.CurrentlyOnCoords() == cell) return view;
    return nullptr;
}

void TileController::Update(const Grid& grid) {
    // Read before the loop adds views: when the board is first filled, tiles are simply there, and
    // later ones play their appearance.
    const bool isFirst = _tileViews.empty();
    for (const Cell& cell : grid.Cells()) {
        if (!cell.HasTile()) continue;
        const bool isNew = !GetTileViewById(cell.Tile.Id);
        TileView& view = GetOrCreateTileView(cell.Tile);
        // Has to be read before the next line moves the view.
        const Vec2 stood = view.Motion.Position();
        view.Motion.SetPosAndFreeze(cell.Coords());
        if (isNew) {
            if (!isFirst) view.Animator.Play(TileGesture::CustomAppear);
            continue;
        }
        // The grid still has this tile, so an ending that had begun is taken back.
        view.Revive();
        for (const TileGesture lasting : {TileGesture::Fall, TileGesture::Shaking, TileGesture::Preactivated})
            view.Animator.Stop(lasting);
        // From the new place to the old. A tile that was at height 5 and belongs at 3 is drawn 2
        // higher at first and glides down from there.
        const Vec2 way = stood - view.Motion.Position();
        if (way != Vec2()) view.Animator.GlideFrom(way, M3Settings::Get().CatchUpTime);
    }
    // A copy, because ReleaseTileWhenCan removes from _tileViews during the loop.
    const std::vector<TileView*> views = _tileViews;
    for (TileView* view : views) {
        const Cell* cell = grid.GetCell(view->Motion.CurrentlyOnCoords());
        // The loop above has put the view of each tile on its cell, so a view whose cell holds
        // another id, or nothing, has lost its tile.
        if (!cell || !cell->HasTile() || cell->Tile.Id != view->TileId()) ReleaseTileWhenCan(view->TileId());
    }
}

void TileController::ReleaseTileWhenCan(int tileId) {
    TileView* view = GetTileViewById(tileId);
    if (!view) return;
    // The id is free at once: if the tile comes back while this view is leaving, it gets a new
    // one.
    _byId.erase(tileId);
    std::erase(_tileViews, view);
    // Has no effect if an ending is already running, which then plays on.
    view->Animator.Destroy(M3Settings::Get().TileDestroyByBooster);
    _leaving.push_back(view);
}

// Since it is in neither _byId nor _tileViews, searches by id or place do not find it. Its course
// is its ending, so Place takes the view back after that time, and the reference should not be
// kept longer.
TileView& TileController::Ghost(const Tile& tile, Vec2 cells, float seconds, TileAnimator::Course course) {
    TileView& view = Take();
    view.UpdateView(tile);
    view.Motion.SetMode(TileTransformMode::ZeroGravity);
    view.Motion.SetPosition(cells);
    view.Animator.Destroy(seconds, std::move(course));
    view.Owner().MoveToFront();
    _leaving.push_back(&view);
    return view;
}

// Views go back at once, without their endings.
void TileController::Clear() {
    for (TileView* view : _tileViews) GiveBack(*view);
    for (TileView* view : _leaving) GiveBack(*view);
    _tileViews.clear();
    _leaving.clear();
    _byId.clear();
}

void TileController::Prepare(TileLayerState layers) {
    std::vector<engine::Asset<TileLook>> looks{TileLook::Common()};
    std::vector<engine::Asset<engine::Sprite>> pictures;
    for (const TileLayer& layer : AllTileLayers()) {
        if (!Has(layers, layer.State)) continue;
        looks.push_back(TileLook::Named(base::ToText(layer.State)));
        // The other states and colours lie on the same page.
        for (const TilePiece& piece : looks.back()->Pieces)
            pictures.emplace_back(Resources.FillIn(piece.Sprite, {})).Get();
    }
    // Replaced once both new lists are complete.
    _looks = std::move(looks);
    _pictures = std::move(pictures);
}

std::span<const FiredCue> TileController::Place(float seconds) {
    // The span returned points into this list, so it holds until the next call.
    _fired.clear();
    for (TileView* view : _tileViews) view->Place(seconds, _fired);
    for (size_t i = 0; i < _leaving.size();) {
        TileView* view = _leaving[i];
        // Placed before the check, so that the last moment of the ending is applied as well.
        view->Place(seconds, _fired);
        if (!view->Animator.IsGone()) {
            i++;
            continue;
        }
        _leaving.erase(_leaving.begin() + static_cast<ptrdiff_t>(i));
        GiveBack(*view);
    }
    return _fired;
}

TileView& TileController::Take() {
    // A view from the pool has its size, anchors and resources from when it was made, and just
    // needs to be switched on.
    if (!_free.empty()) {
        TileView& view = *_free.back();
        _free.pop_back();
        view.Owner().SetActive(true);
        return view;
    }
    auto& view = engine::SceneObject::Create("Tile", _layer.Get()).AddComponent<TileView>();
    view.Owner().Rect()->SetSize({TileView::Side, TileView::Side});
    view.Owner().Rect()->SetAnchors({{0, 0}, {0, 0}});
    view.raycastTarget = false;
    view.SetResources(Resources);
    return view;
}

void TileController::GiveBack(TileView& view) {
    engine::Tween::KillAll(view);  // the next tile has nothing to do with them
    // Reset before it is pooled, so that Take can hand it out for another tile as it is.
    view.Reset();
    view.Owner().SetActive(false);
    _free.push_back(&view);
}

}  // namespace Zelk
