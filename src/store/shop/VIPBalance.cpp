/*
 * Shows a number that runs from the balance the player last saw up to the present one. ShowInStore
 * sets the start and launches CountUp; outside a count OnUpdate keeps the text level with the
 * wallet. `_shown` is what the text says, and both ways go through Show to keep it so. A tap on
 * the link leaves the store by the visit's leaveFor.
 */
#include "core/analytics/events/InteractionEvents.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Button.h"
#include "hud/shop/StoreTiles.h"
#include "hud/wallet/IUIWalletManager.h"
#include "meta/passport/PassportManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/widgets/texts/LocalizedText.h"

namespace Zelk {

// "shop/VipBalance": the tile that tells how many VIP coins the player has, and leads to the passport, where they are
// earned. New ones are counted up before his eyes.
class VIPBalance : public engine::Component, public IStoreTile {
public:
    DESCRIBED;

    void ShowInStore(const StoreTileVisit& visit) override {
        _visit = visit;
        _wallet = visit.services->Resolve<IWalletManager>();
        // With a balance of 120 and 20 of them not yet shown, the tile opens at 100 and counts to
        // 120 after the delay.
        const int64_t unseen =
            _wallet->TransactionsDeltaPool().GetAllDeltasWithTag(TransactionTag::VIP).CurrenciesDelta.Amount("vip");
        // An earlier count must stop first, or it would write over the new start.
        _counting.Stop();
        Show(Balance() - unseen);
        if (unseen != 0) _counting = CountUp();
    }

protected:
    void OnCreate() override { _passportLink->Clicked.Add(this, &VIPBalance::OpenPassport); }
    void OnDisable() override { _counting.Stop(); }
    void OnUpdate() override {
        // `_wallet` is null until ShowInStore has run. The comparison spares the text a new format
        // on each frame.
        if (_wallet && _counting.IsDone() && Balance() != _shown) Show(Balance());
    }

private:
    int64_t Balance() const { return _wallet->Balance().GetCurrencyDelta("vip"); }
    void Show(int64_t coins) {
        _shown = coins;
        _vipBalance->FormatSetArgs({coins});
    }

    base::Async<> CountUp() {
        co_await base::RealSeconds(_delayBeforeIncrementation);
        _visit.services->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::VIP);
        // The balance is read after the delay, so coins that came in meanwhile are counted too.
        auto counting = engine::Tween::Value(this, int(_shown), int(Balance()), _durationOfIncrement,
                                             [this](int coins) { Show(coins); });
        co_await counting.Done();
    }

    void OpenPassport() {
        if (!_visit.leaveFor) return;
        LogInteraction("tap_on_hud", "passport_vip");
        // The lambda keeps the services and not `this`, so the passport visit does not depend on
        // the tile.
        _visit.leaveFor([services = _visit.services] { return VisitPassport(*services); });
    }
    static base::Async<> VisitPassport(IContext& services) {
        const ShowMode mode = services.Resolve<IModalsBuilder>()->ModeFromHere();
        auto visit = services.Resolve<PassportManager>()->ShowPassportModal(PassportTab::Info, "Iap", mode);
        co_await visit;
    }

    base::Ref<LocalizedText> _vipBalance;
    base::Ref<engine::Button> _passportLink;
    float _durationOfIncrement = 1, _delayBeforeIncrementation = 2;

    StoreTileVisit _visit;
    base::Ref<IWalletManager> _wallet;
    int64_t _shown = 0;
    base::Async<> _counting;
};
DESCRIBE(VIPBalance, BASE(engine::Component), FIELD(_vipBalance), FIELD(_passportLink), FIELD(_durationOfIncrement),
         FIELD(_delayBeforeIncrementation));

}  // namespace Zelk
