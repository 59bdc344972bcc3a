/*
 * Registers the shop's tables, all in the Proto format. The word chosen here settles the table's
 * name as well as its format: with Flat in place of Proto, the same row class would give a table
 * with FB before its name, and lookups by the old name would miss it.
 */
#include "config/tables/Shop.h"
#include "config/catalog/Catalog.h"

namespace Zelk {

CONFIG_TABLE(Proto, IAPCategoryConfig);
CONFIG_TABLE(Proto, IAPPromotionConfig);
CONFIG_TABLE(Proto, IAPStoreCategoryConfig);
CONFIG_TABLE(Proto, IAPStoreVirtualItemConfig);
CONFIG_TABLE(Proto, IAPStoreVirtualItemPackConfig);
CONFIG_TABLE(Proto, OfferConfig);
CONFIG_TABLE(Proto, ResourceExchangeConfig);
CONFIG_TABLE(Proto, MysteryBoxConfig);
CONFIG_TABLE(Proto, MysteryBoxMapConfig);
CONFIG_TABLE(Proto, QuestCategoryConfig);
CONFIG_TABLE(Proto, ResourcesConfig);
CONFIG_TABLE(Proto, GiftsConfig);
CONFIG_TABLE(Proto, GiftPacksConfig);
CONFIG_TABLE(Proto, FurryPalsConfig);
CONFIG_TABLE(Proto, FurryPalsMetaConfig);
CONFIG_TABLE(Proto, PackModalVisualOverrideConfig);
CONFIG_TABLE(Proto, IAPBasketConfig);
CONFIG_TABLE(Proto, TipJarConfig);
CONFIG_TABLE(Proto, VIPProductsConfg);
CONFIG_TABLE(Proto, EndlessTreasureConfig);

}  // namespace Zelk
