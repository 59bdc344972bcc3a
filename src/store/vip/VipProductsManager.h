#pragma once

#include "config/tables/Shop.h"
#include "protocol/json/JsonConvertExtensions.h"
#include "store/shop/StoreModalController.h"
#include "store/vip/ShippingAddress.h"

namespace Zelk {

// The chosen value of each of a product's axes, such as its size. Both are ids of texts.
using ProductVariant = std::vector<std::pair<std::string, std::string>>;

struct VipOrder {
    std::shared_ptr<const VIPProductsConfg> product;
    ProductVariant variant = {};
    ShippingAddress address = {};

    // The product in its chosen colour, if it comes in several: "vip_hat_sky" for the value VIP_COLOUR_SKY.
    std::string PictureName() const;
};

// Goods for VIP coins: opens their pages, and places their orders.
class VipProductsManager : public base::Service, public IContextInitializable, public IVipOffers {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    // From its level on, and for whoever has come by VIP coins earlier.
    bool IsOpen() const;
    base::Async<> ShowOffer(std::string monetizrTag) override;
    // Spends the price once the backend has accepted the order, whatever has become of the window. After a lost reply
    // the next try is the same order, and costs nothing more.
    base::Async<bool> Order(VipOrder order);
    // Asks whether those have arrived whose replies were lost. The address is kept nowhere, so the backend takes no
    // order from this: one that has not arrived costs nothing, and the player is asked to order again.
    void SettleOrders();
    // The player has read what has become of his order.
    void MarkTold(const std::string& productUid);

private:
    using Details = base::OrderedMap<std::string, RawJson>;

    Details DetailsOf(const VipOrder& order) const;
    base::Async<bool> Send(const std::string& productUid, Details details);
    base::Async<bool> SendUntilKnown(std::string productUid, Details details);
    void Pay(const std::string& productUid);

    base::Ref<IContext> _context;
    base::OrderedMap<std::string, base::Async<bool>> _sending;  // by product
};

}  // namespace Zelk
