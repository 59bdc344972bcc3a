/*
 * Registers the service that saves the player on chosen messages.
 */
#include "app/monitors/PlayerSaveGameMonitor.h"

#include "core/context/Services.h"

namespace Zelk {

SERVICE(PlayerSaveGameMonitor);

}  // namespace Zelk
