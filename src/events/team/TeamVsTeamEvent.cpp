/*
 * Runs the battle between teams on top of the common team event. Launch asks the backend for the
 * event's status and begins the episode if it is active. Fetching and submitting pass the backend
 * the version and id that the state holds, and the score that the base class has counted. Once the
 * episode is decided, the reward follows from the team's place on the fetched board.
 */
#include "events/team/TeamVsTeamEvent.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "core/log/BDebug.h"

namespace Zelk {

static constexpr int TeamEventActiveStatus = 1;
static constexpr TeamEventKind battleKind{TeamEventType::TeamVsTeam,
                                          ModalsType::TeamVsTeamEventIntroModal,
                                          ModalsType::TeamVsTeamEventMainModal,
                                          "TEAMVSTEAM_IN_TEAM_DESC",
                                          "TEAMVSTEAM_NOT_IN_TEAM_DESC",
                                          "TEAMVSSTEAM_IN_TEAM_INFO_DESC",
                                          "TEAMVSTEAM_CONTRIBUTION_REWARD_TITLE"};

TeamVsTeamEvent::TeamVsTeamEvent(TeamEventManager& manager, Row row) : TeamEvent(manager, std::move(row), battleKind) {}

void TeamVsTeamEvent::Launch() {
    // Launch may be called again while a request is under way. Replacing the running coroutine
    // would ask twice, so the call is ignored until that one is done.
    if (_launching.IsDone()) _launching = LaunchIfActive();
}

base::Async<> TeamVsTeamEvent::LaunchIfActive() {
    const auto backend = Context().Resolve<BrainCloudManager>();
    if (!backend->IsAuthenticated()) co_return;
    const auto asked = backend->Send(Backend::FetchTeamVsTeamStatus, Uid());
    BCTeamEventStatus reply;
    try {
        reply = co_await asked;
    } catch (const BackendError&) {
        co_return;  // the next change of screens asks again
    }
    // Readiness is checked after the wait, since the event may have changed while the reply was on
    // its way.
    if (!IsReadyToLaunch()) co_return;
    if (reply.TeamEventStatus == TeamEventActiveStatus) co_return BeginEpisode();
    BDebug::LogError(LogCat::Events, "Team Vs Team is trying to launch with Team EventStatus {}",
                     reply.TeamEventStatus);
}

base::Async<BCTeamEventData> TeamVsTeamEvent::FetchTeamEvent(BrainCloudManager& backend) const {
    // Needs a state, which FetchData makes sure of through IsLaunched. Until a board has given an
    // id, the event's uid stands in for it.
    return backend.Send(Backend::FetchTeamVsTeamEvent, Uid(), LocalLeaderboardVersion(),
                        base::Text(State->LocalLeaderboardId.Or(Uid())), PeriodVersion());
}

base::Async<BCTeamEventData> TeamVsTeamEvent::SubmitTeamEventScore(BrainCloudManager& backend) const {
    // Sends the whole own score, not the gain: after 30 and then 12 points the second call carries
    // 42.
    return backend.Send(Backend::SubmitTeamVsTeamEventScore, Uid(), CurrentOwnScore(), PeriodVersion());
}

RewardDict TeamVsTeamEvent::GetTeamVsTeamReward() const {
    if (!IsDecided() || State->TeamVsTeamRewardCollected) return {};
    const auto* own = GetOwnEntry();
    const auto* team = GetOwnTeamDetails();
    // Both the member and the team must have scored. A member without points gets nothing even if
    // the team has won.
    if (!own || own->Score < 1 || !team || team->TeamScore < 1) return {};
    // A team in second place takes index 1. A place beyond the list gives an empty reward.
    return RewardAt(EventConfig->TopTeamsRewards, team->TeamRank - 1);
}

// A team's prize is drawn as a heap.
RewardDict TeamVsTeamEvent::GetTeamRewardBasedOnRankIndex(int rankIndex) const {
    RewardDict heaps;
    // The amounts stay and the names change, so "coins" becomes "heap_coins". GetTeamVsTeamReward
    // keeps the plain names.
    for (const auto& [name, amount] : RewardAt(EventConfig->TopTeamsRewards, rankIndex)) heaps["heap_" + name] = amount;
    return heaps;
}

}  // namespace Zelk
