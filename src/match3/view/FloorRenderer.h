#pragma once

#include "engine/ui/CanvasPart.h"
#include "match3/rules/Grid.h"

#include <map>

namespace Zelk {

// What a cell does for a moment. Appear is for a layer that has just come.
ENUM_OF(uint8_t, CellAnimation, Teleport, IvyNearMatchReaction, IvyFallTroughReaction, TapFeedback, Preview,
        FlagEndCollect, Appear, WallHit)

// What the screen knows of the cells beyond what the board says.
struct FloorState {
    const Grid* grid = nullptr;
    int stage = 0;
    std::vector<engine::Asset<engine::Sprite>> tiling = {};     // two floors in place of the stage's, or none
    bool isBare = false;                                        // without floor and frame
    std::map<int, engine::Asset<engine::Sprite>> spawned = {};  // what the spawners of that uid are known for
    float revealed = 1;                   // how far the board has come into sight, from its middle outwards
    Coords selected = Coords::OutOfGrid;  // under a finger
    float dim = 0;                        // how dark the glass over the cells is
    CellSet glassBehind;                  // there it lies behind the tile
    CellSet wasBehind;                    // and there, while it fades
    CellSet outlined;
    float outlinedAt = 0;
    float time = 0;
    struct Moving {
        CellAnimation animation{};
        float begins = -100;
    };
    std::array<Moving, MaxCells> moving;
};

// Draws what belongs to the cells straight from the board, so it is always as the board says: the frame, the floor and
// the layers beneath the tiles, or those over them.
class FloorRenderer : public engine::Graphic {
public:
    DESCRIBED;
    bool overTiles = false;

    // It must stay as long as this does.
    void SetState(const FloorState& state) { _state = &state; }

protected:
    void Draw(engine::CanvasPass& pass, const engine::DrawStyle& style) override;

private:
    struct Art;
    struct Brush;
    void DrawBeneath(const Brush& brush) const;
    void DrawOver(const Brush& brush) const;
    void DrawFrame(const Brush& brush) const;
    void DrawGround(const Brush& brush, const Cell& cell) const;
    void DrawWater(const Brush& brush, const Cell& cell) const;
    void DrawWays(const Brush& brush, const Cell& cell) const;
    void DrawSpawner(const Brush& brush, const Cell& cell) const;
    void DrawFringe(const Brush& brush, const Cell& cell) const;
    void DrawMug(const Brush& brush, const Cell& cell) const;
    void DrawIvy(const Brush& brush, const Cell& cell) const;
    void DrawWalls(const Brush& brush, const Cell& cell) const;
    void DrawOutline(const Brush& brush) const;
    void DrawGlass(const Brush& brush) const;
    // How far that animation of the cell is: below 0 before it begins, 1 when it is over or another one plays.
    float ShareOf(const Cell& cell, CellAnimation animation) const;

    const FloorState* _state = nullptr;
    std::shared_ptr<const Art> _art;
};

}  // namespace Zelk
