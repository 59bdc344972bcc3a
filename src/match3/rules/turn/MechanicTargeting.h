#pragma once

#include "match3/rules/turn/GoalsSystem.h"
#include "match3/rules/turn/TargetingWeights.h"

#include <optional>

namespace Zelk {

struct SimulationSettings;

// Chooses where propellers, skunks and fireworks land.
//
// Cells weigh what they did at the start of the turn, or when they were hit last, with the goals that were open then.
// They are weighed only when somebody asks: a turn without such flights costs a copy of the board and a look at each
// hit cell.
class MechanicTargetingManager {
public:
    // What a choice looks at; a turn has all of it.
    struct Search {
        Grid& grid;
        const GoalsSystem& goals;
        RandomSystem& random;
        const SimulationSettings& settings;
    };

    void Init(const Grid& grid, const GoalsSystem& goals);
    void OnHitToCell(const Search& search, const Cell& cell);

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
    // All that decides the weight of a cell, whatever the table.
    struct Contents {
        CellLayerAnalyzer::Layers layers;
        GoalType servedGoals = GoalType::None;
        GoalType colorGoal = GoalType::None;
        int stepsToDropItem = 0;  // 0: none is above
        TileAsset asset = TileAsset::Undefined;
        TileKinds kind = TileKinds::None;
    };
    struct Weight {
        float all = 0;
        bool counts = false;
    };

    const Counters& GetCounters();
    const Contents& GetKnownContents(Coords coords);
    Contents Inspect(const Grid& grid, const Cell& cell, GoalType openGoals) const;
    Weight DetermineWeight(const Contents& contents, const TargetingWeights& table, const GoalsSystem& goals);

    Grid _start;
    GoalType _goalsAtStart = GoalType::None;
    bool _hasDropItems = false;
    std::optional<Counters> _counters;
    CellSet _inspected;
    std::array<Contents, MaxCells> _contents;
};

}  // namespace Zelk
