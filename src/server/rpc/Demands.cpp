/*
 * Keeps what the operator asks of a player's game as table rows until the game's next request.
 * Demand writes a row for each account the command means, and Take removes it while a request is
 * being answered.
 */
#include "server/rpc/Demands.h"

#include "server/Handlers.h"
#include "server/accounts/Accounts.h"

namespace Zelk::server {

SERVER_TABLES("demands", R"(
    CREATE TABLE demands (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, kind TEXT NOT NULL,
        PRIMARY KEY (profile_id, kind));
)");
GOES_ALONG(demands, profile_id);

namespace {

std::string Demand(Call& call, const std::string& players, const char* kind) {
    for (const std::string& profileId : Accounts::MeantBy(call, players)) {
        // Asked twice before the game calls, it still stands once.
        call.db.Run("INSERT OR IGNORE INTO demands (profile_id, kind) VALUES (?, ?)", profileId, kind);
    }
    return {};
}

std::string DemandSync(Call& call, const Words& words) { return Demand(call, words[0], Demands::ForceSync); }
std::string DemandEnd(Call& call, const Words& words) { return Demand(call, words[0], Demands::EndSession); }

}  // namespace

OPERATOR_COMMAND("sync", "PLAYER", "makes the game fetch its tables and log in again, with its next message",
                 DemandSync);
OPERATOR_COMMAND("end-session", "PLAYER", "stops the game at its next form post; it then restarts", DemandEnd);

// The delete is also the question: the primary key allows one such row, so it reports 1 if the
// demand stood and 0 if not.
bool Demands::Take(Call& call, const char* demand) {
    return call.db.Run("DELETE FROM demands WHERE profile_id = ? AND kind = ?", call.Sender(), demand) > 0;
}

}  // namespace Zelk::server
