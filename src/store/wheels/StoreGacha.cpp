/*
 * Runs the wheel spin that a purchase brings, from the opening of the window to the claim of the
 * prize. SpinStoreWheel checks that the spin is owed, draws up the prizes and opens the modal,
 * then waits for its end. The controller and the coroutine share one StoreSpin: Pay writes the
 * prize into it at the tap, and the coroutine reads it once the window has closed. The popup
 * handler takes the same way later for a spin or gift card that still waits.
 */
#include "core/analytics/events/InteractionEvents.h"
#include "core/context/GameHooks.h"
#include "core/device/Unasked.h"
#include "engine/app/PlayScript.h"
#include "hud/links/GiftDoors.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "store/wheels/BuddyGiftCard.h"
#include "store/wheels/GachaClaimModal.h"
#include "store/wheels/GachaManager.h"
#include "store/wheels/WheelViewPresenter.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/views/InvokeButtonClickOnBackButtonPress.h"
#include "ui/widgets/texts/GenericSpeechBubble.h"

namespace Zelk {

class StoreGachaViewPresenter : public WheelViewPresenter {
public:
    DESCRIBED;
    void ShowBuddyGiftInfo(bool hasGiftCard) { _buddyGiftCardInfoButton->Owner().SetActive(hasGiftCard); }

protected:
    void OnCreate() override {
        // The base class connects the wheel and the odds here, so its part must run as well.
        WheelViewPresenter::OnCreate();
        // To leave turns the spin down, and a key is pressed too easily for that.
        CloseButton->GetComponent<InvokeButtonClickOnBackButtonPress>()->_ignoreClicks = true;
        _buddyGiftCardInfoButton->Clicked.Add(
            this, [this] { _bubble->ShowSpeechBubble("GACHA_GIFT_CARD_INFO", _buddyGiftCardInfoButton->Owner()); });
    }

private:
    base::Ref<engine::Button> _buddyGiftCardInfoButton;
    base::Ref<GenericSpeechBubble> _bubble;
};
DESCRIBE(StoreGachaViewPresenter, BASE(WheelViewPresenter), FIELD(_buddyGiftCardInfoButton), FIELD(_bubble));

// The one spin that a purchase brings.
struct StoreSpin {
    // Names the purchase whose spin is owed; the manager is asked about the spin and settles it
    // under this uid.
    std::string iapUid;
    PrizeList prizes;
    // Empty until the tap. If it is still empty when the window closes, the player has not spun.
    std::optional<Prize> won = {};
};

class StoreGachaController : public BaseModalsController<StoreGachaViewPresenter> {
public:
    void SetSpin(std::shared_ptr<StoreSpin> spin) { _spin = std::move(spin); }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void Init(IContext& context) override {
        ModalsController::Init(context);
        _gachaManager = context.Resolve<GachaManager>();
    }
    void OnShow() override {
        ModalsController::OnShow();
        // The spin may have been settled between the opening and this moment, or none was set;
        // then there is nothing to offer and the window goes away.
        if (!_spin || !_gachaManager->IsSpinOwed(_spin->iapUid)) return Hide();
        View().PrizeDrawn.Add(this, &StoreGachaController::Pay);
        View().PrizeToClaimRolled.Add(this, &StoreGachaController::OnRolled);
        View().ShowPrizes(_spin->prizes);
        // The button that explains gift cards appears only if at least one slot holds such a card.
        View().ShowBuddyGiftInfo(std::ranges::any_of(_spin->prizes.Items(), &Prize::IsGiftCard));
        View().Wheel().SetAvailableToSpinState();
    }
    // Gives up the controller's share only. SpinStoreWheel holds its own, so it can still read the
    // prize afterwards.
    void OnHide() override { _spin.reset(); }

private:
    // Runs at the tap, while the wheel still turns. The spin is settled and the prize handed to
    // the manager before the animation ends, so a game that stops in between does not leave the
    // outcome open.
    void Pay(const Prize& prize) {
        // One spin pays once: a further draw finds the prize already set and changes nothing.
        if (!_spin || _spin->won) return;
        _spin->won = prize;
        _gachaManager->SettleSpin(_spin->iapUid);
        _gachaManager->Roll(GachaType::FreeSpin, prize, {"iap", _spin->iapUid, TransactionTagOf(GachaType::FreeSpin)});
    }
    // Hides the window for every prize, NoPrize included. That ends the wait in SpinStoreWheel,
    // which goes on to the claim.
    void OnRolled(const Prize&) {
        if (_spin) Hide();
    }

    base::Ref<GachaManager> _gachaManager;
    std::shared_ptr<StoreSpin> _spin;
};
MODAL(StoreGacha, StoreGachaController);

// A player who closes the wheel has turned the spin down. One whom the game has left keeps it.
static base::Async<> SpinStoreWheel(IContext& context, PurchaseMade purchase) {
    if (!Unasked::Of(context).popups) co_return;  // this too is a window that nobody has asked for
    // The context may be gone by the time the window ends, so this reference is tested after the
    // wait, before the context or the manager is used again.
    const base::Ref services(&context);
    const auto manager = context.Resolve<GachaManager>();
    if (!manager->IsSpinOwed(purchase.productUid)) co_return;
    // The prizes are fetched once and kept with the spin, so the window shows and draws from this
    // very list.
    const auto spin =
        std::make_shared<StoreSpin>(StoreSpin{purchase.productUid, manager->GetPrizes(GachaType::FreeSpin)});
    // Leaves without settling, so the spin is still owed and can be offered another time.
    if (spin->prizes.Count() == 0) co_return;
    auto wheel = context.Resolve<IModalsBuilder>()->Open<StoreGachaController>(
        [spin](auto& modal) { modal.SetSpin(spin); }, {.mode = purchase.mode, .tag = purchase.tag});
    const ModalEnd end = co_await wheel;
    if (end != ModalEnd::Closed || !services) co_return;
    // Closed without a spin: the debt is settled and no prize is rolled.
    if (!spin->won) co_return manager->SettleSpin(spin->iapUid);

    if (spin->won->IsGiftCard()) LogInteraction("buddy_gift_card", "rolled");
    // A gift card has to be sent to a friend, so it leads to that offer instead of the claim
    // window.
    auto prize = spin->won->IsGiftCard() ? OfferToSendGiftCard(context)
                                         : ShowGachaClaimModal(context, *spin->won, GachaType::FreeSpin);
    co_await prize;
}
AFTER_PURCHASE(10, SpinStoreWheel);

// The gift card or the wheel that waits, since the game ended or another screen came first.
class StoreGachaPriorityHandler : public PrizePriorityHandlerBase {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }
    bool ShouldShow(ScreenType) override {
        const auto manager = _context->Resolve<GachaManager>();
        // Either one is enough. If both wait, Show takes the gift card first, and the spin stays
        // for a later call.
        return manager->NextGiftCard() || !manager->NextOwedSpin().empty();
    }
    base::Async<bool> Show() override {
        const auto manager = _context->Resolve<GachaManager>();
        // The window is not awaited, since the answer is only whether one has opened.
        // SpinStoreWheel is done already if, say, popups are off or the list of prizes is empty,
        // and then the answer is false.
        const auto window = manager->NextGiftCard() ? OfferToSendGiftCard(*_context)
                                                    : SpinStoreWheel(*_context, {manager->NextOwedSpin()});
        co_return !window.IsDone();  // at once if there is nothing to show
    }

private:
    base::Ref<IContext> _context;
};
POPUP_HANDLER(StoreGachaPriorityHandler);

// "spin" gives the spin without a purchase; "spin card" opens a gift card to send, "spin NAME" one from a friend.
static void AddWheelStep(IContext& game) {
    engine::PlayScript::Add("spin", [context = base::Ref(&game)](engine::App&, const std::string& words) {
        if (words == "card") {
            // The card must be rolled first, because the offer below is not told which card to
            // send.
            context->Resolve<GachaManager>()->Roll(GachaType::FreeSpin,
                                                   {GachaPrizeType::Other, 250, 0, "BuddyGift", "pack_day_trip"},
                                                   {.transactionTag = TransactionTagOf(GachaType::FreeSpin)});
            OfferToSendGiftCard(*context);
        } else if (!words.empty()) {
            context->Resolve<IBuddyGiftCards>()->Receive({"pack_weekend", words, ""}, {});
        } else {
            // Without this debt SpinStoreWheel would return at its first look at IsSpinOwed.
            context->Resolve<GachaManager>()->OweSpin("coins_1");
            SpinStoreWheel(*context, {"coins_1"});
        }
    });
}
GAME_HOOK(PlayerServicesMade, Features, AddWheelStep);

}  // namespace Zelk
