/*
 * Holds the view and the controller of a window that waits for a life. Each tick asks whether a
 * level can be played: if so the window hides, otherwise the time left is shown. Refill only pays
 * and adds lives, and leaves the closing to the tick.
 */
#include "core/time/TimeText.h"
#include "hud/widgets/PurchaseButton.h"
#include "level/modals/Offers.h"
#include "player/ILivesManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/ModalsController.h"

namespace Zelk {

class NoMoreLivesViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    void ShowTime(int64_t seconds) {
        _time->text = Localization->getLocalizedTextWithArgs("NO_LIVES_NEXT", {SecondsToMS(seconds)});
    }

    base::Ref<engine::Label> _time;
    base::Ref<PurchaseButton> _refill;
};
DESCRIBE(NoMoreLivesViewPresenter, BASE(ModalsViewPresenter), FIELD(_time), FIELD(_refill));

// Waits with the player for the next heart, or fills them all up. It closes by itself once one has come.
class NoMoreLivesController : public BaseModalsController<NoMoreLivesViewPresenter>, public ITickable {
protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _lives = context.Resolve<ILivesManager>();
        _wallet = context.Resolve<IWalletManager>();
        _config = context.Resolve<IConfig>();
        _tickables = {base::Ref<ITickable>(this)};
    }
    void OnShow() override {
        ModalsController::OnShow();
        // Makes the first tick write the time, even if it is the same as when the window was last
        // open.
        _shown = -1;
        const auto offer = _config->Get<OfferConfig>("refill_lives");
        // Without an offer or a price the dictionary is empty, and the refill button is hidden.
        _price = offer && offer->Price ? offer->Price->Currencies : PriceDict();
        View()._refill->Owner().SetActive(!_price.empty());
        View()._refill->SetupPrice(_price);
        View()._refill->Clicked.Add(this, &NoMoreLivesController::Refill);
    }
    void Tick() override {
        if (_lives->CanPlayLevel()) return Hide();
        // Stores the new value and compares the old one, so the label is written only on a change:
        // 90 after 90 does nothing, 89 does.
        if (const int64_t left = _lives->TimeTillLifeRefill(); std::exchange(_shown, left) != left)
            View().ShowTime(left);
    }

private:
    void Refill() {
        // A life may have come since the last tick, and then nothing is charged.
        if (_lives->CanPlayLevel()) return;
        if (!_wallet->TryToMakeTransaction(Purchase(_price, "refill_lives", "", TransactionTag::NoMoreLives))) {
            return View()._refill->Refuse();
        }
        AudioProxy::PlaySound("Trade");
        // Adds just what is missing: with 1 of 5 lives left it adds 4.
        _lives->AddLife({.Count = _lives->MaxLives() - _lives->NumberOfLives()});
    }

    base::Ref<ILivesManager> _lives;
    base::Ref<IWalletManager> _wallet;
    base::Ref<IConfig> _config;
    PriceDict _price;
    int64_t _shown = -1;
};
MODAL(MapNoMoreLives, NoMoreLivesController);

}  // namespace Zelk
