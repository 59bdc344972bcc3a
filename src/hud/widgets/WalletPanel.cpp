/*
 * Keeps the hearts, the refill time and the coins on screen in step with the player's managers, by
 * asking them at each update once the panel is initialized. Coins that still fly towards the panel
 * are held back from the shown balance until SetCoinsOnTheirWay says that fewer are on their way.
 */
#include "hud/widgets/WalletPanel.h"

#include "core/time/TimeText.h"
#include "ui/audio/AudioProxy.h"

namespace Zelk {

DESCRIBE(WalletPanel, BASE(ContextedUiBehaviour), FIELD(_lives), FIELD(_lifeTime), FIELD(_coins));

void WalletPanel::InitWithContextInternal(IContext& context) {
    _livesManager = context.Resolve<ILivesManager>();
    _wallet = context.Resolve<IWalletManager>();
    _localization = context.Resolve<ILocalizationManager>();
}

void WalletPanel::SetCoinsOnTheirWay(int64_t coins) {
    // With 30 on their way, a call with 20 is a landing and plays the hit; 30 again or 40 only
    // stores the number.
    const bool hasLanded = coins < std::exchange(_coinsOnTheirWay, coins);
    if (!hasLanded) return;
    _coins->Hit();
    AudioProxy::PlaySound("CurrencyFlyEnd");
}

void WalletPanel::OnUpdate() {
    if (!Initialized()) return;
    ShowLives();
    const int64_t coins = _wallet->Balance().GetCurrencyDelta("regular") - _coinsOnTheirWay;
    // The exchange gives the old flag, so the first balance goes to SetValue and later ones to
    // CountTo.
    std::exchange(_knowsCoins, true) ? _coins->CountTo(coins) : _coins->SetValue(coins);
}

void WalletPanel::ShowLives() {
    const int lives = _livesManager->NumberOfLives();
    const int64_t time = _livesManager->TimeTillLifeRefill();
    if (lives == _shownLives && time == _shownTime) return;
    _shownLives = lives;
    _shownTime = time;
    _lives->text = _livesManager->IsInfiniteLivesActive() ? "∞" : std::to_string(lives);
    _lifeTime->text = _livesManager->HasMaxLives() ? _localization->getLocalizedText("LIVES_FULL") : SecondsToMS(time);
}

}  // namespace Zelk
