/*
 * Checks the VIP product tables: that their texts and sprites can be found, that each product fits
 * the order page, and that the settings hold usable values.
 */
#include "config/rules/TablesCheck.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckVipProducts(TablesCheck& check) {
    check.Refers<VIPProductsConfg>({{"Title", Named::Text},
                                    {"ShortDescription", Named::Text},
                                    {"LongDescription", Named::Text},
                                    {"Thumbnail", Named::Sprite},
                                    {"ProductOptions.Name", Named::Text},
                                    {"ProductOptions.Options", Named::Text}});
    check.Each<VIPProductsConfg>([](const VIPProductsConfg& product, RowCheck& row) {
        // VipProductsManager::ShowOffer finds a product by this tag alone and would take the last
        // of several, so orderable products must not share one.
        if (!product.ComingSoon) row.NeedUnique(product.MonetizrTag, "MonetizrTag");
        row.NeedSet({"Title", "Thumbnail"});
        row.NeedNotNegative({"Price"});
        // SelectionManagerBigScreen::Init silently leaves out axes and values beyond the view's
        // places, so an excess has to be caught here.
        row.Need(product.ProductOptions.size() <= 3, "ProductOptions", "the page has room for three axes");
        for (const auto& axis : product.ProductOptions)
            row.Need(axis.Options.size() <= 5, "ProductOptions", "the list has room for five values");
    });
    check.Each<VIPProductsMetaConfg>([](const VIPProductsMetaConfg& settings, RowCheck& row) {
        row.NeedPositive({"VipCoinsPerWonder"});
        row.Need(settings.DevAppToken.empty() && settings.ProdAppToken.empty(), "",
                 "the tokens are secrets, which belong into the settings");
    });
}
CONTENT_RULE(CheckVipProducts);

}  // namespace Zelk
