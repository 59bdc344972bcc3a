#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Touches.h"
#include "match3/playback/TileTickPlayer.h"
#include "match3/rules/turn/SpawnerSettings.h"
#include "match3/view/FloorRenderer.h"
#include "match3/view/FxRenderer.h"
#include "match3/view/HighlightSystem.h"
#include "match3/view/TileController.h"
#include "match3/view/TntOverlays.h"

namespace Zelk {

// The board on the screen. It fills its rectangle as far as the board's shape allows, and tells what fingers do to its
// cells. Below it lie, from back to front: Floors, UnderFX, Tiles, TilesOverlay, Tnt, Bolts, FX, OverlayFx.
class GridController : public engine::Component,
                       public engine::PointerDownHandler,
                       public engine::PointerUpHandler,
                       public engine::DragHandler {
public:
    DESCRIBED;
    // Only what stands on it is to be looked at: it has no floor, no frame and no sound, and may be larger than life.
    bool isExhibit = false;

    // Shows this board from now on. It must stay while it is shown; what belongs to cells follows it by itself.
    void SetupGrid(const Grid& grid);
    // Loads what that board may come to show, and marks the spawners that drop more than plain tiles.
    void Prepare(std::span<const SpawnerSettings> spawners);
    // Which floor and frame: 0 for the first stage of a level.
    void SetPaletteStage(int stage) { _floor.stage = stage; }
    // Two pictures of floor, as on a chessboard; with fewer it is the stage's.
    void SetTiling(std::vector<engine::Asset<engine::Sprite>> floors) { _floor.tiling = std::move(floors); }
    void Clear();

    // The floor spreads from its middle, the tiles spin in row by row, and a wave runs through them. Done when all
    // stand, or the board is gone; nothing may be played until then.
    base::Async<> RevealGrid();
    void ForceFinishReveal();
    // The level is lost: the tiles hop off the board, and clocks go off.
    void PlayFallGridOnGameLose(bool returnBack = false);

    // --- Places ---
    engine::Vec2 ToLocalPosition(engine::Vec2 cells) const { return TileView::PlaceOf(cells); }
    engine::Vec2 ToWorldPosition(engine::Vec2 cells) const;
    engine::Vec2 FromWorldPosition(engine::Vec2 world) const;
    // The middle of the board, in cells.
    engine::Vec2 GetCenter() const;
    // OutOfGrid beside the board.
    Coords GetGridCoords(engine::Vec2 screen) const;
    // Comets set off from there: the counter of moves. Without it they come from above the board.
    base::Ref<engine::SceneObject> CometSource;

    // --- Fingers ---
    base::Event<Coords> Pressed, Released;
    base::Event<Coords, Coords> Swiped;        // from a cell towards its neighbour
    base::Event<Coords> Tapped, DoubleTapped;  // the second of two is both
    base::Event<ImpactPreset> Felt;            // a clip of a tile asks for it
    bool IsSwappableCell(Coords coords) const;
    bool IsSwapAllowedBetween(Coords first, Coords second) const;
    bool HasTile(Coords coords) const;
    bool HasSwappableTile(Coords coords) const { return IsSwappableCell(coords) && HasTile(coords); }
    // What a finger on that cell means: the tile that it came down on, wherever that has got to since, or else the one
    // that is seen there. Null if there is none.
    TileView* TileMeant(Coords cell) const;

    // --- Light and dark. Glass lies over every cell; where it is moved behind, the tile stays bright until the
    // board is light again ---
    // Below 0: in the time of the settings.
    void DimBoard(bool isDim, float seconds = -1);
    void MoveGlassBehind(Coords cell) { _floor.glassBehind.Add(cell); }
    void MoveGlassToFront(Coords cell) { _floor.glassBehind.Remove(cell); }
    void Outline(const CellSet& cells);

    // --- Movement ---
    void Animate(Coords cell, CellAnimation animation, float delay = 0);
    // Below 0: for the time of its settings.
    void DoTweenShakeBoard(ShakeSettingsType type, float overrideDuration = -1);
    // Ring by ring, what stands further out than that radius gives way and swings back.
    void Shockwave(Coords origin, int radius, float strength = 1, int rings = MaxCells);
    // What still flies, crackles or shakes stops.
    void OnSkip();
    // So many times as fast as the game's time.
    void SetPace(float pace) { _pace = pace; }

    void PlaySound(const std::string& id) const;
    void StopSound(const std::string& id) const;

    TntOverlays& Tnt() { return *_tnt; }
    TileController& Tiles() { return *_tiles; }
    FxRenderer& Fx() { return *_fx; }
    TileTickPlayer& Ticks() { return *_ticks; }
    HighlightSystem& Highlights() { return _highlights; }
    const FloorState& Floor() const { return _floor; }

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
    void PlayCue(const FiredCue& fired);
    // Seconds until the last one has landed.
    float StartTileReveal();
    void StartRevealShockwave();

    FloorState _floor;
    base::Ref<engine::SceneObject> _shaken;
    base::Ref<engine::SceneObject> _board;  // in its own points: a cell is 128 wide, its lower left corner at 0, 0
    std::unique_ptr<TileController> _tiles;
    std::unique_ptr<FxRenderer> _fx;
    std::unique_ptr<TntOverlays> _tnt;
    std::unique_ptr<TileTickPlayer> _ticks;
    HighlightSystem _highlights{*this};
    engine::Tween _dimming, _shaking;
    bool _isDim = false;
    float _pace = 1;
    int _reveals = 0;  // one that finds another number here is over
    Coords _touched = Coords::OutOfGrid;
    engine::Vec2 _touchedAt;
    struct Meant {
        Coords cell = Coords::OutOfGrid;
        int tileId = Tile::NoId;
    } _meant;  // until all have heard what it meant
    Coords _tapped = Coords::OutOfGrid;
    double _tappedAt = 0;
};

}  // namespace Zelk
