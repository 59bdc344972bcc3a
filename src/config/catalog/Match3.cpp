/*
 * Registers flat tables for levels, skills and assists; Greedy differs from Flat just in skipping
 * repeated rows, not in name or format.
 */
#include "config/tables/Match3.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, ProgressionLevelConfig);
CONFIG_TABLE(Flat, LevelViewConfig);
CONFIG_TABLE(Greedy, SlotMachineOutcomeConfig);
CONFIG_TABLE(Greedy, MechanicTargetingConfig);
CONFIG_TABLE(Flat, PlayerSkillConfig);
CONFIG_TABLE(Flat, AssistSystemConfig);

}  // namespace Zelk
