#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

// What the screen shows of matches and of the hits that land. None of it changes the board.

// One batch of matches: their tiles merge into special tiles, fly to whoever collects them, or just go.
struct ActionAnimateMatches {
    struct Converging {
        SmallCoords Source, Target;
    };

    FixedList<Converging, MaxCells> BoostConvergeEvents;  // target by target, the nearest source first
    CellSet SimpleMatchCoords;
    CellSet FlyingCoords;
    CellSet AdjacentCoords;
    bool InputMatches = false;           // made by the player's own move
    int FirstMatch = 0, MatchCount = 0;  // their numbers, by which hits name them

    void AddAffectedCoords(CellSet& coords) const {
        coords = coords | SimpleMatchCoords | FlyingCoords | AdjacentCoords;
        for (const Converging& converging : BoostConvergeEvents) coords.Add(converging.Source);
    }
};

ENUM_OF(uint8_t, TileLayerViewAnims, Destroy, Unapply, CustomAppear = 3, TapFeedback, Preview, Preactivated,
        FormationIntro, FormationByBoltIntro, BoltCombo, Swap)

struct ActionPlayTileAnim {
    SmallCoords Coords;
    TileLayerViewAnims Anim;
    float Delay = 0;  // seconds for which the cell is held

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionMatchesSound {
    int MatchIndex;  // 0 for the first batch of the turn
    int LongestMatchLength;
    bool LongestMatchCorner;
};

struct ActionNotifyNearCellAboutMatch {
    SmallCoords Coords;
    OptionalHit Hit;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionPauseForCoord {
    SmallCoords Coords;
    float PauseDuration;  // seconds

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionPropellerExplosion {
    int PropellerId;
    SmallCoords TargetCoords;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(TargetCoords); }
};

struct ActionFireWorksExplosion {
    int FireWorksId;
    SmallCoords TargetCoords;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(TargetCoords); }
};

// Special tiles that went off count for the super boost.
struct ActionTryIncrementSuperBoost {
    struct Used {
        int TileId = Tile::NoId;
        TileSpeciality Speciality = TileSpeciality::None;
        SmallCoords Coords = Zelk::Coords::OutOfGrid;
    };
    static Used UsedIn(const Cell* cell) {
        return cell ? Used{cell->Tile.Id, cell->Tile.Speciality, cell->Coords()} : Used{};
    }

    Used First, Second;
    OptionalHit Hit;
};

// An item flies to the goals.
struct ActionCollectGoal {
    Zelk::GoalType GoalType;
    SmallCoords From;
    SmallCoords CoordsOffset = Coords::Zero;  // of the item within its tile
    int TileId = Tile::NoId;
    int Skin = -1;
    int SameTileCount = 0;                          // cells of its colour that were matched together
    TileSpeciality PowerUp = TileSpeciality::None;  // that events collect
    OptionalHit Hit;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(From); }
};

// Everything before it must have come to rest.
struct ActionEndTurnCheckpoint {};

// Cells that go on together.
struct ActionSyncCoords {
    CellSet Coords;

    void AddAffectedCoords(CellSet& coords) const { coords = coords | Coords; }
};

}  // namespace Zelk
