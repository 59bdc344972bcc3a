#pragma once

#include "match3/rules/GoalType.h"
#include "match3/rules/Grid.h"

namespace Zelk {

// Layers and hit points that come and go while the tile stays.

struct ActionAddModifier {
    SmallCoords Target;
    SmallCoords Source;  // the cell that caused it, or OutOfGrid
    int TileId;
    TileState Mod;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Target);
        coords.Add(Source);
    }
};

struct ActionRemoveState {
    int TileId;
    SmallCoords Start;
    TileState State;
    GoalType AffectedGoal = GoalType::None;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Start); }
};

struct ActionRemoveHp {
    SmallCoords Coords;
    int TileId;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const;
};

// A layer of grass, petals or ivy. It names the cells that one ivy covers, so that it can be played on any copy.
struct ActionRemoveBackgroundHp {
    SmallCoords Start;
    GoalType AffectedGoal = GoalType::None;
    bool IsIvyHit = false;
    bool IsWallOnly = false;            // the hit took nothing but a wall
    CellState State = CellState::None;  // before the hit
    int8_t BackgroundCount = 0;         // before the hit
    CellSet IvyCells;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const;
};

struct ActionRemoveCrackedState {
    void Apply(Grid& grid) const;
};

// One wall of the cell that was hit.
struct ActionRemoveDestructibleWall {
    SmallCoords DamagedCoords;
    CardinalDirections Side;
    int WallCount;  // left after the hit
    OptionalHit Hit;

    Coords Beyond() const { return CardinalDirectionsHelper::GoSingleCardinalDirection(DamagedCoords, Side); }
    void Apply(Grid& grid) const { grid.SetDestructibleWallBetween(DamagedCoords, Side, WallCount); }
    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(DamagedCoords);
        coords.Add(Beyond());
    }
};

struct ActionRemoveAssistMarker {
    SmallCoords Start;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Start); }
};

struct ActionFreeUpIceBarCells {
    SmallCoords SourceCoords;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(SourceCoords); }
};

struct ActionFreeUpMetalBarCells {
    SmallCoords SourceCoords;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(SourceCoords); }
};

struct ActionAddBarTileOccupier {
    SmallCoords Coords;
    Zelk::TileSpeciality TileSpeciality;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

}  // namespace Zelk
