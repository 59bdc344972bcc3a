/*
 * Registers three flat tables about sights: content, location and text.
 */
#include "config/tables/Sights.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, POIContentConfig);
CONFIG_TABLE(Flat, POILocationConfig);
CONFIG_TABLE(Flat, POITextConfig);

}  // namespace Zelk
