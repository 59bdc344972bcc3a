#pragma once

#include "base/Json.h"
#include "match3/rules/turn/SpawnerSettings.h"

namespace Zelk {

// What all spawners of the game may make, from content/settings/Spawners.json.
std::vector<SpawnerSettings> ReadSpawnerSettings(const base::Json& json);

}  // namespace Zelk
