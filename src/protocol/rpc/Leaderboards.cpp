/*
 * Describes the leaderboard records by number and turns a GetLeaderboards answer into text for a
 * log. ToSpecialString reads the outcome from the command's base and passes each weekly
 * leaderboard through LeaderboardDataToString. The descriptions follow the split of 1 upwards for
 * what is sent and 100 upwards for the answer, except LeaderboardData, which is a part of an
 * answer and counts from 1.
 */
#include "protocol/rpc/Leaderboards.h"

#include <fmt/format.h>

namespace Zelk::RPC {

DESCRIBE(LeaderboardData, FIELD(1, Indexes), FIELD(2, UserPosition), FIELD(3, UserTrophies));

DESCRIBE(GetLeaderboards, BASE(CommandBase, 109), FIELD(1, Types), FIELD(2, Categories),
         FIELD(3, LastSubmittedWeeklyScore), FIELD(4, LocalEndDateOfLastWeeklyStarted), FIELD(100, Users),
         FIELD(101, LeaderboardWorldData), FIELD(102, LeaderboardCountryData), FIELD(103, LeaderboardFriendsData),
         FIELD(104, Score), FIELD(105, LeaderboardWeeklyWorldData), FIELD(106, LeaderboardWeeklyCountryData),
         FIELD(107, LeaderboardWeeklyFriendsData), FIELD(108, WeeklyScore), FIELD(109, WeeklyUsers),
         FIELD(110, LeaderboardTeamWorldData), FIELD(111, LeaderboardTeamCountryData), FIELD(112, TeamScore),
         FIELD(113, Teams));

DESCRIBE(GetLastLeaderboard, BASE(CommandBase, 148), FIELD(1, EventUid), FIELD(2, League), FIELD(100, Users));

DESCRIBE(GameEventGetLeaderboard, BASE(CommandBase, 110), FIELD(1, UnsubmittedScore), FIELD(2, WatchedIds),
         FIELD(3, EventId), FIELD(4, LastSubmittedScore), FIELD(5, LocalEndDateOfLastStarted), FIELD(6, CurrentLeague),
         FIELD(100, Dtos), FIELD(101, OwnDto), FIELD(102, League), FIELD(103, CutIndex), FIELD(104, CutSize),
         FIELD(105, ErrorMsg), FIELD(106, FireLeagueTotalCount));

// Fields and numbers equal those of GameEventGetLeaderboard, and only the class number differs. A
// change to one of the two has to be made in the other as well, since they share one argument list
// in the command table.
DESCRIBE(GameEventSubmitScore, BASE(CommandBase, 111), FIELD(1, UnsubmittedScore), FIELD(2, WatchedIds),
         FIELD(3, EventId), FIELD(4, LastSubmittedScore), FIELD(5, LocalEndDateOfLastStarted), FIELD(6, CurrentLeague),
         FIELD(100, Dtos), FIELD(101, OwnDto), FIELD(102, League), FIELD(103, CutIndex), FIELD(104, CutSize),
         FIELD(105, ErrorMsg), FIELD(106, FireLeagueTotalCount));

DESCRIBE(GameEventLeagueUp, BASE(CommandBase, 112), FIELD(1, UnsubmittedScore), FIELD(2, WatchedIds), FIELD(3, EventId),
         FIELD(4, LastSubmittedScore), FIELD(5, LocalEndDateOfLastStarted), FIELD(6, CurrentLeague), FIELD(100, Dtos),
         FIELD(101, OwnDto), FIELD(102, League), FIELD(103, CutIndex), FIELD(104, CutSize), FIELD(105, ErrorMsg));

// An absent leaderboard gives an empty text, so its label in the log is followed by nothing, while
// one that is present but has no entries still shows IndexCount=0. With 1200 trophies, position 4
// and 50 indexes the result is "UserTrophies=1200 UserPosition=4 IndexCount=50".
static std::string LeaderboardDataToString(const std::optional<LeaderboardData>& data) {
    if (!data) return {};
    return fmt::format("UserTrophies={} UserPosition={} IndexCount={}", data->UserTrophies, data->UserPosition,
                       data->Indexes.size());
}

std::string GetLeaderboards::ToSpecialString() const {
    // If there is no status, a default Response stands in, so the status lines are still printed.
    // The named copy also keeps the message alive while View() is being formatted.
    const Response outcome = ResponseStatus.value_or(Response());
    // The eight placeholders are filled by position. Swapping two of the leaderboard arguments
    // would still compile and would put the figures under the wrong label.
    return fmt::format(
        "ClassName : GetLeaderboardsCommand\nId : {}\nTimeCreated : {}\n"
        "ResponseStatus.Status : {}\nResponseStatus.Message : {}\nResponseStatus.ErrorCode : {}\n"
        "LeaderboardWeeklyWorldData : {}\nLeaderboardWeeklyCountryData : {}\nLeaderboardWeeklyFriendsData : {}\n",
        Id, TimeCreated, base::ToText(outcome.Status), outcome.Message.View(), base::ToText(outcome.ErrorCode),
        LeaderboardDataToString(LeaderboardWeeklyWorldData), LeaderboardDataToString(LeaderboardWeeklyCountryData),
        LeaderboardDataToString(LeaderboardWeeklyFriendsData));
}

}  // namespace Zelk::RPC
