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

namespace {

constexpr int mostSessionsOfPlayer = 16;

void InvalidateSession(Call& call, const BCNothing&) {
    call.db.Run("DELETE FROM sessions WHERE hash = ?",
                base::Hash(call.request.Header(BrainCloudConstants::SessionHeader)));
}

std::string ExpireSessions(Call& call, const Words& words) {
    for (const std::string& profileId : Accounts::MeantBy(call, words[0])) Sessions::EndAll(call, profileId);
    return {};
}

}  // namespace

SERVER_CALL(Backend::InvalidateSession, InvalidateSession);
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
    call.db.Run(R"(DELETE FROM sessions WHERE number IN
                   (SELECT number FROM sessions WHERE profile_id = ? ORDER BY number DESC LIMIT -1 OFFSET ?))",
                profileId, mostSessionsOfPlayer);
    return session;
}

bool Sessions::IsOf(Call& call, const std::string& profileId) {
    const std::string session = call.request.Header(BrainCloudConstants::SessionHeader);
    return call.db.First("SELECT 1 FROM sessions WHERE hash = ? AND profile_id = ?", base::Hash(session), profileId)
        .has_value();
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
