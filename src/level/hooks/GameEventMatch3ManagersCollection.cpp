/*
 * Gathers the features that take part in a level and passes the level's calls on to them.
 * AddRegistered lets each registered hook add its managers, and AddManager keeps them sorted. The
 * calls and questions then walk that list in order, with failures in ForEveryManager and InTurn
 * logged manager by manager.
 */
#include "level/hooks/GameEventMatch3ManagersCollection.h"

#include "level/Level.h"
#include "player/InventoryIds.h"
#include "player/wallet/IWalletManager.h"
#include "player/wallet/TransactionTag.h"

namespace Zelk {

void GameEventMatch3ManagersCollection::AddRegistered(IContext& context, ScreenType screen) {
    for (const auto& hook : base::Registry<LevelHook>::All()) {
        base::Guard([&] { hook.entry.join(context, screen, *this); });
    }
}

void GameEventMatch3ManagersCollection::AddManager(Manager manager) {
    // Equal orders stay in the order of arrival: a new 0 among -300, 0 and 100 goes behind the old
    // 0 and before 100.
    const auto place =
        std::ranges::upper_bound(_managers, manager->SortOrder(), {}, &IGameEventMatch3Manager::SortOrder);
    _managers.insert(place, std::move(manager));
}

void GameEventMatch3ManagersCollection::ForEveryManager(
    const std::function<void(IGameEventMatch3Manager&)>& action) const {
    for (const Manager& manager : _managers) base::Guard([&] { action(*manager); });
}

base::Async<> GameEventMatch3ManagersCollection::InTurn(std::function<base::Async<>(IGameEventMatch3Manager&)> step) {
    for (const Manager& manager : _managers) {
        // Covers both the call and the wait, which a plain lambda in Guard could not. No manager
        // may be added meanwhile, since a growing vector would invalidate the suspended loop.
        try {
            auto running = step(*manager);
            co_await running;
        } catch (...) {
            base::LogException(std::current_exception());
        }
    }
}

std::string GameEventMatch3ManagersCollection::GetFirstActiveGameEventUid() const {
    for (const Manager& manager : _managers) {
        // A manager of type None is passed over even if it has a uid.
        if (manager->GetGameplayType() != GameEventGameplayType::None) return manager->ActiveGameEventUid();
    }
    return {};
}

std::vector<LevelLoss> GameEventMatch3ManagersCollection::Losses() const {
    std::vector<LevelLoss> losses;
    // All managers append to this same list, as Tell hands its arguments on by reference.
    Tell(&IGameEventMatch3Manager::AddLosses, losses);
    // Groups the losses by type; within one type the managers' order remains.
    std::ranges::stable_sort(losses, {}, &LevelLoss::Type);
    return losses;
}

LevelEventsReport GameEventMatch3ManagersCollection::Report() const {
    LevelEventsReport report;
    Tell(&IGameEventMatch3Manager::Report, report);
    return report;
}

void ShowEventScore(IContext& context, const Level& level, GameEventGameplayType type, const std::string& eventUid,
                    int score) {
    if (score < 1 || eventUid.empty() || type == GameEventGameplayType::None) return;
    Transaction shown;
    shown.Earn(std::string(InventoryItems::GetGameEventScoreUid(type)), score).AddTag(TransactionTag::LevelReward);
    // The item's uid is built from the type alone, so the event's own uid travels as extra data.
    shown.SetAnalyticsData("level", level.LevelUid(), std::to_string(level.State->Stage)).SetExtraData(eventUid);
    context.Resolve<IWalletManager>()->MakeOnlyVisualTransaction(shown);
}

}  // namespace Zelk
