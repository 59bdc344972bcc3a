#pragma once

#include "engine/ui/Touches.h"
#include "match3/playback/TileTickPlayer.h"
#include "match3/view/FloorRenderer.h"
#include "match3/view/FxRenderer.h"
#include "match3/view/TileController.h"
#include "match3/view/TntOverlays.h"

namespace Zelk {

// The board on the screen. It fills its rectangle as far as the board's shape allows, and tells what fingers do to its
// cells. Below it lie, from back to front: Floor, Tiles, TilesOverlay, Fx.
class GridController : public engine::Component,
                       public engine::PointerDownHandler,
                       public engine::PointerUpHandler,
                       public engine::DragHandler {
public:
    DESCRIBED;

    // Shows this board from now on. It must stay while it is shown; what belongs to cells follows it by itself.
    void SetupGrid(const Grid& grid);
    void Clear();
    // The floor spreads from its middle, then the tiles drop in row by row. Done when all stand; nothing may be played
    // until then.
    base::Async<> RevealGrid();

    // --- Places ---
    engine::Vec2 ToLocalPosition(engine::Vec2 cells) const {
        return (cells + engine::Vec2{0.5f, 0.5f}) * TileView::Side;
    }
    engine::Vec2 ToWorldPosition(engine::Vec2 cells) const;
    // OutOfGrid beside the board.
    Coords GetGridCoords(engine::Vec2 screen) const;

    // --- Fingers ---
    base::Event<Coords> Pressed, Released;
    base::Event<Coords, Coords> Swiped;        // from a cell towards its neighbour
    base::Event<Coords> Tapped, DoubleTapped;  // the second of two is both

    // All cells lie in the dark, but for those that are lit meanwhile.
    void DimBoard(bool isDim, float seconds = 0.3f);
    void Light(Coords cell) { _overlay->lit.Add(cell); }
    void DoTweenShakeBoard(float strength, float seconds);
    // What stands around gives way and swings back.
    void Shockwave(engine::Vec2 cells, float radius, float strength);

    TileController& Tiles() { return *_tiles; }
    FxRenderer& Fx() { return *_fx; }
    TileTickPlayer& Ticks() { return *_ticks; }

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    void OnPointerDown(const engine::Pointer& pointer) override;
    void OnPointerUp(const engine::Pointer& pointer) override;
    bool OnBeginDrag(const engine::Pointer&) override { return true; }
    void OnDrag(const engine::Pointer& pointer) override;
    void OnEndDrag(const engine::Pointer&) override {}
    void Fit();

    const Grid* _grid = nullptr;
    base::Ref<engine::SceneObject> _board;  // in its own points: a cell is 128 wide, its lower left corner at 0, 0
    base::Ref<FloorRenderer> _floor, _overlay;
    std::unique_ptr<TileController> _tiles;
    std::unique_ptr<FxRenderer> _fx;
    std::unique_ptr<TntOverlays> _tnt;
    std::unique_ptr<TileTickPlayer> _ticks;
    engine::Tween _dimming;
    Coords _touched = Coords::OutOfGrid;
    engine::Vec2 _touchedAt;
    Coords _tapped = Coords::OutOfGrid;
    double _tappedAt = 0;
};

}  // namespace Zelk
