#include "match3/rules/turn/GravitySystem.h"

#include "match3/rules/turn/TurnDriver.h"

namespace Zelk {

GravitySystem::GravitySystem() : _memory(std::make_unique<Memory>()) {}

GravitySystem::~GravitySystem() = default;

void GravitySystem::CreateSimulation(LevelState& level, const PlayerInput& input, const SimulationInputParams& params,
                                     GameSimulation& record, const AssistParamsProvider* assist) {
    record.Clear(input);
    TurnDriver(*_memory, level, params, record, assist).Play(input);
}

}  // namespace Zelk
