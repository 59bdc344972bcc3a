/*
 * Registers the tables of game events, all in the Proto format. The macro uses the row both as a
 * type and as the text of the entry's key, so a line takes the bare name of a class.
 */
#include "config/tables/Events.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, FakeUsersConfig);
CONFIG_TABLE(Proto, DailyEventConfig);
CONFIG_TABLE(Proto, CountriesTiersConfig);
CONFIG_TABLE(Proto, GameEventConfig);
CONFIG_TABLE(Proto, GameEventMetaConfig);
CONFIG_TABLE(Proto, CompetitionGameEventConfig);
CONFIG_TABLE(Proto, DailyTriviaConfig);
CONFIG_TABLE(Proto, WeekendTourScheduleConfig);
CONFIG_TABLE(Proto, RaceGameEventConfig);
CONFIG_TABLE(Proto, RaceStageConfig);
CONFIG_TABLE(Proto, BattlePassConfig);
CONFIG_TABLE(Proto, RoyaleGameEventConfig);
CONFIG_TABLE(Proto, TeamCoopGameEventConfig);

}  // namespace Zelk
