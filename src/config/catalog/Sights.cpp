#include "config/tables/Sights.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, POIContentConfig);

}  // namespace Zelk
