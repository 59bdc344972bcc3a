/*
 * Sells baskets, pays their daily gifts and writes both down in the player's save. The manager
 * holds no baskets: GetBaskets builds them anew from the config, the records and the server's
 * clock. BuyBasket runs the offer and the purchase, but it is OnPurchased that starts the basket,
 * so a payment that arrives by another way or later counts as well. Each change of the records is
 * followed by RefreshAll, which updates the badge, tells the listeners of Refreshed and sets a
 * wake-up for the next turn of the day.
 */
#include "store/baskets/IAPBasketManager.h"

#include "base/Random.h"
#include "core/context/GameHooks.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/time/TimeText.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/wallet/IUIWalletManager.h"
#include "player/IPlayerManager.h"
#include "player/IapPurchasedEvent.h"
#include "player/Player.h"
#include "player/wallet/WalletCurrencies.h"
#include "store/baskets/BasketController.h"
#include "store/purchases/IapManager.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "store/widgets/WakeUp.h"
#include "ui/audio/AudioProxy.h"
#include "ui/modals/IModalsBuilder.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(IAPBasketManager);

static void RefreshBaskets(IContext& context) { context.Resolve<IAPBasketManager>()->RefreshAll(); }
GAME_HOOK(PlayerServicesMade, Features, RefreshBaskets);

void IAPBasketManager::InitializeByContext(IContext& context) {
    _context = &context;
    context.Resolve<MessageDispatcher>()->AddListener(this, &IAPBasketManager::OnPurchased);
    context.Resolve<IScreensManager>()->OnScreenChanged.Add(this,
                                                            [this](ScreenType, ScreensController*) { RefreshAll(); });
}

PBGame::PBBasketData& IAPBasketManager::Record() const {
    return _context->Resolve<IPlayerManager>()->Player()->BasketData();
}

// Among the numbers that the save keeps by name.
int& IAPBasketManager::GiftsTaken(const std::string& basketUid) const {
    // The reference leads into the save itself, so writing through it changes the kept number.
    const auto player = _context->Resolve<IPlayerManager>()->Player();
    return player->PlayerDO().GameEventPersistentState->ValuesTable["basket_gifts:" + basketUid];
}

std::vector<IAPBasket> IAPBasketManager::GetBaskets() const {
    const auto momentOf = [](const double* stamp) {
        return stamp ? std::optional(FromUnixTimeSeconds(*stamp)) : std::nullopt;
    };
    std::vector<IAPBasket> baskets;
    for (const auto& [uid, row] : _context->Resolve<IConfig>()->Get<IAPBasketConfig>()) {
        // A missing stamp becomes nullopt, which State takes as not bought or not yet claimed.
        const auto purchase = momentOf(Record().LastPurchaseTimestamp.Find(uid));
        baskets.push_back({row, purchase, momentOf(Record().LastClaimTimestamp.Find(uid)), base::Clock::ServerNow(),
                           purchase ? GiftsTaken(uid) : 0});
    }
    // Baskets with the same Order keep the order of the config table.
    std::ranges::stable_sort(baskets, {}, &IAPBasket::BasketCategory);
    return baskets;
}

std::optional<IAPBasket> IAPBasketManager::GetBasket(std::string_view uid) const {
    for (const IAPBasket& basket : GetBaskets()) {
        if (basket.Uid() == uid) return basket;
    }
    BDebug::LogError(LogCat::Iap, "Couldn't find basket {}", uid);
    return std::nullopt;
}

int64_t IAPBasketManager::CoinsAtOnce(const IAPBasket& basket) const {
    const auto product = _context->Resolve<IapManager>()->GetIapConfig(basket.Config->MarketItemUid);
    return product ? GoodsOf(*product)[WalletCurrencies::RegularCurrency] : 0;
}

void IAPBasketManager::RefreshAll() {
    int ready = 0;
    // The old wake-up is killed first, or IsActive would keep the new one from being set. One is
    // enough for the bought baskets, because the day turns for them at the same moment; with none
    // bought, none is set.
    _nextRefresh.Kill();
    for (const IAPBasket& basket : GetBaskets()) {
        ready += basket.State() == BasketState::ReadyToClaim;
        if (basket.State() != BasketState::NotPurchased && !_nextRefresh.IsActive())
            _nextRefresh = WakeUpWithin(basket.GetRemainingTimeToDayRefresh(), this, &IAPBasketManager::RefreshAll);
    }
    _context->Resolve<GameNotificationManager>()->Leaf("Basket").SetNotifier(ready);
    Refreshed.Guarded();
}

std::function<bool()> IAPBasketManager::WhileOnSale(std::string uid) const {
    // Holds the uid and not a basket, so that each call judges the state of that moment. The
    // answer is false once the manager is gone or if the uid is unknown.
    return [self = base::Ref(this), uid = std::move(uid)] {
        const auto basket = self ? self->GetBasket(uid) : std::nullopt;
        return basket && basket->State() == BasketState::NotPurchased;
    };
}

// --- Buying ---

void IAPBasketManager::OnPurchased(const IapPurchasedEvent& purchase) {
    // Goes on after a match, so baskets that share the product start together.
    for (const IAPBasket& basket : GetBaskets()) {
        if (basket.Config->MarketItemUid != purchase.ProductUid) continue;
        Record().LastPurchaseTimestamp[basket.Uid()] = double(ServerSeconds());
        // Left in place, a claim from earlier today would make the new basket Claimed and cost its
        // first gift, and a full count of gifts would make it NotPurchased.
        Record().LastClaimTimestamp.erase(basket.Uid());  // that was the last basket's
        GiftsTaken(basket.Uid()) = 0;
    }
    RefreshAll();
}

base::Async<bool> IAPBasketManager::BuyBasket(std::string uid, std::string tag, ShowMode mode) {
    const auto basket = GetBasket(uid);
    if (!basket) co_return false;
    const std::string productUid = basket->Config->MarketItemUid;
    if (basket->State() != BasketState::NotPurchased) {
        BDebug::LogError(LogCat::Iap, "Expected NotPurchased state of {}", uid);
        co_return false;
    }
    if (!_context->Resolve<IapManager>()->GetPurchasableItemByConfigId(productUid)) {
        BDebug::LogError(LogCat::Iap, "Couldn't find product {} for basket {}", productUid, uid);
        co_return false;
    }

    // Shared with the window's callback, so the flag lives as long as either side needs it.
    const auto isWanted = std::make_shared<bool>(false);
    auto offer = _context->Resolve<IModalsBuilder>()->Open<BasketController>(
        [basket, isWanted](auto& modal) { modal.SetupInfo(*basket, [isWanted] { *isWanted = true; }); },
        {.mode = mode, .tag = tag});
    co_await offer;
    if (!*isWanted || !_context) co_return false;

    // WhileOnSale lets the state be asked again, since an earlier payment may have started the
    // basket after the check above.
    auto purchase = _context->Resolve<IapPurchaseProcessor>()->Purchase(
        productUid, {.PurchaseSource = "basket",
                     .IsOffered = WhileOnSale(uid),
                     .ShowGenericRewardScreen = false,
                     .Tag = tag,
                     .PurchaseSuccessViewPrefab = PurchaseSuccessView});
    const bool isBought = co_await purchase;
    if (!isBought) BDebug::LogWarning(LogCat::Iap, "Couldn't purchase product {} for basket {}", productUid, uid);
    co_return true;
}

// --- Claiming ---

static RewardDict DrawBasketExtra(const IAPBasket& basket) {
    const RewardDict candidates = basket.RandomizedReward();
    if (candidates.empty()) return {};
    // The draw is among the entries, whatever their amounts, and gives one with its whole amount.
    // An empty set has to be turned away before, as there would be no entry to read.
    const auto& [uid, amount] = *std::next(candidates.begin(), base::Random::Shared().Range(0, int(candidates.size())));
    return {{uid, amount}};
}

base::Async<> IAPBasketManager::ClaimBasket(std::string uid) {
    const auto basket = GetBasket(uid);
    if (!basket || basket->State() != BasketState::ReadyToClaim) {
        BDebug::LogWarning(LogCat::Iap, "Expected ReadyToClaim state of {}", uid);
        // A tile or an icon may have shown a gift that is no longer there; the refresh brings them
        // up to date.
        co_return RefreshAll();
    }
    RewardDict gifts = basket->Reward();
    // Added, not set, because the extra may be of a kind that Reward pays too: 100 and 50 of it
    // make 150.
    for (const auto& [extra, amount] : DrawBasketExtra(*basket)) gifts[extra] += amount;

    Transaction reward;
    reward.Earn(gifts).AddTag(TransactionTag::Basket);
    reward.SetAnalyticsData("vip_basket", uid, fmt::format("day_{}", basket->GetNumberOfPassedDays()));
    // The stamp and the count have to be written before RefreshAll, which would otherwise still
    // find the gift waiting. The grant comes before the window opens, so the payment doesn't hang
    // on how the window is closed.
    _context->Resolve<Rewards>()->Grant(std::move(reward), [&] {
        Record().LastClaimTimestamp[uid] = double(ServerSeconds());
        GiftsTaken(uid)++;
        return true;
    });
    RefreshAll();

    auto window = _context->Resolve<IModalsBuilder>()->Open<BasketController>(
        [basket, gifts](auto& modal) { modal.SetupReward(*basket, gifts); }, {.tag = "Iap"});
    co_await window;
    // After the wait the context or the wallet display may be gone; just the show of the payment
    // is left out then.
    if (!_context || !_context->Find<IUIWalletManager>()) co_return;
    _context->Resolve<IUIWalletManager>()->VisualizeAllTransactionsWithTag(TransactionTag::Basket);
    AudioProxy::PlaySound("CollectReward");
}

}  // namespace Zelk
