#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

// How special tiles show themselves. None of it changes the board. What flies to a target of its own choice learns it
// when it lands; without one it stays OutOfGrid.

// Lines and crosses

struct ActionMoveDirectionalBooster {
    SmallCoords Coords;
    CardinalDirections Direction;
    int BoosterId;
    FixedList<SmallCoords, MaxDimensionX> AllCoords;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Coords);
        for (const Zelk::Coords cell : AllCoords) coords.Add(cell);
    }
};

// Rockets from one cell. Those that they hit wait for the rocket with this id.
struct ActionLinebreakers {
    struct Arm {
        CardinalDirections Direction;
        int Distance;  // to the first place off the board
    };

    SmallCoords Coords;
    FixedList<Arm, 4> Distances;
    int RocketId;
    OptionalHit Hit;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionTripleCross {
    SmallCoords Coords;
    TileKinds LineBreakerKind, BombKind;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionSmallCrossExplosion {
    SmallCoords Coords;
    FixedList<SmallCoords, 4> CrossCoords;
    CardinalDirections DirsToInclude;
    OptionalHit Hit;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Coords);
        for (const Zelk::Coords cell : CrossCoords) coords.Add(cell);
    }
};

// Areas

struct ActionBomb {
    int BombId;
    SmallCoords Coords;
    int Radius;
    TileKinds Kind;
    OptionalHit Hit;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionBombBombCombine {
    SmallCoords TargetCoord, FromCoord;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(TargetCoord);
        coords.Add(FromCoord);
    }
};

struct ActionDynamiteBlast {
    int WhirlpoolId;
    CellSet Cells;
    SmallCoords Coords;

    void AddAffectedCoords(CellSet& coords) const {
        coords = coords | Cells;
        coords.Add(Coords);
    }
};

struct ActionWhirlpool {
    int WhirlpoolId;
    CellSet Cells;
    SmallCoords First, Second;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(First);
        coords.Add(Second);
    }
};

// Colour bombs

struct ActionBoltBoltCombine {
    SmallCoords First, Second;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(First);
        coords.Add(Second);
    }
};

struct ActionCombineBoltRegularTile {
    SmallCoords Coords;
    float Duration;  // seconds

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionSpawnBoltBoosterCombo {
    SmallCoords ColorBombCoords, SpecialTileCoords;
    TileKinds Kind;  // the colour that turns into boosters

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(ColorBombCoords);
        coords.Add(SpecialTileCoords);
    }
};

// Boosters that a colour bomb has made leave one after the other.
struct ActionLockBoltCreatedTilesForRemove {
    Zelk::TileSpeciality TileSpeciality;
    Zelk::CoordsList CoordsList;
};

// Points of a collecting race. Whoever keeps the turn adds them to the race.
struct ActionSpawnDiscoRushCollect {
    SmallCoords First, Second = Coords::OutOfGrid;
    float Duration;  // seconds
    int Count;
};

// Flights

struct ActionPropellerFlight {
    int SourceTileId;
    SmallCoords SourceCoords;
    int PropellerId;
    int PropellerComboIndex;  // of several that start together; -1: it is alone
    OptionalHit Hit;
    SmallCoords TargetCoords = Coords::OutOfGrid;
    bool SpawningFromSlotsTile = false;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(SourceCoords); }
    void SelectTarget(int effectId, Coords target) {
        if (effectId == PropellerId) TargetCoords = target;
    }
};

// A propeller that carries another special.
struct ActionPropellerComboFlight {
    int PropellerId;
    SmallCoords PropellerCoords, OtherCoords, TargetCoords;
    TileSpeciality OtherTileSpec;

    void AddAffectedCoords(CellSet& coords) const {
        for (const Coords cell : {PropellerCoords, OtherCoords, TargetCoords}) coords.Add(cell);
    }
};

struct ActionFireWorksFlight {
    int FireWorksIndex;  // among the rockets of one firework
    int SourceTileId;
    SmallCoords SourceCoords;
    int FireWorksId;
    SmallCoords TargetCoords = Coords::OutOfGrid;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(SourceCoords); }
    void SelectTarget(int effectId, Coords target) {
        if (effectId == FireWorksId) TargetCoords = target;
    }
};

struct ActionPlaySkunkHit {
    int SkunkId;
    SmallCoords SkunkPos;
    OptionalHit Hit;
    int SourceTileId;
    SmallCoords TargetCoords = Coords::OutOfGrid;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(SkunkPos);
        coords.Add(TargetCoords);
    }
    void SelectTarget(int effectId, Coords target) {
        if (effectId == SkunkId) TargetCoords = target;
    }
};

}  // namespace Zelk
