#pragma once

#include "match3/rules/turn/GoalsSystem.h"
#include "match3/rules/turn/TargetingWeights.h"

#include <optional>
#include <vector>

namespace Zelk {

struct SimulationSettings;

// Chooses where propellers, skunks and fireworks land.
//
// Cells weigh what they did at the start of the turn, or when they were hit last. They are weighed only when somebody
// asks: a turn without such flights costs one copy of the board.
class MechanicTargetingManager {
public:
    // What a choice looks at; a turn has all of it.
    struct Search {
        Grid& grid;
        const GoalsSystem& goals;
        RandomSystem& random;
        const SimulationSettings& settings;
    };

    void Init(const Grid& grid);
    void OnHitToCell(const Cell& cell);

    // Never nothing: where no weights are set, or no cell will do, it is any cell.
    Cell* SelectTarget(const Search& search, DamageSource source, Coords from,
                       TileSpeciality skip = TileSpeciality::None);
    // For the special that a propeller carries: where it does most.
    Cell* SelectComboTarget(const Search& search, DamageSource source, TileSpeciality boosterSpeciality,
                            const CoordsList& exclude);

private:
    // What TNT and tuk-tuks wait for, as the turn began.
    struct Counters {
        CellSet tnts;
        uint32_t tukTukKinds = 0;
    };
    struct Selector {
        DamageSource source;
        CellSet weighed;
        std::array<float, MaxCells> weights;
    };

    const Counters& GetCounters();
    Selector& GetSelector(DamageSource source);
    struct Weight {
        float all = 0;
        bool hasLayers = false;
    };
    Weight DetermineWeight(const Grid& grid, const Cell& cell, const TargetingWeights& table, const GoalsSystem& goals);

    Grid _board;
    std::optional<Counters> _counters;
    std::vector<Selector> _selectors;
};

}  // namespace Zelk
