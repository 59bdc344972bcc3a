#include "match3/view/GridController.h"

#include "base/Clock.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"

namespace Zelk {

using engine::SceneObject;
using engine::Vec2;

DESCRIBE(GridController, BASE(engine::Component));

// Held at the lower left, so that places on the board are local positions.
static SceneObject& AddLayer(SceneObject& parent, const char* name) {
    SceneObject& layer = SceneObject::Create(name, &parent);
    auto& rect = layer.AddComponent<engine::RectTransform>();
    rect.SetAnchors({{0, 0}, {0, 0}});
    rect.SetPivot({0, 0});
    return layer;
}

void GridController::OnCreate() {
    _board = &AddLayer(Owner(), "Board");
    _board->Rect()->SetAnchors({});
    _floor = &AddLayer(*_board, "Floor").AddComponent<FloorRenderer>();
    _tiles = std::make_unique<TileController>(AddLayer(*_board, "Tiles"));
    _overlay = &AddLayer(*_board, "TilesOverlay").AddComponent<FloorRenderer>();
    _overlay->overTiles = true;
    _overlay->raycastTarget = false;
    SceneObject& tnt = AddLayer(*_board, "Tnt");
    _fx = std::make_unique<FxRenderer>(AddLayer(*_board, "Fx"));
    _tnt = std::make_unique<TntOverlays>(tnt, *_fx);
    _ticks = std::make_unique<TileTickPlayer>(*_tiles);
    if (Owner().Rect()) Owner().Rect()->Resized.Add(this, &GridController::Fit);
}

void GridController::SetupGrid(const Grid& grid) {
    _grid = &grid;
    _floor->SetGrid(_grid);
    _overlay->SetGrid(_grid);
    _ticks->Clear();
    _ticks->SetTeleports(grid);
    _fx->Prepare();
    _tnt->SetGrid(_grid);
    Fit();
}

void GridController::Clear() {
    _grid = nullptr;
    _tnt->SetGrid(nullptr);
    _floor->SetGrid(nullptr);
    _overlay->SetGrid(nullptr);
    _ticks->Clear();
    _tiles->Clear();
    _dimming.Kill();
    _overlay->dim = 0;
}

void GridController::Fit() {
    if (!_grid) return;
    constexpr float frame = 52;  // on both sides together
    const Vec2 size = Vec2{float(_grid->Width), float(_grid->Height)} * TileView::Side;
    const Vec2 room = Owner().Rect() ? Owner().Rect()->Size() : size;
    const float scale = std::min({room.x / (size.x + frame), room.y / (size.y + frame), 1.0f});
    _board->Rect()->SetSize(size);
    _board->SetLocalScale({scale, scale, 1});
    _board->SetLocalPosition({size * (-scale / 2)});
    for (SceneObject* layer : _board->Children()) layer->Rect()->SetSize(size);
}

void GridController::OnLateUpdate() {
    _tiles->Place(base::Clock::Delta());
    _tnt->Update();
}

Vec2 GridController::ToWorldPosition(Vec2 cells) const {
    return _board->ToWorld().Point({ToLocalPosition(cells)}).Xy();
}

Coords GridController::GetGridCoords(Vec2 screen) const {
    const Vec2 place = engine::Canvas::LocalPoint(*_board, screen) / TileView::Side;
    const Coords coords(int(std::floor(place.x)), int(std::floor(place.y)));
    return _grid && _grid->Contains(coords) ? coords : Coords::OutOfGrid;
}

void GridController::OnPointerDown(const engine::Pointer& pointer) {
    _touched = GetGridCoords(pointer.position);
    _touchedAt = pointer.position;
    if (_touched == Coords::OutOfGrid) return;
    _floor->selected = _touched;
    Pressed(_touched);
}

void GridController::OnDrag(const engine::Pointer& pointer) {
    if (_touched == Coords::OutOfGrid) return;
    const Vec2 way =
        engine::Canvas::LocalPoint(*_board, pointer.position) - engine::Canvas::LocalPoint(*_board, _touchedAt);
    if (std::max(std::abs(way.x), std::abs(way.y)) < TileView::Side * 0.35f) return;
    // A slanting finger has not said yet which neighbour it means.
    if (std::min(std::abs(way.x), std::abs(way.y)) > 0.8f * std::max(std::abs(way.x), std::abs(way.y))) return;
    const Coords from = std::exchange(_touched, Coords::OutOfGrid);
    const Coords step =
        std::abs(way.x) > std::abs(way.y) ? Coords(way.x > 0 ? 1 : -1, 0) : Coords(0, way.y > 0 ? 1 : -1);
    _floor->selected = Coords::OutOfGrid;
    Released(from);
    Swiped(from, from + step);
}

void GridController::OnPointerUp(const engine::Pointer& pointer) {
    const Coords from = std::exchange(_touched, Coords::OutOfGrid);
    if (from == Coords::OutOfGrid) return;
    _floor->selected = Coords::OutOfGrid;
    Released(from);
    if (GetGridCoords(pointer.position) != from) return;
    constexpr double doubleTap = 0.5;
    const double now = base::Clock::RealTime();
    const bool isSecond = _tapped == from && now - _tappedAt < doubleTap;
    _tapped = isSecond ? Coords::OutOfGrid : from;
    _tappedAt = now;
    Tapped(from);
    if (isSecond) DoubleTapped(from);
}

void GridController::Shockwave(Vec2 cells, float radius, float strength) {
    for (TileView* view : _tiles->GetAllTileViews()) {
        const Vec2 way = view->Motion.Position() - cells;
        const float distance = way.Length();
        if (distance == 0 || distance > radius || !view->Motion.IsFrozen()) continue;
        view->Animator.Push(way / distance * (strength * (1 - distance / (radius + 1))));
    }
}

void GridController::DimBoard(bool isDim, float seconds) {
    if (isDim) _overlay->lit = {};
    if (_overlay->dim == (isDim ? 1.0f : 0.0f)) return;
    _dimming.Kill();
    _dimming = engine::Tween::Value(
        _overlay.Get(), [this] { return _overlay->dim; }, [this](float dim) { _overlay->dim = dim; },
        isDim ? 1.0f : 0.0f, seconds);
}

void GridController::DoTweenShakeBoard(float strength, float seconds) {
    if (!engine::Tween::IsTweening(Owner())) engine::Tween::Shake(Owner(), seconds, {{strength, strength, 0}, 24});
}

}  // namespace Zelk
