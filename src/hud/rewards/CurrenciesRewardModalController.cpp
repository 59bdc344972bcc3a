/*
 * Shows a reward that has already been granted, lets the player double it by watching a video, and
 * sends the amounts flying to the wallet. RewardPresenter creates one RewardShowing per request
 * and shares it with the window's controller, so both see the same doubling and the same flight.
 * Collecting starts the flight from the window; if the window goes without that, the presenter
 * starts it. The presenter then waits for the flight and returns whether the reward was doubled.
 */
#include "core/context/Services.h"
#include "hud/frame/HudDoors.h"
#include "hud/rewards/GenericRewardScreen.h"
#include "hud/wallet/IUIWalletManager.h"
#include "hud/wallet/VisualizeShare.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {

// One reward on its way through the window. It outlives the window, so it can still fly if that is swept away.
struct RewardShowing {
    Transaction transaction;
    CurrenciesRewardViewModel look;
    bool doubled = false;
    base::Async<> flight = {};

    // Adds earned and bought amounts, so 50 earned and 10 bought make 60, or 120 once doubled.
    // Extras of the look are not part of it.
    CurrencyDictionary Amounts() const {
        const CurrencyDictionary once = transaction.Balance.EarnedDictionary + transaction.Balance.BoughtDictionary;
        return doubled ? once + once : once;
    }

    void Fly(IContext& context) {
        // The first call fixes the amounts and starts the flight, and later ones do nothing, so
        // Collect and the presenter can both call it.
        if (!flight) flight = VisualizeShareOfTag(context, transaction.Tag, Amounts());
    }
};

class CurrenciesRewardModalViewPresenter : public ModalsViewPresenter {
public:
    DESCRIBED;
    base::Ref<GenericRewardScreen> _genericRewardScreen;
    base::Ref<engine::Button> _adButton;

protected:
    void OnContextInitialized(IContext& context) override { _genericRewardScreen->Init(context); }
};
DESCRIBE(CurrenciesRewardModalViewPresenter, BASE(ModalsViewPresenter), FIELD(_genericRewardScreen), FIELD(_adButton));

// Shows a reward that is the player's already.
class CurrenciesRewardModalController : public BaseModalsController<CurrenciesRewardModalViewPresenter> {
public:
    void SetupInitialParams(std::shared_ptr<RewardShowing> showing) { _showing = std::move(showing); }
    void SetBypassTransition(bool bypass) { _bypassTransition = bypass; }  // for the next request

    int DisplayPriority() const override { return 950; }
    bool CanBypassTransition() const override { return _bypassTransition; }
    bool ShouldHideHud() const override { return false; }
    bool ShouldHideHudWhenPushed() const override { return false; }

protected:
    void OnShow() override {
        ModalsController::OnShow();
        // If the window is opened without SetupInitialParams, an empty reward spares the code
        // below a null check.
        if (!_showing) _showing = std::make_shared<RewardShowing>();
        _isBusy = false;
        View()._genericRewardScreen->CloseButtonClicked.Add(this, &CurrenciesRewardModalController::OnCollect);
        View()._adButton->Clicked.Add(this, &CurrenciesRewardModalController::OnAdRequested);
        SetupReward();
    }
    void OnHide() override { _showing.reset(); }
    void PlayOpeningSound() override {}  // the gift has its own

private:
    void SetupReward() {
        const CurrenciesRewardViewModel& look = _showing->look;
        GenericRewardScreen& screen = *View()._genericRewardScreen;
        screen.SetupHeader(look.TitleText.empty() ? "REWARD_TITLE_CONGRATULATIONS" : look.TitleText,
                           look.TitleTextLocParams);
        screen.SetupSubtitle(look.SubtitleText, look.SubtitleTextLocParams);
        CurrencyDictionary shown;
        // Amounts of zero or less are left out of the picture. Extras are added after the
        // doubling: 60 coins with 5 extra show as 65, and after the video as 125.
        for (const auto& [uid, amount] : _showing->Amounts()) {
            if (amount > 0) shown[uid] = amount;
        }
        for (const auto& [uid, amount] : look.Extras) shown[uid] += amount;
        screen.SetupReward(std::move(shown), look.ViewOverride);

        const auto videos = _services->Resolve<IRewardedVideos>();
        const bool canDouble = !look.AdPlacement.empty() && videos->IsAdAvailable(look.AdPlacement);
        View()._adButton->Owner().SetActive(canDouble);
        screen.SetHasOffer(canDouble);
    }

    void OnAdRequested() {
        if (_showing && !_isBusy) DoubleByVideo(_showing);
    }

    // The offer is spent by the tap, and the video pays even if the window has gone by its end.
    base::Async<> DoubleByVideo(std::shared_ptr<RewardShowing> showing) {
        // Taking the placement out means that a second tap finds it empty and stops below, and
        // that SetupReward does not offer the video again.
        const std::string placement = std::exchange(showing->look.AdPlacement, {});
        View()._adButton->Owner().SetActive(false);
        const auto videos = _services->Resolve<IRewardedVideos>();
        if (placement.empty() || !videos->IsAdAvailable(placement)) co_return;
        const bool isWatched = co_await videos->TryToPlayVideoAd(placement);
        // The wait can outlast the window and the services, so both the result and _services are
        // checked before anything is granted.
        if (!isWatched || !_services) co_return;
        _services->Resolve<Rewards>()->Grant(showing->transaction);
        showing->doubled = true;
        // By now the window may have closed or hold another reward, which must not be redrawn for
        // this one.
        if (showing == _showing) SetupReward();
    }

    void OnCollect() {
        // Set by the first tap and cleared by the next OnShow, this blocks a second collection and
        // a video begun during it.
        if (_showing && !std::exchange(_isBusy, true)) Collect(_showing);
    }

    base::Async<> Collect(std::shared_ptr<RewardShowing> showing) {
        const auto cards = _services->Find<ICardRewards>();
        // Card packs have a screen of their own, which comes first while this one's content is
        // switched off.
        if (cards && showing->Amounts().contains("cardpack")) {
            View()._genericRewardScreen->Owner().SetActive(false);
            co_await cards->ShowCardsRewardScreen();
            // If the window was hidden or given another reward meanwhile, its view is left alone;
            // the presenter starts the flight in that case.
            if (showing != _showing || !IsReady()) co_return;
            View()._genericRewardScreen->Owner().SetActive(true);
        }
        View()._genericRewardScreen->StartOutroAnimation(showing->Amounts());
        // Started before Hide, which leads to OnHide dropping _showing; the parameter keeps the
        // reward alive until this coroutine ends.
        showing->Fly(*_services);
        Hide();
    }

    std::shared_ptr<RewardShowing> _showing;
    bool _isBusy = false, _bypassTransition = false;
};
MODAL(CurrenciesRewardModal, CurrenciesRewardModalController);

class RewardPresenter : public base::Service, public IRewardPresenter, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override { _context = &context; }

    // True means doubled. False covers both a reward shown once and one that was not granted, for
    // which no window opens.
    base::Async<bool> Show(Granted granted, CurrenciesRewardViewModel look) override {
        if (!granted) co_return false;
        // Mode and BypassTransition are read before look is moved into the shared reward.
        const ShowMode mode = look.Mode;
        const auto modals = _context->Resolve<IModalsBuilder>();
        // Set for each request, so the value of an earlier one does not linger in the controller.
        modals->CreateModalView<CurrenciesRewardModalController>(ModalsType::CurrenciesRewardModal)
            .SetBypassTransition(look.BypassTransition);
        const auto showing =
            std::make_shared<RewardShowing>(RewardShowing{std::move(granted.transaction), std::move(look)});
        auto window = modals->Open<CurrenciesRewardModalController>(
            [showing](auto& modal) { modal.SetupInitialParams(showing); }, {.mode = mode, .tag = "Social"});
        co_await window;
        // Without a context or a wallet no flight is started here, and the answer is given at
        // once.
        if (!_context || !_context->Find<IUIWalletManager>()) co_return showing->doubled;
        showing->Fly(*_context);
        while (!showing->flight.IsDone()) co_await base::NextFrame();
        co_return showing->doubled;
    }

private:
    base::Ref<IContext> _context;
};
SERVICE(RewardPresenter, IRewardPresenter).After("IUIWalletManager");

}  // namespace Zelk
