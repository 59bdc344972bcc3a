/*
 * Keeps a team's chat in the database, one row with the whole message as JSON, and pushes changes
 * to members who listen and are online. Post, Update and Delete write first and tell afterwards;
 * Help and React change a copy that the caller has read and pass it to Update. That replaces the
 * whole text, so an old copy would undo what was stored in between. Rows with gone_at set are
 * hidden from History and Find until MakeRoom deletes them.
 */
#include "server/chat/Channel.h"

#include "server/Handlers.h"
#include "server/accounts/Accounts.h"
#include "server/entities/Entities.h"
#include "server/population/Cast.h"
#include "server/pushes/Pushes.h"

#include <algorithm>

namespace Zelk::server {

// AUTOINCREMENT gives no id twice, so a late request for a deleted message cannot hit a newer one,
// and the order of ids is the order of posting.
SERVER_TABLES("chat", R"(
    CREATE TABLE chat_messages (id INTEGER PRIMARY KEY AUTOINCREMENT,
        team_id TEXT NOT NULL REFERENCES teams ON DELETE CASCADE, message TEXT NOT NULL);
    CREATE INDEX chat_messages_by_team ON chat_messages (team_id, id);
)");

SERVER_TABLES("chat 2", "ALTER TABLE chat_messages ADD request_id TEXT NOT NULL DEFAULT ''");

// When a message had to make room for others. It is deleted a day later.
SERVER_TABLES("chat 3", "ALTER TABLE chat_messages ADD gone_at INTEGER");
// A time outside the bounds is cleared, which makes the message visible again until MakeRoom next
// sets it aside. Rows without a time stay as they are, since NOT BETWEEN does not match NULL.
IS_PUT_RIGHT(chat_messages, gone_at, "UPDATE chat_messages SET gone_at = NULL WHERE gone_at NOT BETWEEN ?1 AND ?2");

// Whom made-up mates have paid ahead of time, for a gift that was claimed or a request that was filled.
SERVER_TABLES("chat 4", R"(
    CREATE TABLE rewards_ahead (profile_id TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE,
        happened_at INTEGER NOT NULL, PRIMARY KEY (profile_id, happened_at));
)");
GOES_ALONG(rewards_ahead, profile_id);
IS_PUT_RIGHT(rewards_ahead, happened_at, "DELETE FROM rewards_ahead WHERE happened_at < ?2 - 24 * 3600 * 1000");

// People have written theirs now. Made-up mates have said nothing yet, and nobody has been removed by the time.
IS_PUT_RIGHT(chat_messages, date, R"(
    INSERT OR IGNORE INTO rewards_ahead (profile_id, happened_at) SELECT paid.value, message ->> '$.date'
        FROM chat_messages, json_tree(message, '$.content.rich') AS paid
        WHERE message ->> '$.date' > ?2 AND message ->> '$.from.id' NOT IN (SELECT profile_id FROM accounts)
            AND paid.path IN ('$.content.rich.iapClaims', '$.content.rich.helps')
            AND paid.value IN (SELECT profile_id FROM accounts);
    DELETE FROM chat_messages WHERE message ->> '$.date' NOT BETWEEN ?1 AND ?2
        AND (message ->> '$.from.id' NOT IN (SELECT profile_id FROM accounts)
             OR message ->> '$.content.rich.MessageType' = 'KickInactiveFromTeam');
    UPDATE chat_messages SET message = json_set(message, '$.date', ?2)
        WHERE message ->> '$.date' NOT BETWEEN ?1 AND ?2;
)");

namespace {

// Only name, picture and country: for those the population need not work out anybody's progress.
Person FaceOf(Call& call, const std::string& profileId) {
    // An id that neither the cast nor the accounts know still gives a Person with that id, so
    // callers have no missing one to handle.
    if (const auto madeUp = call.Kept<Cast>().Find(profileId))
        return {profileId, madeUp->name, madeUp->picture, madeUp->country};
    return Accounts::Find(call, profileId).value_or(Person{profileId});
}

BCMessageData MessageIn(const Row& row) { return JsonConvertExtensions::DeserializeObject<BCMessageData>(row.Text(0)); }

}  // namespace

std::string AuthorOf(const BCMessageData& message) {
    const std::string* id = message.from.Find("id");
    return id ? *id : std::string();
}

MessageType TypeOf(const BCMessageData& message) {
    return base::Parse<MessageType>(message.content.rich.MessageType).value_or(MessageType::Unknown);
}

std::string Channel::Id() const { return _call.Settings().brainCloudAppId + ":gr:" + _teamId; }

std::string Channel::NameOf(const std::string& memberId) const { return FaceOf(_call, memberId).name; }

std::vector<BCMessageData> Channel::History() const {
    std::vector<BCMessageData> messages;
    for (const Row& row : _call.db.Rows(
             "SELECT message FROM chat_messages WHERE team_id = ? AND gone_at IS NULL ORDER BY id", _teamId)) {
        messages.push_back(MessageIn(row));
    }
    return messages;
}

// The id comes as text, which SQLite converts for the INTEGER column: "17" finds row 17, and text
// that is no number finds nothing. Asking for the team as well keeps out messages of other teams.
std::optional<BCMessageData> Channel::Find(const std::string& messageId) const {
    const auto row = _call.db.First(
        "SELECT message FROM chat_messages WHERE id = ? AND team_id = ? AND gone_at IS NULL", messageId, _teamId);
    return row ? std::optional(MessageIn(*row)) : std::nullopt;
}

BCMessageData Channel::Post(const std::string& senderId, MessageType type, std::string text, ChatProperties properties,
                            std::vector<ChatMessageAttachement> attachments) {
    const Person sender = FaceOf(_call, senderId);
    if (!properties.contains(ChatMessageAdditionalProperties::UserCountry)) {
        properties[ChatMessageAdditionalProperties::UserCountry] = TextProperty(sender.country);
    }
    // The message contains its own id, so the row is made first with empty text and Store fills
    // it. That has to happen before MakeRoom, whose queries read the team's rows as JSON and can
    // fail on an empty one.
    const int64_t id =
        _call.db.Number("INSERT INTO chat_messages (team_id, message) VALUES (?, '') RETURNING id", _teamId);
    BCMessageData message{
        _time, std::to_string(id), Id(), {{"id", senderId}, {"name", sender.name}, {"pic", sender.picture}}};
    message.content.text = std::move(text);
    message.content.rich.MessageType = base::ToText(type);
    message.content.rich.AdditionalProperties = std::move(properties);
    message.content.rich.Attachments = std::move(attachments);
    Store(message);
    MakeRoom();
    Tell("INCOMING", message);
    return message;
}

void Channel::Update(const BCMessageData& message) {
    Store(message);
    Tell("UPDATE", message);
}

void Channel::Delete(const BCMessageData& message) {
    _call.db.Run("DELETE FROM chat_messages WHERE id = ?", message.msgId);
    Tell("DELETE", message);
}

// False if nothing was given: for another type of message, one's own request, a second help by the
// same player or a full request. With a limit of five, the fifth helper is taken and the sixth
// refused.
bool Channel::Help(BCMessageData request, const std::string& helperId) {
    auto& helps = request.content.rich.helps;
    if (TypeOf(request) != MessageType::AskForLives || AuthorOf(request) == helperId) return false;
    if (std::ranges::count(helps, helperId) > 0 || std::ssize(helps) >= MostHelpsOfRequest) return false;
    helps.push_back(helperId);
    Entities::Leave(_call, AuthorOf(request), BCGiftEntityData{HelpTypeLife, 1});
    Update(request);
    return true;
}

void Channel::React(BCMessageData message, const std::string& memberId, const std::string& reactionId, bool isWanted) {
    auto& reactions = message.content.rich.reactions;
    // For a new reaction this makes an empty list. If the next line returns because all is as
    // wanted already, only the copy has it, and nothing is stored or told.
    auto& givers = reactions[reactionId];
    if (isWanted == (std::ranges::count(givers, memberId) > 0)) return;
    if (isWanted) {
        givers.push_back(memberId);
    } else if (std::erase(givers, memberId); givers.empty()) {
        // No empty list is stored. The reference givers ends here together with its entry.
        reactions.erase(reactionId);
    }
    Update(message);
}

void Channel::WithdrawRequestsOf(const std::string& memberId) {
    for (const BCMessageData& message : History()) {
        if (TypeOf(message) == MessageType::AskForLives && AuthorOf(message) == memberId) Delete(message);
    }
    // History leaves out requests that were set aside, so they are deleted here. Listeners hear
    // only of the visible ones above, which go through Delete.
    _call.db.Run(R"(DELETE FROM chat_messages WHERE team_id = ? AND gone_at NOT NULL AND message ->> '$.from.id' = ?
                    AND message ->> '$.content.rich.MessageType' = 'AskForLives')",
                 _teamId, memberId);
}

// Works on the raw text and so reaches the id wherever it stands, as author, helper, claimer or
// giver of a reaction, also in rows that are set aside. Both ids are put in as JSON strings, so
// one that is only part of a longer id stays.
void Channel::Rename(const std::string& oldId, const std::string& newId) {
    _call.db.Run("UPDATE chat_messages SET message = replace(message, ?, ?) WHERE team_id = ?",
                 TextProperty(oldId).text, TextProperty(newId).text, _teamId);
}

BCPresenceData Channel::PresenceOf(const std::string& memberId, bool isOnline, bool isTyping) const {
    const Person member = FaceOf(_call, memberId);
    const ChatProperties user{
        {"id", TextProperty(memberId)}, {"name", TextProperty(member.name)}, {"pic", TextProperty(member.picture)}};
    return {
        .from = {}, .user = user, .online = isOnline, .activity = {{"typing", RawJson{isTyping ? "true" : "false"}}}};
}

void Channel::TellPresence(const std::string& memberId, bool isOnline, bool isTyping) {
    for (const std::string& listener : Listeners()) {
        if (listener != memberId)
            Pushes::Send(_call, listener, "presence", "INCOMING", PresenceOf(memberId, isOnline, isTyping));
    }
}

std::vector<std::string> Channel::Listeners() const {
    std::vector<std::string> listeners;
    for (const Row& row : _call.db.Rows("SELECT profile_id FROM team_members WHERE team_id = ? AND listens", _teamId)) {
        if (Pushes::IsOnline(_call, row.Text(0))) listeners.push_back(row.Text(0));
    }
    return listeners;
}

void Channel::MakeRoom() {
    constexpr int64_t day = 24 * 3600 * 1000;
    const int64_t now = _call.Milliseconds();
    _call.db.Run("DELETE FROM chat_messages WHERE team_id = ? AND gone_at < ?", _teamId, now - day);
    // OFFSET skips the newest keptMessages: if two were kept of ids 1 to 5, only 3, 2 and 1 are
    // looked at. Of those go the ones older than lifeOfWords, by made-up mates, or about joining
    // and leaving. An IAPShared message stays while another member with an account, who had joined
    // by then, has not claimed it; one by a made-up mate only up to that age. Times are compared
    // in whole seconds, so joining at 5900 ms still counts for a message of 5100 ms.
    _call.db.Run(R"(
        UPDATE chat_messages SET gone_at = ?4 WHERE id IN (
            SELECT id FROM (SELECT id, message, message ->> '$.from.id' AS author, message ->> '$.date' AS date,
                                message ->> '$.content.rich.MessageType' AS type,
                                message ->> '$.from.id' NOT IN (SELECT profile_id FROM accounts) AS is_made_up
                            FROM chat_messages WHERE team_id = ?1 AND gone_at IS NULL
                            ORDER BY id DESC LIMIT -1 OFFSET ?2)
            WHERE (date < ?3 OR is_made_up OR type IN ('JoinedTeam', 'LeftTeam'))
                AND NOT (type = 'IAPShared' AND (date >= ?3 OR NOT is_made_up) AND EXISTS (
                    SELECT 1 FROM team_members JOIN accounts USING (profile_id)
                    WHERE team_id = ?1 AND profile_id <> author AND joined_at / 1000 <= date / 1000
                        AND profile_id NOT IN (SELECT value FROM json_each(message, '$.content.rich.iapClaims')))))
        )",
                 _teamId, keptMessages, now - std::chrono::milliseconds(lifeOfWords).count(), now);
    // In a flood, whoever has written most makes room.
    const int64_t left =
        _call.db.Number("SELECT count(*) FROM chat_messages WHERE team_id = ? AND gone_at IS NULL", _teamId);
    if (left <= MostMessagesOfChat) return;
    // Each Post adds one message, so deleting one is enough to hold the limit. It is that author's
    // oldest and goes at once, without the day in between: if one has written 60 and another 41,
    // the first of the 60 goes.
    _call.db.Run(R"(DELETE FROM chat_messages WHERE id = (SELECT min(id) FROM chat_messages
                    WHERE team_id = ? AND gone_at IS NULL
                    GROUP BY message ->> '$.from.id' ORDER BY count(*) DESC LIMIT 1))",
                 _teamId);
}

void Channel::Store(const BCMessageData& message) {
    _call.db.Run("UPDATE chat_messages SET message = ? WHERE id = ?", JsonConvertExtensions::SerializeObject(message),
                 message.msgId);
}

void Channel::Tell(std::string_view operation, const BCMessageData& message) {
    for (const std::string& listener : Listeners()) Pushes::Send(_call, listener, "chat", operation, message);
}

}  // namespace Zelk::server
