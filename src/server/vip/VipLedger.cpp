/*
 * VIP coins are kept here as signed bookings, and a balance is the sum of a player's rows, not a
 * stored number. Whoever must book a thing only once asks IsBooked first, since the index is not
 * unique and a second row of the same kind and uid would be accepted. A reset of progress deletes
 * the rows, and with them both the coins and the record of what was claimed.
 */
#include "server/vip/VipLedger.h"

#include "server/Handlers.h"

namespace Zelk::server {

SERVER_TABLES("vip ledger", R"(
    CREATE TABLE vip_ledger (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        kind TEXT NOT NULL, uid TEXT NOT NULL, amount INTEGER NOT NULL, booked_at INTEGER NOT NULL);
    CREATE INDEX vip_ledger_by_player ON vip_ledger (profile_id, kind, uid);
)");
IS_COPIED(vip_ledger, profile_id, "kind, uid, amount, booked_at");
COUNTS_AS_NOW(vip_ledger, booked_at);

namespace {

void ForgetVipCoins(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM vip_ledger WHERE profile_id = ?", profileId);
}

}  // namespace

SERVER_HOOK(ProgressReset, ForgetVipCoins);

int VipLedger::BalanceOf(Call& call, const std::string& profileId) {
    // total() gives 0 for a player without rows, where sum() would give NULL. Bookings of 10, 10
    // and -15 leave 5.
    return call.db.First("SELECT total(amount) FROM vip_ledger WHERE profile_id = ?", profileId)->Int(0);
}

std::vector<std::string> VipLedger::ClaimedLocationsOf(Call& call, const std::string& profileId) {
    std::vector<std::string> uids;
    // Sorted by rowid, so the places come in the order in which they were booked.
    for (const Row& row : call.db.Rows(
             "SELECT uid FROM vip_ledger WHERE profile_id = ? AND kind = 'location' ORDER BY rowid", profileId)) {
        uids.push_back(row.Text(0));
    }
    return uids;
}

void VipLedger::Book(Call& call, const std::string& profileId, std::string_view kind, std::string_view uid,
                     int64_t amount) {
    call.db.Run("INSERT INTO vip_ledger (profile_id, kind, uid, amount, booked_at) VALUES (?, ?, ?, ?, ?)", profileId,
                kind, uid, amount, call.Milliseconds());
}

bool VipLedger::IsBooked(Call& call, const std::string& profileId, std::string_view kind, std::string_view uid) {
    return call.db.Number("SELECT count(*) FROM vip_ledger WHERE profile_id = ? AND kind = ? AND uid = ?", profileId,
                          kind, uid) > 0;
}

}  // namespace Zelk::server
