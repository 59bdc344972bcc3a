/*
 * Reads a scene's place in the order from its config row; an unknown uid gets the value of an
 * empty row.
 */
#include "player/IEpisodes.h"

#include "config/tables/Map.h"

namespace Zelk {

int IEpisodicScenesManager::OrderOf(const std::string& sceneUid) { return ConfigOf(sceneUid)->UiOrder; }

}  // namespace Zelk
