// Who has entered the lottery of an event.
#include "protocol/rpc/Social.h"
#include "server/rpc/RpcHandlers.h"

namespace Zelk::server {

// The pair is the key, so a player has at most one entry for each event.
SERVER_TABLES("lottery", R"(
    CREATE TABLE lottery_entries (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        event_id TEXT NOT NULL, PRIMARY KEY (profile_id, event_id));
)");
GOES_ALONG(lottery_entries, profile_id);

static void EnterLottery(Call& call, RPC::ParticipateInLottery& command) {
    constexpr size_t longestEventId = 128;
    // An id of exactly 128 still passes. A refused request stops here and leaves the table as it
    // was.
    if (command.EventId.IsEmpty() || command.EventId.View().size() > longestEventId)
        throw base::BadData("no event is named");
    // Entering twice is no error: the second insert meets the primary key and is ignored.
    call.db.Run("INSERT OR IGNORE INTO lottery_entries (profile_id, event_id) VALUES (?, ?)", call.Sender(),
                command.EventId.View());
}
RPC_COMMAND(RPC::ParticipateInLottery, EnterLottery);

static void TellParticipation(Call& call, RPC::GetLotteryParticipation& command) {
    // The primary key keeps this count at 0 or 1. An event that the player has not entered, or
    // that nobody knows, gives 0.
    command.HasParticipated =
        call.db.Number("SELECT count(*) FROM lottery_entries WHERE profile_id = ? AND event_id = ?", call.Sender(),
                       command.EventId.View());
}
RPC_COMMAND(RPC::GetLotteryParticipation, TellParticipation);

}  // namespace Zelk::server
