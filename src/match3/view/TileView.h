#pragma once

#include "engine/ui/Label.h"
#include "match3/playback/TileMotionController.h"
#include "match3/view/LateCount.h"
#include "match3/view/TileAnimator.h"
#include "match3/view/looks/TileFigure.h"

namespace Zelk {

// One tile on the screen: a figure for each of its layers, where it is, and how it moves about that place.
class TileView : public engine::Graphic {
public:
    DESCRIBED;
    static constexpr float Side = 128;  // of a cell, in points of the board

    // The middle of a cell, or a place between cells, in points of the board.
    static engine::Vec2 PlaceOf(engine::Vec2 cells) { return (cells + engine::Vec2{0.5f, 0.5f}) * Side; }

    TileMotionController Motion;
    TileAnimator Animator;
    LateCount Collecting;                                // what flies to its number
    float ShowsAbove = -TileMotionController::NoHeight;  // of one that goes into a teleport

    // Before the first tile. They must stay as long as this does.
    void SetResources(const TileResourceSelector& resources) { _resources = &resources; }

    int TileId() const { return _tile.Id; }
    const Tile& ShownTile() const { return _tile; }
    TileLayerState LayerState() const { return _layerState; }
    const std::vector<TileFigure>& Figures() const { return _figures; }
    // 0: none is written on it.
    int ShownNumber() const { return _number; }

    // Takes over another tile, or what has changed of the same one, without any movement.
    void UpdateView(const Tile& tile);
    // Something has just happened to the tile: layers come, take their hit or go. True if one has lost something.
    bool ShowChange(const Tile& tile);
    void Reset();

    // --- What its kind does; the clips of its look ---
    bool Play(const std::string& clip);
    void AnswerTap();
    void AppearAfter(float seconds);
    void FinishAppearing();
    // All layers go in their own ways. With a movement of its own the tile is destroyed by it, and true is returned.
    bool Exit();
    // Whether something bursts or sounds as it goes.
    bool HasOwnBurst() const;
    // It has stayed on the board after all.
    void Revive();

    // The middle of all the cells that it covers.
    engine::Vec2 Middle() const { return Motion.Position() + TileMotionController::ToPoint(_tile.Reach()) / 2; }
    // Brings the object to where the tile is, and tells what its clips set off meanwhile.
    void Place(float seconds, std::vector<FiredCue>& fired);

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    bool Compose(const Tile& tile, bool isChange);
    TileFigure* KindsFigure();
    void ShowNumber();
    void StartIdling();
    void DrawFigures(engine::Renderer& renderer, const engine::DrawStyle& style) const;

    const TileResourceSelector* _resources = nullptr;
    Tile _tile;
    TileLayerState _layerState = TileLayerState::None;
    std::vector<TileFigure> _figures;     // from the lowest; also those of layers that are going
    engine::Asset<engine::Sprite> _glow;  // behind a booster
    base::Ref<engine::Label> _label;
    int _number = 0;
    engine::Vec2 _shownAt{-100, -100};
    TileAnimator::Pose _shownPose;
};

}  // namespace Zelk
