// What the game asks about competitions, and about the events with a map of their own, which have leagues too.
#include "protocol/backend/Accounts.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "protocol/rpc/Leaderboards.h"
#include "server/accounts/Pace.h"
#include "server/competition/CompetitionGroups.h"
#include "server/rpc/RpcHandlers.h"

#include <climits>

namespace Zelk::server {

namespace {

enum CompetitionRefusal { NoSuchCompetition = 1, NoSuchLeague, BadScore };

// Ends the call with a refusal for an unknown id, so the callers below need not test for an empty
// result.
Competition CompetitionNamed(const CompetitionCalendar& calendar, const std::string& eventId) {
    if (const auto competition = calendar.Find(eventId)) return *competition;
    throw BackendError(400, NoSuchCompetition, "there is no such competition");
}

// Hands back the reference it was given, so the string must outlive the use of the result. The
// comparison is exact: "silver" is refused. LossesIn would take it for Silver without a word.
const std::string& CheckedLeague(const std::string& league) {
    if (league == "Silver" || league == "Golden" || league == "Fire") return league;
    throw BackendError(400, NoSuchLeague, "there is no such league");
}

std::vector<BCUserGameEventData> AnnounceAll(Call& call) {
    const CompetitionCalendar calendar(call);
    std::vector<BCUserGameEventData> all;
    for (const Competition& competition : calendar.All()) {
        BCUserGameEventData data = calendar.Announce(competition);
        if (data.CurrentPeriod || !data.Schedule.empty()) all.push_back(std::move(data));
    }
    return all;
}

void AddCompetitions(Call& call, BCAuthData& reply) { reply.GameEventData = AnnounceAll(call); }

GetCompEventRemoteData GetAllCompetitions(Call& call, const BCNothing&) { return {AnnounceAll(call)}; }

BCGameEventUpdateData GetOneCompetition(Call& call, const GetSingleEventInput& input) {
    const CompetitionCalendar calendar(call);
    const auto competition = calendar.Find(input.eventId);
    // An unknown event gets an empty reply and no refusal. Unlike in the list, a known one is sent
    // even if it has no period.
    if (!competition) return {};
    return {calendar.Announce(*competition)};
}

// The sender's group of the period that the question names, by itself or as that of the group in the save. Only a
// running one lets somebody in.
template <class Input>
CompetitionGroup GroupAskedFor(Call& call, const CompetitionCalendar& calendar, const Competition& competition,
                               const Input& input) {
    // Checked even if the sender has a group already, although that group's own league then counts
    // and this one is ignored.
    const std::string& league = CheckedLeague(input.league);
    const int64_t ofSave = std::max<int64_t>(input.localLeaderboardVersion, 0);
    // The period's own number goes first: with periodVersion 3 and localLeaderboardVersion 7 it is
    // 3, with 0 and 7 it is 7. A negative version in the save has become 0 by then.
    const auto period = calendar.Named(competition, input.periodVersion != 0 ? input.periodVersion : int(ofSave));
    if (!period) throw BackendError(400, PeriodRefused, "this competition does not run");
    // Looked up before the clock is, so a player still gets their own group after the period has
    // ended.
    if (const auto own = CompetitionGroups::OfSender(call, competition, *period)) return *own;
    if (period->Contains(call.now)) return CompetitionGroups::Join(call, competition, *period, league);
    // The refusal is only for a question with a periodVersion and no localLeaderboardId. With
    // periodVersion 0, or with an id, the sender gets an invented group, whose standings can be
    // shown though nothing is stored.
    const bool isNamed = input.periodVersion != 0 && !input.localLeaderboardId;
    if (isNamed) throw BackendError(400, PeriodRefused, "this competition is over");
    // A save may name a group that this server does not know.
    return CompetitionGroups::Invent(call, competition, *period, league);
}

BCCompEventLeaderboardData LeaderboardOf(Call& call, const Competition& competition, const CompetitionGroup& group) {
    return {.UserDataList = CompetitionGroups::Standings(call, competition, group),
            .CurrentPeriod = OnTheWire(group.period),
            .UpdatedLeaderboardVersion = VersionOf(group.period),
            .UpdatedLeaderboardId = group.id,
            .IsFinal = call.now >= group.period.end};
}

BCCompEventLeaderboardData GetCompetitionLeaderboard(Call& call, const GetCompLeaderboardInput& input) {
    const CompetitionCalendar calendar(call);
    const Competition competition = CompetitionNamed(calendar, input.eventId);
    return LeaderboardOf(call, competition, GroupAskedFor(call, calendar, competition, input));
}

BCCompEventLeaderboardData SubmitCompetitionScore(Call& call, const SubmitCompEventScoreInput& input) {
    if (input.score < 0) throw BackendError(400, BadScore, "a score cannot be negative");
    const CompetitionCalendar calendar(call);
    const Competition competition = CompetitionNamed(calendar, input.eventId);
    const CompetitionGroup group = GroupAskedFor(call, calendar, competition, input);
    // GroupAskedFor has to come first: while the period runs, it adds the member row that Submit
    // only updates. An invented group has no such row, so the score is not kept.
    CompetitionGroups::Submit(call, group, input.score);
    return LeaderboardOf(call, competition, group);
}

// The sender's own group of the last period; for one who had none, a group as it might have been.
void TellLastLeaderboard(Call& call, RPC::GetLastLeaderboard& command) {
    const CompetitionCalendar calendar(call);
    const auto competition = calendar.Find(command.EventUid.value_or(""));
    const auto period = competition ? calendar.LastFinished(*competition) : std::nullopt;
    if (!period) return;
    const std::string league = command.League.value_or("Silver");
    auto group = CompetitionGroups::OfSender(call, *competition, *period);
    if (!group) {
        group = CompetitionGroups::Invent(call, *competition, *period, CheckedLeague(league));
        group->trophies = INT_MAX;  // or the winner would change as the sender gets on
        // The sender's pace changes too. With both replaced, whoever asks about this league and
        // period gets a group with equal fields.
        group->pace = Pace::Usual;
    }
    // For the sender's own group this settles the result: Standings marks it as decided, and
    // Submit takes no more scores for it.
    for (const BCLeaderboardUserData& entry : CompetitionGroups::Standings(call, *competition, *group)) {
        command.Users.push_back({.Uid = entry.UserId,
                                 .Name = entry.UserName,
                                 .AvatarUrl = entry.AvatarUrl,
                                 .Country = entry.SummaryFriendData->Country,
                                 .Score = entry.Score,
                                 .League = group->league});
    }
}

}  // namespace

SIGN_IN_ADDITION(AddCompetitions);
SERVER_CALL(Backend::GetCompEventRemoteData, GetAllCompetitions);
SERVER_CALL(Backend::GetSingleEventRemoteData, GetOneCompetition);
SERVER_CALL(Backend::GetCompEventLeaderboard, GetCompetitionLeaderboard);
SERVER_CALL(Backend::SubmitCompEventScore, SubmitCompetitionScore);
RPC_COMMAND(RPC::GetLastLeaderboard, TellLastLeaderboard);

}  // namespace Zelk::server
