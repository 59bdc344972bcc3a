// The small messages that players send each other: invitations, lives and gifts.
#include "server/accounts/Accounts.h"
#include "server/rpc/RpcHandlers.h"

#include <fmt/format.h>
#include <nlohmann/json.hpp>

#include <algorithm>

namespace Zelk::server {

// Keeps the events that players send each other in one table and serves them through four form
// requests. SendEvents and AddFriendRequest both write through Deliver, which stores a row and
// then has MakeRoom delete what exceeds the bounds. GetInbox lists the caller's rows that have not
// expired and gives each a uid made of recipient, type and sender; RemoveEvents rebuilds the same
// text in SQL to find the rows to delete. The unique key of recipient, sender and type is what
// lets such a uid name a single row.
SERVER_TABLES("inbox", R"(
    CREATE TABLE inbox (uid INTEGER PRIMARY KEY AUTOINCREMENT,
        recipient TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        sender TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        type TEXT NOT NULL, title TEXT NOT NULL, message TEXT NOT NULL, data TEXT NOT NULL,
        created_at INTEGER NOT NULL, expires_at INTEGER NOT NULL, UNIQUE (recipient, sender, type));
)");
// Before there were bounds, an inbox could hold tens of thousands, of types that nobody knows.
SERVER_TABLES("inbox 2", R"(
    DELETE FROM inbox WHERE type NOT IN ('Invite', 'FriendshipAccepted', 'MatchInvitation', 'LifeReceived',
        'GiftReceived', 'GiftRequest', 'BuddyGiftReceived');
    DELETE FROM inbox WHERE uid IN (SELECT uid FROM
        (SELECT uid, row_number() OVER (PARTITION BY recipient ORDER BY uid DESC) AS place FROM inbox)
        WHERE place > 100);
    CREATE INDEX inbox_by_sender ON inbox (sender);
)");
GOES_ALONG(inbox, recipient);
GOES_ALONG(inbox, sender);  // or the answers would reach nobody
// Both right-hand sides read the old created_at, so an event keeps the life it was given. With
// created_at 1000, expires_at 1500 and ?2 at 900, the row ends up with 900 and 1400.
IS_PUT_RIGHT(inbox, created_at,
             "UPDATE inbox SET expires_at = expires_at - created_at + ?2, created_at = ?2 "
             "WHERE created_at NOT BETWEEN ?1 AND ?2",
             std::chrono::seconds(1));
MAY_LIE_AHEAD(inbox, expires_at);

namespace {

constexpr int64_t longestLife = 30 * 86400, invitationLife = 2 * 86400;  // seconds
// Both bounds count rows of any type, whether they have expired or not, and are applied after each
// delivery.
constexpr int mostOfRecipient = 100, mostOfSender = 500;

// The names are the types that SendEvents accepts, and the classes are what GetInbox filters by.
// Several names may share a class, so a class does not lead back to one type.
struct EventType {
    std::string_view name;
    std::string_view eventClass;  // that the game reads it into
};
constexpr EventType eventTypes[] = {
    {"Invite", "FriendshipRequestedEvent"},         {"FriendshipAccepted", "FriendshipAcceptedEvent"},
    {"MatchInvitation", "MatchInvitationEvent"},    {"LifeReceived", "GiftReceivedEvent"},
    {"GiftReceived", "GiftReceivedEvent"},          {"GiftRequest", "GiftRequestEvent"},
    {"BuddyGiftReceived", "BuddyGiftReceivedEvent"}};

// The oldest go first, of an inbox those of strangers before those of team mates.
void MakeRoom(Call& call, const std::string& recipient) {
    // In SQLite LIMIT -1 means no limit, so the OFFSET skips the rows that may stay and the rest
    // are deleted. With 60 events of team mates and 50 of others, the 60 and the newest 40 of the
    // others stay, and 10 go.
    call.db.Run(R"(DELETE FROM inbox WHERE uid IN (SELECT uid FROM inbox WHERE recipient = ?1
                       ORDER BY sender IN (SELECT mate.profile_id FROM team_members AS mate JOIN team_members AS own
                           USING (team_id) WHERE own.profile_id = ?1) DESC, uid DESC LIMIT -1 OFFSET ?2))",
                recipient, mostOfRecipient);
    // This bound is on what the sender has lying in the inboxes of others, so his newest event can
    // push out an unread one that he sent to somebody else.
    call.db.Run(
        "DELETE FROM inbox WHERE uid IN (SELECT uid FROM inbox WHERE sender = ? ORDER BY uid DESC LIMIT -1 OFFSET ?)",
        call.Sender(), mostOfSender);
}

// A newer one replaces the sender's last of its type. Made-up players have no inbox.
void Deliver(Call& call, const std::string& recipient, const std::string& type, const base::Json& event, int64_t life) {
    if (!Accounts::Find(call, recipient)) return;
    // REPLACE deletes the old row and the new one gets a higher uid, so a repeated event counts as
    // the newest for MakeRoom. A negative life becomes 0, which makes expires_at equal to
    // created_at, and GetInbox does not list it; one of 60 days is cut to 30.
    call.db.Run("INSERT OR REPLACE INTO inbox (recipient, sender, type, title, message, data, created_at, expires_at) "
                "VALUES (?, ?, ?, substr(?, 1, 200), substr(?, 1, 1000), substr(?, 1, 4000), ?, ?)",
                recipient, call.Sender(), type, event.value("title", ""), event.value("message", ""),
                event.value("data", ""), call.Seconds(), call.Seconds() + std::clamp<int64_t>(life, 0, longestLife));
    MakeRoom(call, recipient);
}

base::Json SendEvents(Call& call, const base::Json& parameters) {
    const auto type = parameters.at("event_type").get<std::string>();
    if (!std::ranges::count(eventTypes, type, &EventType::name)) throw base::BadData("this is no type of event");
    // MakeRoom leaves a sender 500 rows, so a longer post would push out its own first events.
    if (parameters.at("data").size() > size_t(mostOfSender)) throw base::BadData("these are too many recipients");
    for (const auto& [recipient, event] : parameters.at("data").items()) {
        Deliver(call, recipient, type, event, parameters.at("time_to_live").get<int64_t>());
    }
    return base::Json::object();
}

base::Json AddFriendRequest(Call& call, const base::Json& parameters) {
    // There is no title or message here, so Deliver stores both as empty texts. The data is itself
    // a JSON text, not an object, since the column holds text.
    const base::Json invitation{{"data", R"({"recruited":false})"}};
    Deliver(call, parameters.at("friend_id").get<std::string>(), "Invite", invitation, invitationLife);
    return base::Json::object();
}

// "INBOX" wants all, "INBOX.GiftRequestEvent" those that the game reads into that class.
bool IsWanted(std::string_view wanted, const std::string& type) {
    if (wanted == "INBOX") return true;
    const auto known = std::ranges::find(eventTypes, type, &EventType::name);
    // "INBOX.GiftReceivedEvent" matches both LifeReceived and GiftReceived, as both are read into
    // that class.
    return known != std::end(eventTypes) && wanted == fmt::format("INBOX.{}", known->eventClass);
}

base::Json GetInbox(Call& call, const base::Json& parameters) {
    const auto wanted = parameters.at("event_type").get<std::string>();
    base::Json events = base::Json::array();
    // Those that have expired stay until others need their room: the clock may be wrong.
    for (const Row& row : call.db.Rows("SELECT uid, sender, type, title, message, data, created_at FROM inbox "
                                       "WHERE recipient = ? AND expires_at > ? ORDER BY uid",
                                       call.Sender(), call.Seconds())) {
        // Events of another class are passed over before the deletion below, so they stay for a
        // later request.
        if (!IsWanted(wanted, row.Text(2))) continue;
        // value() throws if nobody is found, so the listing relies on the sender's account still
        // being there.
        const Person sender = Accounts::Find(call, row.Text(1)).value();
        events.push_back({{"uid", fmt::format("{}:INBOX.{}.{}", call.Sender(), row.Text(2), sender.profileId)},
                          {"type", row.Text(2)},
                          {"from_uid", sender.profileId},
                          {"from_name", sender.name},
                          {"from_avatar", sender.picture},
                          {"from_country", sender.country},
                          {"title", row.Text(3)},
                          {"message", row.Text(4)},
                          {"data", row.Text(5)},
                          {"created_at", row.Long(6)}});
        // Only what is handed out in this answer is deleted, and by the row's own number.
        if (parameters.value("delete", false)) call.db.Run("DELETE FROM inbox WHERE uid = ?", row.Long(0));
    }
    return events;
}

base::Json RemoveEvents(Call& call, const base::Json& parameters) {
    for (const std::string& uid : TextsOf(parameters, "message_uids")) {
        // The comparison with the recipient keeps players to their own inbox, whatever uid they
        // name. In SQL || binds tighter than =, so the whole text is put together before it is
        // compared. A uid that matches nothing deletes nothing.
        call.db.Run("DELETE FROM inbox WHERE recipient = ?1 AND ?1 || ':INBOX.' || type || '.' || sender = ?2",
                    call.Sender(), uid);
    }
    return base::Json::object();
}

}  // namespace

FORM_REQUEST("social.sendEvents", SendEvents);
FORM_REQUEST("social.addFriendRequest", AddFriendRequest);
FORM_REQUEST("social.getInbox", GetInbox);
FORM_REQUEST("social.removeEvents", RemoveEvents);

}  // namespace Zelk::server
