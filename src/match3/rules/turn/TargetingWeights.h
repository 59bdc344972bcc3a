#pragma once

#include "match3/rules/GoalType.h"
#include "match3/rules/turn/CellLayerAnalyzer.h"

#include <array>
#include <bit>
#include <optional>

namespace Zelk {

// How a mechanic that chooses its own target weighs the cells of a board.
struct TargetingWeights {
    static constexpr size_t LayersCount = static_cast<size_t>(GeneralizedLayer::SlotMachine) + 1;

    // A cell without any of these layers is worth nothing, unless it holds what an open goal wants.
    std::array<std::optional<float>, LayersCount> WeightTable{};
    std::array<float, 64> GoalWeightTable{};  // for cells that hold what an open goal wants; by its bit
    float AnyColorGoalWeight = 0;
    float WeightUnderDropItem = 0;
    float DropItemWeightDiminishStep = 0;  // with each cell between
    float TntGoalWeight = 0;
    float TukTukGoalWeight = 0;

    void SetLayer(GeneralizedLayer layer, float weight) { WeightTable[static_cast<size_t>(layer)] = weight; }
    // All colours together count as a goal of their own.
    void SetGoal(GoalType goal, float weight) {
        if (goal == GoalType::TileKindTypes) AnyColorGoalWeight = weight;
        if (std::has_single_bit(static_cast<uint64_t>(goal))) GoalWeightTable[BitOf(goal)] = weight;
    }
    float WeightOf(GoalType goal) const { return GoalWeightTable[BitOf(goal)]; }

private:
    static size_t BitOf(GoalType goal) { return std::countr_zero(static_cast<uint64_t>(goal)); }
};

}  // namespace Zelk
