#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

// What a turn brings: points, praise, and moves that become boosters.

// The points of one cell in one step. Those of a match are gathered at one of its cells.
struct ActionScoreText {
    SmallCoords Coords;
    TileKinds TileKind = TileKinds::None;
    bool AssignRandomColor = false;
    float ComboMultiplier = 0;  // 1 and more for a match
    int Score = 0;
    bool ShouldRenderScoresOnBoard = false;  // no kind of goal action asks for it at present

    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

// All points of one step, for the mascot.
struct ActionVizoScore {
    int Score = 0;
    bool ShouldAnimateVizo = false;
};

struct ActionAward {
    int MatchesCount;
};

struct ActionComet {
    SmallCoords TargetCoords;

    void AddAffectedCoords(CellSet& coords) const { coords.Add(TargetCoords); }
};

}  // namespace Zelk
