#pragma once

#include "match3/rules/Grid.h"
#include "match3/view/TileView.h"

#include <unordered_map>

namespace Zelk {

// All tiles on the screen, by the ids of the tiles that they show. Views that have had their time are used again.
class TileController {
public:
    explicit TileController(engine::SceneObject& layer) : _layer(&layer) {}

    TileView* GetTileViewById(int tileId) const;
    TileView& GetOrCreateTileView(const Tile& tile);
    // Null where the board has no tile, or that one no view.
    TileView* GetTileViewByCoord(const Grid& grid, Coords coords) const;
    // The same for any of the cells that a large tile covers.
    TileView* GetTileViewOver(const Grid& grid, Coords coords) const;
    const std::vector<TileView*>& GetAllTileViews() const { return _tileViews; }
    // From the lowest goal up, and from left to right.
    const std::vector<TileView*>& GetAllTileViewsOrdered();
    // The one that a finger there is on, wherever it is going.
    TileView* Under(engine::Vec2 cells) const;
    // The tile that keeps others out of that cell.
    TileView* StandingOn(Coords cell) const;

    // All as the board says: each tile in its cell and at rest, what is gone from the board goes from the screen.
    // Whatever stood elsewhere hurries to its place.
    void Update(const Grid& grid);
    // The tile has left the board: its view goes once it has played to its end.
    void ReleaseTileWhenCan(int tileId);
    // A picture of a tile that is not on the board: it flies, or something is made of it. It goes after that course.
    TileView& Ghost(const Tile& tile, engine::Vec2 cells, float seconds, TileAnimator::Course course);
    void Clear();

    // The looks that this board has chosen, for tiles that come from now on.
    TileResourceSelector Resources;
    // Loads the looks and pictures of these layers, and keeps them instead of those of the last board.
    void Prepare(TileLayerState layers);

    // Once a frame, after all have moved. Tells what their clips have set off.
    std::span<const FiredCue> Place(float seconds);

private:
    TileView& Take();
    void GiveBack(TileView& view);

    base::Ref<engine::SceneObject> _layer;
    std::unordered_map<int, TileView*> _byId;  // never walked
    std::vector<TileView*> _tileViews;         // those of tiles on the board
    std::vector<TileView*> _leaving;
    std::vector<TileView*> _free;
    std::vector<FiredCue> _fired;
    std::vector<engine::Asset<TileLook>> _looks;
    std::vector<engine::Asset<engine::Sprite>> _pictures;
};

}  // namespace Zelk
