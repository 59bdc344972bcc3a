#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

// What strikes the board from outside or out of a colour bomb, and two tiles that change as they are hit.

struct ActionStartRain {};

struct ActionEndRain {};

struct ActionLightning {
    SmallCoords Coords;
    Zelk::TileKinds TileKind;
    int Offset;  // its place among the strikes; -1 for a single one

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionItemShovel {
    SmallCoords TargetCoords;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(TargetCoords); }
};

struct ActionItemBalloon {
    FixedList<SmallCoords, 5> CoordsList;
    int Pause = 0;

    void AddAffectedCoords(CellSet& coords) const {
        for (const Coords cell : CoordsList) coords.Add(cell);
    }
};

// Bolts that jump from cell to cell. It holds no cell: everything waits for it.
struct ActionSpawnLightningBoltsChain {
    int BoltId;
    SmallCoords ColorBombCoords;
    Zelk::CoordsList CoordsList;
    float Duration;  // seconds
};

// Bolts from one cell to all the others. What waits for the link of a target may go on when its bolt arrives.
struct ActionSpawnLightningBoltsFromPoint {
    int BoltId;
    int FirstWaitLink;        // of the first target; the others follow
    int SpecialWaitLink = 0;  // let go when all is done
    SmallCoords SourceCoords;
    Zelk::CoordsList CoordsList;
    float SpawnDuration;  // seconds
    TileKinds Kind;
    Zelk::TileSpeciality TileSpeciality;  // of the tile that joined the colour bomb

    void AddAffectedCoords(CellSet& coords) const {
        for (const Coords cell : CoordsList) coords.Add(cell);
    }
};

// A mug has been taken from a shelf.
struct ActionShelfMug {
    int TileId;
    SmallCoords Coords;
    CellSet ShelfCells;
    OptionalHit Hit;

    void Apply(Grid& grid) const {
        if (Cell* cell = grid.GetCell(Coords)) cell->ShelfMugCount = 0;
    }
    void AddAffectedCoords(CellSet& coords) const {
        coords = coords | ShelfCells;
        coords.Add(Coords);
    }
};

struct ActionOpenBowling {
    int TileId;
    SmallCoords Coords;
    OptionalHit Hit;

    void Apply(Grid& grid) const {
        if (Cell* cell = grid.GetCell(Coords); cell && cell->HasTile())
            cell->Tile.SetParam(TileParamEnum::BowlingOpened, 1);
    }
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

}  // namespace Zelk
