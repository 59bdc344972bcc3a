/*
 * Takes gains out of the wallet's delta pool by tag and shows them on their way to the counters.
 * Each request ends in Visualize, which claims the origins registered so far, notes what is
 * underway and hands over to Fly or Drop; the events tell the counters when to count. OnUpdate
 * picks up tags that nobody has asked for, once the HUD has been at rest for a while. An amount is
 * either still in the pool or in an Underway until it lands, and NotYetShown adds up the two.
 */
#include "hud/wallet/UIWalletManager.h"

#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "core/time/Rx.h"
#include "engine/ui/Canvas.h"
#include "hud/flow/FlowController.h"
#include "hud/frame/GenericHudManager.h"
#include "hud/wallet/CurrenciesAmountFloatingTexts.h"
#include "hud/wallet/CurrenciesAnimator.h"
#include "hud/wallet/DroppableAnimator.h"
#include "player/ILivesManager.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/effects/CurrencyAnimationHelper.h"
#include "ui/effects/DoFlyAnimator.h"
#include "ui/modals/GenericModalsBlocker.h"
#include "ui/modals/IModalsManager.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

// The animators, the floating texts and the scrim button are not assigned in code and are used
// without a check at initialisation or later, so the template has to supply them.
DESCRIBE(UIWalletManager, BASE(engine::Component), FIELD(_currenciesAnimator), FIELD(_droppableAnimator),
         FIELD(_floatingTexts), FIELD(_scrimButton), FIELD(_leftoverDelay));

SERVICE(UIWalletManager, IUIWalletManager).MadeBy([](IContext&) {
    return engine::Asset<engine::Template>("hud/VisualWallet")->Instantiate().GetComponent<UIWalletManager>();
});

// What has grown, in the order in which it flies.
static CurrencyDictionary IncomeOf(const CurrencyDictionary& amounts) {
    // Losses and zeros drop out here, so a delta that only spends ends up empty and Visualize
    // stops early.
    std::vector<std::pair<std::string, int64_t>> gains;
    for (const auto& [uid, amount] : amounts) {
        if (amount > 0) gains.emplace_back(uid, amount);
    }
    const auto& helper = *DoFlyAnimator::Instance().GetComponent<CurrencyAnimationHelper>();
    // Highest sort order first. The sort is stable, so currencies of equal rank keep the order
    // they had in the delta.
    std::ranges::stable_sort(gains, std::greater(),
                             [&](const auto& gain) { return helper.GetAnimSortOrder(gain.first); });
    CurrencyDictionary income;
    for (const auto& [uid, amount] : gains) income[uid] = amount;
    return income;
}

void UIWalletManager::InitializeByContext(IContext& context) {
    _context = &context;
    _wallet = context.Resolve<IWalletManager>();
    _modals = context.Resolve<IModalsManager>();
    _hud = context.Resolve<GenericHudManager>();
    _currenciesAnimator->Init(context);
    context.Resolve<MessageDispatcher>()->AddListener(this, &UIWalletManager::OnInterruption);
    _screens = context.Resolve<IScreensManager>();
    _screens->OnScreenChangingStarted.Add(this, &UIWalletManager::OnScreenChanging);
    context.Resolve<ILivesManager>()->LifeCountChangeEvent.Add(this, &UIWalletManager::OnLivesChanged);
    _scrimButton->Clicked.Add(this, &UIWalletManager::OnScrimClicked);
    _scrims.Changed.Add(this, &UIWalletManager::ShowScrim);
}

// --- What is asked for ---

TransactionDelta UIWalletManager::TakeDelta(const std::string& transactionTag) {
    // Read before it is removed, since the pool forgets it afterwards. A second request for the
    // same tag therefore finds only what has been added since.
    TransactionDelta delta = _wallet->TransactionsDeltaPool().GetAllDeltasWithTag(transactionTag);
    _wallet->TransactionsDeltaPool().RemoveDeltasWithTag(transactionTag);
    return delta;
}

base::Async<> UIWalletManager::VisualizeAllTransactionsWithTag(std::string transactionTag,
                                                               const CurrencyFlightSettings* settingsOverride) {
    TransactionDelta delta = TakeDelta(transactionTag);
    // The delta has left the pool by now, so emptying it means the reward counts as shown at once,
    // without a flight. Visualize still runs and uses up the registered origins.
    if (_hud->IsLocked() && transactionTag == TransactionTag::LevelReward) delta = {};
    return Visualize(std::move(delta), settingsOverride, true);
}

void UIWalletManager::TriggerTransactionsWithTag(const std::string& transactionTag) {
    const TransactionDelta delta = TakeDelta(transactionTag);
    if (!delta.IsShowWalletBarIncrement) return;
    // Zero seconds, as nothing has to land first. The end follows a frame later, so listeners
    // never get both events within one call.
    CurrenciesVisualizationStartedEvent.Guarded(delta.CurrenciesDelta, 0);
    Rx::InvokeNextFrame({this, [this] { CurrenciesVisualizationEndedEvent.Guarded(); }});
}

base::Async<> UIWalletManager::DebugVisualizeDelta(CurrencyDictionary amounts,
                                                   const CurrencyFlightSettings* settingsOverride) {
    // Not booked: the wallet does not hold these amounts, so NotYetShown must not subtract them
    // from what the counters show.
    return Visualize(Transaction().Earn(std::move(amounts)).AddTag(TransactionTag::Debug).ToDelta(), settingsOverride,
                     false);
}

void UIWalletManager::OnLivesChanged(bool isHidden) {
    if (!isHidden) Start(ShowLives());
}

// Those that come during the start wait for their counter.
base::Async<> UIWalletManager::ShowLives() {
    while (_screens->ShownScreen() == ScreenType::LoadingScreen || _screens->IsTransitionInProgress())
        co_await base::NextFrame();
    // Taken only after the wait. Until then the gain stays in the pool, where NotYetShown still
    // reports it.
    VisualizeAllTransactionsWithTag(TransactionTag::Lives);
}

// A gain that nobody shows would be missing from its counter for ever.
void UIWalletManager::OnUpdate() {
    // _hud is null until InitializeByContext has run, and updates may come before that.
    if (!_hud || !_hud->IsHudVisible() || _hud->IsBlockedByOther()) {
        // Pushed ahead on each busy frame, so the delay measures unbroken rest: with 1.5 seconds,
        // a HUD that becomes free at 10.0 starts the flight at 11.5, and a modal at 11.0 begins
        // the count anew.
        _busyUntil = base::Clock::Time() + _leftoverDelay;
        return;
    }
    const std::string* tag = _wallet->TransactionsDeltaPool().GetOldestTag();
    const auto* screen = tag ? IFlowActionsScreenController::Current(*_context) : nullptr;
    if (!tag || IsVisualizing() || _modals->IsShowingAModal(true) || (screen && screen->IsFlowInProgress())) {
        _busyUntil = base::Clock::Time() + _leftoverDelay;
    } else if (base::Clock::Time() >= _busyUntil) {
        // One tag at a time: the visualisation that starts here makes IsVisualizing true, and the
        // next tag has to wait for its end and a full delay. The tag is passed by value, so it
        // survives the removal of its deltas from the pool.
        VisualizeAllTransactionsWithTag(*tag);
    }
}

int64_t UIWalletManager::NotYetShown(std::string_view currencyUid) const {
    int64_t amount = _wallet->TransactionsDeltaPool().GetPendingGain(currencyUid);
    // An entry turns null when its visualisation ends. With 30 in the pool and 50 underway, of
    // which 20 have landed, the result is 60.
    for (const auto& underway : _underway) {
        if (underway) amount = AddAmounts(amount, underway->amounts.Amount(currencyUid));
    }
    return amount;
}

void UIWalletManager::Interrupt() {
    // Releases the timed waits in Drop, which compare this number with the one they started with.
    // Stopping the animators alone would leave them waiting for the clock.
    _interruptions++;
    _currenciesAnimator->Interrupt();
    _droppableAnimator->Interrupt();
}

// --- Where it comes from ---

void UIWalletManager::AddFlyingCurrencySourceTransform(const std::string& currencyUid, engine::SceneObject& from) {
    if (!currencyUid.empty()) _origins.sources[currencyUid].emplace_back(&from);
}

void UIWalletManager::OverrideFlyingCurrencySourceTransform(const std::string& currencyUid, engine::SceneObject& from) {
    _origins.sources.erase(currencyUid);
    AddFlyingCurrencySourceTransform(currencyUid, from);
}

void UIWalletManager::SetCurrencyInstance(const std::string& currencyUid, engine::SceneObject& instance) {
    _origins.instances[currencyUid].emplace_back(&instance);
}

// Objects destroyed since they were registered are skipped. If none is left the list is empty, and
// Fly leaves the start unset while Drop falls back to the middle of the screen.
std::vector<engine::Vec2> UIWalletManager::Origins::GetSourcePositions(const std::string& currencyUid) const {
    std::vector<engine::Vec2> positions;
    if (const auto* objects = sources.Find(currencyUid)) {
        for (const auto& object : *objects) {
            if (object) positions.push_back(DoFlyAnimator::PlaceOf(*object));
        }
    }
    return positions;
}

// --- The show ---

base::Async<> UIWalletManager::Visualize(TransactionDelta delta, const CurrencyFlightSettings* settingsOverride,
                                         bool isBooked) {
    // Claimed before the check for income, so that origins meant for this request cannot leak into
    // a later one, even if there is nothing to show.
    Origins origins = std::exchange(_origins, {});
    delta.CurrenciesDelta = IncomeOf(delta.CurrenciesDelta);
    if (delta.CurrenciesDelta.empty()) co_return;
    {
        // Lives in this scope, together with the holds, so that all are gone before the end is
        // announced: listeners then find the amounts arrived and this visualisation no longer
        // counted.
        Underway underway;
        // Stays empty for unbooked amounts and where no icons fly, so the counters hold nothing
        // back for them.
        if (isBooked && delta.IsShowFlyingIcons) underway.amounts = delta.CurrenciesDelta;
        std::erase(_underway, nullptr);
        _underway.emplace_back(&underway);
        const base::Hold visualizing = _visualizations.Take(delta.Tag);
        base::Hold noModals;
        if (delta.IsBlockingModalsDisplayDuringFlyAnimation && delta.IsShowFlyingIcons) {
            noModals = _context->Resolve<IGenericModalsBlocker>()->Block(BlockingReason::Transaction,
                                                                         FallbackTransactionModalsBlockingTime);
        }
        // Drop is entered even without flying icons, because it also runs the floating texts and
        // tells the counters. Fly has nothing to do without them.
        if (!CurrencyAnimationHelper::ShouldUseNewSystem(delta.Tag)) {
            co_await Drop(delta, std::move(origins), &underway);
        } else if (delta.IsShowFlyingIcons) {
            co_await Fly(delta, std::move(origins), &underway, settingsOverride);
        }
    }
    CurrenciesVisualizationEndedEvent.Guarded();
}

base::Async<> UIWalletManager::Fly(TransactionDelta income, Origins origins, base::Ref<Underway> underway,
                                   const CurrencyFlightSettings* settingsOverride) {
    const base::Hold scrim = _scrims.Take(income.Tag);
    const bool isCounted = income.IsShowWalletBarIncrement;
    if (isCounted) CurrenciesScheduledToVisualizeEvent.Guarded(income.CurrenciesDelta);

    std::vector<CurrencyFlight> flights;
    for (const auto& gain : income.CurrenciesDelta) {
        const std::string uid = gain.first;
        const int64_t amount = gain.second;
        // The callbacks below run long after this turn of the loop, so they capture copies of the
        // uid and the amount.
        CurrencyFlight flight{uid, amount, income.GameEventUid};
        // Only the source added last is used here, whereas Drop lets icons leave from all of them.
        if (const auto sources = origins.GetSourcePositions(uid); !sources.empty()) flight.from = sources.back();
        auto& instances = origins.instances[uid];
        std::erase(instances, nullptr);
        // Of several objects the first carries the amount, and lands last.
        for (size_t i = 1; i < instances.size(); i++) flights.push_back({.currencyUid = uid, .instance = instances[i]});
        if (!instances.empty()) flight.instance = instances.front();

        flight.started = {this, [=, this](float seconds) {
                              CurrencyDictionary one;
                              one[uid] = amount;
                              if (isCounted) CurrenciesVisualizationStartedEvent.Guarded(one, seconds);
                          }};
        // Shares count down as icons land: 100 in shares of 40, 40 and 20 leaves 60, 20 and 0. The
        // floor matters for unbooked flights, which start from nothing and would otherwise go
        // negative and distort NotYetShown.
        flight.landed = {underway.Get(), [=](int64_t share) {
                             underway->amounts[uid] = std::max<int64_t>(underway->amounts[uid] - share, 0);
                         }};
        flight.finished = {this, [=, this] { CurrencyVisualizationFinishedEvent.Guarded(uid); }};
        flights.push_back(std::move(flight));
    }
    co_await _currenciesAnimator->AnimateCurrencies(std::move(flights), settingsOverride);
}

base::Async<> UIWalletManager::Drop(TransactionDelta income, Origins origins, base::Ref<Underway> underway) {
    // Remembered rather than reset, so several drops at the same time each notice the same
    // interruption.
    const int interruptions = _interruptions;
    const float delay = income.IsShowFloatingIcons ? _floatingTexts->FlyingCoinsAnimationDelay : 0;
    if (income.IsShowFloatingIcons) _floatingTexts->StartFloatingAnimation(income.CurrenciesDelta);

    std::vector<base::Async<>> drops;
    for (const auto& [uid, amount] : income.CurrenciesDelta) {
        if (!income.IsShowFlyingIcons) break;
        const auto sprites = _currenciesAnimator->SpritesOf(uid, income.GameEventUid);
        const auto* receiver = _currenciesAnimator->ReceiverOf(uid);
        // Such a currency gets no icons, but it is still part of the income announced below, so
        // its counter does count it.
        if (sprites.empty() || !receiver) continue;
        // These get a single icon whatever the amount. For others the amount is the preferred
        // number, which the animator clamps: 500 becomes 12 with its default limit.
        const bool isOne =
            InventoryItems::IsInfinite(uid) || uid == InventoryItems::PlusOne || uid == InventoryItems::ExtraMoves;
        drops.push_back(_droppableAnimator->AnimateDroppables({sprites.front(), origins.GetSourcePositions(uid),
                                                               DoFlyAnimator::PlaceOf(receiver->Owner()),
                                                               isOne ? 1 : amount, delay}));
    }

    const float duration = drops.empty() ? 0 : _droppableAnimator->FlightDuration;
    const double start = base::Clock::Time() + delay;
    while (base::Clock::Time() < start && interruptions == _interruptions) co_await base::NextFrame();
    // One event for the whole income, unlike Fly, which sends one for each currency as it starts.
    if (income.IsShowWalletBarIncrement) CurrenciesVisualizationStartedEvent.Guarded(income.CurrenciesDelta, duration);
    while (base::Clock::Time() < start + duration && interruptions == _interruptions) co_await base::NextFrame();
    // Counted as arrived after the base flight time, although icons with a random delay or from
    // further origins may still be in the air. The last loop waits for those.
    underway->amounts.clear();
    while (!std::ranges::all_of(drops, &base::Async<>::IsDone)) co_await base::NextFrame();
}

void UIWalletManager::ShowScrim(bool shown) {
    if (!_screens || !_scrimButton) return;  // the game ends
    engine::SceneObject& scrim = _scrimButton->Owner();
    // On a map it lies under the HUD, whose buttons cut the flights short themselves.
    const bool isOnMap = HasAny(ScreenType::Map, _screens->TargetScreen());
    scrim.GetComponentInParent<engine::Canvas>()->order = isOnMap ? 90 : 145;
    // Touches pass through as soon as hiding begins, not after the 0.4 seconds of fading.
    scrim.GetComponent<engine::CanvasGroup>()->catchesTouches = shown;
    scrim.SetActive(true);
    // A fade-out still running would otherwise switch the scrim off at its end, though it has just
    // been shown again.
    _scrimFade.Kill();
    _scrimFade = engine::Tween::Fade(scrim, shown ? 1 : 0, shown ? 0.2f : 0.4f);
    if (!shown) _scrimFade.OnComplete(this, [this] { _scrimButton->Owner().SetActive(false); });
}

void UIWalletManager::OnScrimClicked() {
    Interrupt();
    ThroughTheFlow(*_context, nullptr);
}

}  // namespace Zelk
