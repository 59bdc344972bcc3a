/*
 * Keeps the real players' accounts and shows them to the rest of the server as Person. Reads of
 * whole players go through the persons view, whose column order PersonOf relies on, while writes
 * go to the accounts table. The backend calls act on the sender of the request, and the operator's
 * commands find their players through MeantBy. Resetting and deleting also run hooks, through
 * which other features clear what they hold, within the same transaction.
 */
#include "server/accounts/Accounts.h"

#include "base/Hash.h"
#include "core/device/DefaultAvatars.h"
#include "protocol/backend/Accounts.h"
#include "protocol/backend/NamedUser.h"
#include "server/Handlers.h"
#include "server/accounts/PlayersText.h"
#include "server/entities/Entities.h"
#include "server/files/Uploads.h"

#include <fmt/format.h>

namespace Zelk::server {

// Only the hash of a user id is stored, and it is unique, so one user id opens one account. The
// later steps below drop the view and create it anew whenever its columns change.
SERVER_TABLES("accounts", R"(
    CREATE TABLE accounts (
        profile_id TEXT PRIMARY KEY, user_hash TEXT NOT NULL UNIQUE, salt TEXT NOT NULL, password_hash TEXT NOT NULL,
        created_at INTEGER NOT NULL, last_active INTEGER NOT NULL, country TEXT NOT NULL,
        name TEXT NOT NULL DEFAULT '', picture TEXT NOT NULL DEFAULT '',
        level_id TEXT NOT NULL DEFAULT '', location_id TEXT NOT NULL DEFAULT '',
        trophies INTEGER NOT NULL DEFAULT 0, help_count INTEGER NOT NULL DEFAULT 0);
    CREATE INDEX accounts_by_trophies ON accounts (trophies DESC);
    CREATE VIEW persons AS SELECT profile_id, name, picture, country, level_id, location_id, trophies, help_count,
        last_active, user_hash, created_at FROM accounts;
)");

SERVER_TABLES("accounts 2", "ALTER TABLE accounts ADD language TEXT NOT NULL DEFAULT 'en'");

// The new column goes in at position 9, where PersonOf reads it. The columns behind it serve only
// conditions and sorting, so they may move.
SERVER_TABLES("accounts 3", R"(
    ALTER TABLE accounts ADD is_succeeded INTEGER NOT NULL DEFAULT 0;
    DROP VIEW persons;
    CREATE VIEW persons AS SELECT profile_id, name, picture, country, level_id, location_id, trophies, help_count,
        last_active, is_succeeded, user_hash, created_at FROM accounts;
)");

// They could lead anywhere. Whoever may still be shown with a picture of their own sends it again.
SERVER_TABLES("accounts 4", "UPDATE accounts SET picture = '' WHERE instr(picture, '/')");

// A profile names its trophies itself, and others see no more of them than the stored save has won.
SERVER_TABLES("accounts 5", R"(
    ALTER TABLE accounts ADD most_trophies INTEGER;
    DROP VIEW persons;
    CREATE VIEW persons AS SELECT profile_id, name, picture, country, level_id, location_id,
        min(trophies, most_trophies) AS trophies, help_count, last_active, is_succeeded, user_hash, created_at
        FROM accounts;
)");

// The players' devices count how often he has chosen a name or a picture. Of two, that with the higher number is newer.
SERVER_TABLES("accounts 6", "ALTER TABLE accounts ADD look_number INTEGER NOT NULL DEFAULT 0");

COUNTS_AS_NOW(accounts, created_at);
// TakeProfile writes this in milliseconds, and Server::FollowClock reads the greatest one back as
// milliseconds to learn the latest moment that the file knows. Both must keep to the same unit.
COUNTS_AS_NOW(accounts, last_active);

// The public part of a profile. Addresses, phone numbers and the ids of other services are not even read.
struct SentProfile {
    DESCRIBED;
    std::string avatar, name, last_unlocked_location_id, highest_passed_level_id;
    // Unlike an empty text, a zero here is no sign of something left out: TakeProfile overwrites
    // the stored trophies and help count with it. Only look_number can never fall.
    int new_trophies = 0, help_count = 0, look_number = 0;
};
DESCRIBE(SentProfile, FIELD(avatar), FIELD(name), FIELD(last_unlocked_location_id), FIELD(highest_passed_level_id),
         FIELD(new_trophies), FIELD(help_count), FIELD(look_number));

namespace {

// Reads by position, so it needs rows of "SELECT * FROM persons" or the same columns in that
// order. The table has milliseconds and Person has seconds: 1,700,000,000,123 becomes
// 1,700,000,000. isMadeUp stays false, since these rows are real accounts.
Person PersonOf(const Row& row) {
    return {.profileId = row.Text(0),
            .name = row.Text(1),
            .picture = row.Text(2),
            .country = row.Text(3),
            .highestLevelId = row.Text(4),
            .locationId = row.Text(5),
            .trophies = row.Int(6),
            .helpCount = row.Int(7),
            .lastActive = row.Long(8) / 1000,
            .isSucceeded = row.Int(9) != 0};
}

std::optional<Person> PersonOf(const std::optional<Row>& row) {
    return row ? std::optional(PersonOf(*row)) : std::nullopt;
}

// The profile is stored for the session's own player, whatever ids the JSON may hold, and before
// the entities for the reply are read.
std::vector<BCEntity> UpdateUserProfile(Call& call, const RawJson& profile) {
    Accounts::TakeProfile(call, call.Sender(), profile.text);
    return Entities::Of(call, call.Sender(), BCEntityTypes::Steal);
}

// Name, picture and look number stay. The hooks then forget the stored save and the noted levels,
// and the bound on trophies falls to 0 with the save.
void ResetProgress(Call& call, const BCNothing&) {
    call.db.Run(
        "UPDATE accounts SET level_id = '', location_id = '', trophies = 0, help_count = 0 WHERE profile_id = ?",
        call.Sender());
    RunHooks(PlayerMoment::ProgressReset, call, call.Sender());
}

void DeleteUser(Call& call, const BCNothing&) { Accounts::Delete(call, call.Sender()); }

std::string ListPlayers(Call& call, const Words&) {
    std::string list;
    for (const Row& row : call.db.Rows("SELECT * FROM persons ORDER BY last_active DESC LIMIT 200")) {
        const Person person = PersonOf(row);
        list +=
            fmt::format("{}  {}  {:4} trophies  {}\n", person.profileId, person.country, person.trophies, person.name);
    }
    return list;
}

}  // namespace

SERVER_CALL(Backend::UpdatePublicProfile, UpdateUserProfile);
SERVER_CALL(Backend::ResetProgression, ResetProgress);
SERVER_CALL(Backend::DeleteAccount, DeleteUser);
// The empty argument text makes ArgumentsFor refuse any word after the command.
OPERATOR_COMMAND("players", "", "lists the real players, the latest first", ListPlayers);

std::optional<Person> Accounts::Find(Call& call, std::string_view profileId) {
    return PersonOf(call.db.First("SELECT * FROM persons WHERE profile_id = ?", profileId));
}

// A user id without a name in it is looked up by its hash alone. One with a name is found only if
// the session in the request belongs to that very account; otherwise the result is empty, whether
// the password is right or wrong.
std::optional<Person> Accounts::FindByUserId(Call& call, std::string_view userId) {
    const std::string hash = base::Hash(userId);
    if (NameInUserId(userId).empty()) return PersonOf(call.db.First("SELECT * FROM persons WHERE user_hash = ?", hash));
    // By the session first: the right password takes no longer than a wrong one.
    return PersonOf(call.db.First("SELECT persons.* FROM sessions CROSS JOIN persons USING (profile_id) "
                                  "WHERE hash = ? AND user_hash = ?",
                                  base::Hash(call.request.Header(BrainCloudConstants::SessionHeader)), hash));
}

// An empty country equals the '' in the list, so the condition holds for each row; "DE" holds only
// where the column says so. The view's trophies are the bounded ones, and of two players with
// equally many the older account comes first. SQLite takes a negative count as no limit.
std::vector<Person> Accounts::Best(Call& call, int count, std::string_view country) {
    std::vector<Person> best;
    for (const Row& row : call.db.Rows("SELECT * FROM persons WHERE ?1 IN ('', country) AND NOT is_succeeded "
                                       "ORDER BY trophies DESC, created_at LIMIT ?2",
                                       country, count)) {
        best.push_back(PersonOf(row));
    }
    return best;
}

// A profile id comes before the special words, and those before names, so a player called "last"
// can be reached only by profile id. For "everybody" the condition holds in each row, so several
// rows are right there, while two players called "Ann" are an error. With no accounts at all,
// "everybody" throws too.
std::vector<std::string> Accounts::MeantBy(Call& call, const std::string& word) {
    if (Find(call, word)) return {word};  // whoever else is called so
    const auto rows = word == "last"
                          ? call.db.Rows("SELECT profile_id FROM sessions ORDER BY number DESC LIMIT 1")
                          : call.db.Rows("SELECT profile_id FROM accounts WHERE ? IN ('everybody', name)", word);
    if (rows.empty()) throw base::BadData("there is no player '" + word + "'");
    if (rows.size() > 1 && word != "everybody")
        throw base::BadData("several are called '" + word + "'; give a profile id");
    std::vector<std::string> ids;
    for (const Row& row : rows) ids.push_back(row.Text(0));
    return ids;
}

void Accounts::TakeProfile(Call& call, const std::string& profileId, std::string_view profile) {
    const auto sent = JsonConvertExtensions::DeserializeObject<SentProfile>(profile);
    // Without a picture for others, the device keeps its own.
    const bool canBeShown = IsDefaultAvatar(sent.avatar) || Uploads::IsOf(call, profileId, sent.avatar);
    // Three cases: a picture that may be shown is stored; with none sent, null lets coalesce keep
    // the stored one; any other is replaced by an empty text, so that others no longer see the
    // earlier picture either.
    const SqlValue picture = canBeShown ? SqlValue(sent.avatar) : sent.avatar.empty() ? SqlValue() : SqlValue("");
    // A text that was left out keeps the stored one.
    call.db.Run(R"(UPDATE accounts SET last_active = ?, trophies = max(0, ?), help_count = max(0, ?),
                       name = coalesce(nullif(?, ''), name),
                       picture = coalesce(?, picture),
                       look_number = max(look_number, ?),
                       level_id = coalesce(nullif(substr(?, 1, 128), ''), level_id),
                       location_id = coalesce(nullif(substr(?, 1, 128), ''), location_id)
                   WHERE profile_id = ?)",
                call.Milliseconds(), sent.new_trophies, sent.help_count, PlayersName(sent.name, 64), picture,
                sent.name.empty() ? 0 : sent.look_number, sent.highest_passed_level_id, sent.last_unlocked_location_id,
                profileId);
}

// The hooks come first, while the account and the rows that refer to it can still be read. The
// delete then takes along the rows of tables that cascade from accounts.
void Accounts::Delete(Call& call, const std::string& profileId) {
    RunHooks(PlayerMoment::Deleting, call, profileId);
    call.db.Run("DELETE FROM accounts WHERE profile_id = ?", profileId);
}

}  // namespace Zelk::server
