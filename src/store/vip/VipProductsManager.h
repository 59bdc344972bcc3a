#pragma once

#include "config/tables/Shop.h"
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
    // Spends the price once the backend has accepted the order, whatever has become of the window.
    base::Async<bool> Order(VipOrder order);

private:
    base::Async<bool> Send(VipOrder order);

    base::Ref<IContext> _context;
    // By product, until it has succeeded: after a lost reply the next try is the same order, and costs nothing more.
    base::OrderedMap<std::string, std::string> _openOrderIds;
};

}  // namespace Zelk
