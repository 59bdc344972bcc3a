#pragma once

#include "match3/rules/GoalType.h"
#include "match3/rules/Grid.h"

namespace Zelk {

class GameSimulation;

// New tiles and layers.

// A tile made in place: a special from a match, or what a dying tile leaves.
struct ActionSpawn {
    SmallCoords Start;
    Zelk::Tile Tile;
    Zelk::GoalType GoalType = Zelk::GoalType::None;  // the goal that comes with it
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Start); }
};

// Its colour may have been chosen later; the turn knows it.
struct ActionSpawnFromSpawner {
    SmallCoords Coords;
    Zelk::Tile Tile;

    void Apply(Grid& grid, const GameSimulation& turn) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

// A layer that spreads over cells, in the order of the list.
struct ActionSpawnInCells {
    SmallCoords SourceCoords;
    FixedList<SmallCoords, 16> CoordsList;
    Zelk::CellState CellState;
    Zelk::GoalType GoalType;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const;
};

// The flight of a new tile from another one. ActionSpawn or ActionReplace then puts it down.
struct ActionSpawnTileFromAnotherTile {
    int SourceTileId;
    SmallCoords Start, End;
    int TileId;
    Zelk::TileAsset TileAsset;
    int Skin;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Start);
        coords.Add(End);
    }
};

}  // namespace Zelk
