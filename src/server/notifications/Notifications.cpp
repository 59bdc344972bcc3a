// The reminders that a player who has left is sent, and the token by which the player's device fetches them.
#include "base/Hash.h"
#include "config/tables/Dialogs.h"
#include "protocol/notifications/DuePushMessages.h"
#include "server/accounts/Accounts.h"
#include "server/rpc/RpcHandlers.h"
#include "server/tables/GameTables.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

namespace Zelk::server {

// A player has one token at most, kept as its hash. Reminders have no key of their own, so two
// with the same id both stay.
SERVER_TABLES("notifications", R"(
    CREATE TABLE notification_tokens (profile_id TEXT PRIMARY KEY REFERENCES accounts ON DELETE CASCADE,
        token_hash TEXT NOT NULL);
    CREATE TABLE scheduled_notifications (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        id TEXT NOT NULL, due_at INTEGER NOT NULL, message TEXT NOT NULL);
    CREATE INDEX scheduled_notifications_by_player ON scheduled_notifications (profile_id);
)");
// SQLite adds a NOT NULL column to an existing table only with a default, which is also what rows
// already there then hold. The index serves the lookups by hash in SaveNotificationToken and
// FetchDueMessages.
SERVER_TABLES("notifications 2", R"(
    ALTER TABLE scheduled_notifications ADD COLUMN title TEXT NOT NULL DEFAULT '';
    ALTER TABLE scheduled_notifications ADD COLUMN has_text_ids INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE scheduled_notifications ADD COLUMN action TEXT NOT NULL DEFAULT '';
    ALTER TABLE scheduled_notifications ADD COLUMN action_params TEXT NOT NULL DEFAULT '';
    CREATE INDEX notification_tokens_by_hash ON notification_tokens (token_hash);
)");
GOES_ALONG(notification_tokens, profile_id);
GOES_ALONG(scheduled_notifications, profile_id);
// None is asked for so long ahead. The game asks for all of them again whenever it is left.
IS_PUT_RIGHT(scheduled_notifications, due_at,
             "DELETE FROM scheduled_notifications WHERE due_at NOT BETWEEN ?1 AND ?2 + 366 * 86400",
             std::chrono::seconds(1));

namespace {

// A device's messages are those of whoever has played on it last.
base::Json SaveNotificationToken(Call& call, const base::Json& parameters) {
    // A missing token counts as an empty one, which only removes what was stored.
    const std::string token = parameters.value("token", ""), hash = base::Hash(token);
    // Clears both the player's earlier token and any other player's claim to this one. If A and
    // then B save the same token, A's row goes and the device fetches B's messages. Without this
    // the insert would also meet the primary key when a player saves a second time.
    call.db.Run("DELETE FROM notification_tokens WHERE profile_id = ? OR token_hash = ?", call.Sender(), hash);
    if (!token.empty())
        call.db.Run("INSERT INTO notification_tokens (profile_id, token_hash) VALUES (?, ?)", call.Sender(), hash);
    return base::Json::object();
}

// Removes reminders whether due or not, and leaves the token, so later ones can still be fetched.
void ForgetReminders(Call& call, const std::string& profileId) {
    call.db.Run("DELETE FROM scheduled_notifications WHERE profile_id = ?", profileId);
}

void ForgetRemindersOnResume(Call& call, RPC::Resume&) { ForgetReminders(call, call.Sender()); }

// Nothing for one that names a row which the table does not have.
std::optional<DuePushMessage> MessageOf(Call& call, const RPC::NotificationData& one) {
    // A message is either spelled out in the request or taken from the config row that the id
    // names. The `true` below marks the row's title and message as text ids, which
    // FetchDueMessages passes on to the device.
    const std::string id = one.Id.value_or("");
    if (!one.ParamsConfigBased) {
        return DuePushMessage{.id = id,
                              .title = one.CustomTitle.value_or(""),
                              .body = one.CustomMessage.value_or(""),
                              .action = one.CustomAction.value_or(""),
                              .actionParams = one.CustomActionParams.value_or("")};
    }
    const auto row = GameTables::Of(call).Get<LocalNotificationsConfig>(id);
    if (!row) return std::nullopt;
    return DuePushMessage{id, row->Title, row->Message, true, row->Action, row->ActionParams};
}

void ScheduleNotifications(Call& call, RPC::ScheduleNotifications& command) {
    constexpr size_t most = 200;
    constexpr int64_t year = 366 * 86400;
    // Checked before anything is deleted, so a list that is too long leaves the earlier reminders
    // in place.
    if (command.Notifications.size() > most) throw base::BadData("these are too many");
    // The new list replaces the old one as a whole; an empty list therefore cancels everything.
    ForgetReminders(call, call.Sender());
    // Moves the list out, leaving the command's own empty. The loop keeps the moved list alive
    // until it ends.
    for (const RPC::NotificationData& one : std::exchange(command.Notifications, {})) {
        const auto message = MessageOf(call, one);
        if (!message) continue;
        // `Time` counts seconds from now: -5 becomes 0 and is due at once, and more than 366 days
        // becomes 366 days, the same bound that the rule for due_at above uses. Texts that are too
        // long are cut by substr, not refused.
        call.db.Run("INSERT INTO scheduled_notifications (profile_id, id, due_at, message, title, has_text_ids, "
                    "action, action_params) VALUES (?, substr(?, 1, 128), ?, substr(?, 1, 500), substr(?, 1, 200), ?, "
                    "substr(?, 1, 128), substr(?, 1, 500))",
                    call.Sender(), message->id, call.Seconds() + std::clamp<int64_t>(one.Time, 0, year), message->body,
                    message->title, message->hasTextIds, message->action, message->actionParams);
    }
}

// Each is handed out once.
HttpReply FetchDueMessages(Call& call) {
    // The body of the request is the bare token, and knowing it is all that is asked for; the
    // player follows from its hash.
    const auto device =
        call.db.First("SELECT profile_id FROM notification_tokens WHERE token_hash = ?", base::Hash(call.request.body));
    if (!device) return {403, "there is no such token"};
    DuePushMessages due;
    // Deleting and reading are one statement, so a row that is returned is already gone and a
    // second fetch does not see it. Reminders due later stay. SQLite promises no order for the
    // returned rows.
    for (const Row& row : call.db.Rows("DELETE FROM scheduled_notifications WHERE profile_id = ? AND due_at <= ? "
                                       "RETURNING id, title, message, has_text_ids, action, action_params",
                                       device->Text(0), call.Seconds())) {
        // The numbers follow the order of the columns after RETURNING; change both together.
        due.messages.push_back({row.Text(0), row.Text(1), row.Text(2), row.Int(3) != 0, row.Text(4), row.Text(5)});
    }
    return {200, JsonConvertExtensions::SerializeObject(due)};
}

std::string ListNotifications(Call& call, const Words& words) {
    std::string list;
    for (const std::string& player : Accounts::MeantBy(call, words[0])) {
        const bool hasToken = call.db.Number("SELECT count(*) FROM notification_tokens WHERE profile_id = ?", player);
        list += fmt::format("{}  {}\n", player, hasToken ? "has a token" : "has no token");
        for (const Row& row : call.db.Rows(
                 "SELECT id, due_at, message FROM scheduled_notifications WHERE profile_id = ? ORDER BY due_at",
                 player)) {
            // A reminder that is due but not yet fetched shows a negative time: due at 1000 and
            // listed at 1060 gives -60. {:?} quotes and escapes the text, so a line break in it
            // does not break the list.
            list += fmt::format("    in {} s  {:?}  {:?}\n", row.Long(1) - call.Seconds(), row.Text(0), row.Text(2));
        }
    }
    return list;
}

}  // namespace

FORM_REQUEST("saveNotificationToken", SaveNotificationToken);
RPC_COMMAND(RPC::ScheduleNotifications, ScheduleNotifications);
SERVER_ROUTE(std::string("POST ") + DuePushMessagesPath, FetchDueMessages);
// Who is in the game needs no reminder of it.
SERVER_HOOK(SignedIn, ForgetReminders);
RESUME_ADDITION(ForgetRemindersOnResume);
OPERATOR_COMMAND("notifications", "PLAYER", "lists the notifications that the game has asked for", ListNotifications);

}  // namespace Zelk::server
