/*
 * Registers the city's tables, all in the Proto format, so each goes by the plain name of its row
 * class, without the FB that flat ones get. A line stores no table, just a pointer to the function
 * that makes its ConfigTable when called.
 */
#include "config/tables/City.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, ResourcesLocationConfig);
CONFIG_TABLE(Proto, AnimatedDecorationConfig);
CONFIG_TABLE(Proto, ExpansionConfig);
CONFIG_TABLE(Proto, DistrictConfig);
CONFIG_TABLE(Proto, WonderConfig);
CONFIG_TABLE(Proto, DecorationConfig);
CONFIG_TABLE(Proto, LandmarkConfig);
CONFIG_TABLE(Proto, BuildingsShopCategoryConfig);
CONFIG_TABLE(Proto, HouseConfig);
CONFIG_TABLE(Proto, ShopConfig);
CONFIG_TABLE(Proto, CommunityConfig);
CONFIG_TABLE(Proto, CitySpawnDecorationConfig);
CONFIG_TABLE(Proto, WorldCityGlobalSettingsConfig);
CONFIG_TABLE(Proto, PrebuildingConfig);
CONFIG_TABLE(Proto, PeopleConfig);
CONFIG_TABLE(Proto, MapBackgroundMaskConfig);
CONFIG_TABLE(Proto, AnimalsOnMapConfig);
CONFIG_TABLE(Proto, PassportConfig);
CONFIG_TABLE(Proto, ArtSelfieConfig);
CONFIG_TABLE(Proto, StealsConfig);

}  // namespace Zelk
