/*
 * Runs the window for a player who is out of hearts, and the loop that brings it back.
 * ShowNoMoreLives opens the window with a shared stay and waits for it to close. A button that
 * leads elsewhere writes a detour into that stay and hides the window; the loop then follows the
 * detour and opens the window again, unless it has brought lives. Meanwhile Tick redraws the
 * countdown and closes the window once nothing is left to wait for.
 */
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "config/tables/Match3.h"
#include "config/tables/Shop.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/HudDoors.h"
#include "hud/frame/WindowDoor.h"
#include "hud/modals/HudModals.h"
#include "hud/modals/NoMoreLivesViewPresenter.h"
#include "hud/social/AskTeam.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/locks/ILockManager.h"
#include "player/ILivesManager.h"
#include "player/IPlayerManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/ScreenStay.h"

namespace Zelk {

// One showing of the window.
struct NoMoreLivesStay {
    std::string sourceLevelUid;
    // Written by LeaveFor and read by ShowNoMoreLives after the close; empty if the window was
    // closed without leaving for anything.
    std::function<base::Async<>()> detour = {};  // where the player has left it for
};

// Waits with the player for his hearts, sells them, or finds him some. It closes by itself once they are full.
class NoMoreLivesController : public BaseModalsController<NoMoreLivesViewPresenter>, public ITickable {
public:
    void SetStay(std::shared_ptr<NoMoreLivesStay> stay) { _stay = std::move(stay); }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void Init(IContext& context) override;
    void OnShow() override;
    void OnHide() override;
    void Tick() override;

private:
    static constexpr const char* VideoPlacement = "free_life";

    void ShowOffers();
    void BuyButtonHandler();
    void AdButtonHandler() { _video = WatchVideo(); }
    base::Async<> WatchVideo();
    void GetGiftsButtonHandler();
    void LeaveFor(std::function<base::Async<>()> detour);

    base::Ref<ILivesManager> _lives;
    base::Ref<IConfig> _config;
    std::shared_ptr<NoMoreLivesStay> _stay;
    PriceDict _offerPrice;
    base::Async<> _video;
    // What was drawn last, so that Tick redraws only on a change.
    std::pair<int, int64_t> _shown;  // lives, and seconds until the next
};
MODAL(MapNoMoreLives, NoMoreLivesController);

void NoMoreLivesController::Init(IContext& context) {
    ModalsController::Init(context);
    _lives = context.Resolve<ILivesManager>();
    _config = context.Resolve<IConfig>();
    _tickables = {base::Ref<ITickable>(this)};
}

void NoMoreLivesController::OnShow() {
    if (const auto store = _services->Find<IStoreOpener>()) store->StartPurchasePath("out_of_lives");
    ModalsController::OnShow();
    const auto offer = _config->Get<OfferConfig>("refill_lives");
    const bool hasPrice = offer && offer->Price && !offer->Price->Currencies.empty();
    // Without an offer, or with one that names no currencies, the refill costs 900 of "regular".
    _offerPrice = hasPrice ? offer->Price->Currencies : PriceDict{{"regular", 900}};
    const auto level = _config->Get<ProgressionLevelConfig>(_stay ? _stay->sourceLevelUid : "");
    View().Setup(_offerPrice, _lives->MaxLives(), level ? level->Difficulty : 0);
    View()._buyButton->Clicked.Add(this, &NoMoreLivesController::BuyButtonHandler);
    View()._adButton->Clicked.Add(this, &NoMoreLivesController::AdButtonHandler);
    View()._getGiftsButton->Clicked.Add(this, &NoMoreLivesController::GetGiftsButtonHandler);
    // No real count of lives is -1, so the first Tick that does not close the window sees a change
    // and draws.
    _shown = {-1, 0};
    ShowOffers();
}

void NoMoreLivesController::ShowOffers() {
    const auto banners = _services->Find<IOutOfLivesBanners>();
    // Banners leave through LeaveFor as the window's own buttons do, so the player comes back from
    // them in the same way.
    const base::Delegate<std::function<base::Async<>()>> leave(this, &NoMoreLivesController::LeaveFor);
    const bool hasBanners = banners && banners->FillContainerWithBanners(*View()._bannerContainer, leave);
    const bool hasTeams = !_services->Resolve<ILockManager>()->IsLocked("social", LockItemType::Social);
    // One of the banners asks the team, where there are banners.
    View().ShowOffers(hasTeams && !hasBanners, hasBanners, AskTeamTextId(*_services));
    View().RefreshAd(_services->Resolve<IRewardedVideos>()->IsAdAvailable(VideoPlacement));
}

void NoMoreLivesController::OnHide() {
    // Drops only the window's share. ShowNoMoreLives holds its own and reads the detour from it
    // after this.
    _stay.reset();
    if (IsReady()) View()._bannerContainer->DestroyChildren();
}

void NoMoreLivesController::Tick() {
    // This also closes the window after a purchase, since BuyButtonHandler does not hide it.
    if (_lives->HasMaxLives() || _lives->IsInfiniteLivesActive()) return Hide();
    const std::pair now(_lives->NumberOfLives(), _lives->TimeTillLifeRefill());
    // Stores the new pair and compares the old one with it, so the rest runs only when the lives
    // or the seconds have changed, not in every frame.
    if (std::exchange(_shown, now) == now) return;
    const auto rows = _config->Get<LivesConfig>();
    View().ShowLives(now.first, now.second, rows.empty() ? 0 : rows.begin()->second->LifeRefillDurationInSeconds);
    // The next film may become free while the player waits here.
    const auto videos = _services->Resolve<IRewardedVideos>();
    // While a film is running the button stays off, as WatchVideo has left it.
    if (_video.IsDone()) View().RefreshAd(videos->IsAdAvailable(VideoPlacement, /*reportsRefusal*/ false));
}

void NoMoreLivesController::BuyButtonHandler() {
    // The lives may have filled up since the last Tick, and then there is nothing to pay for.
    if (_lives->HasMaxLives()) return;
    const std::string count = std::to_string(_lives->MaxLives());
    Transaction purchase;
    for (const auto& [currency, amount] : _offerPrice) purchase.Spend(currency, amount);
    purchase.SetAnalyticsData("in_game_purchase", "lives", count).AddTag(TransactionTag::NoMoreLives);

    // Held until the function returns, so that the payment and the lives it buys go into one save.
    const base::Hold oneSave = _services->Resolve<IPlayerManager>()->HoldSaves();
    if (!_services->Resolve<IWalletManager>()->TryToMakeTransaction(purchase)) {
        // The detour runs after the window has closed, so it captures the services and not the
        // window.
        return LeaveFor([services = _services] { return DetourThroughStore(*services); });
    }
    AudioProxy::PlaySound("EnablingPowerup");
    const auto uiWallet = _services->Resolve<IUIWalletManager>();
    uiWallet->VisualizeAllTransactionsWithTag(TransactionTag::NoMoreLives);
    uiWallet->OverrideFlyingCurrencySourceTransform("life", View()._buyButton->Owner());
    // Adds the whole maximum and not just what is missing: with a maximum of 5 and 2 lives left, 5
    // are added instead of 3. That goes over the cap, so the cap has to be ignored.
    _lives->AddLife({.Count = _lives->MaxLives(),
                     .IsIgnoreCap = true,
                     .Category = "in_game_purchase",
                     .Family = "lives",
                     .Item = count});
}

base::Async<> NoMoreLivesController::WatchVideo() {
    const auto videos = _services->Resolve<IRewardedVideos>();
    // Switched off before the wait, so that a second tap does not start another film.
    View().RefreshAd(false);
    const bool isWatched = co_await videos->TryToPlayVideoAd(VideoPlacement);
    if (!_lives) co_return;
    if (isWatched) {
        AudioProxy::PlaySound("EnablingPowerup");
        _lives->AddLife({.Count = 1, .Category = "ads", .Family = VideoPlacement, .Item = "1"});
    }
    // The life is granted above even if the window was hidden during the film; only what follows
    // needs it on view.
    if (!IsVisible()) co_return;
    // One life is enough to close the window here, while Tick would wait for full ones.
    isWatched ? Hide() : View().RefreshAd(videos->IsAdAvailable(VideoPlacement));
}

void NoMoreLivesController::GetGiftsButtonHandler() {
    LeaveFor([services = _services] { return EnterWindow(*services, ModalsType::Social); });
}

void NoMoreLivesController::LeaveFor(std::function<base::Async<>()> detour) {
    // Opened by its type alone, it has nobody to bring it back, and stays where it is.
    if (!_stay) return void(detour());
    // Stored before hiding, because the close is what makes ShowNoMoreLives look for it.
    _stay->detour = std::move(detour);
    Hide();
}

base::Async<bool> ShowNoMoreLives(IContext& context, NoMoreLivesVisit visit) {
    const auto lives = context.Resolve<ILivesManager>();
    const ScreenStay stayOnScreen(context);

    ShowMode mode = visit.isImmediate ? ShowMode::Immediate : ShowMode::Delayed;
    while (true) {
        // Each showing gets a fresh stay, or the detour of the last turn would be followed again
        // after a plain close.
        const auto stay = std::make_shared<NoMoreLivesStay>(NoMoreLivesStay{visit.sourceLevelUid});
        auto window = context.Resolve<IModalsBuilder>()->Open<NoMoreLivesController>(
            [stay](auto& modal) { modal.SetStay(stay); }, {.mode = mode, .tag = visit.tag});
        const ModalEnd end = co_await window;
        if (end != ModalEnd::Closed || !stayOnScreen.Lasts()) co_return false;
        if (!stay->detour) break;

        const int before = lives->NumberOfLives();
        auto detour = Follow(stay->detour);
        co_await detour;
        if (!stayOnScreen.IsUndisturbed()) co_return false;
        // A detour that raises the count, say from 0 to 1, ends the loop; one that leaves it at 0
        // brings the window back. Infinite lives are asked for separately, as they need not change
        // the count.
        if (lives->NumberOfLives() > before || lives->IsInfiniteLivesActive()) break;
        // Only the first showing may be immediate; after a detour the window waits for its turn.
        mode = ShowMode::Delayed;
    }
    // The loop also ends when the player simply closes the window, so whether he can play is asked
    // anew.
    if (!lives->CanPlayLevel()) co_return false;
    auto* flow = IFlowActionsScreenController::Current(context);
    // Reopening the level's start is an extra: without a flow controller or a level the answer is
    // still true.
    if (flow && visit.reopensLevelStart && !visit.sourceLevelUid.empty())
        flow->TryToOpenStartLevelModal(visit.sourceLevelUid);
    co_return true;
}

}  // namespace Zelk
