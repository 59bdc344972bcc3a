#include "server/accounts/Passwords.h"

#include "protocol/backend/NamedUser.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/accounts/Sessions.h"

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

void NoteTry(Call& call, std::string_view name) {
    call.db.Run("INSERT INTO wrong_passwords (name, tried_at) VALUES (?, ?)", name, call.Milliseconds());
    call.db.Run(R"(DELETE FROM wrong_passwords WHERE number IN
                   (SELECT number FROM wrong_passwords WHERE name = ? ORDER BY number DESC LIMIT -1 OFFSET ?))",
                name, mostTries);
}

}  // namespace

void Passwords::Check(Call& call, const std::string& userId, bool staysHere) {
    const std::string_view name = NameInUserId(userId);
    if (name.empty()) return;
    const auto account = Accounts::FindByUserId(call, userId);
    if (account && IsFrom(call, userId, account->profileId)) return;
    const int64_t tries = call.db.Number("SELECT count(*) FROM wrong_passwords WHERE name = ? AND tried_at > ?", name,
                                         call.Milliseconds() - pause);
    if (tries >= mostTries) throw BackendError(403, BrainCloudError::TooManyTries, "too many wrong passwords");
    if (account || !call.db.First("SELECT 1 FROM accounts WHERE name_in_user_id = ?", name)) return;
    NoteTry(call, name);
    if (!staysHere) throw NotedRefusal(403, BrainCloudError::NameIsTaken, "the password is wrong");
}

bool Passwords::IsFrom(Call& call, const std::string& userId, const std::string& profileId) {
    return NameInUserId(userId).empty() || Sessions::IsOf(call, profileId);
}

}  // namespace Zelk::server
