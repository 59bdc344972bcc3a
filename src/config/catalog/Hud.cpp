/*
 * Registers two flat tables, whose names get FB in front.
 */
#include "config/tables/Hud.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, HudAssetReferenceConfig);
CONFIG_TABLE(Flat, HudConfig);

}  // namespace Zelk
