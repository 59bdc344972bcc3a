// Chests, then the team's prize, then the prize for the place within the team, and at last the end of the episode. The
// last prize is paid with the one before it, so that the next episode need not wait until both are shown.
#include "events/team/TeamCoopEvent.h"
#include "events/team/TeamCoopEventVisualConfig.h"
#include "events/team/TeamEventFlows.h"
#include "events/team/modals/TeamEventModal.h"
#include "player/IPlayerManager.h"
#include "player/wallet/TransactionTag.h"
#include "ui/modals/ModalsTags.h"

namespace Zelk {

// Nothing if the way in which the main modal was left collects nothing.
std::optional<base::Async<>> TeamEventFlows::CollectAfter(const TeamEventVisit& visit, const TeamEvent& event) {
    const bool hasSeenEnd = visit.choice == TeamEventChoice::Close && event.Finished();
    if (visit.choice == TeamEventChoice::Claim || hasSeenEnd) {
        if (event.HasMilestoneRewardsToCollect(visit.chestIndex))
            return TryCollectTeamCoopRewards(event.Uid(), visit.chestIndex);
        if (event.HasTeamVsTeamRewardToCollect()) return TryCollectTeamVsTeamRewards(event.Uid());
    }
    const bool isOnlyPlaceLeft = !event.HasMilestoneRewardsToCollect() && !event.HasTeamVsTeamRewardToCollect();
    if (isOnlyPlaceLeft && event.HasContributionRewardToCollect())
        return ShowPlace(event.Uid(), PayPlace(event.Uid()), ScreenStay(*_context));
    return std::nullopt;
}

Granted TeamEventFlows::Pay(const std::string& eventUid, const RewardDict& reward, const std::string& item,
                            const RewardMark& mark) {
    Transaction payment;
    payment.Earn(reward).AddTag(TransactionTag::GameEvent).SetAnalyticsData("game_events", eventUid, item);
    return _context->Resolve<Rewards>()->Grant(std::move(payment), mark);
}

base::Async<bool> TeamEventFlows::ShowReward(Granted granted, CurrenciesRewardViewModel look) {
    _context->Resolve<IModalsManager>()->PrioritizeNextModalWithTag(
        ModalsTags::Social);  // as reward windows are tagged
    return _context->Resolve<IRewardPresenter>()->Show(std::move(granted), std::move(look));
}

base::Async<> TeamEventFlows::TryCollectTeamCoopRewards(std::string eventUid, int milestoneIndex) {
    auto& event = dynamic_cast<TeamCoopEvent&>(*Find(eventUid));
    const std::vector<int> chests = event.GetReadyToCollectMilestones(milestoneIndex);
    base::Hold oneSave = _context->Resolve<IPlayerManager>()->HoldSaves();
    RewardDict sum;
    Granted all;
    for (const int chest : chests) {
        const RewardDict reward = event.GetMilestoneRewards(chest);
        all = Pay(eventUid, reward, fmt::format("milestone_{}", chest + 1),
                  [&] { return event.MarkMilestoneCollected(chest); });
        for (const auto& [name, amount] : reward) sum[name] += amount;
    }
    const Granted place = event.HasMilestoneRewardsToCollect() ? Granted() : PayPlace(eventUid);
    oneSave.LetGo();
    all.transaction = Transaction().Earn(sum).AddTag(TransactionTag::GameEvent);

    const auto look = TeamCoopEventVisualConfig::Of(_events->Resources(), eventUid);
    const RewardViewOverride chestView{.Icon = look ? look->GetViewOverride(chests.back()) : "",
                                       .IgnoreAnimation = true};
    const ScreenStay stay(*_context);
    const auto shown = ShowReward(all, {.ViewOverride = chestView});
    co_await shown;

    const TeamEvent* after = Find(eventUid);
    if (!after || (!place && !stay.IsUndisturbed())) co_return;  // what is not paid yet waits for the next visit
    const auto next = after->HasMilestoneRewardsToCollect() ? ShowMainModal(eventUid, ShowMode::Delayed)
                                                            : ShowPlace(eventUid, place, stay);
    co_await next;
}

base::Async<> TeamEventFlows::TryCollectTeamVsTeamRewards(std::string eventUid) {
    TeamEvent& event = *Find(eventUid);
    const std::string item = fmt::format("teamVsTeamReward_{}", event.GetOwnTeamDetails()->TeamRank);
    const Granted prize =
        Pay(eventUid, event.GetTeamVsTeamReward(), item, [&] { return event.MarkTeamVsTeamRewardCollected(); });
    const Granted place = PayPlace(eventUid);
    const ScreenStay stay(*_context);
    const auto shown = ShowReward(prize, {.ViewOverride = RewardViewOverride{.IgnoreAnimation = true}});
    co_await shown;
    co_await ShowPlace(eventUid, place, stay);
}

// Nothing if there is no prize for the place.
Granted TeamEventFlows::PayPlace(const std::string& eventUid) {
    TeamEvent& event = *Find(eventUid);
    if (!event.HasContributionRewardToCollect()) return {};
    const std::string item = fmt::format("chest_{}", event.GetOwnEntry()->Rank);
    return Pay(eventUid, event.GetContributionReward(), item, [&] { return event.MarkContributionRewardCollected(); });
}

// It is paid, so he hears of it also if he has gone to another map meanwhile.
base::Async<> TeamEventFlows::ShowPlace(std::string eventUid, Granted prize, ScreenStay stay) {
    // What he has tapped meanwhile opens first. A level waits for longer than this.
    for (int frame = 0; frame < 2 && !stay.IsUndisturbed(); frame++) co_await base::NextFrame();
    if (const TeamEvent* event = Find(eventUid); event && prize) {
        const auto shown = ShowReward(prize, {.TitleText = event->Kind().contributionRewardTitle});
        co_await shown;
    }
    if (stay.Lasts()) co_await TryFinalizeEvent(eventUid);
}

// The co-op window comes once more, in grey, and finalizes the episode as it opens.
base::Async<> TeamEventFlows::TryFinalizeEvent(std::string eventUid) {
    TeamEvent* event = Find(eventUid);
    if (!event || !event->ReadyToFinalize()) co_return;
    if (event->Type() == TeamEventType::TeamCoop) co_return co_await ShowMainModal(eventUid, ShowMode::Delayed);
    event->TryFinalize();
    event->TryLeaveAndRelease();
}

}  // namespace Zelk
