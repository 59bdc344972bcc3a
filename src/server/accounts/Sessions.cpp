#include "server/accounts/Sessions.h"

#include "base/Hash.h"
#include "protocol/backend/Accounts.h"
#include "server/Handlers.h"
#include "server/accounts/Accounts.h"

#include <fmt/format.h>
#include <openssl/rand.h>

namespace Zelk::server {

SERVER_TABLES("sessions", R"(
    CREATE TABLE sessions (number INTEGER PRIMARY KEY, hash TEXT NOT NULL UNIQUE,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE);
    CREATE INDEX sessions_by_player ON sessions (profile_id);
)");
STAYS_BEHIND(sessions, profile_id);

// A device takes a new session at each start, and has done with all of them at once. They go by the hash of its first.
// Nobody knows whose those of before are, so their games sign in again unnoticed.
SERVER_TABLES("sessions 2", R"(
    DELETE FROM sessions;
    CREATE TABLE later_sessions (number INTEGER PRIMARY KEY REFERENCES sessions ON DELETE CASCADE, first TEXT NOT NULL);
    CREATE INDEX later_sessions_by_first ON later_sessions (first);
    CREATE VIEW sessions_of_devices AS
        SELECT number, hash, profile_id, coalesce(first, hash) AS first FROM sessions LEFT JOIN later_sessions USING (number);
)");

namespace {

constexpr int mostSessionsOfPlayer = 16;

std::string HashOfSent(Call& call) { return base::Hash(call.request.Header(BrainCloudConstants::SessionHeader)); }

// Whoever has copied one of them has nothing any more. The player's other devices go on.
void SignOut(Call& call, const BCNothing&) {
    call.db.Run(R"(DELETE FROM sessions WHERE number IN (SELECT number FROM sessions_of_devices
                   WHERE first = (SELECT first FROM sessions_of_devices WHERE hash = ?)))",
                HashOfSent(call));
}

std::string ExpireSessions(Call& call, const Words& words) {
    for (const std::string& profileId : Accounts::MeantBy(call, words[0])) Sessions::EndAll(call, profileId);
    return {};
}

}  // namespace

SERVER_CALL(Backend::SignOut, SignOut);
SERVER_CALL(Backend::InvalidateSession, SignOut);
OPERATOR_COMMAND("expire", "PLAYER", "ends the backend's sessions; the game signs in again unnoticed", ExpireSessions);

const std::string& Call::Sender() {
    if (_sender && !_sender->empty()) return *_sender;
    const std::string session = request.Header(BrainCloudConstants::SessionHeader);
    if (session.empty() || _sender) throw BackendError(403, BrainCloudError::NoSession, "no session");
    const auto row = db.First("SELECT profile_id FROM sessions WHERE hash = ?", base::Hash(session));
    if (!row) throw BackendError(403, BrainCloudError::SessionExpired, "the session has ended");
    return _sender.emplace(row->Text(0));
}

std::string Sessions::Begin(Call& call, const std::string& profileId) {
    const std::string session = NewSecret();
    call.db.Run("INSERT INTO sessions (hash, profile_id) VALUES (?, ?)", base::Hash(session), profileId);
    call.db.Run("INSERT INTO later_sessions (number, first) SELECT last_insert_rowid(), first FROM sessions_of_devices "
                "WHERE hash = ? AND profile_id = ?",
                HashOfSent(call), profileId);
    // The newest of each device come first, so however often one of them starts, the others stay signed in.
    call.db.Run(R"(DELETE FROM sessions WHERE number IN
                   (SELECT number FROM sessions_of_devices WHERE profile_id = ?
                    ORDER BY row_number() OVER (PARTITION BY first ORDER BY number DESC), number DESC
                    LIMIT -1 OFFSET ?))",
                profileId, mostSessionsOfPlayer);
    return session;
}

void Sessions::EndAll(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM sessions WHERE profile_id = ?", profileId);
}

std::string Sessions::NewSecret() {
    unsigned char bytes[16];
    if (RAND_bytes(bytes, sizeof bytes) != 1) throw base::Unavailable("the system gives no random numbers");
    return fmt::format("{:02x}", fmt::join(bytes, ""));
}

}  // namespace Zelk::server
