/*
 * Keeps a queue of messages for each player in the database, along with a list of who is
 * listening. A poll does two jobs: it renews the player's place in that list and fetches what has
 * been queued. Enabling returns the id to count from, and each poll then asks for what came after
 * the last id received. Hooks tell the rest of the server when somebody comes or goes.
 */
#include "server/pushes/Pushes.h"

#include "protocol/backend/Pushes.h"
#include "server/Handlers.h"

namespace Zelk::server {

// A push stays until it is old, not until it is fetched, since a player may listen on two devices.
SERVER_TABLES("pushes", R"(
    CREATE TABLE listeners (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        polled_at INTEGER NOT NULL);
    CREATE TABLE pushes (id INTEGER PRIMARY KEY AUTOINCREMENT,
        profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        sent_at INTEGER NOT NULL, service TEXT NOT NULL, operation TEXT NOT NULL, data TEXT NOT NULL);
    CREATE INDEX pushes_by_player ON pushes (profile_id, id);
)");
STAYS_BEHIND(listeners, profile_id);
STAYS_BEHIND(pushes, profile_id);
COUNTS_AS_NOW(listeners, polled_at);
COUNTS_AS_NOW(pushes, sent_at);

namespace {

constexpr int64_t longestSilence = 15'000, lifeOfPush = 120'000;  // milliseconds
constexpr int mostPushesOfPoll = 200;

// No timer runs this: the silent are noticed when somebody else listens. Deleting and returning in
// one statement reports each of them once.
void NoticeSilentListeners(Call& call) {
    for (const Row& silent : call.db.Rows("DELETE FROM listeners WHERE polled_at < ? RETURNING profile_id",
                                          call.Milliseconds() - longestSilence)) {
        RunHooks(PlayerMoment::WentOffline, call, silent.Text(0));
    }
}

void Listen(Call& call) {
    // Renewed before the sweep, or a sender back after 20 seconds would be swept out himself. If
    // his row still stands, he never counted as gone and no hook runs.
    const bool wasOnline =
        call.db.Run("UPDATE listeners SET polled_at = ? WHERE profile_id = ?", call.Milliseconds(), call.Sender());
    NoticeSilentListeners(call);
    if (wasOnline) return;
    call.db.Run("INSERT INTO listeners (profile_id, polled_at) VALUES (?, ?)", call.Sender(), call.Milliseconds());
    RunHooks(PlayerMoment::CameOnline, call, call.Sender());
}

BCPollInput EnableRTT(Call& call, const BCNothing&) {
    // Read before listening, so that what the CameOnline hooks send him has a higher id and
    // reaches his first poll.
    const int64_t last = call.db.Number("SELECT max(id) FROM pushes WHERE profile_id = ?", call.Sender());
    Listen(call);
    return {last};
}

void DisableRTT(Call& call, const BCNothing&) {
    if (call.db.Run("DELETE FROM listeners WHERE profile_id = ?", call.Sender())) {
        RunHooks(PlayerMoment::WentOffline, call, call.Sender());
    }
}

std::vector<BCPush> PollPushes(Call& call, const BCPollInput& input) {
    Listen(call);
    // Before the query, so that what these hooks send him goes out with this very reply.
    RunHooks(PlayerMoment::Polling, call, call.Sender());
    call.db.Run("DELETE FROM pushes WHERE profile_id = ? AND sent_at < ?", call.Sender(),
                call.Milliseconds() - lifeOfPush);
    std::vector<BCPush> pushes;
    for (const Row& row : call.db.Rows(
             "SELECT id, service, operation, data FROM pushes WHERE profile_id = ? AND id > ? ORDER BY id LIMIT ?",
             call.Sender(), input.received, mostPushesOfPoll)) {
        pushes.push_back({row.Long(0), row.Text(1), row.Text(2), {row.Text(3)}});
    }
    return pushes;
}

}  // namespace

SERVER_CALL(Backend::EnableRTT, EnableRTT);
SERVER_CALL(Backend::DisableRTT, DisableRTT);
SERVER_CALL(Backend::PollPushes, PollPushes);

bool Pushes::IsOnline(Call& call, const std::string& profileId) {
    // Checks the time too, since a silent listener's row stays until the next sweep.
    return call.db.Number("SELECT count(*) FROM listeners WHERE profile_id = ? AND polled_at >= ?", profileId,
                          call.Milliseconds() - longestSilence) > 0;
}

void Pushes::SendJson(Call& call, const std::string& profileId, std::string_view service, std::string_view operation,
                      const std::string& data) {
    if (!IsOnline(call, profileId)) return;
    call.db.Run("INSERT INTO pushes (profile_id, sent_at, service, operation, data) VALUES (?, ?, ?, ?, ?)", profileId,
                call.Milliseconds(), service, operation, data);
}

}  // namespace Zelk::server
