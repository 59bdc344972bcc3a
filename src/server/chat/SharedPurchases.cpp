/*
 * Lets each order be shared once, by noting its id in a table of its own.
 */
#include "server/chat/SharedPurchases.h"

#include "config/tables/Store.h"
#include "server/Handlers.h"
#include "server/tables/GameTables.h"

namespace Zelk::server {

SERVER_TABLES("chat shared orders", "CREATE TABLE shared_orders (order_id TEXT PRIMARY KEY)");

bool SharePurchase(Call& call, const std::string& productId) {
    const auto product = GameTables::Of(call).Get<IAPStoreMarketItemConfig>(productId);
    // Choosing and noting are one statement, and a call uses up one order: after two purchases of
    // a product, the third call returns false.
    return product && call.db.Run(R"(INSERT INTO shared_orders (order_id) SELECT order_id FROM orders
                                     WHERE profile_id = ? AND product_id = ? AND order_id NOT IN shared_orders LIMIT 1)",
                                  call.Sender(), product->GoogleId) > 0;
}

}  // namespace Zelk::server
