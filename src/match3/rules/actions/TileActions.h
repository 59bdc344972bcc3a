/*
 * Describes how a tile appears, changes and goes, as plain data that can be applied to a grid.
 * Actions with Apply alter the board, while the visual one only reports its cell.
 */
#pragma once

#include "match3/rules/GoalType.h"
#include "match3/rules/Grid.h"

namespace Zelk {

// The life of a tile on the board.

struct ActionAddTile {
    SmallCoords Start;
    Zelk::Tile Tile;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Start); }
};

struct ActionReplace {
    SmallCoords Start;
    Zelk::Tile Tile;
    Zelk::GoalType GoalType = Zelk::GoalType::None;  // the goal that comes with it
    bool IsVisible = true;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Start); }
};

// TileId decides which tile goes; Target only names the affected cell, and a grid without that id
// is left unchanged.
struct ActionRemoveTile {
    SmallCoords Target;
    int TileId;
    Zelk::TileState TileState;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Target); }
};

struct ActionVisualizeTileDestroy {
    SmallCoords Target;
    int TileId;
    OptionalHit Hit;
    bool IsCollectedWhole = false;  // it flies to the goals instead

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Target); }
};

// Coords is where the tile is expected. Apply compares it with the actual cell to tell whether a
// gondola has already ridden on.
struct ActionChangeTileParam {
    int TileId;
    SmallCoords Coords;
    Tile::Params TileParam;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const;
};

}  // namespace Zelk
