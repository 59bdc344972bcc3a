#pragma once

#include "hud/frame/HudDoors.h"
#include "store/shop/StoreModalViewPresenter.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

// A message: the store has closed, or has given way to a purchase.
struct OnStoreHidden {};

// What the tile of a VIP product leads to.
class IVipOffers {
public:
    virtual ~IVipOffers() = default;
    virtual base::Async<> ShowOffer(std::string monetizrTag) = 0;  // done when the player has left its pages
};

// What the store is told when it opens, and tells when the player leaves it for a detour: it opens again with that.
struct StoreStay {
    StoreVisit visit;
    bool isExtended = false;             // with what lies behind "more offers"
    std::optional<float> scrolled = {};  // how far its list was down
    std::function<base::Async<>()> detour = {};
    bool isPurchase = false;
};

// Chooses the tab and its items, and turns taps into purchases. Open it by VisitStore, which brings it back after them.
class StoreModalController : public BaseModalsController<StoreModalViewPresenter> {
public:
    void SetStay(std::shared_ptr<StoreStay> stay) { _stay = std::move(stay); }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;
    void PlayOpeningSound() override;

private:
    void SetShouldShowExtended(bool isExtended);
    void OpenAt(const StoreVisit& visit);
    void SelectCategory(const std::string& uid);
    void OnCatalogueChanged();

    void OnItemClicked(const StoreItem& item, size_t offer);
    void BuyForMoney(const std::string& productUid);
    base::Async<> BuyForCoins(StoreItem item, size_t offer);
    void OpenVipOffer(const StoreItem& item);
    StoreTileVisit VisitOf(const StoreItem& item);
    void LeaveFor(std::function<base::Async<>()> detour, const std::string& tileUid, bool isPurchase);

    std::shared_ptr<StoreStay> _stay;
    std::optional<StoreShelves> _shelves;  // while it is open
    std::string _currentCategory;
    bool _shouldShowExtended = false;
};

}  // namespace Zelk
