#pragma once

#include "base/Registry.h"
#include "hud/rewards/IRewardPresenter.h"
#include "store/purchases/IapManager.h"

// What follows a purchase once its goods have been shown, lowest order first; each is awaited:
//
//     static base::Async<> SpinStoreWheel(IContext& context, PurchaseMade purchase) { … }
//     AFTER_PURCHASE(10, SpinStoreWheel);
//
// It only shows. What must not be lost when the game ends there is noted on the IapPurchasedEvent.
#define AFTER_PURCHASE(order, Function) REGISTER(::Zelk::AfterPurchase, #Function, {Function}, order)

namespace Zelk {

struct PurchaseMade {
    std::string productUid;
    ShowMode mode = ShowMode::Immediate;  // for its modals, as is the tag
    std::string tag = "Iap";
};

struct AfterPurchase {
    base::Async<> (*show)(IContext& context, PurchaseMade purchase);
};

struct IapPurchaseParams {
    std::string PurchaseSource;  // for analytics: "store", "basket", "deeplink" …
    // For what is sold once. It is asked just before the payment: an earlier one may have arrived since the window
    // opened. While one is on its way, the player is told so instead.
    std::function<bool()> IsOffered = {};
    base::Delegate<> PurchaseCompletedCallback = {};  // as soon as it is paid, before anything is shown
    bool ShowGenericRewardScreen = true;
    bool SkipClaim = false;  // no success view; without the reward window no flight either
    std::string Tag = "Iap";
    std::string TransactionTag = Zelk::TransactionTag::IAP;
    Zelk::ShowMode ShowMode = Zelk::ShowMode::Immediate;              // of the reward window and what follows it
    std::optional<Zelk::RewardViewOverride> RewardViewOverride = {};  // none: the product's picture
    // Views with an IapPurchaseResultView, in place of the usual ones.
    std::string PurchaseSuccessViewPrefab = {}, PurchaseFailedViewPrefab = {};
};

// The one way to sell something for money, from the tap to the last window. It shows; IapManager pays.
//
//     auto purchase = _purchases->Purchase("pack_weekend", {.PurchaseSource = "special_pack"});
//     const bool isBought = co_await purchase;
class IapPurchaseProcessor : public base::Service, public IContextInitializable {
public:
    void InitializeByContext(IContext& context) override;

    bool IsReady() const { return _manager->Ready(); }
    // Ends exactly once, when its windows have closed. After false the goods may still come: see PurchaseOutcome.
    base::Async<bool> Purchase(std::string productUid, IapPurchaseParams params);
    base::Async<> ShowWhatFollows(PurchaseMade purchase);

private:
    bool CanStart(const std::string& productUid);
    std::optional<PurchaseOutcome> WhyNotAgain(const std::string& productUid, const IapPurchaseParams& params) const;
    base::Async<PurchaseResult> PayBehindDimmer(std::shared_ptr<const IAPStoreMarketItemConfig> product,
                                                IapPurchaseParams params);

    base::Ref<IContext> _context;
    base::Ref<IapManager> _manager;
    base::Holds _underWay;
};

}  // namespace Zelk
