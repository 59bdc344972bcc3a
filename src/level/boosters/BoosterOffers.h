#pragma once

#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "core/text/ILocalizationManager.h"
#include "hud/widgets/PurchaseButton.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "ui/modals/ModalsViewPresenter.h"

// Two ways to offer a booster for the next level, for whichever window wants to hold them.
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

// Suggests one booster that the player has, and packs it when he agrees: the view level/UseBoost.
class UseBoostViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    // Not to somebody who has packed one, or can use none yet.
    static bool IsCanShowModalForInventory(const Inventory& inventory, ILockManager& locks);
    static std::string SelectAvailableBoostUid(const Inventory& inventory);  // empty if he has none

    // After Init. It stays closed if there is nothing to suggest.
    void Suggest();

protected:
    void OnContextInitialized(IContext& context) override { _services = &context; }

private:
    void UseClick();

    base::Ref<engine::Button> _useButton;
    base::Ref<engine::Label> _localizedBoostText;
    base::Ref<engine::Image> _boostImage;
    base::Ref<IContext> _services;
    std::string _currentSelectedBoost;
};

}  // namespace Zelk
