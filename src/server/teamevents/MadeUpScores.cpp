/*
 * Works out what made-up mates and rival teams have scored in an episode, without storing those
 * scores. A daily number of wins is derived from the event's last chest, shared out among players,
 * turned into wins up to now by their habits, and then into points by drawing a difficulty for
 * each win. The dice are named after the episode and the player or team, so that repeated calls
 * can agree with each other. Only the pace of the real members is written down, once for each
 * episode and team.
 */
#include "server/teamevents/MadeUpScores.h"

#include "server/Handlers.h"
#include "server/accounts/Pace.h"
#include "server/teamevents/TeamNudges.h"

#include <algorithm>
#include <cmath>

namespace Zelk::server {

namespace {

// The index is the difficulty and the shares add up to 1. WinsOfTeamADay uses them for the average
// and DrawDifficulty for the single win, so both change together.
constexpr std::array shareOfDifficulty{0.7f, 0.2f, 0.1f};
// In order: a part of the last chest's score, the wins of a whole team, and the cap for a single
// mate.
constexpr double shareOfLastChest = 0.88, winsADayInBattle = 16, mostWinsADay = 6;
constexpr double keennessOfNextMate = 0.82;  // against the one before
// Against the whole own team. The first ones are drawn between two bounds.
constexpr std::array strengthsOfRivals{0.0, 0.0, 0.0, 0.84, 0.78, 0.7, 0.62, 0.52, 0.4};
constexpr float leastOfEquals = 0.55f, mostOfEquals = 1.33f;
constexpr size_t playersOfRival = 6;

int ScoreOfWin(const TeamCoopGameEventConfig& event, size_t difficulty) {
    const std::vector<int>& scores = event.ScoreForLevelDifficulty;
    // A difficulty beyond the list counts as its last entry; an empty list makes each win worth
    // nothing.
    return scores.empty() ? 0 : scores[std::min(difficulty, scores.size() - 1)];
}

size_t DrawDifficulty(base::Random& dice) {
    // Takes the shares off one after another until nothing is left. A draw of 0.8 leaves 0.1 after
    // the first share and falls below 0 at the second, so the difficulty is 1. The last index ends
    // the loop even if rounding leaves a rest.
    float drawn = dice.Range(0.f, 1.f);
    size_t difficulty = 0;
    while (difficulty + 1 < shareOfDifficulty.size() && (drawn -= shareOfDifficulty[difficulty]) > 0) difficulty++;
    return difficulty;
}

}  // namespace

// As it was when the episode's first board was made, or the rivals' scores could fall.
SERVER_TABLES("team event paces", R"(
    CREATE TABLE team_event_paces (episode_id TEXT NOT NULL, team_id TEXT NOT NULL, pace REAL NOT NULL,
        PRIMARY KEY (episode_id, team_id));
)");
SERVER_TABLES("team event paces 2", R"(
    CREATE TABLE paces_in_events (episode_id TEXT NOT NULL, team_id TEXT NOT NULL, pace REAL NOT NULL,
        noted_at INTEGER, PRIMARY KEY (episode_id, team_id));
    INSERT INTO paces_in_events SELECT *, NULL FROM team_event_paces;
)");
// In files of an earlier release, "team event paces 2" has added a column instead.
SERVER_TABLES("team event paces 3", R"(
    CREATE TABLE IF NOT EXISTS paces_in_events (episode_id TEXT NOT NULL, team_id TEXT NOT NULL, pace REAL NOT NULL,
        noted_at INTEGER, PRIMARY KEY (episode_id, team_id));
    INSERT OR IGNORE INTO paces_in_events SELECT episode_id, team_id, pace, noted_at
        FROM team_event_paces NATURAL LEFT JOIN (SELECT NULL AS noted_at);
)");
IS_TAKEN_BACK(paces_in_events, noted_at);

// The first call for an episode and team fixes the value, and later changes in the team or in its
// members' pace no longer touch it. Members without an account are left out by the join; a team
// with no others gets 0, which is stored as well.
double MadeUpScores::PaceOfRealMembers(const std::string& teamId) const {
    const auto stored = [&] {
        return _call.db.First("SELECT pace FROM paces_in_events WHERE episode_id = ? AND team_id = ?", _episode.Id(),
                              teamId);
    };
    if (!stored()) {
        double pace = 0;
        for (const Row& member : _call.db.Rows(
                 "SELECT profile_id FROM team_members JOIN accounts USING (profile_id) WHERE team_id = ?", teamId))
            pace += Pace::OfEquals(Pace::Of(_call, member.Text(0)));
        _call.db.Run("INSERT INTO paces_in_events (episode_id, team_id, pace, noted_at) VALUES (?, ?, ?, ?)",
                     _episode.Id(), teamId, pace, _call.Milliseconds());
    }
    return stored()->Real(0);
}

// The wins a day that bring a whole team to 0.88 of the last chest over the full length. With a
// chest at 700, scores of 1, 2 and 3 and five days, a win is worth 1.4 on average, and 0.88 * 700
// / 1.4 / 5 gives 88.
double MadeUpScores::WinsOfTeamADay() const {
    const TeamCoopGameEventConfig& event = *_episode.event;
    if (event.MilestoneConfigs.empty()) return winsADayInBattle;
    double usualScore = 0;
    for (size_t i = 0; i < shareOfDifficulty.size(); i++) usualScore += shareOfDifficulty[i] * ScoreOfWin(event, i);
    const std::chrono::duration<double, std::chrono::days::period> length = _episode.span.end - _episode.span.start;
    // The lower bound of 1 keeps an event without scores from dividing by zero.
    return shareOfLastChest * event.MilestoneConfigs.back().Scores / std::max(1.0, usualScore) / length.count();
}

int MadeUpScores::ScoreOf(MadeUpPlayer player, double winsADay, base::Moment from, int extraWins) const {
    // The player is a copy, so this pace replaces his usual one for this reckoning alone.
    player.pace = winsADay;
    // Wins stop counting at the end of the episode, however late the call; the extra ones come on
    // top.
    const int wins = Habits::WinsBetween(player, from, std::min(_call.now, _episode.span.end)) + extraWins;
    // Neither the time nor the number of wins goes into the name of the dice. A later call thus
    // draws the same levels first and adds the new ones behind them.
    base::Random dice = _population.DiceFor(_episode.Id() + " levels of " + player.profileId);
    int score = 0;
    for (int win = 0; win < wins; win++) score += ScoreOfWin(*_episode.event, DrawDifficulty(dice));
    return score;
}

std::vector<std::pair<std::string, int>> MadeUpScores::OfMates(const Team& team) const {
    struct Mate {
        MadeUpPlayer player;
        base::Moment joined;
        uint32_t lot;
    };
    std::vector<Mate> mates;
    for (const TeamMember& member : team.members) {
        const auto player = _population.Find(member.profileId);
        if (!player) continue;
        const bool isFounder = player->teamId == team.id;  // older than the server's record of the team
        const base::Moment joined{std::chrono::milliseconds(isFounder ? 0 : member.joinedAt)};
        if (joined >= _episode.span.end) continue;
        const uint32_t lot = _population.DiceFor(_episode.Id() + member.profileId).Next();
        // Whoever was there before the start counts from the start. These mates tie in the sorting
        // below and the lot orders them, while later arrivals line up behind.
        mates.push_back({*player, std::max(joined, _episode.span.start), lot});
    }
    // In each episode others are the keenest, and the last quarter sits it out.
    std::ranges::stable_sort(mates, {}, [](const Mate& mate) { return std::pair(mate.joined, mate.lot); });
    // Rounded in favour of playing: of 3 mates all play, of 10 the last 2 rest.
    const size_t playing = mates.size() - mates.size() / 4;
    // The first term of a geometric series whose terms add up to the team's wins. For 10 wins and
    // two players it is 10 * 0.18 / (1 - 0.6724), about 5.5, and the second gets 4.5.
    double winsADay = WinsOfTeamADay() * (1 - keennessOfNextMate) / (1 - std::pow(keennessOfNextMate, playing));

    std::vector<std::pair<std::string, int>> scores;
    for (const Mate& mate : mates) {
        const int answers =
            _episode.IsBattle() ? TeamNudges::AnsweredBy(_call, mate.player.profileId, _episode.span) : 0;
        // The size of scores is the place of this mate in the order. What the cap cuts off is not
        // passed on to others, so a small team stays below its goal. A resting mate still scores
        // by the nudges answered.
        const double pace = scores.size() < playing ? std::min(winsADay, mostWinsADay) : 0;
        scores.emplace_back(mate.player.profileId, ScoreOf(mate.player, pace, mate.joined, answers));
        winsADay *= keennessOfNextMate;
    }
    return scores;
}

std::vector<BCTeamVsTeamData> MadeUpScores::OfRivals(const std::string& ownTeamId) const {
    std::vector<const MadeUpTeam*> others;
    for (const MadeUpTeam& team : _population.Teams()) {
        // The sum below takes the first six members, so a smaller team cannot be a rival.
        if (team.id != ownTeamId && team.members.size() >= playersOfRival) others.push_back(&team);
    }
    base::Random dice = _population.DiceFor(_episode.Id() + " rivals of " + ownTeamId);
    std::vector<BCTeamVsTeamData> rivals;
    // Includes the real members' stored pace, so a busier team meets stronger rivals.
    const double ownWinsADay = WinsOfTeamADay() + PaceOfRealMembers(ownTeamId);
    for (const double usual : strengthsOfRivals) {
        // With too few teams the list of rivals is simply shorter.
        if (others.empty()) break;
        const auto drawn = others.begin() + dice.Range(0, int(others.size()));
        const MadeUpTeam& team = **drawn;
        // Erased so that no team is drawn twice. The reference to the team stays good, since only
        // the pointer to it leaves the list.
        others.erase(drawn);
        // The same dice draw teams and strengths in turn; another order of draws would change the
        // rivals of running episodes.
        const double strength = usual > 0 ? usual : double(dice.Range(leastOfEquals, mostOfEquals));
        // At a strength of 0.84 and 30 wins a day of the own team, each of the six players gets
        // 4.2.
        const double winsADay = strength * ownWinsADay / playersOfRival;
        int score = 0;
        for (size_t i = 0; i < playersOfRival; i++)
            score += ScoreOf(_population.Find(team.members[i]).value(), winsADay, _episode.span.start, 0);
        rivals.push_back({team.id, team.name, score,
                          BCGroupSummaryData{.Description = {}, .Icon = team.icon, .Country = team.country}});
    }
    return rivals;
}

}  // namespace Zelk::server
