// The weekly tournament. A week begins on Monday at midnight UTC, and is known by its end. All real players are on its
// one board, among made-up ones who are drawn anew for each week.
#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/Json.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/leaderboards/Ranking.h"
#include "server/population/Population.h"

namespace Zelk::server {

// Runs the weekly boards: it tells the game the current period, adds up posted trophies and ranks
// them among made-up rivals. PostScoreToLeaderboard stores one row for each board, week and
// player; WeeklyBoard has RankWeek put the stored scores, the rivals and the sender in order and
// hands the result to BoardOf. Once a player has been sent the board of a finished week,
// weekly_ends_seen records it, and from then on his posts for that week are dropped. Times are in
// milliseconds, and a week is stored by its end.
SERVER_TABLES("weekly scores", R"(
    CREATE TABLE weekly_scores (board TEXT NOT NULL, week_end INTEGER NOT NULL,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        score INTEGER NOT NULL, reached_at INTEGER NOT NULL, PRIMARY KEY (board, week_end, profile_id));
)");
GOES_ALONG(weekly_scores, profile_id);
// The end of the running week lies in the future, so such a value is normal here.
MAY_LIE_AHEAD(weekly_scores, week_end);
COUNTS_AS_NOW(weekly_scores, reached_at);

// Who has seen how a week ended. Until then it still takes what he had won in time.
SERVER_TABLES("weekly ends seen", R"(
    CREATE TABLE weekly_ends_seen (board TEXT NOT NULL, week_end INTEGER NOT NULL,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, PRIMARY KEY (board, week_end, profile_id));
)");
GOES_ALONG(weekly_ends_seen, profile_id);
IS_TAKEN_BACK(weekly_ends_seen, week_end);

// The prize goes to ranks up to and including upToRank; WeeklyBoard sends the prizes in the order
// of the settings.
struct WeeklyPrize {
    DESCRIBED;
    int upToRank = 0;
    base::OrderedMap<std::string, int> reward;
};
DESCRIBE(WeeklyPrize, FIELD(upToRank), FIELD(reward));

// content/settings/WeeklyTournament.json
struct WeeklyTournamentSettings {
    DESCRIBED;
    // mostInOnePost caps what a single post adds. Left at 0, it would keep any post from raising a
    // score.
    int rivals = 0, trophiesOfRivals = 0, mostInOnePost = 0;
    std::vector<WeeklyPrize> prizes;
};
DESCRIBE(WeeklyTournamentSettings, FIELD(rivals), FIELD(trophiesOfRivals), FIELD(mostInOnePost), FIELD(prizes));

// What a post may tell beside its score: the player's total with it, by which a repeat is known, and the week in which
// it was won.
struct WeeklyPostData {
    DESCRIBED;
    // Serves as a ceiling for the stored score; without it, a repeated post is counted again.
    std::optional<int> total;
    std::optional<int64_t> weekEnd;
};
DESCRIBE(WeeklyPostData, FIELD(total), FIELD(weekEnd));

namespace {

constexpr int64_t weekLength = std::chrono::milliseconds(std::chrono::weeks(1)).count();
// The Unix epoch fell on a Thursday, so the first Monday midnight came four days later. Weeks are
// counted from there.
constexpr int64_t firstMonday = std::chrono::milliseconds(std::chrono::days(4)).count();
constexpr const char* tournamentCode = "free";

struct Tournament {
    explicit Tournament(Call& call) {
        base::FromJson(base::ReadJson(call.Options().dataFolder / "settings/WeeklyTournament.json"), settings);
    }
    WeeklyTournamentSettings settings;
};

bool IsWeeklyBoard(std::string_view id) { return id == "weeklyleaderboard" || id == "weeklyleaderboard_debug"; }

// The end is later than the present moment even at midnight on Monday, which already belongs to
// the new week. Counted in days since the epoch, day 20 gives (20 - 4) / 7 = 2, and so the end 4 +
// 3 * 7 = 25.
int64_t EndOfRunningWeek(const Call& call) {
    return firstMonday + ((call.Milliseconds() - firstMonday) / weekLength + 1) * weekLength;
}

// The end comes from the game, so it must fall on the grid of weeks and not after the running one.
// If the running week ends on day 25, then 18 and 11 pass, while 20 fails because 5 is no multiple
// of 7.
bool IsEndOfWeek(const Call& call, int64_t end) {
    const int64_t running = EndOfRunningWeek(call);
    return end >= 0 && end <= running && (running - end) % weekLength == 0;
}

bool HasSeenEnd(Call& call, const std::string& board, int64_t end) {
    return call.db
        .First("SELECT 1 FROM weekly_ends_seen WHERE board = ? AND week_end = ? AND profile_id = ?", board, end,
               call.Sender())
        .has_value();
}

BCLeaderboardConfigs GetLeaderboardConfig(Call& call, const BCLeaderboardConfigInput& input) {
    BCLeaderboardConfigs configs;
    for (const std::string& id : input.leaderboardIds) {
        if (!IsWeeklyBoard(id)) continue;
        BrainCloudLeaderboardConfig& config = configs[id];
        Period& week = config.CurrentPeriod.emplace();
        config.LeaderboardId = id;
        config.LeaderboardType = "CUMULATIVE";
        config.RotationType = week.RotationType = "WEEKLY";
        config.ResetAt = week.EndingAt = EndOfRunningWeek(call);
        // Ends lie a fixed four days past a multiple of a week, so the division gives consecutive
        // weeks consecutive numbers. WeeklyBoard computes its period in the same way, and the two
        // have to agree.
        config.CurrentVersionId = week.VersionId = int(week.EndingAt / weekLength);
        config.TConfigs[tournamentCode].TConfigCode = tournamentCode;
        week.StartingAt = week.EndingAt - weekLength;
    }
    return configs;
}

void PostScoreToLeaderboard(Call& call, const BCPostScoreInput& post) {
    if (!IsWeeklyBoard(post.leaderboardId))
        throw BackendError(400, BrainCloudError::NoReason, "there is no such leaderboard");
    if (post.score < 1) throw BackendError(400, BrainCloudError::NoReason, "a post adds at least one trophy");
    WeeklyPostData data;
    // Text that does not begin with a brace is ignored, and the post then counts for the running
    // week with no total.
    if (post.data.text.starts_with('{'))
        data = JsonConvertExtensions::DeserializeObject<WeeklyPostData>(post.data.text);
    const int64_t end = data.weekEnd.value_or(EndOfRunningWeek(call));
    // A week that is over still takes posts until the player has seen its end. Those that come too
    // late, or for an end that is none, are dropped without an error.
    if (!IsEndOfWeek(call, end) || (end <= call.Milliseconds() && HasSeenEnd(call, post.leaderboardId, end))) return;
    const int64_t before =
        call.db.Number("SELECT score FROM weekly_scores WHERE board = ? AND week_end = ? AND profile_id = ?",
                       post.leaderboardId, end, call.Sender());
    // With 40 stored, a post of 10 with the total 50 gives 50. If it is sent again, 50 + 10 is
    // held down to the total 50, which is no gain, and the next check ends the call.
    const int64_t score =
        std::min<int64_t>(before + std::min<int64_t>(post.score, call.Kept<Tournament>().settings.mostInOnePost),
                          data.total.value_or(INT_MAX));
    // Returning here also leaves reached_at alone, so a repeat does not cost the player his place
    // among equals.
    if (score <= before) return;
    call.db.Run(
        "INSERT OR REPLACE INTO weekly_scores (board, week_end, profile_id, score, reached_at) VALUES (?, ?, ?, ?, ?)",
        post.leaderboardId, end, call.Sender(), score, call.Milliseconds());
}

// The best first. Of equals a real player beats the made-up ones, unless they have won nothing at all.
std::vector<std::pair<int, Person>> RankWeek(Call& call, const std::string& board, int64_t end) {
    std::vector<std::pair<int, Person>> ranking;
    bool hasSender = false;
    // The order matters: the stable sort below keeps it among equals, so whoever reached a score
    // first stands above the others.
    for (const Row& row : call.db.Rows(
             "SELECT profile_id, score FROM weekly_scores WHERE board = ? AND week_end = ? ORDER BY reached_at", board,
             end)) {
        ranking.emplace_back(row.Int(1), Accounts::Find(call, row.Text(0)).value());
        hasSender |= row.Text(0) == call.Sender();
    }
    const WeeklyTournamentSettings& settings = call.Kept<Tournament>().settings;
    const Population population(call);
    // The key holds the board and the week, so each pair of them asks for rivals of its own.
    const std::string key = fmt::format("{} {}", board, end);
    const base::Moment start{std::chrono::milliseconds(end - weekLength)};
    // In the running week the rivals have only won what falls before now; once it is over, their
    // wins up to its end count.
    const base::Moment until{std::chrono::milliseconds(std::min(end, call.Milliseconds()))};
    for (const MadeUpPlayer& rival : population.Rivals(key, settings.rivals, settings.trophiesOfRivals))
        ranking.emplace_back(Habits::WinsBetween(rival, start, until), population.PersonOf(rival));
    // Added after the rivals, a sender without a score stands below those who also have 0. His row
    // is needed so that BoardOf finds him.
    if (!hasSender) ranking.emplace_back(0, Accounts::Find(call, call.Sender()).value());
    std::ranges::stable_sort(ranking, std::greater(), [](const auto& entry) { return entry.first; });
    return ranking;
}

// The weeks that are over stay as they are for the others.
void LeaveRunningWeek(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM weekly_scores WHERE profile_id = ? AND week_end > ?", profileId, call.Milliseconds());
}

}  // namespace

SERVER_CALL(Backend::GetLeaderboardConfig, GetLeaderboardConfig);
SERVER_CALL(Backend::PostScoreToLeaderboard, PostScoreToLeaderboard);
SERVER_HOOK(ProgressReset, LeaveRunningWeek);
SERVER_HOOK(GuestLeft, LeaveRunningWeek);

BCPlayerLeaderboardData WeeklyBoard(Call& call, const GetLeaderboardsInput& input) {
    const std::string id = input.debugMode ? "weeklyleaderboard_debug" : "weeklyleaderboard";
    const auto* joined = input.joinedPeriodsParams.Find(id);
    // An end of 0 counts as no joined week.
    const int64_t end =
        joined && joined->endTimeOfLastJoinedPeriod != 0 ? joined->endTimeOfLastJoinedPeriod : EndOfRunningWeek(call);

    BCPlayerLeaderboardData board;
    // The answer then has no rows, but the prizes are still added below.
    if (!IsEndOfWeek(call, end)) {
        board.PeriodNotFound = true;
    } else {
        const auto ranking = RankWeek(call, id, end);
        std::vector<Person> people;
        // people keeps the order of ranking, since the lambda looks up scores by the same index.
        for (const auto& [score, person] : ranking) people.push_back(person);
        board = BoardOf(call, people, [&](size_t index) { return ranking[index].first; });
        board.CurrentPeriod = {int(end / weekLength), end - weekLength, end};
        board.IsFinal = call.Milliseconds() >= end;
        // It is noted only after the board has been ranked, and closes the week to this player's
        // later posts. IGNORE lets him ask for the same board again.
        if (board.IsFinal)
            call.db.Run("INSERT OR IGNORE INTO weekly_ends_seen (board, week_end, profile_id) VALUES (?, ?, ?)", id,
                        end, call.Sender());
    }
    for (const WeeklyPrize& prize : call.Kept<Tournament>().settings.prizes)
        board.PayoutRules.push_back({BCRewards{prize.reward}, BCRank{.RankUpTo = prize.upToRank}});
    return board;
}

}  // namespace Zelk::server
