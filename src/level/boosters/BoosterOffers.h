#pragma once

#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "config/tables/Shop.h"
#include "core/text/ILocalizationManager.h"
#include "hud/widgets/PurchaseButton.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "ui/modals/ModalsController.h"

// Three ways to offer a booster for the next level, for whichever window wants to hold them.
namespace Zelk {

class Inventory;

// One row of a list of packs: the view level/BoostOffer.
class BuyBoostOfferItem : public engine::Component {
public:
    DESCRIBED;
    void Init(ILocalizationManager& localization, const BoosterOfferConfig& offer, bool mostPopular);
    base::Event<const std::string&> Bought;  // with the offer's uid

private:
    base::Ref<engine::Image> _icon;
    base::Ref<engine::Label> _amount, _discount;
    base::Ref<PurchaseButton> _buyButton;
    base::Ref<engine::SceneObject> _mostPopularIcon;
};

// A card for the pack of nine of a booster: the view level/NinePack.
class IAPBoostOfferView : public engine::Component {
public:
    DESCRIBED;
    // It stays hidden for a booster that has no such pack for coins.
    void Setup(ILocalizationManager& localization, const IAPStoreVirtualItemPackConfig& offer);
    void Hide() { Owner().SetActive(false); }
    base::Event<const std::string&> OnOfferPurchaseClicked;  // with the offer's uid

private:
    base::Ref<engine::Image> _offerIcon;
    base::Ref<engine::Label> _offerName, _offerDescription;
    base::Ref<PurchaseButton> _buyOfferButton;
};

// The view level/UseBoost.
class UseBoostViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Button> _useButton;
    base::Ref<engine::Label> _localizedBoostText;
    base::Ref<engine::Image> _boostImage;
};

// Suggests one booster that the player has, and packs it when he agrees. It has no ModalsType and stands in no line:
// whoever wants it calls Init, SetView and Show.
class UseBoostModalController : public BaseModalsController<UseBoostViewPresenter> {
public:
    // Not to somebody who has packed one, or can use none yet.
    static bool IsCanShowModalForInventory(const Inventory& inventory, ILockManager& locks);
    static std::string SelectAvailableBoostUid(const Inventory& inventory);  // empty if he has none

    void Show() override;  // it stays closed if there is nothing to suggest

private:
    void OnUseClick();

    std::string _currentSelectedBoost;
};

}  // namespace Zelk
