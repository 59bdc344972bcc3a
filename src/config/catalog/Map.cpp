/*
 * Registers the map's flat tables. The two Greedy ones pass over a repeated Uid; the others keep
 * the setting ConfigTable starts with.
 */
#include "config/tables/Map.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, LocationConfig);
CONFIG_TABLE(Greedy, POIEntityConfig);
CONFIG_TABLE(Flat, LockItemConfig);
CONFIG_TABLE(Greedy, MapPlaceableConfig);
CONFIG_TABLE(Flat, ArtSelfieSubjectConfig);
CONFIG_TABLE(Flat, ThemeConfig);
CONFIG_TABLE(Flat, ThemeMetaConfig);
CONFIG_TABLE(Flat, SceneTaskConfig);
CONFIG_TABLE(Flat, ScenesConfig);

}  // namespace Zelk
