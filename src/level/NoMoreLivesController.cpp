/*
 * Shows how long the player must wait for the next life and sells a full refill. Init resolves the
 * services and the offer, OnShow writes the price and connects the button, and Tick keeps the time
 * current. Refill does not close the window itself: Tick does so as soon as the lives manager
 * allows a level to be played, whether a life was bought or came with time.
 */
#include "config/IConfig.h"
#include "config/tables/Shop.h"
#include "core/TimeText.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Label.h"
#include "player/ILivesManager.h"
#include "player/wallet/IWalletManager.h"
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

    base::Ref<engine::Label> _time, _price;
    base::Ref<engine::Button> _refill;
};
DESCRIBE(NoMoreLivesViewPresenter, BASE(ModalsViewPresenter), FIELD(_time), FIELD(_price), FIELD(_refill));

// Waits with the player for the next heart, or fills them all up. It closes by itself once one has come.
class NoMoreLivesController : public BaseModalsController<NoMoreLivesViewPresenter>, public ITickable {
protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _lives = context.Resolve<ILivesManager>();
        _wallet = context.Resolve<IWalletManager>();
        _offer = context.Resolve<IConfig>()->Get<OfferConfig>("refill_lives");
        // Lists the controller among its own tickables, which is what ties Tick to this window.
        _tickables = {base::Ref<ITickable>(this)};
    }
    void OnShow() override {
        ModalsController::OnShow();
        // Forgets the time shown last, so that the first Tick after opening writes the label even
        // if the seconds are the same as before.
        _shown = -1;
        View()._price->text = std::to_string(Price());
        View()._refill->Clicked.Add(this, &NoMoreLivesController::Refill);
    }
    void Tick() override {
        if (_lives->CanPlayLevel()) return Hide();
        // The text is only built again when the number of seconds has changed, not on each tick.
        if (const int64_t left = _lives->TimeTillLifeRefill(); std::exchange(_shown, left) != left)
            View().ShowTime(left);
    }

private:
    // Takes the first currency of the offer, and gives 0 when the offer, its price or its
    // currencies are missing.
    int64_t Price() const {
        return _offer && _offer->Price && !_offer->Price->Currencies.empty() ? _offer->Price->Currencies.begin()->second
                                                                             : 0;
    }
    void Refill() {
        // Without an offer or price the button does nothing; going on would make an empty purchase
        // and hand out lives for it.
        if (!_offer || !_offer->Price) return;
        Transaction purchase;
        purchase.AddTag(TransactionTag::NoMoreLives);
        for (const auto& [currency, price] : _offer->Price->Currencies) purchase.Spend(currency, price);
        // If the wallet refuses, no life is added and the window stays open, with a sound and a
        // shake of the button as the answer.
        if (!_wallet->TryToMakeTransaction(purchase)) {
            AudioProxy::PlaySound("GenericLockedButtonTap");
            engine::Tween::Play(View()._refill->Owner(), "shake");
            return;
        }
        AudioProxy::PlaySound("Trade");
        // Adds just what is missing: with 2 lives of at most 5, it adds 3.
        _lives->AddLife({.Count = _lives->MaxLives() - _lives->NumberOfLives()});
    }

    base::Ref<ILivesManager> _lives;
    base::Ref<IWalletManager> _wallet;
    std::shared_ptr<const OfferConfig> _offer;
    int64_t _shown = -1;
};
MODAL(MapNoMoreLives, NoMoreLivesController);

}  // namespace Zelk
