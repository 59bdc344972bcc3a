/*
 * Supplies the description that TeamCoopEventVisualConfig declares, with EventVisualConfig as its
 * base.
 */
#include "events/team/TeamCoopEventVisualConfig.h"

namespace Zelk {

DESCRIBE(TeamCoopEventVisualConfig, BASE(EventVisualConfig));

}  // namespace Zelk
