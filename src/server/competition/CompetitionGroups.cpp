/*
 * Puts players into groups, keeps their scores and works out the ranking among made-up rivals each
 * time it is asked for. Join finds or opens a group and adds the sender's member row, Submit
 * raises the score in that row, and Standings reads the rows, adds the rivals and sorts. Rivals
 * are not stored: their dice come from the group's id, and their scores are played again from the
 * start up to the wanted moment. Join must therefore come before Submit, and the first Standings
 * after the period's end closes the group to further scores.
 */
#include "server/competition/CompetitionGroups.h"

#include "config/tables/GameEventGameplayType.h"
#include "config/tables/ScoreMultipliers.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Pace.h"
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

// Rows that are there already get these defaults. A member's reached_at of 0 is the earliest
// moment, so such a score goes ahead of an equal one with a later time.
SERVER_TABLES("competitions 2", R"(
    ALTER TABLE competition_groups ADD pace REAL NOT NULL DEFAULT 5;
    ALTER TABLE competition_members ADD reached_at INTEGER NOT NULL DEFAULT 0;
)");

SERVER_TABLES("competitions 3", "ALTER TABLE competition_groups ADD is_decided INTEGER NOT NULL DEFAULT 0");

// Takes back the mark that Standings has set where the end lies outside the two bounds, so that
// Submit writes scores to those groups again. BETWEEN includes both bounds.
IS_PUT_RIGHT(competition_groups, ends_at,
             "UPDATE competition_groups SET is_decided = 0 WHERE ends_at NOT BETWEEN ?1 AND ?2");
// One of a period that lies ahead rests until then.
IS_PUT_RIGHT(competition_groups, opened_at,
             "UPDATE competition_groups SET opened_at = max(starts_at, ?2) WHERE opened_at > max(starts_at, ?2)");
MAY_LIE_AHEAD(competition_groups, starts_at);
COUNTS_AS_NOW(competition_members, reached_at);

namespace {

// Real members come on top of the rivals and replace none. The limit of real ones holds for
// joining: a group with 10 is passed over by Join.
constexpr int fewestRivals = 29, mostRivals = 40, mostRealMembers = 10;
// Whoever comes later gets a new group, and need not catch up with days of play.
constexpr std::chrono::hours groupStaysOpen(12);

// The chance that a rival loses a level before the next win, which ends a streak.
float LossesIn(const std::string& league) {
    if (league == "Fire") return 0.28f;
    return league == "Golden" ? 0.3f : 0.32f;
}
// Where only the best run counts, each of many rivals may have a lucky one.
constexpr float moreLossesInRuns = 0.1f;

// A rival plays by the player's rules, level by level. The same dice and more wins never give less.
int ScoreAfter(int wins, const Competition& competition, float losses, base::Random dice) {
    const std::vector<int>& range = competition.event->MinMaxScoreForLevel;
    const auto [least, most] = range.size() == 2 ? std::pair(range[0], range[1]) : std::pair(5, 14);
    // Votes are counted after the win, which itself belongs to the streak.
    const auto kind = GameEventGameplayType(competition.event->GameplayType);
    const bool areVotes = kind == GameEventGameplayType::Mayor || kind == GameEventGameplayType::EndOfContent;
    if (!competition.CountsTotals()) losses += moreLossesInRuns;
    // A run is sent in after so many wins, for the next lost level would take it.
    const int boldness = dice.Range(3, 8);
    // In a contest of best runs, take 10 points a win, boldness 4 and no lost level: the first run
    // is sent in after 2 wins (best 20), the next after 4 more (best 40). The third has only 40
    // after 4 wins, which is no gain, so it goes on to a fifth and makes 50. A longer game begins
    // with the same throws as a shorter one, since each win takes its throws in the same order; a
    // throw that depended on the total number of wins would break that.
    int streak = 0, winsInRun = 0, run = 0, best = 0;
    for (int win = 0; win < wins; win++) {
        if (dice.Chance(losses)) {
            streak = 0;
            if (!competition.CountsTotals()) run = winsInRun = 0;
        }
        // The wins before this one. The first win of a streak thus asks for the multiplier of 0,
        // or of 1 where votes are counted, because streak already includes it.
        const int winsInRow = streak++;
        const int multiplier =
            competition.event->IsDoubleScoreStreakEnabled
                ? GetScoreMultiplier(areVotes ? streak : winsInRow, competition.event->ScoreMultiplier)
                : 1;
        run += dice.Range(least, most + 1) * multiplier;
        if (competition.CountsTotals()) {
            // Here a lost level costs the streak and its multiplier, but no points.
            best = run;
        } else if (++winsInRun >= (best > 0 ? boldness : 2) && run > best) {
            best = std::exchange(run, 0);
            winsInRun = 0;
        }
    }
    return best;
}

base::Moment MomentOf(int64_t milliseconds) { return base::Moment(std::chrono::milliseconds(milliseconds)); }

struct RivalInContest {
    const Competition& competition;
    const CompetitionGroup& group;
    const MadeUpPlayer& rival;
    uint32_t contest;  // its dice

    int ScoreAt(base::Moment time) const {
        const int wins = Habits::WinsInContest(rival, contest, Began(), time);
        return ScoreAfter(wins, competition, LossesIn(group.league), base::Random(contest));
    }
    // The first moment at which the score was that high.
    base::Moment WhenReached(int score, base::Moment latest) const {
        // Halving the span works only because ScoreAt does not fall as time goes on, and the score
        // must have been reached by latest. If it was reached at 5 ms in a span of 0 to 8, the
        // middles are 4 (too early, so go on from 5), 6 and 5, and the result is 5. Each step
        // plays the whole contest again, which is why Standings asks for ties only.
        base::Moment earliest = Began();
        while (earliest < latest) {
            const base::Moment middle = earliest + (latest - earliest) / 2;
            if (ScoreAt(middle) < score) {
                earliest = middle + std::chrono::milliseconds(1);
            } else {
                latest = middle;
            }
        }
        return earliest;
    }

private:
    // Rivals have played for a part of the time that was gone when the group opened, and the later that was, the more:
    // whoever comes on the second day can still win, and whoever comes an hour before the end not by a few levels.
    base::Moment Began() const {
        // In a period of 96 hours, a group opened after 24 has rivals who began 24 * 24 / 96 = 6
        // hours before it; one opened after 95 has rivals with about 94 hours of play. As gone is
        // at most whole, they begin no earlier than the period does.
        const double gone = double((group.opened - group.period.start).count());
        const double whole = double((group.period.end - group.period.start).count());
        return group.opened - std::chrono::milliseconds(int64_t(gone * gone / whole));
    }
};

BCLeaderboardUserData EntryOf(std::string userId, const Person& person, int score) {
    return {std::move(userId), score, person.name, person.picture, person.Summary()};
}

// Takes what First returned, so a search without a result passes through as an empty group. The
// values are placed by position and must follow the order of CompetitionGroup's fields.
std::optional<CompetitionGroup> Read(Call& call, const std::optional<Row>& idRow) {
    if (!idRow) return std::nullopt;
    const Row row = *call.db.First(
        "SELECT id, league, starts_at, ends_at, opened_at, trophies, pace FROM competition_groups WHERE id = ?",
        idRow->Text(0));
    return CompetitionGroup{row.Text(0),           row.Text(1), {MomentOf(row.Long(2)), MomentOf(row.Long(3))},
                            MomentOf(row.Long(4)), row.Int(5),  row.Real(6)};
}

CompetitionGroup Open(Call& call, const Competition& competition, const Occurrence& period, const std::string& league) {
    CompetitionGroup group = CompetitionGroups::Invent(call, competition, period, league);
    // With 12 groups stored, "x_Silver_3" becomes "x_Silver_3_12". Standings draws its dice from
    // the id, so two groups of the same league and period need different ones to have different
    // rivals.
    group.id += fmt::format("_{}", call.db.Number("SELECT count(*) FROM competition_groups"));
    // Replaces the period's start, which Invent has set. Both the rivals' head start and the time
    // for joining are reckoned from here.
    group.opened = call.now;
    call.db.Run("INSERT INTO competition_groups (id, event_id, league, starts_at, ends_at, opened_at, trophies, pace) "
                "VALUES (?, ?, ?, ?, ?, ?, ?, ?)",
                group.id, competition.event->Uid, league, period.start.time_since_epoch().count(),
                period.end.time_since_epoch().count(), call.Milliseconds(), group.trophies, group.pace);
    return group;
}

void LeaveCompetitions(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM competition_members WHERE profile_id = ?", profileId);
}

}  // namespace

SERVER_HOOK(ProgressReset, LeaveCompetitions);

std::optional<CompetitionGroup> CompetitionGroups::OfSender(Call& call, const Competition& competition,
                                                            const Occurrence& period) {
    return Read(call, call.db.First(R"(SELECT id FROM competition_groups JOIN competition_members ON group_id = id
                                       WHERE event_id = ? AND starts_at = ? AND profile_id = ?)",
                                    competition.event->Uid, period.start.time_since_epoch().count(), call.Sender()));
}

CompetitionGroup CompetitionGroups::Join(Call& call, const Competition& competition, const Occurrence& period,
                                         const std::string& league) {
    // The table would allow a player in several groups of one period; this test is what prevents
    // it. The league is not compared, so asking for another one leads back to the first group.
    if (const auto own = OfSender(call, competition, period)) return *own;
    // A group opened at 8:00 takes nobody from 20:00 on, as opened_at must be later than the
    // moment twelve hours ago.
    const auto open = Read(
        call, call.db.First(R"(SELECT id FROM competition_groups WHERE event_id = ? AND starts_at = ? AND league = ?
                               AND opened_at > ? AND (SELECT count(*) FROM competition_members WHERE group_id = id) < ?)",
                            competition.event->Uid, period.start.time_since_epoch().count(), league,
                            (call.now - groupStaysOpen).time_since_epoch().count(), mostRealMembers));
    const CompetitionGroup group = open ? *open : Open(call, competition, period, league);
    call.db.Run("INSERT INTO competition_members (group_id, profile_id, score, reached_at) VALUES (?, ?, 0, ?)",
                group.id, call.Sender(), call.Milliseconds());
    return group;
}

CompetitionGroup CompetitionGroups::Invent(Call& call, const Competition& competition, const Occurrence& period,
                                           const std::string& league) {
    const auto sender = Accounts::Find(call, call.Sender());
    return {.id = fmt::format("{}_{}_{}", competition.event->Uid, league, VersionOf(period)),
            .league = league,
            .period = period,
            .opened = period.start,
            .trophies = sender ? sender->trophies : 0,
            .pace = Pace::Of(call, call.Sender())};
}

void CompetitionGroups::Submit(Call& call, const CompetitionGroup& group, int score) {
    if (call.db.Number("SELECT is_decided FROM competition_groups WHERE id = ?", group.id) != 0) return;
    // A score that comes in after the end counts as reached at the end, so it loses a tie against
    // one reached earlier.
    const base::Moment reached = std::min(call.now, group.period.end);
    // Only a higher score is written. If 120 from 10:00 is sent again at 11:00, the row keeps
    // 10:00 and its place among equal scores.
    call.db.Run(R"(UPDATE competition_members SET score = ?1, reached_at = ?2
                   WHERE group_id = ?3 AND profile_id = ?4 AND score < ?1)",
                score, reached.time_since_epoch().count(), group.id, call.Sender());
}

std::vector<BCLeaderboardUserData> CompetitionGroups::Standings(Call& call, const Competition& competition,
                                                                const CompetitionGroup& group) {
    // From here on Submit leaves the group alone, so nobody can improve a score after seeing the
    // final standings. An invented group has no row to mark.
    if (call.now >= group.period.end)
        call.db.Run("UPDATE competition_groups SET is_decided = 1 WHERE id = ?", group.id);
    struct Standing {
        BCLeaderboardUserData entry;
        base::Moment reached;
    };
    std::vector<Standing> standings;
    for (const Row& row :
         call.db.Rows("SELECT profile_id, score, reached_at FROM competition_members WHERE group_id = ? ORDER BY rowid",
                      group.id)) {
        if (const auto member = Accounts::Find(call, row.Text(0)))
            standings.push_back({EntryOf(member->profileId, *member, row.Int(1)), MomentOf(row.Long(2))});
    }
    const size_t realMembers = standings.size();

    const Population population(call);
    // The number of rivals and then each one's contest are drawn in this order. Another throw in
    // between would give running groups other rivals with other scores.
    base::Random dice = population.DiceFor("competition " + group.id);
    const base::Moment until = std::min(call.now, group.period.end);
    const int count = dice.Range(fewestRivals, mostRivals + 1);
    for (const MadeUpPlayer& rival : population.Contenders(group.id, count, group.trophies, group.pace)) {
        const RivalInContest contender{competition, group, rival, dice.Next()};
        const int score = contender.ScoreAt(until);
        // Only the real members at the front are compared. Rivals who tie just with each other all
        // keep the same empty time, and the stable sort leaves them in the order they were made.
        const bool isTie = std::ranges::any_of(standings.begin(), standings.begin() + ptrdiff_t(realMembers),
                                               [&](const Standing& real) { return real.entry.Score == score; });
        // By this form of id the game counts rivals who are no people.
        standings.push_back({EntryOf(fmt::format("000000b0-00b0-0b0-0b0-{:010}b0", contender.contest),
                                     population.PersonOf(rival), score),
                             isTie ? contender.WhenReached(score, until) : base::Moment()});
    }

    // The scores are swapped between the pairs and the times are not: 60 goes before 50, and of
    // two with 50 the one from 10:00 goes before the one from 11:00.
    std::ranges::stable_sort(standings, [](const Standing& a, const Standing& b) {
        return std::pair(b.entry.Score, a.reached) < std::pair(a.entry.Score, b.reached);
    });
    std::vector<BCLeaderboardUserData> entries;
    for (Standing& standing : standings) {
        standing.entry.Rank = int(entries.size()) + 1;
        entries.push_back(std::move(standing.entry));
    }
    return entries;
}

}  // namespace Zelk::server
