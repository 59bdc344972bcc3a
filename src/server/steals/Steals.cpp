// The mascot's visits: whom a player may rob, what that takes, and the made-up players who do the same to them.
#include "protocol/backend/Steals.h"

#include <algorithm>

#include "config/tables/City.h"
#include "config/tables/Events.h"
#include "config/tables/Map.h"
#include "config/tables/Match3.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Saves.h"
#include "server/accounts/Sessions.h"
#include "server/entities/Entities.h"
#include "server/population/Population.h"
#include "server/tables/GameTables.h"
#include "server/teams/Teams.h"

namespace Zelk::server {

// Thief or victim may be made up, so neither refers to an account. Times are Unix seconds.
SERVER_TABLES("steals", R"(
    CREATE TABLE steals (id INTEGER PRIMARY KEY, thief TEXT NOT NULL, victim TEXT NOT NULL, amount INTEGER NOT NULL,
        stolen_at INTEGER NOT NULL);
    CREATE INDEX steals_by_thief ON steals (thief);
    CREATE INDEX steals_by_victim ON steals (victim);
    CREATE TABLE steal_watches (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        watched_until INTEGER NOT NULL);
)");
// How many levels the thief's save had won by then; nothing for a made-up one.
SERVER_TABLES("steals 2", "ALTER TABLE steals ADD wins_of_thief INTEGER");
// Who has robbed a guest can still be paid back, and the next thieves come when they would have come.
GOES_ALONG(steals, thief);
GOES_ALONG(steals, victim);
GOES_ALONG(steal_watches, profile_id);

// Made-up thieves have come early. They are known again by their time, and come no second time then.
IS_PUT_RIGHT(steals, stolen_at,
             "UPDATE steals SET stolen_at = ?2 "
             "WHERE stolen_at NOT BETWEEN ?1 AND ?2 AND thief IN (SELECT profile_id FROM accounts)",
             std::chrono::seconds(1));
COUNTS_AS_NOW(steal_watches, watched_until, std::chrono::seconds(1));

namespace {

constexpr int mostCoinsOfLevel = 300;
// What a player can lose in a day to others, however many come.
constexpr int mostCoinsOfDay = 300;
constexpr int64_t secondsOfDay = 24 * 3600;
// A made-up thief comes once in each such span, at any time of it.
constexpr int secondsBetweenThefts = 16 * 3600;
constexpr int fewestCoinsOfTheft = 12, mostCoinsOfTheft = 40;
constexpr int theftsKept = 100;  // of made-up thieves; nobody takes revenge for older ones

// The rules of the table StealsConfig, at the moment of a call.
class StealRules {
public:
    explicit StealRules(Call& call) : settings(GameTables::Of(call).GetDefault<StealsConfig>()), _call(call) {
        const IConfig& tables = GameTables::Of(call);
        for (const auto& [uid, lock] : tables.Get<LockItemConfig>()) {
            if (!uid.ends_with("_monkey") || lock->Args.empty()) continue;
            if (const auto level = tables.Get<ProgressionLevelConfig>(lock->Args[0]))
                _trophiesNeeded = int(level->SortOrder);
        }
    }

    bool TakesPart(const Person& person) const {
        return settings->Enabled && person.trophies >= _trophiesNeeded && !person.isSucceeded;
    }

    // The player's own word is not enough: accounts can be made up by the thousand.
    bool HasTheMascot(const std::optional<Saves::WonLevels>& won) const {
        return settings->Enabled && won && won->onRoad >= _trophiesNeeded;
    }

    // How many more thefts may wait for that player.
    int RoomForThefts(const std::string& profileId) const {
        return settings->NewStealsLimit - int(Entities::Of(_call, profileId, BCEntityTypes::Steal).size());
    }

    int CoinsLeftToRob(const std::string& victimId) const {
        return mostCoinsOfDay - int(_call.db.Number("SELECT coalesce(sum(amount), 0) FROM steals WHERE victim = ? AND "
                                                    "wins_of_thief NOT NULL AND stolen_at > ? AND stolen_at <= ?",
                                                    victimId, _call.Seconds() - secondsOfDay, _call.Seconds()));
    }

    bool MayRob(const Person& victim) const {
        const auto visits = _call.db.First(
            R"(SELECT count(*), max(stolen_at) FROM steals
               WHERE thief = ? AND victim = ? AND stolen_at > ? AND stolen_at <= ?)",
            _call.Sender(), victim.profileId, _call.Seconds() - secondsOfDay, _call.Seconds());
        const bool needsRest = (settings->LockAfterAttacks > 0 && visits->Int(0) >= settings->LockAfterAttacks) ||
                               _call.Seconds() < visits->Long(1) + settings->StealDelayInSeconds;
        return victim.profileId != _call.Sender() && TakesPart(victim) && !needsRest &&
               RoomForThefts(victim.profileId) > 0 && CoinsLeftToRob(victim.profileId) > 0;
    }

    const std::shared_ptr<const StealsConfig> settings;

private:
    Call& _call;
    int _trophiesNeeded = 0;  // one for each level up to the one that opens the mascot
};

std::string LastVictimOf(Call& call, const std::string& profileId) {
    const auto last = call.db.First("SELECT victim FROM steals WHERE thief = ? ORDER BY id DESC LIMIT 1", profileId);
    return last ? last->Text(0) : "";
}

void RecordTheft(Call& call, const Person& thief, const std::string& victimId, int amount, int64_t seconds,
                 SqlValue winsOfThief = {}, std::string theftId = Sessions::NewSecret()) {
    call.db.Run("INSERT INTO steals (thief, victim, amount, stolen_at, wins_of_thief) VALUES (?, ?, ?, ?, ?)",
                thief.profileId, victimId, amount, seconds, winsOfThief);
    call.db.Run(R"(DELETE FROM steals WHERE id IN (SELECT id FROM steals WHERE victim = ? AND wins_of_thief IS NULL
                                                   ORDER BY id DESC LIMIT -1 OFFSET ?))",
                victimId, theftsKept);
    const BCThiefData who{thief.profileId, {}, thief.name, thief.picture, thief.Summary(), seconds * 1000};
    Entities::Leave(call, victimId, BCStealEntityData{thief.profileId, amount, who, std::move(theftId)},
                    seconds * 1000);
}

// --- Whom the player may rob ---

// The latest theft of each thief who has not been paid back.
void AddRevengeCandidates(Call& call, const StealRules& rules, BCFetchStealData& data) {
    const Population population(call);
    for (const Row& row :
         call.db.Rows(R"(
             SELECT thief, amount, min(stolen_at, ?3), max(id) AS latest FROM steals AS theft WHERE victim = ?1
                 AND id > (SELECT coalesce(max(id), 0) FROM steals WHERE thief = ?1 AND victim = theft.thief)
             GROUP BY thief ORDER BY latest DESC LIMIT ?2)",
                      call.Sender(), std::max(rules.settings->RevengeCandidatesLimit, 0), call.Seconds())) {
        const auto thief = population.FindAnybody(row.Text(0));
        if (!thief || !rules.MayRob(*thief)) continue;
        data.RevengeCandidates.push_back(
            {thief->profileId, thief->name, thief->picture, thief->country, row.Int(2), row.Int(1)});
        data.RevengeCandidateTrophies.push_back(thief->trophies);
    }
}

// Strangers, up to half of them real. They stay the same until the player's next theft.
void AddRandomTargets(Call& call, const StealRules& rules, BCFetchStealData& data) {
    const int wanted = rules.settings->RandomTargetsToShow;
    const Population population(call);
    const std::string key = fmt::format("targets {} {}", call.Sender(),
                                        call.db.Number("SELECT count(*) FROM steals WHERE thief = ?", call.Sender()));
    const std::string team = Teams::IdOf(call, call.Sender());
    const auto offer = [&](const Person& person, int most) {
        if (int(data.RandomTargets.size()) >= most || !rules.MayRob(person)) return;
        if (!team.empty() && Teams::IdOf(call, person.profileId) == team) return;
        BCSocialUserInfo& target = data.RandomTargets.emplace_back();
        target.ProfileId = person.profileId;
        target.PlayerName = person.name;
        target.PictureUrl = person.picture;
        target.CountryCode = person.country;
        target.SummaryFriendData = person.SocialSummary();
    };
    std::vector<Person> real = Accounts::Best(call, 200);
    base::Random dice = population.DiceFor(key);
    for (size_t i = 0; i < real.size(); i++) {
        std::swap(real[i], real[size_t(dice.Range(int(i), int(real.size())))]);
        offer(real[i], wanted / 2);
    }
    const int trophies = Accounts::Find(call, call.Sender()).value().trophies;
    for (const MadeUpPlayer& rival : population.Rivals(key, wanted * 10, trophies))
        offer(population.PersonOf(rival), wanted);
}

BCFetchStealData FetchStealData(Call& call, const BCNothing&) {
    const StealRules rules(call);
    BCFetchStealData data;
    data.LastAttackedUid = LastVictimOf(call, call.Sender());
    AddRevengeCandidates(call, rules, data);
    AddRandomTargets(call, rules, data);
    if (const auto team = Teams::Of(call, call.Sender())) {
        for (const Person& mate : Teams::MembersOf(call, *team)) {
            if (mate.profileId != call.Sender() && !rules.MayRob(mate)) data.LockedFriends.push_back(mate.profileId);
        }
    }
    return data;
}

// --- The theft ---

BCStealResponseData Steal(Call& call, const BCStealData& steal) {
    const StealRules rules(call);
    const Person thief = Accounts::Find(call, call.Sender()).value();
    const auto won = Saves::LevelsWonBy(call, thief.profileId);
    // The save that tells of it, or of the next win, may still be on its way.
    if (!rules.HasTheMascot(won)) throw BackendError(403, Overtaken, "the mascot is not there yet");
    if (steal.Amount < 1) throw BackendError(400, BrainCloudError::NoReason, "that is no amount");
    // Nobody can have won another level so soon: the request has arrived twice.
    if (const auto repeat = call.db.First(
            "SELECT amount FROM steals WHERE thief = ? AND victim = ? AND stolen_at > ? AND stolen_at <= ?",
            thief.profileId, steal.TargetUid, call.Seconds() - 10, call.Seconds())) {
        return {repeat->Int(0)};
    }
    const int wins = won->count + won->onEventMaps;
    if (call.db.First(
            "SELECT 1 FROM steals WHERE id = (SELECT max(id) FROM steals WHERE thief = ?) AND wins_of_thief = ?",
            thief.profileId, wins)) {
        throw BackendError(403, Overtaken, "the mascot waits for the next win");
    }
    const Population population(call);
    int most = mostCoinsOfLevel;
    if (const auto victim = population.FindAnybody(steal.TargetUid)) {
        if (!rules.MayRob(*victim)) throw BackendError(403, Overtaken, "nobody is at home there");
        most = rules.CoinsLeftToRob(victim->profileId);
    } else if (!GameTables::Of(call).Get<FakeUsersConfig>(steal.TargetUid)) {
        throw BackendError(400, BrainCloudError::NoReason, "there is no such player");
    }
    const float rate = population.DiceFor(fmt::format("rate {} {}", thief.profileId, call.Seconds()))
                           .Range(rules.settings->MinExchangeRate, rules.settings->MaxExchangeRate);
    const int amount = std::min(int(rate * float(std::min(steal.Amount, mostCoinsOfLevel))), most);
    RecordTheft(call, thief, steal.TargetUid, amount, call.Seconds(), wins);
    return {amount};
}

// --- Made-up thieves ---

// Half of the time it is whoever the player has robbed last.
Person DrawThief(Call& call, const StealRules& rules, const Person& victim, base::Random& dice) {
    const Population population(call);
    const auto avenger = population.Find(LastVictimOf(call, victim.profileId));
    if (avenger && dice.Chance(0.5f)) return population.PersonOf(*avenger);
    Person thief;
    for (const MadeUpPlayer& rival : population.Rivals(std::to_string(dice.Next()), 20, victim.trophies)) {
        thief = population.PersonOf(rival);
        if (rules.TakesPart(thief)) break;
    }
    return thief;
}

// Makes up for the thefts since the last look. The watch begins when the player is first seen with the mascot.
void LetThievesCome(Call& call, const std::string& profileId) {
    const StealRules rules(call);
    const auto victim = Accounts::Find(call, profileId);
    if (!victim || !rules.TakesPart(*victim)) return;
    const auto watch = call.db.First("SELECT watched_until FROM steal_watches WHERE profile_id = ?", profileId);
    const int64_t now = call.Seconds(), since = watch ? watch->Long(0) : now;
    call.db.Run("INSERT OR REPLACE INTO steal_watches (profile_id, watched_until) VALUES (?, ?)", profileId, now);
    if (since >= now) return;

    const Population population(call);
    const int64_t last = now / secondsBetweenThefts;
    for (int64_t span = std::max(since / secondsBetweenThefts, last - rules.RoomForThefts(profileId) + 1); span <= last;
         span++) {
        base::Random dice = population.DiceFor(fmt::format("theft {} {}", profileId, span));
        const int64_t time = span * secondsBetweenThefts + dice.Range(0, secondsBetweenThefts);
        if (time <= since || time > now) continue;
        // The clock may have been here before.
        if (call.db.First("SELECT 1 FROM steals WHERE victim = ? AND stolen_at = ?", profileId, time)) continue;
        const Person thief = DrawThief(call, rules, *victim, dice);
        RecordTheft(call, thief, profileId, dice.Range(fewestCoinsOfTheft, mostCoinsOfTheft + 1), time, {},
                    fmt::format("theft {}", span));
    }
}

void ForgetSteals(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM steals WHERE ?1 IN (thief, victim)", profileId);
    call.db.Run("DELETE FROM steal_watches WHERE profile_id = ?", profileId);
}

std::string RobPlayers(Call& call, const Words& words) {
    const StealRules rules(call);
    for (const std::string& profileId : Accounts::MeantBy(call, words[0])) {
        base::Random dice = Population(call).DiceFor(std::to_string(call.db.Number("SELECT count(*) FROM steals")));
        const Person thief = DrawThief(call, rules, Accounts::Find(call, profileId).value(), dice);
        RecordTheft(call, thief, profileId, WholeNumber(words[1]), call.Seconds());
    }
    return {};
}

}  // namespace

SERVER_CALL(Backend::FetchStealData, FetchStealData);
SERVER_CALL(Backend::Steal, Steal);
SERVER_HOOK(SignedIn, LetThievesCome);
SERVER_HOOK(SaveStored, LetThievesCome);
SERVER_HOOK(ProgressReset, ForgetSteals);
SERVER_HOOK(Deleting, ForgetSteals);
OPERATOR_COMMAND("rob", "PLAYER COINS", "lets a made-up player's mascot visit", RobPlayers);

}  // namespace Zelk::server
