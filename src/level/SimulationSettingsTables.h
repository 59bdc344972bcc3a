#pragma once

#include "config/IConfig.h"
#include "config/tables/Match3.h"
#include "level/Level.h"
#include "match3/rules/assist/AssistSystem.h"
#include "match3/rules/turn/SimulationInputParams.h"

namespace Zelk {

// The tables that turns read, in the form of the rules: a turn on another thread must not see them change.
std::shared_ptr<const SimulationSettings> ReadSimulationSettings(const IConfig& config,
                                                                 std::vector<SpawnerSettings> spawners);

SimulationInputParams MakeSimulationParams(const Level& level, std::shared_ptr<const SimulationSettings> settings);

// Points count for more at the later stages of a level.
float GetScoreStageMult(const IConfig& config, Stage stage);

AssistRules ReadAssistRules(const AssistSystemConfig& row);

}  // namespace Zelk
