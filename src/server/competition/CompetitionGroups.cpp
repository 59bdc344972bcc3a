#include "server/competition/CompetitionGroups.h"

#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/population/Population.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk::server {

SERVER_TABLES("competitions", R"(
    CREATE TABLE competition_groups (id TEXT PRIMARY KEY, event_id TEXT NOT NULL, league TEXT NOT NULL,
        starts_at INTEGER NOT NULL, ends_at INTEGER NOT NULL, opened_at INTEGER NOT NULL, trophies INTEGER NOT NULL);
    CREATE INDEX competition_groups_by_period ON competition_groups (event_id, starts_at);
    CREATE TABLE competition_members (group_id TEXT NOT NULL REFERENCES competition_groups,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, score INTEGER NOT NULL,
        PRIMARY KEY (group_id, profile_id));
    CREATE INDEX competition_members_by_player ON competition_members (profile_id);
)");
GOES_ALONG(competition_members, profile_id);  // or the player would compete with their former self

namespace {

constexpr int fewestRivals = 29, mostRivals = 40, mostRealMembers = 10;
// Rivals have played for so long when the group opens, so that nobody finds an empty list.
constexpr std::chrono::hours rivalsHeadStart(6);
// Whoever comes later gets a new group, and need not catch up with days of play.
constexpr std::chrono::hours groupStaysOpen(12);

// How well the rivals of a league play.
struct Strength {
    float keenness;  // the share of their wins that counts for the event
    float losses;    // the chance of a lost level before a win
};

Strength StrengthOf(const std::string& league) {
    if (league == "Fire") return {1, 0.25f};
    return league == "Golden" ? Strength{0.8f, 0.32f} : Strength{0.55f, 0.4f};
}

int MultiplierAt(const GameEventConfig& event, int streak) {
    int multiplier = 1, reached = -1;
    for (const auto& [from, value] : event.ScoreMultiplier) {
        if (from <= streak && from > reached) std::tie(reached, multiplier) = std::pair(from, value);
    }
    return event.IsDoubleScoreStreakEnabled ? multiplier : 1;
}

// A rival plays by the player's rules, level by level. The same dice and more wins never give less.
int ScoreAfter(int wins, const Competition& competition, Strength strength, base::Random dice) {
    const std::vector<int>& range = competition.event->MinMaxScoreForLevel;
    const auto [least, most] = range.size() == 2 ? std::pair(range[0], range[1]) : std::pair(5, 14);
    int streak = 0, run = 0, best = 0;
    for (int win = 0; win < wins; win++) {
        if (dice.Chance(strength.losses)) {
            streak = 0;
            if (!competition.CountsTotals()) run = 0;
        }
        if (win > 0 && !dice.Chance(strength.keenness)) continue;
        run += dice.Range(least, most + 1) * MultiplierAt(*competition.event, streak++);
        best = std::max(best, run);
    }
    return best;
}

BCLeaderboardUserData EntryOf(std::string userId, const Person& person, int score) {
    return {std::move(userId), score, person.name, person.picture, person.Summary()};
}

base::Moment MomentOf(int64_t milliseconds) { return base::Moment(std::chrono::milliseconds(milliseconds)); }

std::optional<CompetitionGroup> Read(Call& call, const std::optional<Row>& idRow) {
    if (!idRow) return std::nullopt;
    const Row row = *call.db.First(
        "SELECT id, league, starts_at, ends_at, opened_at, trophies FROM competition_groups WHERE id = ?",
        idRow->Text(0));
    return CompetitionGroup{
        row.Text(0), row.Text(1), {MomentOf(row.Long(2)), MomentOf(row.Long(3))}, MomentOf(row.Long(4)), row.Int(5)};
}

CompetitionGroup Open(Call& call, const Competition& competition, const Occurrence& period, const std::string& league) {
    CompetitionGroup group = CompetitionGroups::Invent(call, competition, period, league);
    group.id += fmt::format("_{}", call.db.Number("SELECT count(*) FROM competition_groups"));
    group.opened = call.now;
    call.db.Run("INSERT INTO competition_groups VALUES (?, ?, ?, ?, ?, ?, ?)", group.id, competition.event->Uid, league,
                period.start.time_since_epoch().count(), period.end.time_since_epoch().count(), call.Milliseconds(),
                group.trophies);
    return group;
}

void LeaveCompetitions(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM competition_members WHERE profile_id = ?", profileId);
}

}  // namespace

SERVER_HOOK(ProgressReset, LeaveCompetitions);

std::optional<CompetitionGroup> CompetitionGroups::Find(Call& call, const Competition& competition,
                                                        const std::string& id) {
    return Read(call, call.db.First(R"(SELECT id FROM competition_groups JOIN competition_members ON group_id = id
                                       WHERE id = ? AND event_id = ? AND profile_id = ?)",
                                    id, competition.event->Uid, call.Sender()));
}

std::optional<CompetitionGroup> CompetitionGroups::OfSender(Call& call, const Competition& competition,
                                                            const Occurrence& period) {
    return Read(call, call.db.First(R"(SELECT id FROM competition_groups JOIN competition_members ON group_id = id
                                       WHERE event_id = ? AND starts_at = ? AND profile_id = ?)",
                                    competition.event->Uid, period.start.time_since_epoch().count(), call.Sender()));
}

CompetitionGroup CompetitionGroups::Join(Call& call, const Competition& competition, const Occurrence& period,
                                         const std::string& league) {
    if (const auto own = OfSender(call, competition, period)) return *own;
    const auto open = Read(
        call, call.db.First(R"(SELECT id FROM competition_groups WHERE event_id = ? AND starts_at = ? AND league = ?
                               AND opened_at > ? AND (SELECT count(*) FROM competition_members WHERE group_id = id) < ?)",
                            competition.event->Uid, period.start.time_since_epoch().count(), league,
                            (call.now - groupStaysOpen).time_since_epoch().count(), mostRealMembers));
    const CompetitionGroup group = open ? *open : Open(call, competition, period, league);
    call.db.Run("INSERT INTO competition_members VALUES (?, ?, 0)", group.id, call.Sender());
    return group;
}

CompetitionGroup CompetitionGroups::Invent(Call& call, const Competition& competition, const Occurrence& period,
                                           const std::string& league) {
    const auto sender = Accounts::Find(call, call.Sender());
    return {.id = fmt::format("{}_{}_{}", competition.event->Uid, league, CompetitionCalendar::VersionOf(period)),
            .league = league,
            .period = period,
            .opened = period.start,
            .trophies = sender ? sender->trophies : 0};
}

void CompetitionGroups::Submit(Call& call, const CompetitionGroup& group, int score) {
    if (call.now >= group.period.end) return;
    call.db.Run("UPDATE competition_members SET score = max(score, ?) WHERE group_id = ? AND profile_id = ?", score,
                group.id, call.Sender());
}

std::vector<BCLeaderboardUserData> CompetitionGroups::Standings(Call& call, const Competition& competition,
                                                                const CompetitionGroup& group) {
    std::vector<BCLeaderboardUserData> entries;
    for (const Row& row : call.db.Rows(
             "SELECT profile_id, score FROM competition_members WHERE group_id = ? ORDER BY rowid", group.id)) {
        if (const auto member = Accounts::Find(call, row.Text(0)))
            entries.push_back(EntryOf(member->profileId, *member, row.Int(1)));
    }

    const Population population(call);
    base::Random dice = population.DiceFor("competition " + group.id);
    const base::Moment from = group.opened - rivalsHeadStart, until = std::min(call.now, group.period.end);
    const int count = dice.Range(fewestRivals, mostRivals + 1);
    for (const MadeUpPlayer& rival : population.Rivals(group.id, count, group.trophies)) {
        const uint32_t contest = dice.Next();
        const int wins = Habits::WinsInContest(rival, contest, from, until);
        const int score = ScoreAfter(wins, competition, StrengthOf(group.league), base::Random(contest));
        // By this form of id the game counts rivals who are no people.
        entries.push_back(
            EntryOf(fmt::format("000000b0-00b0-0b0-0b0-{:010}b0", contest), population.PersonOf(rival), score));
    }

    // A real player who draws level has passed the made-up ones.
    std::ranges::stable_sort(entries, std::greater(), &BCLeaderboardUserData::Score);
    for (size_t i = 0; i < entries.size(); i++) entries[i].Rank = int(i) + 1;
    return entries;
}

}  // namespace Zelk::server
