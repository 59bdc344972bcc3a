#pragma once

#include "base/Async.h"
#include "core/context/IContext.h"
#include "engine/motion/Tween.h"
#include "store/baskets/IAPBasket.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

namespace PBGame {
struct PBBasketData;
}
struct IapPurchasedEvent;

// Sells baskets and pays their daily gifts. A basket starts whenever its product is paid, whoever has sold that.
class IAPBasketManager : public base::Service, public IContextInitializable {
public:
    static constexpr const char* PurchaseSuccessView = "baskets/SuccessBasket";

    void InitializeByContext(IContext& context) override;

    std::function<bool()> WhileOnSale(std::string uid) const;        // for IapPurchaseParams::IsOffered
    std::vector<IAPBasket> GetBaskets() const;                       // by their Order
    std::optional<IAPBasket> GetBasket(std::string_view uid) const;  // logged if there is none
    int64_t CoinsAtOnce(const IAPBasket& basket) const;              // what its purchase itself pays
    int64_t CoinsInAll(const IAPBasket& basket) const { return CoinsAtOnce(basket) + basket.GetTotalCoins(); }
    // Tells the badge and the HUD how they stand. It does so by itself after a purchase, a claim and midnight.
    void RefreshAll();
    base::Event<> Refreshed;

    // The offer, then the purchase. True if the player has tapped its price, whatever came of that.
    base::Async<bool> BuyBasket(std::string uid, std::string tag, ShowMode mode);
    // Pays today's gift and shows it. Done when the window has closed.
    base::Async<> ClaimBasket(std::string uid);

private:
    PBGame::PBBasketData& Record() const;
    int& GiftsTaken(const std::string& basketUid) const;
    void OnPurchased(const IapPurchasedEvent& purchase);

    base::Ref<IContext> _context;
    engine::Tween _nextRefresh;
};

}  // namespace Zelk
