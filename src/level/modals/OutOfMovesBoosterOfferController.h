#pragma once

#include "hud/wallet/IUIWalletManager.h"
#include "hud/widgets/PurchaseButton.h"
#include "level/modals/Offers.h"
#include "player/IPlayerManager.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class OutOfMovesBoosterOfferViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<engine::Label> _title, _description, _amount;
    base::Ref<engine::Image> _icon;
    base::Ref<PurchaseButton> _buy;
};

// Sells the smallest pack of a booster for coins. However it closes, exactly one of the two callbacks is called.
class OutOfMovesBoosterOfferController : public BaseModalsController<OutOfMovesBoosterOfferViewPresenter> {
public:
    void SetupBooster(const std::string& boosterUid, base::Delegate<> onPurchase, base::Delegate<> onCancel,
                      Stage paletteStage);

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnPostHide() override;
    void PlayOpenningSound() override {}  // whoever opens it has been heard

private:
    void Buy();

    base::Ref<IConfig> _config;
    base::Ref<IWalletManager> _wallet;
    base::Ref<IUIWalletManager> _uiWallet;
    base::Ref<IPlayerManager> _playerManager;
    base::Ref<ILocalizationManager> _localization;

    std::string _boosterUid;
    std::optional<PBConfig::IAPStoreVirtualItemPackDescription> _pack;
    base::Delegate<> _onPurchase, _onClose;
    Stage _paletteStage = Stage::Good;
};

}  // namespace Zelk
