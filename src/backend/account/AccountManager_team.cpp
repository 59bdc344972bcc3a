// Which team the player belongs to.
#include "backend/account/AccountManager.h"
#include "core/analytics/Analytics.h"
#include "core/context/GameHooks.h"
#include "core/time/TimeText.h"
#include "player/Player.h"

namespace Zelk {

// Messages from before he joined are not for the player, and none would be if he had joined ahead of time. Nor has he
// joined before he installed the game, whose date is put right as well.
static void PutTimeOfJoiningRight(IContext& context) {
    // Handing the team it already has back to SetTeamData runs the limits on JoinedAt again. As
    // the team is the same, a player still among its members causes no report and no TeamChanged.
    const auto account = context.Resolve<IAccountManager>();
    if (const auto* team = account->Profile().CurrentTeam()) account->SetTeamData(*team, false);
}
GAME_HOOK(ClockSetBack, First, PutTimeOfJoiningRight);

// Either id counts, the backend's or the profile's. An empty uid is refused first, since it would
// equal an id that is itself still empty.
bool AccountManager::IsOwnUid(std::string_view uid) const {
    return !uid.empty() && (uid == _backend->ProfileId() || uid == _profile->Uid());
}

// Of several, the first that has the player wins.
void AccountManager::SelectTeam(const std::vector<BCTeamData>& teams) {
    // An empty list takes the player out of his team. A list in which nobody is the player ends
    // the loop without a call, so the team he has stays.
    if (teams.empty()) return SetTeamData(std::nullopt, false);
    if (teams.size() > 1) base::LogError("[DEBUG ACCOUNT ONLY] Found more than one team channels");
    for (const BCTeamData& team : teams) {
        if (!team.groupMembers) continue;
        for (const auto& [key, member] : *team.groupMembers) {
            const auto& summary = member.summaryFriendData;
            if (summary && IsOwnUid(summary->Uid)) return SetTeamData(team.ToTeamData(), false);
        }
    }
}

void AccountManager::SetTeamData(std::optional<RPC::TeamData> teamData, bool lastSocialModalOpening) {
    std::optional<RPC::TeamData> previous;
    // A copy, because SetCurrentTeam below replaces what the pointer shows, and the old team is
    // still needed for the cache and the report.
    if (const auto* current = _profile->CurrentTeam()) previous = *current;
    if (!teamData && !previous) return;

    const bool isSameTeam = teamData && previous && teamData->TeamUid == previous->TeamUid;
    const auto isPlayer = [this](const RPC::TeamMemberData& member) { return IsOwnUid(member.Uid.View()); };
    // News of the same team that no longer lists the player means he is out, and it is handled
    // from here on like leaving.
    const bool wasRemoved = isSameTeam && std::ranges::none_of(teamData->Members, isPlayer);
    if (wasRemoved) teamData.reset();
    // The time noted earlier outweighs the incoming one, within limits. With an install date of
    // 800 and a server time of 1000, a noted 500 becomes 800 and a noted 1200 becomes 1000.
    if (teamData && previous && previous->JoinedAt > 0)
        teamData->JoinedAt =
            std::min(std::max(previous->JoinedAt, int64_t(_player->PlayerDO().InstallDate)), ServerSeconds());
    _profile->SetCurrentTeam(std::move(teamData));
    // Fresh data of the same team is stored by now, and nobody needs to hear of a change.
    if (isSameTeam && !wasRemoved) return;
    // Without a team now there was one before, as the case of neither has returned above, so
    // previous can be read here.
    _lostTeam = _profile->CurrentTeam() ? "" : previous->Name.Or("");

    if (previous) {
        // Filled before the report, which reads the former team from here.
        auto& cache = _player->PlayerDO().TeamDataCache;
        if (!cache) cache.emplace();
        cache->LastTeamUid = previous->TeamUid;
        cache->LastTeamName = previous->Name;
        cache->LastTeamSize = int(previous->Members.size());
    }
    ReportTeamChange(previous, lastSocialModalOpening);
    TeamChanged.Guarded();
}

void AccountManager::ReportTeamChange(const std::optional<RPC::TeamData>& previous, bool isFromPopup) {
    const RPC::TeamData* team = _profile->CurrentTeam();
    if (!team) {
        // Only leaving without a new team logs an exit. A direct change from one team to another
        // logs just the join, with the former team in it.
        if (previous)
            Analytics::LogEvent(
                {"team_exit", {{"team_uid", *previous->TeamUid}, {"team_name", previous->Name.Or("")}}});
        return;
    }
    AnalyticsParameters joined{{"team_uid", *team->TeamUid},
                               {"team_name", team->Name.Or("")},
                               {"team_size", int(team->Members.size())},
                               {"is_joined_from_popup", isFromPopup}};
    // The cache outlasts the time without a team, so a player who left one and joins another later
    // still has the former one reported.
    if (const auto& last = _player->PlayerDO().TeamDataCache; last && !last->LastTeamUid.IsEmpty()) {
        joined.Set("previous_team_uid", *last->LastTeamUid);
        joined.Set("previous_team_name", last->LastTeamName.Or(""));
        joined.Set("previous_team_size", last->LastTeamSize);
    }
    Analytics::LogEvent({"team_join", joined});
}

}  // namespace Zelk
