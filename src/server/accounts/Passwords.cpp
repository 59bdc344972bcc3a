/*
 * Limits how often a password can be tried for a name that an account already has. Check lets free
 * names and devices with a matching session pass, then counts the recent tries, notes this one and
 * only then compares the password. That order matters: a try is on record before its result can be
 * known.
 */
#include "server/accounts/Passwords.h"

#include "base/Hash.h"
#include "protocol/backend/NamedUser.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"

namespace Zelk::server {

SERVER_TABLES("passwords", R"(
    ALTER TABLE accounts ADD name_in_user_id TEXT NOT NULL DEFAULT '';
    CREATE INDEX accounts_by_name_in_user_id ON accounts (name_in_user_id);
    CREATE TABLE wrong_passwords (number INTEGER PRIMARY KEY, name TEXT NOT NULL, tried_at INTEGER NOT NULL);
    CREATE INDEX wrong_passwords_by_name ON wrong_passwords (name);
)");
COUNTS_AS_NOW(wrong_passwords, tried_at);

namespace {

constexpr int mostTries = 10;
constexpr int64_t pause = 15 * 60 * 1000;

// Whatever becomes of the request. Returns the try's number.
int64_t NoteTry(Call& call, std::string_view name) {
    const int64_t number = call.db.Number("INSERT INTO wrong_passwords (name, tried_at) VALUES (?, ?) RETURNING number",
                                          name, call.Milliseconds());
    // Only the ten newest tries of a name stay, which is as many as Check needs to refuse.
    call.db.Run(R"(DELETE FROM wrong_passwords WHERE number IN
                   (SELECT number FROM wrong_passwords WHERE name = ? ORDER BY number DESC LIMIT -1 OFFSET ?))",
                name, mostTries);
    call.Keep();
    return number;
}

}  // namespace

// Each password counts as a wrong one until the whole sign-in has succeeded with it, so no answer is had for nothing.
void Passwords::Check(Call& call, const std::string& userId, bool staysHere) {
    const std::string_view name = NameInUserId(userId);
    const bool isFree = name.empty() || !call.db.First("SELECT 1 FROM accounts WHERE name_in_user_id = ?", name);
    if (isFree || Accounts::FindByUserId(call, userId)) return;
    const int64_t tries = call.db.Number("SELECT count(*) FROM wrong_passwords WHERE name = ? AND tried_at > ?", name,
                                         call.Milliseconds() - pause);
    // A refused try is not noted, so the pause does not grow. Once the oldest of ten tries is more
    // than 15 minutes old, nine count and one more is let through.
    if (tries >= mostTries) throw BackendError(403, BrainCloudError::TooManyTries, "too many wrong passwords");
    const int64_t thisTry = NoteTry(call, name);
    const bool isRight = call.db.First("SELECT 1 FROM accounts WHERE user_hash = ?", base::Hash(userId)).has_value();
    // This belongs to the request's transaction, unlike the note itself, so a sign-in that fails
    // later leaves the try counted.
    if (isRight) call.db.Run("DELETE FROM wrong_passwords WHERE number = ?", thisTry);
    if (!isRight && !staysHere) throw BackendError(403, BrainCloudError::NameIsTaken, "the password is wrong");
}

}  // namespace Zelk::server
