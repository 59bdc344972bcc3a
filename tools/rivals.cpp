// Plays events against the server's made-up rivals and tells how often a player comes first. See the script beside it.
#include "config/tables/Events.h"
#include "config/tables/GameEventGameplayType.h"
#include "config/tables/ScoreMultipliers.h"
#include "core/time/Schedule.h"
#include "protocol/backend/Competitions.h"
#include "protocol/backend/Races.h"
#include "protocol/backend/TeamEvents.h"
#include "protocol/backend/Teams.h"
#include "server/population/Population.h"
#include "server/tables/GameTables.h"
#include "support/server/Requests.h"

#include <fmt/format.h>

#include <iostream>

using namespace Zelk;
using namespace Zelk::server;
using namespace std::chrono_literals;

static constexpr float chanceToLose = 0.3f;

// What a player has done by when, with so many won levels a day in a few sittings.
struct Attempt {
    base::Moment end;
    bool isWon = false;
};

// Walks whole days from the midnight before start, so a period that begins at noon gets only what
// is left of that day's plan. The wins are planned and the losses come on top: each sitting goes
// on until its share of wins is reached.
static std::vector<Attempt> PlayFrom(base::Moment start, base::Moment end, int winsADay, base::Random& dice) {
    std::vector<Attempt> attempts;
    for (auto day = std::chrono::floor<std::chrono::days>(start); day < end; day += std::chrono::days(1)) {
        const int sittings = dice.Range(1 + winsADay / 10, 4 + winsADay / 15);
        for (int sitting = 0, wins = 0; sitting < sittings; sitting++) {
            // Fifteen waking hours from 7:00 are cut into equal slots, and a sitting begins
            // somewhere in the first half of its slot. Three sittings have 300 minutes each and
            // start from 7:00, 12:00 and 17:00, up to 150 minutes later.
            const int minutesAwake = 15 * 60 / sittings;
            auto time =
                base::Moment(day) + 7h + std::chrono::minutes(sitting * minutesAwake + dice.Range(0, minutesAwake / 2));
            // The goal is a running total, so rounding loses no wins: 5 wins in 3 sittings give
            // goals of 1, 3 and 5.
            for (const int goal = winsADay * (sitting + 1) / sittings; wins < goal;) {
                time += std::chrono::seconds(dice.Range(100, 300));
                const bool isWon = !dice.Chance(chanceToLose);
                wins += isWon;
                // Attempts outside the period still count towards the day's wins; they are just
                // not reported.
                if (time >= start && time < end) attempts.push_back({time, isWon});
            }
        }
    }
    return attempts;
}

// One player who lives for years, and plays the event each time that it comes.
class Life {
public:
    // The dice are seeded with the wins a day, so the same arguments roll the same numbers again.
    Life(std::string eventUid, int winsADay)
        : _eventUid(std::move(eventUid)), _winsADay(winsADay), _dice(uint64_t(winsADay)) {
        SignIn();
    }

    // The places of that many runs.
    std::vector<int> Places(int runs) {
        std::vector<int> places;
        for (int run = 0; run < runs; run++) {
            places.push_back(PlayOnce(run));
            // A battle leaves the clock a minute before the end of its period, and this carries it
            // past that end before the next one is looked for.
            _now += 12h;
        }
        return places;
    }

private:
    // The table that holds the event decides how it is played. Races are tried first, then team
    // events; a competition needs a row in both remaining tables.
    int PlayOnce(int run) {
        if (const auto race = Row<RaceGameEventConfig>()) return Race(*race, run);
        if (Row<TeamCoopGameEventConfig>()) return Battle();
        const auto event = Row<GameEventConfig>();
        if (!event || !Row<CompetitionGameEventConfig>()) throw base::BadData("there are no rivals in " + _eventUid);
        // The temporary pointer lives until Compete returns, which keeps the rules valid for the
        // whole run.
        return Compete(*event, *Row<CompetitionGameEventConfig>());
    }

    // Looks the row up as of _now, by default the one of the event itself. The shared pointer lets
    // it be used after the server call is over.
    template <class T>
    std::shared_ptr<const T> Row(const std::string& uid = {}) {
        std::shared_ptr<const T> row;
        _server.Do(_now, [&](Call& call) { row = GameTables::Of(call).Get<T>(uid.empty() ? _eventUid : uid); });
        return row;
    }
    // Sends a request in the player's session at the simulated time _now. Time passes for the
    // server only through this clock, so callers set _now before they ask.
    template <class Body, class Result, class... Fields>
    Result Ask(const Endpoint<Body, Result>& endpoint, Fields&&... fields) {
        return ResultOf(
            endpoint, _server.Handle(RequestFor(_me.sessionId, endpoint, std::forward<Fields>(fields)...), _now).body);
    }

    void SignIn() { _me = Ask(Backend::Authenticate, CredentialsOf("player", 80)); }

    // It tells the server how much this player plays.
    void Save() {
        // The progress follows from the player's age: after 40 days at 15 wins a day it is 960
        // hours * 15 / 24 = 600.
        const BCPlayerProgressEntity save = SaveWith(int((_now - _born) / 1h) * _winsADay / 24, _born);
        Ask(Backend::SaveGame, save.PlayerProgress, save.GameData);
    }

    // Until the next period has begun.
    template <class T>
    Occurrence GoToNext(const T& event) {
        const auto meta = Row<GameEventMetaConfig>("default");
        const Schedule schedule(std::chrono::hours(meta->UtcHourToStart),
                                SchedulableConfig::DayOf(meta->RelativeTimelineStart));
        const auto next = schedule.Next(SchedulableConfig::Of(event), _now).value();
        // The clock jumps first, so that the save already counts the levels won while waiting, and
        // the new session starts after that save.
        _now = next.start + 2min;
        Save();
        SignIn();
        return next;
    }

    // Wins add up in score and go to the server as the clock passes them. The place is read after
    // the period has ended, and it may change the league for the next run.
    int Compete(const GameEventConfig& event, const CompetitionGameEventConfig& rules) {
        const Occurrence period = GoToNext(event);
        // With a special type the score grows over the whole period and is sent once at the end.
        // Otherwise a loss wipes the unsent score, and runs are sent in one by one.
        const bool isTotal = !rules.SpecialType.empty();
        const auto kind = GameEventGameplayType(event.GameplayType);
        const bool areVotes = kind == GameEventGameplayType::Mayor || kind == GameEventGameplayType::EndOfContent;
        std::optional<BCCompEventLeaderboardData> board;
        const int boldness = _dice.Range(3, 8);  // a run is sent in after so many wins
        int score = 0, submitted = 0, streak = 0, winsInRun = 0;
        for (const Attempt& attempt : PlayFrom(_now, period.end, _winsADay, _dice)) {
            if (!attempt.isWon) {
                streak = 0;
                if (!isTotal) score = winsInRun = 0;
                continue;
            }
            // This is the number of wins before this one, while streak now includes it. At the
            // third win in a row votes look up the multiplier for 3, other events that for 2.
            const int winsInRow = streak++;
            const int multiplier = event.IsDoubleScoreStreakEnabled
                                       ? GetScoreMultiplier(areVotes ? streak : winsInRow, event.ScoreMultiplier)
                                       : 1;
            score += _dice.Range(event.MinMaxScoreForLevel[0], event.MinMaxScoreForLevel[1] + 1) * multiplier;
            _now = attempt.end;
            // The board is fetched at the first win, so a player who wins nothing in the period
            // never asks for one.
            if (!board) board = Ask(Backend::GetCompEventLeaderboard, _eventUid, _league);
            // The first run is sent after two wins, later ones after boldness wins, and only if
            // they beat the last one sent. With a boldness of 5 and 400 sent, a fifth win that
            // makes 380 is held back, and the run goes on until it passes 400 or is lost.
            if (isTotal || ++winsInRun < (submitted > 0 ? boldness : 2) || score <= submitted) continue;
            // Sending starts a new run from 0, but the streak goes on and keeps its multiplier.
            submitted = std::exchange(score, 0);
            winsInRun = 0;
            Submit(submitted, *board);
        }
        // A place beyond the first three, so it counts as a miss in both shares.
        if (!board) return 99;
        // This has to come before the clock moves past the end: _now is still the time of the last
        // win.
        if (isTotal) Submit(score, *board);
        _now = period.end + 1min;
        board = Ask(Backend::GetCompEventLeaderboard, _eventUid, _league, int64_t(board->UpdatedLeaderboardVersion),
                    board->UpdatedLeaderboardId);
        const auto own = std::ranges::find(*board->UserDataList, _me.profileId, &BCLeaderboardUserData::UserId);
        MoveBetweenLeagues(rules, own->Rank, int(board->UserDataList->size()));
        return own->Rank;
    }

    void Submit(int score, const BCCompEventLeaderboardData& board) {
        Ask(Backend::SubmitCompEventScore, _eventUid, _league, score, board.UpdatedLeaderboardVersion,
            board.UpdatedLeaderboardId);
    }

    // The ratios are compared as numbers of places. With a PromotionRatio of 5 the first five go
    // up; with 50 players and a DemotionRatio of 10 those from place 41 on go down. A league
    // without zones keeps its players.
    void MoveBetweenLeagues(const CompetitionGameEventConfig& rules, int place, int players) {
        const auto* zones = rules.LeagueRatios.Find(_league);
        if (!zones) return;
        if (place <= int(zones->PromotionRatio)) {
            _league = _league == "Silver" ? "Golden" : _league == "Golden" ? "Fire" : "Silver";
        } else if (place > players - int(zones->DemotionRatio)) {
            _league = _league == "Fire" ? "Golden" : "Silver";
        }
    }

    int Race(const RaceGameEventConfig& event, int run) {
        const Occurrence period = GoToNext(event);
        std::vector<std::shared_ptr<const RaceStageConfig>> stages;
        _server.Do(_now, [&](Call& call) {
            for (const auto& [uid, stage] : GameTables::Of(call).Get<RaceStageConfig>()) {
                if (stage->RaceEventUid == _eventUid) stages.push_back(stage);
            }
        });
        // Successive runs take the stages in turn: with 3 stages, run 7 plays the one at index 1.
        const RaceStageConfig& stage = *stages[size_t(run) % stages.size()];
        if (stage.RoundTimeLimit > 0) return Rush(stage);

        std::optional<BCUserRaceData> race;
        int score = 0;
        for (const Attempt& attempt : PlayFrom(_now, period.end, _winsADay, _dice)) {
            if (!race) {
                // Joining comes shortly before the first attempt ends, lost or won, but not before
                // the present moment, so the clock does not run backwards.
                _now = std::max(_now, attempt.end - 4min);
                race = Ask(Backend::JoinRaceEvent, _eventUid, stage.Uid);
            }
            _now = attempt.end;
            // In a streak race a loss costs all progress, and the next win is sent as 1 again.
            if (event.RaceEventType == "Streak" && !attempt.isWon) score = 0;
            if (!attempt.isWon) continue;
            race = Ask(Backend::SubmitRaceEventScore, _eventUid, ++score);
            // The rivals already at the goal when the player gets there are ahead of him: two of
            // them make him third. Once four are there the race is over for him, at place 5.
            const int ahead = RivalsAtGoal(*race, stage);
            if (score == stage.ScoreGoal) return 1 + ahead;
            if (ahead >= 4) return 5;
        }
        return 5;
    }
    static int RivalsAtGoal(const BCUserRaceData& race, const RaceStageConfig& stage) {
        return int(std::ranges::count(race.opponents, stage.ScoreGoal, &BCOpponentData::score));
    }

    // Whoever plays more on the whole also gets through more levels in the half hour.
    int Rush(const RaceStageConfig& stage) {
        // The three columns of the report, 5, 15 and 30 wins a day, give 3, 5 and 8 levels.
        const int levels = _winsADay < 10 ? 3 : _winsADay < 20 ? 5 : 8;
        Ask(Backend::JoinRaceEvent, _eventUid, stage.Uid);
        int score = 0;
        for (int level = 0; level < levels; level++) score += _dice.Range(leastOfRush, mostOfRush + 1);
        // The score goes in ten seconds before the time is up. The minute after that puts the
        // clock 50 seconds past the limit, when the standings are read.
        _now += std::chrono::seconds(stage.RoundTimeLimit - 10);
        Ask(Backend::SubmitRaceEventScore, _eventUid, score);
        _now += 1min;
        const BCUserRaceData end = Ask(Backend::FetchRaceEvent, _eventUid);
        // Only higher scores count as ahead, so a tie goes to the player.
        return 1 + int(std::ranges::count_if(end.opponents, [&](const auto& rival) { return rival.score > score; }));
    }

    // The place of the team.
    int Battle() {
        const auto event = Row<TeamCoopGameEventConfig>();
        if (event->TeamEventType != "TeamVsTeam") throw base::BadData("there are no rivals in " + _eventUid);
        // True on the first run only, as the mark set below is never empty. The player joins the
        // second team of the population once and stays in it for later runs.
        if (std::exchange(_team, "").empty()) {
            _server.Do(_now, [&](Call& call) { _team = Population(call).Teams().at(1).id; });
            Ask(Backend::JoinGroup, _team);
        }
        _team = "joined";
        const Occurrence period = GoToNext(*event);
        int score = 0;
        // The last ten minutes are left free, so each counted win lies before the moment the score
        // is sent.
        for (const Attempt& attempt : PlayFrom(_now, period.end - 10min, _winsADay, _dice)) {
            // The second roll happens only if the first fails, which makes about 70 % of the wins
            // index 0, 20 % index 1 and 10 % index 2.
            if (attempt.isWon)
                score += event->ScoreForLevelDifficulty[_dice.Chance(0.7f) ? 0 : _dice.Chance(0.67f) ? 1 : 2];
        }
        Ask(Backend::FetchTeamVsTeamEvent, _eventUid, -1);
        _now = period.end - 1min;
        const BCTeamEventData board = Ask(Backend::SubmitTeamVsTeamEventScore, _eventUid, score);
        return 1 + int(std::ranges::count_if(board.Teams,
                                             [&](const auto& team) { return team.TeamScore > *board.TeamScore; }));
    }

    // What a won level brings in a rush, when a machine plays it.
    static constexpr int leastOfRush = 15, mostOfRush = 70;

    const std::string _eventUid;
    const int _winsADay;
    base::Random _dice;
    Server _server{{.dataFolder = "build/data"}};
    const base::Moment _born = std::chrono::sys_days(std::chrono::year(2026) / 3 / 1);
    // Needs _born, so it must stay declared after it.
    base::Moment _now = _born + std::chrono::days(40);
    BCAuthData _me;
    std::string _league = "Silver", _team;
};

// With 300 places, 45 of them first, a limit of 1 gives 15 %.
static std::string ShareOfFirst(const std::vector<int>& places, int lastThatCounts) {
    const auto won = std::ranges::count_if(places, [&](int place) { return place <= lastThatCounts; });
    return fmt::format("{:3.0f} %", 100.0 * double(won) / double(places.size()));
}

int main(int argc, char** argv) try {
    std::vector<std::string> events(argv + 1, argv + argc);
    int runs = 300;
    // The option is recognised only in front and with a value after it; what follows are events,
    // as in "--runs 50 regatta".
    if (events.size() > 1 && events[0] == "--runs") {
        runs = std::stoi(events[1]);
        events.erase(events.begin(), events.begin() + 2);
    }
    if (events.empty()) {
        events = {"cookingfair",  "ruveduoscars", "lanterntrail", "mayor_paris", "popup_amsterdam", "popup_tulips",
                  "sunsetlounge", "worldrace",    "foodcarnival", "discorush",   "regatta"};
    }
    std::cout << "First (among the best three), by levels won a day\n";
    std::cout << fmt::format("{:17}{:>16}{:>16}{:>16}\n", "", 5, 15, 30);
    for (const std::string& event : events) {
        std::cout << fmt::format("{:17}", event);
        for (const int winsADay : {5, 15, 30}) {
            // Each figure comes from a new Life with its own server and clock, so events and
            // columns do not affect each other.
            const std::vector<int> places = Life(event, winsADay).Places(runs);
            std::cout << fmt::format("{:>7} ({})", ShareOfFirst(places, 1), ShareOfFirst(places, 3)) << std::flush;
        }
        std::cout << "\n";
    }
} catch (const std::exception& error) {
    std::cerr << error.what() << "\n";
    return 1;
}
