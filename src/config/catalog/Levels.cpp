/*
 * Registers the tables around levels in the Proto format. Each entry describes a whole map from
 * Uid to row, not a single row, since that is what a table's file holds.
 */
#include "config/tables/Levels.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, HelpingHandsConfig);
CONFIG_TABLE(Proto, LeadLevelConfig);
CONFIG_TABLE(Proto, Match3AwardsConfig);
CONFIG_TABLE(Proto, Match3SpecialVoiceoversConfig);
CONFIG_TABLE(Proto, HintSystemConfig);
CONFIG_TABLE(Proto, GoalScoreConfig);
CONFIG_TABLE(Proto, LevelNarrativeConfig);
CONFIG_TABLE(Proto, LevelBundleConfig);
CONFIG_TABLE(Proto, LevelAdsConfig);
CONFIG_TABLE(Proto, LevelAssistWeightsConfig);

}  // namespace Zelk
