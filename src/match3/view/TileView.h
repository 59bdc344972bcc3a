#pragma once

#include "engine/ui/CanvasPart.h"
#include "match3/playback/TileMotionController.h"
#include "match3/rules/Cell.h"
#include "match3/rules/levels/LevelFile.h"
#include "match3/view/TileAnimator.h"
#include "match3/view/TileLayerState.h"

namespace Zelk {

// One tile on the screen: the pictures of its layers, where it is, and how it moves about that place. What a kind shows
// beyond pictures stands on objects below this one.
class TileView : public engine::Graphic {
public:
    DESCRIBED;
    static constexpr float Side = 128;  // of a cell, in points of the board

    // The middle of a cell, or a place between cells, in points of the board.
    static engine::Vec2 PlaceOf(engine::Vec2 cells) { return (cells + engine::Vec2{0.5f, 0.5f}) * Side; }
    // Of a plain tile of that colour, or of something else that comes in colours.
    static std::string PictureOf(TileKinds kind, std::string_view prefix = "tile_");

    TileMotionController Motion;
    TileAnimator Animator;
    StickerSkin Skin = StickerSkin::Crate;               // to be set before the tile
    float ShowsAbove = -TileMotionController::NoHeight;  // of one that goes into a teleport

    int TileId() const { return _tile.Id; }
    const Tile& ShownTile() const { return _tile; }
    TileLayerState LayerState() const { return _layerState; }

    // Takes over another tile, or what has changed of the same one.
    void UpdateView(const Tile& tile);
    void Reset();
    // The middle of all the cells that it covers.
    engine::Vec2 Middle() const { return Motion.Position() + _area.Centre() / Side; }
    // Brings the object to where the tile is.
    void Place(float seconds);

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    struct Picture {
        engine::Asset<engine::Sprite> sprite;
        engine::Rect place;
    };
    void Compose();
    std::string FillIn(std::string_view pattern, const TileLayer& layer, TileKinds colour) const;
    void AddSlots(const TileLayer& layer);
    void ShowNumber(int number);
    void StartIdling();
    void DrawPictures(engine::Renderer& renderer, const engine::DrawStyle& style) const;

    Tile _tile;
    TileLayerState _layerState = TileLayerState::None;
    std::vector<Picture> _pictures;       // from the lowest
    engine::Rect _area;                   // the cells that it covers, seen from the middle of its own
    engine::Asset<engine::Sprite> _glow;  // behind a booster
    engine::Vec2 _shownAt{-100, -100};
    TileAnimator::Pose _shownPose;
};

}  // namespace Zelk
