#pragma once

#include "hud/wallet/IUIWalletManager.h"
#include "hud/widgets/PurchaseButton.h"
#include "level/modals/Offers.h"
#include "player/IPlayerManager.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

struct BoosterOffer {
    std::string boosterUid;
    Stage paletteStage = Stage::Good;
    std::string purchasePath;  // where a way through the store begins, for analytics
    int extraMoves = 0;        // promised with it; whoever offers it adds them
};
// True if the player has bought it.
base::Async<bool> OfferBooster(IContext& context, BoosterOffer offer);

class OutOfMovesBoosterOfferViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Label> _title, _description, _amount, _movesText, _movesBadge;
    base::Ref<engine::Image> _icon;
    base::Ref<PurchaseButton> _buy;
};

// Sells the smallest pack of a booster for coins.
class OutOfMovesBoosterOfferController : public BaseModalsController<OutOfMovesBoosterOfferViewPresenter> {
public:
    void SetupBooster(BoosterOffer offer, std::function<void()> onPurchase);

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnPostHide() override { _pack.reset(); }
    void PlayOpeningSound() override {}  // whoever opens it has been heard

private:
    void Buy();

    base::Ref<IConfig> _config;
    base::Ref<IWalletManager> _wallet;
    base::Ref<IUIWalletManager> _uiWallet;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILocalizationManager> _localization;

    BoosterOffer _offer;
    std::optional<PBConfig::IAPStoreVirtualItemPackDescription> _pack;
    std::string _descriptionId;
    std::function<void()> _onPurchase;
};

}  // namespace Zelk
