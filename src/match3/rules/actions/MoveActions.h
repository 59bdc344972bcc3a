#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

// Tiles that change places.

struct ActionMove {
    SmallCoords Start, End;
    int TileId;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Start);
        coords.Add(End);
    }
};

struct ActionTeleport {
    SmallCoords Start, End;
    int TileId;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Start);
        coords.Add(End);
    }
};

struct ActionSwapBoth {
    SmallCoords Start, End;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Start);
        coords.Add(End);
    }
};

// The flourish of two tiles that wind has exchanged.
struct ActionSwapElegant {
    SmallCoords First, Second;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(First);
        coords.Add(Second);
    }
};

// Many tiles change places at once.
struct ActionShuffle {
    struct Move {
        int TileId;
        SmallCoords Target;
    };

    FixedList<Move, MaxCells> Moves;
    bool ByBooster;

    void Apply(Grid& grid) const;
};

// Each tornado takes the place of its target, and its old cell cracks.
struct ActionMoveTornadoTiles {
    struct Move {
        SmallCoords From, To;
    };

    FixedList<Move, MaxCells> FromToCoords;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const;
};

// A gondola rides along its path. Steps that follow one another are one ride.
struct ActionMoveGondola {
    struct Step {
        SmallCoords Coords;
        int16_t Orientation;  // degrees
    };

    int TileId;
    SmallCoords StartCoords;
    FixedList<Step, MaxCells> Path;  // without the start
    SmallCoords GoalCoords;          // may be the flag
    bool GoalCollected = false;
    bool FastSpeed = false;
    OptionalHit Hit;

    Coords TargetCoords() const { return Path.IsEmpty() ? StartCoords : Path[Path.Count() - 1].Coords; }
    // Whether a push of that sort goes on with this ride.
    bool ShouldAppendToPath(const OptionalHit& hit) const { return IsGondolaDriven(hit) == IsGondolaDriven(Hit); }
    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(StartCoords);
        coords.Add(TargetCoords());
    }

private:
    static bool IsGondolaDriven(const OptionalHit& hit) {
        return !hit || HasAny(hit->DamageSource, DamageSource::Gondola);
    }
};

// A tuk-tuk sets off and runs over all cells on its way.
struct ActionMoveTukTuk {
    int TuktukId;
    int TuktukColor;
    SmallCoords Coords;
    CardinalDirections Direction;
    CoordsList AllCoords;
    OptionalHit Hit;

    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(Coords);
        for (const Zelk::Coords cell : AllCoords) coords.Add(cell);
    }
};

// The way of one falling tile over several steps, for the screen; the moves themselves are actions of their own. It
// grows while the tile falls.
struct ActionPerformTileMovement {
    int TileId;
    SmallCoords StartCoords;
    CoordsList Path;
    SmallCoords SettleCoords = Coords::OutOfGrid;  // once the tile has come to rest
    int Teleportations = 0;

    void AppendToPath(Coords coords) {
        if (Path.IsEmpty() || Coords(Path[Path.Count() - 1]) != coords) Path.Add(coords);
    }
    void AddAffectedCoords(CellSet& coords) const { coords.Add(StartCoords); }
};

}  // namespace Zelk
