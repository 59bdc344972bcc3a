#pragma once

#include "engine/Math.h"

#include <vector>

namespace Zelk {

class LocationController;
class UILineRenderer;
struct SpawnDecorationConfig;

// Draws the ways of walkers on the map, for whoever lays them out. The lines go with the showing.
namespace SpawnerPathInstantiator {

// With this, each showing of a map draws and numbers the ways of all its areas. The play script's "paths" sets it.
inline bool ShowPathLinks = false;

// One line for each link; a link to a point that does not exist is left out.
std::vector<UILineRenderer*> InstantiateMapLinks(LocationController& map, const SpawnDecorationConfig& area);
// The way that one walker has found.
UILineRenderer& InstantiateMapLinks(LocationController& map, std::vector<engine::Vec2> path);

}  // namespace SpawnerPathInstantiator

}  // namespace Zelk
