// What a real server would send to a player's device, and where to. This one only keeps it for the operator to see.
#include "base/Hash.h"
#include "server/accounts/Accounts.h"
#include "server/rpc/RpcHandlers.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Zelk::server {

SERVER_TABLES("notifications", R"(
    CREATE TABLE notification_tokens (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        token_hash TEXT NOT NULL);
    CREATE TABLE scheduled_notifications (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        id TEXT NOT NULL, due_at INTEGER NOT NULL, message TEXT NOT NULL);
    CREATE INDEX scheduled_notifications_by_player ON scheduled_notifications (profile_id);
)");

namespace {

base::Json SaveNotificationToken(Call& call, const base::Json& parameters) {
    const std::string tokens = parameters.value("token", "") + parameters.value("fcm_token", "");
    call.db.Run("INSERT OR REPLACE INTO notification_tokens VALUES (?, ?)", call.Sender(), base::Hash(tokens));
    return base::Json::object();
}

void ScheduleNotifications(Call& call, RPC::ScheduleNotifications& command) {
    constexpr size_t most = 200;
    constexpr int64_t year = 366 * 86400;
    if (command.Notifications.size() > most) throw base::BadData("these are too many");
    call.db.Run("DELETE FROM scheduled_notifications WHERE profile_id = ?", call.Sender());
    for (const RPC::NotificationData& one : std::exchange(command.Notifications, {})) {
        call.db.Run("INSERT INTO scheduled_notifications VALUES (?, substr(?, 1, 128), ?, substr(?, 1, 500))",
                    call.Sender(), one.Id.View(), call.Seconds() + std::clamp<int64_t>(one.Time, 0, year),
                    one.CustomMessage.View());
    }
}

std::string ListNotifications(Call& call, const Words& words) {
    std::string list;
    for (const std::string& player : Accounts::MeantBy(call, words[0])) {
        const bool hasToken = call.db.Number("SELECT count(*) FROM notification_tokens WHERE profile_id = ?", player);
        list += fmt::format("{}  {}\n", player, hasToken ? "has a token" : "has no token");
        for (const Row& row : call.db.Rows(
                 "SELECT id, due_at, message FROM scheduled_notifications WHERE profile_id = ? ORDER BY due_at",
                 player)) {
            list += fmt::format("    in {} s  {:?}  {:?}\n", row.Long(1) - call.Seconds(), row.Text(0), row.Text(2));
        }
    }
    return list;
}

}  // namespace

FORM_REQUEST("saveNotificationToken", SaveNotificationToken);
RPC_COMMAND(RPC::ScheduleNotifications, ScheduleNotifications);
OPERATOR_COMMAND("notifications", "PLAYER", "lists the notifications that the game has asked for", ListNotifications);

}  // namespace Zelk::server
