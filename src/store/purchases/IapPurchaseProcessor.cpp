/*
 * Takes one purchase from the tap to its last window. Purchase first lets CanStart refuse it, then
 * waits for PayBehindDimmer, which opens the modal, asks WhyNotAgain, has IapManager take the
 * payment and shows the result. Only a paid purchase goes on to the reward window or the wallet's
 * flight, and then to the registered steps in ShowWhatFollows. _underWay is what keeps a second
 * payment from starting beside the first. Context, manager and modal may be gone after a wait, so
 * they are tested again before use.
 */
#include "store/purchases/IapPurchaseProcessor.h"

#include "core/analytics/events/EngagementEvents.h"
#include "core/analytics/events/PurchaseEvents.h"
#include "core/context/Services.h"
#include "core/device/Connectivity.h"
#include "core/log/BDebug.h"
#include "hud/wallet/IUIWalletManager.h"
#include "logic/actions/SimpleAction.h"
#include "store/baskets/IAPBasketManager.h"
#include "store/purchases/IapPurchaseModalController.h"
#include "ui/modals/GenericModalFactory.h"

namespace Zelk {

SERVICE(IapPurchaseProcessor);

void IapPurchaseProcessor::InitializeByContext(IContext& context) {
    _context = &context;
    _manager = context.Resolve<IapManager>();
}

base::Async<bool> IapPurchaseProcessor::Purchase(std::string productUid, IapPurchaseParams params) {
    Analytics::LogEvent(IAPClickedEvent(params.PurchaseSource, productUid));
    if (!CanStart(productUid)) co_return false;
    const auto product = _manager->GetIapConfig(productUid);

    auto paying = PayBehindDimmer(product, params);
    const PurchaseResult result = co_await paying;
    // Without a context nothing more can be shown, yet a paid purchase still answers true. An
    // unpaid one ends here with false.
    if (result.outcome != PurchaseOutcome::Paid || !_context) co_return result.outcome == PurchaseOutcome::Paid;

    if (params.ShowGenericRewardScreen) {
        const CurrenciesRewardViewModel look{
            .TitleText = "IAP_REWARD_TITLE",
            .SubtitleText = "IAP_REWARD_SUBTITLE",
            .ViewOverride = params.RewardViewOverride.value_or(RewardViewOverride{product->Icon, product->IconPrefab}),
            .Mode = params.ShowMode};
        auto showing = _context->Resolve<IRewardPresenter>()->Show(result.goods, look);
        co_await showing;
    } else if (!params.SkipClaim) {
        _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(params.TransactionTag);
    }
    auto following = ShowWhatFollows({productUid, params.ShowMode, params.Tag});
    co_await following;
    co_return true;
}

// Tells the player why not.
bool IapPurchaseProcessor::CanStart(const std::string& productUid) {
    const auto messages = _context->Resolve<GenericModalFactory>();
    const auto report = [&](const char* reason) { Analytics::LogEvent(IAPResultEvent("fail", productUid, reason)); };
    const auto tellClosed = [&](const char* reason, const std::string& error) {
        report(reason);
        BDebug::LogError(LogCat::Iap, "{}", error);
        const auto texts = _context->Resolve<ILocalizationManager>();
        messages->ShowWithOkButton(texts->getLocalizedText("IAP_NOT_READY_TITLE"),
                                   texts->getLocalizedText("IAP_NOT_READY_DESC"));
    };

    // The order decides which reason is given, as only the first that applies is reported: without
    // a network, for example, a missing config row is not mentioned. A lost connection or an
    // unready manager also triggers ReInitialize, so that a later tap may succeed; a missing row
    // or product does not.
    if (_underWay.Any()) {
        report("InProgressPurchase");  // its window is on display, and says enough
    } else if (!Connectivity::Reachable) {
        report("NoNetwork");
        messages->ShowNoConnectionModal();
        _manager->ReInitialize();
    } else if (!IsReady()) {
        tellClosed("IAPNotReady", "IAP Manager is not ready yet");
        _manager->ReInitialize();
    } else if (!_context->Resolve<IConfig>()->Get<IAPStoreMarketItemConfig>(productUid)) {
        tellClosed("ConfigProblem", "Couldn't find IAPStoreMarketItemConfig with uid: " + productUid);
    } else if (!_manager->GetPurchasableItemByConfigId(productUid)) {
        tellClosed("NoValidProduct", "Couldn't find valid product with uid: " + productUid);
    } else {
        return true;
    }
    return false;
}

// Nothing if it may be sold.
std::optional<PurchaseOutcome> IapPurchaseProcessor::WhyNotAgain(const std::string& productUid,
                                                                 const IapPurchaseParams& params) const {
    // Without IsOffered not even a purchase that is on its way is looked for, so goods that can be
    // bought repeatedly go straight to payment.
    if (!params.IsOffered) return std::nullopt;
    // Asked before IsOffered, so that a player whose earlier payment is still under way is told
    // so, and does not just see the window close.
    if (_manager->IsOnItsWay(productUid)) return PurchaseOutcome::Pending;
    return params.IsOffered() ? std::nullopt : std::optional(PurchaseOutcome::Failed);
}

// Done when the window has closed. If that is swept away, a payment that has begun still runs to its end.
base::Async<PurchaseResult>
IapPurchaseProcessor::PayBehindDimmer(std::shared_ptr<const IAPStoreMarketItemConfig> product,
                                      IapPurchaseParams params) {
    // Held until this coroutine ends, thus also while the result stays open. A tap in the meantime
    // is refused by CanStart with InProgressPurchase.
    const base::Hold oneAtATime = _underWay.Take(product->Uid);
    const auto modals = _context->Resolve<IModalsBuilder>();
    const base::Ref modal(&modals->CreateModalView<IapPurchaseModalController>(ModalsType::IapPurchase));
    const auto setUp = [params](IapPurchaseModalController& shown) {
        shown.SetupCustomViews(params.PurchaseSuccessViewPrefab, params.PurchaseFailedViewPrefab);
    };
    // The loop below watches the window's end as well as the dimmer, for a window that closes
    // early would never report its dimmer as visible. In that case no payment is begun.
    auto window = modals->Open<IapPurchaseModalController>(setUp, {.tag = params.Tag});
    while (!window.IsDone() && modal && !modal->IsDimmerVisible()) co_await base::NextFrame();
    if (window.IsDone() || !modal) co_return PurchaseResult{};

    if (const auto reason = WhyNotAgain(product->Uid, params)) {
        reason == PurchaseOutcome::Pending ? modal->ShowFailed(true) : modal->Hide();
        co_await window;
        co_return PurchaseResult{*reason};
    }
    auto purchase = _manager->InitiatePurchase(product->Uid, params.TransactionTag, params.PurchaseSource);
    const PurchaseResult result = co_await purchase;
    const bool isPaid = result.outcome == PurchaseOutcome::Paid;
    // Called before any result is shown: PurchaseItem depends on it to let its list of actions go
    // on while the windows are still open.
    if (isPaid) base::Guard([&] { params.PurchaseCompletedCallback(); });

    if (!window.IsDone() && modal) {
        // If there are goods and the reward screen is wanted, the modal closes without a word and
        // Purchase opens the reward window. Without goods ShowSuccess speaks instead, unless
        // SkipClaim is set.
        const bool isThankedSoon = params.ShowGenericRewardScreen && result.goods;  // by the reward's window
        if (!isPaid) {
            modal->ShowFailed(result.outcome == PurchaseOutcome::Pending);
        } else if (params.SkipClaim || isThankedSoon) {
            modal->Hide();
        } else {
            modal->ShowSuccess(*product);
        }
        co_await window;
    }
    // Reached for Pending as well as Failed, and also when the window was swept away during the
    // payment.
    if (!isPaid && _manager) {
        BDebug::LogWarning(LogCat::Iap, "Couldn't process purchase of product with uid: {}", product->Uid);
        _manager->ReInitialize();
    }
    co_return result;
}

base::Async<> IapPurchaseProcessor::ShowWhatFollows(PurchaseMade purchase) {
    for (const auto& step : base::Registry<AfterPurchase>::All()) {
        if (!_context) break;
        // The catch sits inside the loop, so a step that is cancelled or throws is dropped alone
        // and the next one still gets its turn.
        try {
            auto showing = step.entry.show(*_context, purchase);
            co_await showing;
        } catch (const base::Cancelled&) {
        } catch (...) {
            base::LogException(std::current_exception(), step.key);
        }
    }
}

// A list of actions goes on as soon as it is paid, or has failed.
static base::Async<> PurchaseItem(IContext& context, ActionParams params) {
    const std::string* uid = params.Find("store_item_uid");
    if (!uid) {
        co_return BDebug::LogError(
            LogCat::SimpleAction, "Couldn't execute purchase because store_item_uid wasn't specified in simple action");
    }
    const auto product = context.Resolve<IConfig>()->Get<IAPStoreMarketItemConfig>(*uid);
    if (!product) co_return BDebug::LogError(LogCat::SimpleAction, "IAPStoreMarketItemConfig is missing for: {}", *uid);

    const auto isPaid = std::make_shared<bool>(false);
    IapPurchaseParams purchase{.PurchaseSource = "deeplink", .ShowMode = ShowMode::Delayed};
    // Another basket would replace the one that still has gifts.
    const auto baskets = context.Resolve<IAPBasketManager>();
    // Only a uid that belongs to a basket gets IsOffered; for any other, WhyNotAgain has nothing
    // to ask. If several baskets match, the last one sets it.
    for (const IAPBasket& basket : baskets->GetBaskets()) {
        if (basket.Config->MarketItemUid == *uid) purchase.IsOffered = baskets->WhileOnSale(basket.Uid());
    }
    purchase.PurchaseCompletedCallback = [isPaid, product] {
        Analytics::LogEvent(SaleEngagementEvent(product->Uid, product->SaleBadgeText));
        *isPaid = true;
    };
    // Not awaited, as Purchase ends only once its windows have closed. The loop stops sooner, when
    // the callback has set the flag, or together with the flow if nothing was paid.
    const auto flow = context.Resolve<IapPurchaseProcessor>()->Purchase(*uid, purchase);
    while (!*isPaid && !flow.IsDone()) co_await base::NextFrame();
}
NAMED_ACTION("purchase_item", PurchaseItem);

}  // namespace Zelk
