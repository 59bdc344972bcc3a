#pragma once

#include "core/text/ILocalizationManager.h"
#include "player/ILivesManager.h"
#include "player/wallet/IWalletManager.h"
#include "ui/views/ContextedUiBehaviour.h"
#include "ui/widgets/amounts/UICurrencyBaseComponent.h"

namespace Zelk {

// The player's hearts and coins, always as they are now.
class WalletPanel : public ContextedUiBehaviour {
public:
    DESCRIBED;

    // The player has them already, but they still fly here.
    void SetCoinsOnTheirWay(int64_t coins);
    int64_t CoinsOnTheirWay() const { return _coinsOnTheirWay; }
    engine::SceneObject& CoinIcon() const { return _coins->Target(); }

protected:
    void InitWithContextInternal(IContext& context) override;
    void OnUpdate() override;

private:
    void ShowLives();

    base::Ref<engine::Label> _lives, _lifeTime;
    base::Ref<UICurrencyBaseComponent> _coins;
    base::Ref<ILivesManager> _livesManager;
    base::Ref<IWalletManager> _wallet;
    base::Ref<ILocalizationManager> _localization;
    int64_t _shownTime = -1, _coinsOnTheirWay = 0;
    int _shownLives = -1;
    bool _knowsCoins = false;
};

}  // namespace Zelk
