/*
 * Passes on to the royales what happens around them: it feeds purchases and spent boosters into
 * open rounds, and moves each royale's state on when states are processed or a new instance is
 * due. State changes made through Process are announced by RoyaleChanged, which the HUD icon
 * listens to. When the tables or the player's state are rebuilt, MakeEvent decides whether an
 * unfinished level is carried over or counts as lost.
 */
#include "events/royale/RoyaleEventManager.h"

#include "core/context/Services.h"
#include "core/messages/MessageDispatcher.h"
#include "level/LevelMessages.h"
#include "player/IBoosterManager.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "player/StateProxies.h"
#include "ui/screens/IScreensManager.h"

namespace Zelk {

SERVICE(RoyaleEventManager);

RoyaleEvent* FindRoyale(const IContext& context, std::string_view uid) {
    return context.Resolve<RoyaleEventManager>()->FindGameEventByUid(uid);
}

// The choice between cooldown and instance is made once, now, while the royale itself is found
// anew by uid at each call. If it has left the tables the answer is 0, which ends the countdown.
std::function<double()> SecondsLeftOfRoyale(IContext& context, const RoyaleEvent& royale) {
    const bool coolsDown = royale.IsInCooldown();
    return [royales = context.Resolve<RoyaleEventManager>(), uid = royale.Uid(), coolsDown] {
        const RoyaleEvent* found = royales ? royales->FindGameEventByUid(uid) : nullptr;
        if (!found) return 0.0;
        return coolsDown ? found->GetCooldownTimeLeft() : found->GetTimeLeftInCurrentInstance();
    };
}

void RoyaleEventManager::InitializeByContext(IContext& context) {
    EventFamily::InitializeByContext(context);
    const auto messages = context.Resolve<MessageDispatcher>();
    messages->AddListener(this, &RoyaleEventManager::OnBoosterSpent);
    messages->AddListener(this, &RoyaleEventManager::OnMoreMovesAdded);
    messages->AddListener(this, &RoyaleEventManager::OnGachaSpinPurchased);
}

std::shared_ptr<RoyaleEvent> RoyaleEventManager::MakeEvent(std::shared_ptr<const RoyaleGameEventConfig> row,
                                                           RoyaleEvent* former, RebuildReason reason) {
    const auto royale = std::make_shared<RoyaleEvent>(*this, std::move(row));
    // A step still set aside at this point belongs to a level that was begun and never finished,
    // so the round is lost. Only a change of tables spares it, because the same session goes on
    // and the former object hands over its data.
    if (reason != RebuildReason::TablesChanged) {
        royale->ForfeitPenalizableScore();
    } else if (former) {
        royale->MigrateData(*former);  // a level may be under way
    }
    return royale;
}

void RoyaleEventManager::ReleaseGarbageStates(const ConfigDict<RoyaleGameEventConfig>& table) {
    GenericEventStateProxy(Context().Resolve<IPlayerManager>()->Player()->PlayerDO().RoyaleEventStates)
        .ReleaseGarbageGameEventStates(table);
}

void RoyaleEventManager::ProcessStates() {
    if (AreWeeklyStoriesLocked()) return;
    for (const auto& royale : GetEvents()) Process(*royale);
}

void RoyaleEventManager::FetchRemoteData() {
    // Instances that fall due elsewhere wait until the map is the target screen.
    if (!HasAny(ScreenType::Map, Screens().TargetScreen())) return;
    for (const auto& royale : GetEvents(&RoyaleEvent::IsNextInstanceDue)) Process(*royale);
}

void RoyaleEventManager::Process(RoyaleEvent& royale) {
    royale.ProcessState();
    // Raised after ProcessState, so that listeners read the new state.
    RoyaleChanged(royale.Uid());
}

// --- Spending ---

void RoyaleEventManager::OnBoosterSpent(const InventoryBoosterSpentEvent& spent) {
    // The filter matters: RegisterSpentBooster looks up its price before it checks the round, and
    // would log a missing price even for royales the player has not joined.
    for (const auto& royale : GetEvents(&RoyaleEvent::IsRoundOpen)) royale->RegisterSpentBooster(spent.booster);
}

void RoyaleEventManager::OnMoreMovesAdded(const MoreMovesAddedEvent& moves) {
    if (moves.isPurchase) RegisterSpent("plus_moves", moves.price);
}

void RoyaleEventManager::OnGachaSpinPurchased(const GachaSpinPurchasedEvent& spin) {
    if (spin.isPaid) RegisterSpent("gacha_spin", spin.price);
}

void RoyaleEventManager::RegisterSpent(const std::string& itemId,
                                       const std::vector<std::pair<std::string, int64_t>>& price) {
    for (const auto& [currency, amount] : price) {
        // Only the "regular" currency counts. A price of 900 regular and 5 of another currency
        // registers 900.
        if (currency != "regular") continue;
        // No filter is needed here, as RoyaleEvent::RegisterSpent ignores a round that is not
        // open.
        for (const auto& royale : GetEvents()) royale->RegisterSpent(itemId, amount);
    }
}

}  // namespace Zelk
