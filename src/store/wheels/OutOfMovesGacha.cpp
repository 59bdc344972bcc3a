/*
 * Runs a visit to the out-of-moves wheel as a loop of showings. VisitOutOfMovesWheel opens the
 * window with a fresh WheelStay, the window writes into it what was won or that the store is
 * wanted, and the loop then shows the claim window or the store before it opens the wheel again.
 * Won moves, or a closing with neither, end the visit. Inside the window RefreshWheel picks
 * between a turning wheel and a countdown with price and video, and the prize is paid when it is
 * drawn, before the wheel stops.
 */
#include "store/wheels/OutOfMovesGacha.h"

#include "config/IConfig.h"
#include "config/tables/Store.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "hud/frame/HudDoors.h"
#include "hud/wallet/IUIWalletManager.h"
#include "hud/widgets/PurchaseButton.h"
#include "level/LevelMessages.h"
#include "level/UnfinishedAttempt.h"
#include "logic/locks/ILockManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/wallet/TransactionTag.h"
#include "store/wheels/GachaClaimModal.h"
#include "store/wheels/GachaManager.h"
#include "store/wheels/WheelViewPresenter.h"
#include "ui/effects/IFloatingTextManager.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/ScreenStay.h"

#include <cmath>

namespace Zelk {

class OutOfMovesGachaViewPresenter : public WheelViewPresenter {
public:
    DESCRIBED;
    base::Ref<GachaThemeableView> _gachaThemeableView;
    base::Ref<PurchaseButton> _buySpinButton;
    base::Ref<engine::Button> _secondaryButton, _storeButton;  // the first plays a video
    base::Ref<engine::SceneObject> _orHolder;
    base::Ref<engine::SceneObject> _coinsWidget;  // keeps the coins' counter over the window
};
DESCRIBE(OutOfMovesGachaViewPresenter, BASE(WheelViewPresenter), FIELD(_gachaThemeableView), FIELD(_buySpinButton),
         FIELD(_secondaryButton), FIELD(_storeButton), FIELD(_orHolder), FIELD(_coinsWidget));

// One showing of the wheel, and why it has ended.
struct WheelStay {
    std::string levelUid;
    // Stays empty for a spin without a prize, so that the visit does not open a claim window for
    // it.
    std::optional<Prize> won = {};
    bool wantsStore = false;
};

// A spin is free now and then. In between one can be bought, with better prizes, or earned by a video.
class OutOfMovesGachaController : public BaseModalsController<OutOfMovesGachaViewPresenter> {
public:
    // Needed before each showing: OnShow does nothing without a stay, and OnHide lets go of it.
    // The visit keeps its own share, so it can read the outcome after the window has closed.
    void SetStay(std::shared_ptr<WheelStay> stay) { _stay = std::move(stay); }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;

private:
    static constexpr GachaType Wheel = GachaType::OutOfMoves;
    static constexpr const char* VideoPlacement = "free_out_of_moves_spin";
    static constexpr float ShowCoinsWidgetTime = 3.5f;

    void RefreshWheel();
    base::Async<> CountDown();
    void ShowPrice();
    void PurchaseSpin();
    base::Async<> HideCoinsLater();
    base::Async<> WatchVideo();
    void ShowStore();
    void Pay(const Prize& prize);
    void OnRolled(const Prize& prize);
    base::Async<> TellOfNoPrize();

    base::Ref<GachaManager> _gachaManager;
    // Also tells whether a showing is going on; handlers that may run late check it first.
    std::shared_ptr<WheelStay> _stay;
    PrizeList _prizes, _paidPrizes;  // drawn once, so that closing and opening brings no better ones
    // Has to be remembered, because a bought spin counts as free and GetRollPrice then gives
    // nothing.
    GachaManager::Price _paidPrice;  // of the spin that was bought last
    base::Async<> _countdown, _coinsHiding, _video, _consolation;
};
MODAL(OutOfMovesGacha, OutOfMovesGachaController);

void OutOfMovesGachaController::Init(IContext& context) {
    ModalsController::Init(context);
    _gachaManager = context.Resolve<GachaManager>();
    context.Resolve<IConfig>()->OnConfigUpdated.Add(this, [this](const ConfigUpdate& update) {
        // Only empties the lists. The wheel on show keeps its prizes until the next RefreshWheel
        // draws new ones.
        if (update.Has<GachaConfig>()) _prizes = _paidPrizes = {};
    });
}

void OutOfMovesGachaController::OnShow() {
    ModalsController::OnShow();
    if (!_stay) return;
    _services->Resolve<IStoreOpener>()->StartPurchasePath("out_of_moves_gacha");
    View().PrizeDrawn.Add(this, &OutOfMovesGachaController::Pay);
    View().PrizeToClaimRolled.Add(this, &OutOfMovesGachaController::OnRolled);
    View()._buySpinButton->Clicked.Add(this, &OutOfMovesGachaController::PurchaseSpin);
    View()._storeButton->Clicked.Add(this, &OutOfMovesGachaController::ShowStore);
    // Removed before it is added again, so that one tap after several showings still runs one
    // handler.
    View()._secondaryButton->Clicked.RemoveAll(this);
    View()._secondaryButton->Clicked.Add(this, [this] {
        // A tap during a running video is ignored, since a new value here would replace the one
        // being waited for.
        if (_video.IsDone()) _video = WatchVideo();
    });
    RefreshWheel();
}

void OutOfMovesGachaController::OnHide() {
    // The video is left running, unlike the coroutines below, so a player who has watched it to
    // the end still gets the spin after the window has closed.
    _stay.reset();
    _countdown.Stop();
    _coinsHiding.Stop();
    _consolation.Stop();
}

// --- What it shows ---

void OutOfMovesGachaController::RefreshWheel() {
    if (!_stay) return;
    _countdown.Stop();
    const bool isWaiting = _gachaManager->GetTimeLeftUntilFreeRoll(Wheel) > 0;
    // The paid prizes appear while a spin must be bought, and after it was. Once a video has reset
    // the wait, nothing is waiting and nothing was bought, so the ordinary prizes come back.
    const bool isPaid = isWaiting || _gachaManager->IsRollBought(Wheel);
    PrizeList& prizes = isPaid ? _paidPrizes : _prizes;
    // Drawn only if the list is empty: at first, after a config change, or when the last draw
    // failed.
    if (prizes.Count() == 0) prizes = _gachaManager->GetPrizes(Wheel, GachaManager::SlotCount, isPaid);
    View().ShowPrizes(prizes);
    isPaid ? View()._gachaThemeableView->ApplyPaid() : View()._gachaThemeableView->ApplyFree();
    // After a purchase nothing is waiting any more, but the counter stays until its timer has run
    // out, so the spending can be seen.
    View()._coinsWidget->SetActive(isWaiting || !_coinsHiding.IsDone());
    if (!isWaiting) return View().Wheel().SetAvailableToSpinState();

    // Asked once for each refresh and not on every tick, so the button does not come and go during
    // the countdown.
    const bool hasVideo = _services->Resolve<IRewardedVideos>()->IsAdAvailable(VideoPlacement);
    View()._secondaryButton->Owner().SetActive(hasVideo);
    View()._orHolder->SetActive(hasVideo);
    _countdown = CountDown();
}

base::Async<> OutOfMovesGachaController::CountDown() {
    // Asks for the time anew on each pass instead of counting down itself, so a spin reset
    // elsewhere ends the wait too.
    for (double left; (left = _gachaManager->GetTimeLeftUntilFreeRoll(Wheel)) > 0;) {
        // Rounded up, so the last 0.4 seconds show as 1 and not as 0.
        View().Wheel().SetCooldownState(int64_t(std::ceil(left)), *_services->Resolve<ILocalizationManager>());
        ShowPrice();
        // Sleeps a second, or only the remainder if that is shorter, so the wheel starts on time.
        co_await base::RealSeconds(float(std::min(left, 1.0)));
    }
    // From outside, since that ends this coroutine.
    base::Post([self = base::Ref(this)] {
        if (self) self->RefreshWheel();
    });
}

void OutOfMovesGachaController::ShowPrice() {
    const auto price = _gachaManager->GetRollPrice(Wheel);
    if (price && !price->empty()) return View()._buySpinButton->SetupPrice(*price);
    BDebug::LogError(LogCat::Gacha, "Price is null, the spin should be free or the price should be configured, check "
                                    "GachaManager.GetRollPrice");
}

// --- Ways to another spin ---

void OutOfMovesGachaController::PurchaseSpin() {
    // A tap can arrive just as the wait ends; a spin that is free by then is not charged.
    if (!_stay || _gachaManager->GetTimeLeftUntilFreeRoll(Wheel) <= 0) return;
    // Priced at the moment of the tap, so it may be a little below the last price shown.
    const auto price = _gachaManager->GetRollPrice(Wheel);
    if (!price) return BDebug::LogError(LogCat::Gacha, "[Gacha] Price is null");
    Transaction purchase;
    for (const auto& [currency, amount] : *price) purchase.Spend(currency, amount);
    purchase.SetAnalyticsData("wheel", "oom_paid", _stay->levelUid).AddTag(TransactionTag::OutOfMoves);
    {
        // Spending and reset share one save, so a game that ends in between cannot keep the one
        // without the other.
        const base::Hold oneSave = _services->Resolve<IPlayerManager>()->HoldSaves();
        // If the wallet refuses, the player goes to the store and the spin is not reset.
        if (!_services->Resolve<IWalletManager>()->TryToMakeTransaction(purchase)) return ShowStore();
        _gachaManager->ResetRoll(Wheel, true);
        _paidPrice = *price;
    }
    _services->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::OutOfMoves);
    // Must be running before RefreshWheel, which otherwise would hide the counter at once.
    _coinsHiding = HideCoinsLater();
    RefreshWheel();
    _services->Resolve<MessageDispatcher>()->TriggerEvent(
        GachaSpinPurchasedEvent{true, {price->begin(), price->end()}});
}

base::Async<> OutOfMovesGachaController::HideCoinsLater() {
    co_await base::RealSeconds(ShowCoinsWidgetTime);
    View()._coinsWidget->SetActive(false);
}

base::Async<> OutOfMovesGachaController::WatchVideo() {
    auto video = _services->Resolve<IRewardedVideos>()->TryToPlayVideoAd(VideoPlacement, "out_of_moves");
    const bool isWatched = co_await video;
    // If a spin was bought meanwhile, resetting it again would mark it as unpaid and take away its
    // better prizes.
    if (!isWatched || _gachaManager->IsRollBought(Wheel)) co_return;
    _gachaManager->ResetRoll(Wheel);
    // Refreshes only if the countdown is on show; a closed window or a wheel in motion is left
    // alone.
    if (!_countdown.IsDone()) RefreshWheel();
}

void OutOfMovesGachaController::ShowStore() {
    if (!_stay) return;
    // Set before Hide, because OnHide drops the stay.
    _stay->wantsStore = true;
    Hide();
}

// --- The spin ---

void OutOfMovesGachaController::Pay(const Prize& prize) {
    if (!_stay) return;
    const auto players = _services->Resolve<IPlayerManager>();
    const base::Hold oneSave = players->HoldSaves();
    // Read before Roll, which erases the mark of the purchase.
    const bool isPaid = _gachaManager->IsRollBought(Wheel);
    // Moves won by a paid spin carry on the attempt, so what was paid for them is noted with it.
    if (isPaid && prize.Type == GachaPrizeType::Moves) {
        UnfinishedAttempt::NotePayment(players->Player()->PlayerDO(), {_paidPrice.begin(), _paidPrice.end()});
    }
    const char* family = isPaid ? "oom_paid" : "oom_free";
    _gachaManager->Roll(Wheel, prize, {family, _stay->levelUid, TransactionTagOf(Wheel)});
    // Set while the wheel still turns, so a window closed early leads to the claim window all the
    // same.
    if (prize.Type != GachaPrizeType::NoPrize) _stay->won = prize.Kept();
}

void OutOfMovesGachaController::OnRolled(const Prize& prize) {
    if (!_stay) return;
    _coinsHiding.Stop();
    // The prize is paid by now; closing only hands over to the claim window. Without a prize the
    // window stays open.
    if (prize.Type != GachaPrizeType::NoPrize) return Hide();
    _consolation = TellOfNoPrize();
}

// The wheel rests on its cloud for as long as that takes to read, and only then offers another spin.
base::Async<> OutOfMovesGachaController::TellOfNoPrize() {
    constexpr float readingSeconds = 2;
    _services->Resolve<IFloatingTextManager>()->ShowFloatingText(&View().Wheel().Owner(), "GACHA_NO_PRIZE");
    co_await base::RealSeconds(readingSeconds);
    // By now Roll has recorded the spin, so this shows the countdown unless another spin is free.
    RefreshWheel();
}

// --- The visit ---

bool IsOutOfMovesWheelOpen(IContext& context) {
    return !context.Resolve<ILockManager>()->IsLocked("wheel", LockItemType::Other) &&
           context.Resolve<IConfig>()->Get<GachaConfig>("out_of_moves");
}

base::Async<> VisitOutOfMovesWheel(IContext& context, std::string levelUid) {
    const ScreenStay stayOnScreen(context);
    while (stayOnScreen.Lasts()) {
        // New for each round; an old one would bring the last prize or store wish back and repeat
        // its detour.
        const auto stay = std::make_shared<WheelStay>(WheelStay{levelUid});
        auto wheel = context.Resolve<IModalsBuilder>()->Open<OutOfMovesGachaController>(
            [stay](auto& modal) { modal.SetStay(stay); });
        co_await wheel;
        // The screen may have been left while the window was open, so this is checked after each
        // wait and not only at the top.
        if (!stayOnScreen.Lasts() || (!stay->won && !stay->wantsStore)) break;

        auto detour = Follow([&context, won = stay->won] {
            // A prize goes before the store if both are set. It is captured by value, so the
            // detour has its own copy.
            return won ? ShowGachaClaimModal(context, *won, GachaType::OutOfMoves) : DetourThroughStore(context);
        });
        co_await detour;
        // Sent only after the claim window has closed. Other prizes and the store lead back to the
        // wheel, whereas moves end the visit so that play can go on.
        if (stayOnScreen.Lasts() && stay->won && stay->won->Type == GachaPrizeType::Moves)
            co_return context.Resolve<MessageDispatcher>()->TriggerEvent(MovesWonEvent{stay->won->Value});
    }
}

}  // namespace Zelk
