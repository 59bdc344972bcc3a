/*
 * Registers the tables of dialogs, news and notifications in the Proto format, one entry for each
 * row class.
 */
#include "config/tables/Dialogs.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, DialogsConfig);
CONFIG_TABLE(Proto, OurGamesConfig);
CONFIG_TABLE(Proto, OurNewsConfig);
CONFIG_TABLE(Proto, LocalNotificationsConfig);
CONFIG_TABLE(Proto, NarrativeDialogConfig);
CONFIG_TABLE(Proto, NotificationsMetaConfig);

}  // namespace Zelk
