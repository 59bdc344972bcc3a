// What the game asks about races. In each running of an event a player has one race, against made-up rivals, and keeps
// it until leaving it: the game decides when it is over.
#include "protocol/backend/Accounts.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "protocol/backend/Races.h"
#include "protocol/rpc/Races.h"
#include "server/Handlers.h"
#include "server/Periods.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Pace.h"
#include "server/population/Population.h"
#include "server/races/RaceRivals.h"
#include "server/tables/GameTables.h"

#include <fmt/format.h>

#include <cmath>

namespace Zelk::server {

// Times are Unix seconds. Scores count until ends_at, and what was won before that until the race is decided.
SERVER_TABLES("races", R"(
    CREATE TABLE races (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, event_id TEXT NOT NULL,
        id TEXT NOT NULL, stage_id TEXT NOT NULL, trophies INTEGER NOT NULL, joined_at INTEGER NOT NULL,
        ends_at INTEGER NOT NULL, expires_at INTEGER NOT NULL, score INTEGER NOT NULL, scored_at REAL NOT NULL,
        PRIMARY KEY (profile_id, event_id));
)");
GOES_ALONG(races, profile_id);

SERVER_TABLES("races 2", "ALTER TABLE races ADD pace REAL NOT NULL DEFAULT 5");

// One for each running of an event, so that a clock which comes back finds the race that it had left.
SERVER_TABLES("races 3", R"(
    ALTER TABLE races RENAME TO last_races;
    CREATE TABLE races (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, event_id TEXT NOT NULL,
        id TEXT NOT NULL, stage_id TEXT NOT NULL, trophies INTEGER NOT NULL, joined_at INTEGER NOT NULL,
        ends_at INTEGER NOT NULL, expires_at INTEGER NOT NULL, score INTEGER NOT NULL, scored_at REAL NOT NULL,
        pace REAL NOT NULL, PRIMARY KEY (profile_id, id));
    INSERT INTO races SELECT * FROM last_races;
    DROP TABLE last_races;
)");

SERVER_TABLES("races 4", "ALTER TABLE races ADD is_decided INTEGER NOT NULL DEFAULT 0");

IS_PUT_RIGHT(races, ends_at, "UPDATE races SET is_decided = 0 WHERE ends_at NOT BETWEEN ?1 AND ?2",
             std::chrono::seconds(1));
// One of a running that lies ahead rests until then: see RaceOfSender.
MAY_LIE_AHEAD(races, joined_at);
MAY_LIE_AHEAD(races, scored_at);
MAY_LIE_AHEAD(races, expires_at);

namespace {

enum RaceRefusal { NoSuchRace = 1, NoSuchStage, BadRaceScore };
constexpr int rivalsInRace = 4;
constexpr float slowestField = -0.9f, quickestField = 1.7f;  // powers of e

struct Race {
    std::string id;
    std::shared_ptr<const RaceStageConfig> stage;
    int trophies = 0;
    int64_t joinedAt = 0, endsAt = 0, expiresAt = 0;
    int score = 0;
    double scoredAt = 0;
    double pace = 0;  // of the player when joining
    bool isDecided = false;
};

int64_t UnixSecondsOf(base::Moment moment) { return moment.time_since_epoch() / std::chrono::seconds(1); }

std::shared_ptr<const RaceGameEventConfig> RaceEventNamed(Call& call, const std::string& eventUid) {
    if (auto event = GameTables::Of(call).Get<RaceGameEventConfig>(eventUid)) return event;
    throw BackendError(400, NoSuchRace, "there is no such race");
}

Schedule ScheduleOfRaces(Call& call) {
    const auto meta = GameTables::Of(call).GetDefault<GameEventMetaConfig>();
    return {std::chrono::hours(meta->UtcHourToStart) + std::chrono::minutes(meta->UtcMinuteToStart), std::nullopt};
}

// Of the race that the sender has joined last; for one who has none, the running that began last.
std::optional<Occurrence> LastPeriodOfSender(Call& call, const RaceGameEventConfig& event) {
    const int64_t joined =
        call.db.Number("SELECT max(joined_at) FROM races WHERE profile_id = ? AND event_id = ? AND joined_at <= ?",
                       call.Sender(), event.Uid, call.Seconds());
    const base::Moment moment = joined > 0 ? base::Moment(std::chrono::seconds(joined)) : call.now;
    return PeriodNamed(ScheduleOfRaces(call), SchedulableConfig::Of(event), 0, moment);
}

Occurrence PeriodOf(Call& call, const RaceGameEventConfig& event, int version) {
    const auto period = version == 0
                            ? LastPeriodOfSender(call, event)
                            : PeriodNamed(ScheduleOfRaces(call), SchedulableConfig::Of(event), version, call.now);
    if (!period) throw BackendError(400, PeriodRefused, "this race does not run");
    return *period;
}

// For one who has joined while the clock ran ahead.
void JoinNow(Call& call, Race& race) {
    if (race.stage->RoundTimeLimit > 0) race.endsAt -= race.joinedAt - call.Seconds();
    race.joinedAt = call.Seconds();
    race.scoredAt = std::min(race.scoredAt, double(race.joinedAt));
    call.db.Run("UPDATE races SET joined_at = ?, ends_at = ?, scored_at = ? WHERE profile_id = ? AND id = ?",
                race.joinedAt, race.endsAt, race.scoredAt, call.Sender(), race.id);
}

// None, too, if its stage has left the tables. Then he may join another one, so the latest counts.
std::optional<Race> RaceOfSender(Call& call, const RaceGameEventConfig& event, const Occurrence& period) {
    const auto row = call.db.First(
        R"(SELECT id, stage_id, trophies, joined_at, ends_at, expires_at, score, scored_at, pace, is_decided
           FROM races WHERE profile_id = ? AND event_id = ? AND joined_at >= ? AND joined_at < ?
           ORDER BY rowid DESC LIMIT 1)",
        call.Sender(), event.Uid, UnixSecondsOf(period.start), UnixSecondsOf(period.end));
    const auto stage = row ? GameTables::Of(call).Get<RaceStageConfig>(row->Text(1)) : nullptr;
    if (!stage) return std::nullopt;
    Race race{row->Text(0), stage,       row->Int(2),  row->Long(3), row->Long(4),
              row->Long(5), row->Int(6), row->Real(7), row->Real(8), row->Int(9) != 0};
    if (race.joinedAt > call.Seconds() && period.Contains(call.now)) JoinNow(call, race);
    return race;
}

std::vector<BCOpponentData> RivalsIn(Call& call, const RaceGameEventConfig& event, const Race& race) {
    const Population population(call);
    base::Random dice = population.DiceFor("race " + race.id);
    const double seconds = double(std::min(call.Seconds(), race.endsAt) - race.joinedAt);
    // Some races have a quick field and others a slow one, or nearly everybody would be among the first three.
    const double field = std::exp(population.DiceFor("field of " + race.id).Range(slowestField, quickestField));
    std::vector<BCOpponentData> rivals;
    for (const MadeUpPlayer& rival : population.Contenders(race.id, rivalsInRace, race.trophies, race.pace)) {
        const uint32_t seed = dice.Next();
        const RivalRun run(event, *race.stage, rival.pace * field, base::Random(seed));
        const RivalProgress progress = run.After(seconds);
        const Person person = population.PersonOf(rival);
        // By this form of id the game counts rivals who are no people.
        rivals.push_back({fmt::format("000000b0-00b0-0b0-0b0-{:010}b0", seed), progress.score,
                          double(race.joinedAt) + progress.since, person.picture, person.name, person.country,
                          person.profileId});
    }
    return rivals;
}

// An expired race is still told in full, so that a winner who was away gets the prize.
BCUserRaceData StandingsOfSender(Call& call, const RaceGameEventConfig& event, const Occurrence& period) {
    using Status = RPC::ResultRaceStatus;
    const auto race = RaceOfSender(call, event, period);
    if (!race) {
        const bool isRunning = period.Contains(call.now);
        return {.uid = event.Uid,
                .raceStatus = int(isRunning ? Status::Active : Status::Closed),
                .CurrentPeriod = OnTheWire(period),
                .IsFinal = !isRunning};
    }
    return {.uid = event.Uid,
            .joined = true,
            .ownScore = race->score,
            .ownScoreTimestamp = race->scoredAt,
            .joinedTimestamp = int(race->joinedAt),
            .opponents = RivalsIn(call, event, *race),
            .raceStatus = int(call.Seconds() < race->expiresAt ? Status::Active : Status::Expired),
            .raceId = race->id,
            .CurrentPeriod = OnTheWire(period),
            .IsFinal = race->isDecided};
}

// Whoever asks after the end has told all that he had won until then. A sign-in has not, and decides nothing.
BCUserRaceData DecidedStandingsOfSender(Call& call, const RaceGameEventConfig& event, const Occurrence& period) {
    call.db.Run(R"(UPDATE races SET is_decided = 1 WHERE profile_id = ? AND event_id = ? AND joined_at >= ?
                   AND joined_at < ? AND ends_at <= ?)",
                call.Sender(), event.Uid, UnixSecondsOf(period.start), UnixSecondsOf(period.end), call.Seconds());
    return StandingsOfSender(call, event, period);
}

void AddRaces(Call& call, BCAuthData& reply) {
    for (const auto& [uid, event] : GameTables::Of(call).Get<RaceGameEventConfig>()) {
        if (const auto period = LastPeriodOfSender(call, *event))
            reply.RaceEventData.push_back(StandingsOfSender(call, *event, *period));
    }
}

BCUserRaceData JoinRace(Call& call, const BCJoinRaceInput& input) {
    const auto event = RaceEventNamed(call, input.eventUid);
    const auto stage = GameTables::Of(call).Get<RaceStageConfig>(input.stageId);
    if (!stage || stage->RaceEventUid != event->Uid) throw BackendError(400, NoSuchStage, "there is no such stage");
    const auto period = RunningPeriod(ScheduleOfRaces(call), SchedulableConfig::Of(*event), call.now);
    const bool isMeant = period && (input.periodVersion == 0 || input.periodVersion == VersionOf(*period));
    if (!isMeant) throw BackendError(400, PeriodRefused, "this race does not run");
    if (RaceOfSender(call, *event, *period)) return StandingsOfSender(call, *event, *period);

    const int64_t now = call.Seconds(), end = UnixSecondsOf(period->end);
    const auto sender = Accounts::Find(call, call.Sender());
    const std::string id =
        fmt::format("{}_{}_{:08x}", event->Uid, call.Milliseconds(), Population(call).DiceFor(call.Sender()).Next());
    call.db.Run("INSERT OR REPLACE INTO races (profile_id, event_id, id, stage_id, trophies, joined_at, ends_at, "
                "expires_at, score, scored_at, pace) VALUES (?, ?, ?, ?, ?, ?, ?, ?, 0, ?, ?)",
                call.Sender(), event->Uid, id, stage->Uid, sender ? sender->trophies : 0, now,
                stage->RoundTimeLimit > 0 ? now + stage->RoundTimeLimit : end, end + event->ExpirationTimeInSeconds,
                double(now), Pace::Of(call, call.Sender()));
    return StandingsOfSender(call, *event, *period);
}

BCUserRaceData FetchRace(Call& call, const BCRaceInput& input) {
    const auto event = RaceEventNamed(call, input.eventUid);
    return DecidedStandingsOfSender(call, *event, PeriodOf(call, *event, input.periodVersion));
}

// A score is a total, and may be lower than the last: a streak has been broken. What was won in time may come late,
// until the player has been told how the race has ended.
BCUserRaceData SubmitRaceScore(Call& call, const BCRaceScoreInput& input) {
    if (input.score < 0) throw BackendError(400, BadRaceScore, "a score cannot be negative");
    const auto event = RaceEventNamed(call, input.eventUid);
    const Occurrence period = PeriodOf(call, *event, input.periodVersion);
    const auto race = RaceOfSender(call, *event, period);
    const bool isInTime = race && call.Seconds() < race->endsAt;
    if (isInTime || (race && !race->isDecided && input.score > race->score)) {
        const int score = race->stage->RoundTimeLimit > 0 ? input.score : std::min(input.score, race->stage->ScoreGoal);
        call.db.Run("UPDATE races SET score = ?, scored_at = ? WHERE profile_id = ? AND id = ? AND score != ?", score,
                    std::min(double(call.Milliseconds()) / 1000, double(race->endsAt)), call.Sender(), race->id, score);
    }
    return DecidedStandingsOfSender(call, *event, period);
}

BCUserRaceData LeaveRace(Call& call, const BCRaceInput& input) {
    const auto event = RaceEventNamed(call, input.eventUid);
    const Occurrence period = PeriodOf(call, *event, input.periodVersion);
    if (const auto race = RaceOfSender(call, *event, period))
        call.db.Run("DELETE FROM races WHERE profile_id = ? AND id = ?", call.Sender(), race->id);
    return StandingsOfSender(call, *event, period);
}

void LeaveAllRaces(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM races WHERE profile_id = ?", profileId);
}

}  // namespace

SIGN_IN_ADDITION(AddRaces);
SERVER_CALL(Backend::JoinRaceEvent, JoinRace);
SERVER_CALL(Backend::FetchRaceEvent, FetchRace);
SERVER_CALL(Backend::SubmitRaceEventScore, SubmitRaceScore);
SERVER_CALL(Backend::LeaveRaceEvent, LeaveRace);
SERVER_HOOK(ProgressReset, LeaveAllRaces);

}  // namespace Zelk::server
