/*
 * Runs an input through a TurnDriver, either for real or as a trial on a copied level. The trials
 * that WouldChange makes, and TargetsOf repeats for the cells of the board, share the one _memory
 * with real turns.
 */
#include "match3/rules/turn/GravitySystem.h"

#include "match3/rules/turn/TurnDriver.h"

namespace Zelk {

GravitySystem::GravitySystem() : _memory(std::make_unique<Memory>()) {}

// Defined here because unique_ptr needs the complete Memory to delete it, and the header only
// declares that type.
GravitySystem::~GravitySystem() = default;

void GravitySystem::CreateSimulation(LevelState& level, const PlayerInput& input, const SimulationInputParams& params,
                                     GameSimulation& record, const AssistParamsProvider* assist) {
    record.Clear(input);
    // Only items are tried out first; other inputs go straight to the driver.
    if (input.Type == PlayerInputType::Item && !WouldChange(level, input, params)) return;
    TurnDriver(*_memory, level, params, record, assist).Play(input);
}

bool GravitySystem::WouldChange(const LevelState& level, const PlayerInput& input,
                                const SimulationInputParams& params) {
    LevelState trial = level;
    _memory->trial.Clear(input);
    return TurnDriver(*_memory, trial, params, _memory->trial, nullptr).WouldChange(input);
}

// Some need a second cell, or a direction: any will do.
CellSet GravitySystem::TargetsOf(BoosterItem booster, const LevelState& level, const SimulationInputParams& params) {
    CellSet targets;
    for (const Cell& cell : level.grid.Cells()) {
        PlayerInput input = PlayerInputItemSingleCell(booster, cell.Coords());
        bool isTarget = false;
        if (booster == BoosterItem::Wind) {
            for (const Cell& other : level.grid.Cells()) {
                input.Second = other.Coords();
                // Once a second cell has worked, the short circuit spares the remaining trials,
                // each of which copies a level.
                isTarget = isTarget || WouldChange(level, input, params);
            }
        } else {
            isTarget = WouldChange(level, input, params);
        }
        if (isTarget) targets.Add(cell.Coords());
    }
    return targets;
}

}  // namespace Zelk
