/*
 * Lets the player nudge members of the own team, within a daily quota and once a day for each
 * member. Nudge stamps the member in the local board before it sends the request, then settles the
 * quota when the reply comes. Changed is raised at both points so that the rows can redraw their
 * buttons.
 */
#include "events/team/leaderboard/TeamVsTeamNudgeManager.h"

#include "backend/braincloud/BrainCloudManager.h"
#include "base/Clock.h"
#include "core/context/Services.h"
#include "core/log/BDebug.h"
#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "ui/connection/CheckConnection.h"
#include "ui/effects/IFloatingTextManager.h"

namespace Zelk {

SERVICE(TeamVsTeamNudgeManager).After("TeamEventManager");

static constexpr double secondsBetweenNudges = 86400;

// Server time is used so that the device's clock has no say in the waiting time.
static double NudgeTimeStamp() { return TimedEvent::UnixSeconds(base::Clock::ServerNow()); }

void TeamVsTeamNudgeManager::InitializeByContext(IContext& context) {
    _context = &context;
    _events = context.Resolve<TeamEventManager>();
    _backend = context.Resolve<BrainCloudManager>();
}

// Refers to the list inside the player's own data, so what Nudge adds or removes there is changed
// in place.
std::vector<double>& TeamVsTeamNudgeManager::LastNudges() const {
    return _context->Resolve<IPlayerManager>()->Player()->PlayerDO().LastTeamVsTeamNudges;
}

bool TeamVsTeamNudgeManager::ShouldShowNudge(const std::string& eventUid,
                                             const TeamCoopLeaderboardEntryData& member) const {
    const TeamEvent* event = _events->FindGameEventByUid(eventUid);
    // Members who already have a reward are not offered for nudging, and neither is the player.
    return event && !event->Finished() && member.PlayerId != _backend->ProfileId() && member.RewardDictionary.empty();
}

bool TeamVsTeamNudgeManager::CanBeNudged(const std::string& eventUid, const std::string& playerId) const {
    const TeamEvent* event = _events->FindGameEventByUid(eventUid);
    const auto* member = event && event->LeaderboardData() ? event->LeaderboardData()->FindMember(playerId) : nullptr;
    if (!member || !ShouldShowNudge(eventUid, *member) || IsDailyQuotaReached()) return false;
    // A member nudged at second 1000 is free again after second 87400. A stamp of 0 means no wait.
    return NudgeTimeStamp() - member->LastNudgedTimestamp > secondsBetweenNudges;
}

bool TeamVsTeamNudgeManager::IsDailyQuotaReached() const {
    const auto isRecent = [](double time) { return NudgeTimeStamp() < time + secondsBetweenNudges; };
    // Requests without a reply are not in the list yet. Counting them keeps quick clicks on
    // several members from passing the quota.
    return std::ranges::count_if(LastNudges(), isRecent) + _nudgesUnderWay >= MaxNudgesADay;
}

// The uids are taken by value, as they are needed again after the wait. CanBeNudged also proves
// that the event exists, which the next lookup relies on.
base::Async<> TeamVsTeamNudgeManager::Nudge(std::string eventUid, std::string playerId) {
    if (!CanBeNudged(eventUid, playerId)) co_return;
    // Stamped before sending, so a second click on the same member is refused while the first is
    // under way.
    _events->FindGameEventByUid(eventUid)->Leaderboard().UpdateLastNudgedTimestampLocally(playerId, NudgeTimeStamp());
    _nudgesUnderWay++;
    Changed.Guarded();

    const auto sent = _backend->SendSurely(Backend::NudgeTeamMember, eventUid, playerId);
    std::optional<BCTeamNudgeResponseData> reply;
    try {
        reply = co_await sent;
    } catch (const BackendError&) {  // it costs nothing of the quota
    }
    _nudgesUnderWay--;
    if (!_events) co_return;
    if (reply && reply->ErrorCode == TeamNudgeError::NoError) {
        // Accepted nudges alone use up the quota. New times go to the end, so trimming from the
        // front drops the oldest.
        std::vector<double>& times = LastNudges();
        times.push_back(NudgeTimeStamp());
        while (std::ssize(times) > MaxNudgesADay) times.erase(times.begin());
    } else if (reply) {
        BDebug::LogError(LogCat::Events, "Failed NudgeTeamMember{} Response{}", playerId, reply->NudgeStatus);
    } else {
        // Without a reply the stamp is taken back and the member can be nudged again. The event is
        // looked up anew, since it may have gone during the wait.
        if (TeamEvent* event = _events->FindGameEventByUid(eventUid))
            event->Leaderboard().UpdateLastNudgedTimestampLocally(playerId, 0);
        _context->Resolve<IFloatingTextManager>()->ShowFloatingText(WhyUnanswered());
    }
    Changed.Guarded();
}

}  // namespace Zelk
