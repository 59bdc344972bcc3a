#pragma once

#include "match3/rules/Grid.h"

namespace Zelk {

// Counters of tiles, cells and the board.

// One less for a TNT; at 0 it goes off and its cells are free.
struct ActionReduceTntCount {
    SmallCoords TntCoords, SourceCoords;
    int8_t SizeX, SizeY;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const;
};

// A TNT without a colour has got one to count.
struct ActionDefineTnt {
    SmallCoords Coords;
    TileKinds TntKind;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionReduceTukTukCount {
    SmallCoords TuktukCoords, SourceCoords;
    OptionalHit Hit;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const {
        coords.Add(TuktukCoords);
        coords.Add(SourceCoords);
    }
};

struct ActionReduceTicking {
    SmallCoords Start;
    int Count;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Start); }
};

// Fireworks about to start keep new tiles out of their cell.
struct ActionUpdateFireworksCellState {
    SmallCoords Coords;
    bool IsCracked;

    void Apply(Grid& grid) const;
    void AddAffectedCoords(CellSet& coords) const { coords.Add(Coords); }
};

struct ActionUpdateSlotRewards {
    SlotMachineRewardType SelectedOutcome;

    void Apply(Grid& grid) const { grid.UpdateSlotMachineRewardHolder(SelectedOutcome); }
};

}  // namespace Zelk
