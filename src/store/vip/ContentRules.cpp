#include "config/rules/TablesCheck.h"
#include "config/tables/Shop.h"
#include "config/tables/Store.h"

namespace Zelk {

static void CheckVipProducts(TablesCheck& check) {
    check.Each<VIPProductsConfg>([](const VIPProductsConfg& product, RowCheck& row) {
        if (!product.ComingSoon) row.NeedUnique(product.MonetizrTag, "MonetizrTag");
    });
    check.Each<VIPProductsMetaConfg>([](const VIPProductsMetaConfg& settings, RowCheck& row) {
        row.NeedPositive({"VipCoinsPerWonder"});
        row.Need(settings.DevAppToken.empty() && settings.ProdAppToken.empty(), "",
                 "the tokens are secrets, which belong into the settings");
    });
}
CONTENT_RULE(CheckVipProducts);

}  // namespace Zelk
