/*
 * Enters seven row types into the catalog of config tables: six as Flat, the texts alone as
 * Greedy.
 */
#include "config/tables/System.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, ScreenConfig);
CONFIG_TABLE(Flat, TransitionTipsConfig);
CONFIG_TABLE(Flat, LocalPushNotificationsTimingConfig);
CONFIG_TABLE(Flat, GameUpdateConfig);
CONFIG_TABLE(Flat, SystemConfig);
CONFIG_TABLE(Flat, TutorialConfig);
CONFIG_TABLE(Greedy, TextConfig);

}  // namespace Zelk
