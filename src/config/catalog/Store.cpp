/*
 * Registers the flat tables of market items, ads and promotions. None is Greedy, so none asks for
 * repeated rows to be skipped.
 */
#include "config/tables/Store.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Flat, IAPStoreMarketItemConfig);
CONFIG_TABLE(Flat, GachaConfig);
CONFIG_TABLE(Flat, AdsConfig);
CONFIG_TABLE(Flat, UnifiedPromotionConfig);
CONFIG_TABLE(Flat, VIPProductsMetaConfg);
CONFIG_TABLE(Flat, AdPlacementConfig);
CONFIG_TABLE(Flat, AutoPopupPriorityConfig);

}  // namespace Zelk
