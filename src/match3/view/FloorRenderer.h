#pragma once

#include "engine/ui/CanvasPart.h"
#include "match3/rules/Grid.h"

namespace Zelk {

// Draws what belongs to the cells straight from the board, so it is always as the board says: the frame, the floor and
// the layers beneath the tiles, or those over them.
class FloorRenderer : public engine::Graphic {
public:
    DESCRIBED;
    bool overTiles = false;

    void SetGrid(const Grid* grid) { _grid = grid; }
    Coords selected = Coords::OutOfGrid;  // under a finger
    float dim = 0;                        // how dark it lies, but for the cells that are lit
    CellSet lit;
    // How far the board has come into sight, from its middle outwards.
    float revealed = 1;

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    struct Art;
    struct Brush;
    void DrawFrame(Brush& brush) const;
    void DrawCell(Brush& brush, const Cell& cell) const;
    void DrawLooks(Brush& brush, const Cell& cell) const;
    void DrawWalls(Brush& brush, const Cell& cell) const;

    void DrawShade(const Brush& brush) const;

    std::shared_ptr<const Art> _art;
    const Grid* _grid = nullptr;
};

}  // namespace Zelk
