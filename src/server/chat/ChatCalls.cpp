// What members do in their team's chat. Of a message that a call carries, only the id is believed, and what they see.
#include "core/device/IServerPictures.h"
#include "protocol/backend/OrdinaryRefusals.h"
#include "server/Handlers.h"
#include "server/accounts/PlayersText.h"
#include "server/chat/Channel.h"
#include "server/chat/Mates.h"
#include "server/chat/SharedPurchases.h"
#include "server/entities/Entities.h"
#include "server/teams/Teams.h"

#include <fmt/format.h>

#include <algorithm>

namespace Zelk::server {

// Keyed by reporter and message, so one player can report a message once, while several players
// can each report it. The message id refers to no other table, so a report outlives the message it
// is about.
SERVER_TABLES("chat reports", R"(
    CREATE TABLE chat_reports (reporter TEXT NOT NULL REFERENCES accounts ON DELETE CASCADE, message_id TEXT NOT NULL,
        message TEXT NOT NULL, PRIMARY KEY (reporter, message_id));
)");
GOES_ALONG(chat_reports, reporter);

// The part of a client's copy of a message that is read here. The id finds the stored message, and
// the reactions tell what the sender saw when they tapped.
struct NamedChatMessage {
    DESCRIBED;
    std::string Id;
    base::OrderedMap<std::string, std::vector<std::string>> Reactions;
};
DESCRIBE(NamedChatMessage, FIELD(Id), FIELD(Reactions));

namespace {

// A text or property over its limit goes to PlayersText with that limit, a request id is cut, and
// a reaction that is too long is refused.
constexpr size_t longestMessage = 500, longestProperty = 64, longestRequestId = 64, longestReaction = 32,
                 mostKindsOfReaction = 12;
// A picture's side beyond largestSide is dropped rather than refused. Beyond reportsKept, the
// oldest reports go.
constexpr int largestSide = 16384, reportsKept = 1000;

bool IsAmong(const std::string& profileId, const std::vector<std::string>& profileIds) {
    return std::ranges::count(profileIds, profileId) > 0;
}

// For calls whose content is not acceptable, whatever the state of the team.
[[noreturn]] void RefuseInChat(const char* why) { throw BackendError(403, BrainCloudError::NoReason, why); }
// For calls that may have been right when the player tapped: since then they have left the team,
// the message has gone, or others have used up the kinds of reaction. The reason code is what
// tells the two refusals apart, as both are 403.
[[noreturn]] void RefuseOvertaken(const char* why) { throw BackendError(403, Overtaken, why); }

// With all that the made-up members have done up to now.
Channel ChannelOfSender(Call& call) {
    // The team comes from the sender's membership and not from the call, so nobody reaches another
    // team's chat by naming it.
    const std::string teamId = Teams::IdOf(call, call.Sender());
    if (teamId.empty()) RefuseOvertaken("the chat is for members");
    // Has to run before a message is looked up or written, so that deeds which fell due earlier
    // are in the chat first. It may remove absent players, but passes over whoever makes the call,
    // so teamId still holds afterwards.
    Mates(call, teamId).CatchUp();
    return Channel(call, teamId);
}

// For calls that name a channel. The name is just compared with the sender's own channel, so a
// call sent before a change of team is refused instead of landing in the new team's chat.
Channel ChannelOfSender(Call& call, const std::string& channelId) {
    Channel channel = ChannelOfSender(call);
    if (channel.Id() != channelId) RefuseOvertaken("the chat is for members");
    return channel;
}

BCMessageData MessageNamedBy(const Channel& channel, const RawJson& copy) {
    // Author, type, date and claims are taken from the stored message; whatever else the copy says
    // has no effect.
    const auto message = channel.Find(JsonConvertExtensions::DeserializeObject<NamedChatMessage>(copy.text).Id);
    if (!message) RefuseOvertaken("there is no such message");
    return *message;
}

// The flag sits in the membership row, so for somebody without a team this changes nothing.
// TellTeamOfListener reads it later.
void SetListening(Call& call, bool listens) {
    call.db.Run("UPDATE team_members SET listens = ? WHERE profile_id = ?", listens, call.Sender());
}

// --- Coming and going

BCChannelResponse ChannelConnect(Call& call, const BCChannelInput& input) {
    SetListening(call, false);  // what has happened meanwhile comes with the history, and not once more as pushes
    Channel channel = ChannelOfSender(call, input.channelId);
    SetListening(call, true);
    channel.TellPresence(call.Sender(), true);
    // Talk that a visit sets off is due after 15 seconds at the earliest, so it is not part of the
    // history read next.
    Mates(call, channel.TeamId()).OnVisit();
    std::vector<BCMessageData> history = channel.History();
    // Drops the oldest so that at most maxReturn remain. Of 30 messages with maxReturn 20, the
    // first 10 go; with 100 the clamp gives 30 and nothing goes; a negative number counts as 0 and
    // leaves none.
    history.erase(history.begin(), history.end() - std::clamp<ptrdiff_t>(input.maxReturn, 0, std::ssize(history)));
    return {std::move(history)};
}

// Does without ChannelOfSender, which would refuse somebody who has just lost their team. A
// farewell to a channel that is no longer theirs is ignored, so it cannot end their listening in a
// new team.
void ChannelDisconnect(Call& call, const BCChannelInput& input) {
    Channel channel(call, Teams::IdOf(call, call.Sender()));
    if (channel.Id() != input.channelId) return;
    SetListening(call, false);
    channel.TellPresence(call.Sender(), false);
}

BCPresenceResponse RegisterListenersForGroup(Call& call, const BCGroupPresenceInput& input) {
    const Channel channel = ChannelOfSender(call);
    if (channel.TeamId() != input.groupId) RefuseOvertaken("the chat is for members");
    BCPresenceResponse reply;
    // Real members who listen and made-up ones who are online come from different places, but look
    // alike in the reply. The sender is left out.
    for (const auto& present : {channel.Listeners(), Mates(call, channel.TeamId()).Online()}) {
        for (const std::string& member : present) {
            if (member != call.Sender()) reply.presence.push_back(channel.PresenceOf(member, true));
        }
    }
    return reply;
}

// It may cross a kick on its way, so one without a team is no failure.
void UpdateActivity(Call& call, const BCActivityInput& input) {
    Channel(call, Teams::IdOf(call, call.Sender())).TellPresence(call.Sender(), true, input.typing);
}

// One body for both hooks. A member who has not opened the chat has no listening flag, so their
// coming and going is not told.
template <bool isOnline>
void TellTeamOfListener(Call& call, const std::string& profileId) {
    const auto member = call.db.First("SELECT team_id FROM team_members WHERE profile_id = ? AND listens", profileId);
    if (member) Channel(call, member->Text(0)).TellPresence(profileId, isOnline);
}

// Made-up members act when somebody calls CatchUp. Hooked to polling, this lets their plans fall
// due while a player has the game open but sends nothing to the chat.
void LetMatesAct(Call& call, const std::string& profileId) {
    const std::string teamId = Teams::IdOf(call, profileId);
    if (!teamId.empty()) Mates(call, teamId).CatchUp();
}

// --- Writing

// Nothing else is passed on: an address of somebody's own choice would tell them who reads the chat, or name a file.
void DemandOwnUpload(Call& call, const std::string& address) {
    // What follows the folder must be exactly the id of an upload: for "uploads/abc" the id is
    // "abc", and any further path or query would find no row. An upload whose data is still
    // missing does not count either.
    const std::string folder = std::string(IServerPictures::Host) + "uploads/";
    const bool isOwn =
        address.starts_with(folder) &&
        call.db.Number("SELECT count(*) FROM uploads WHERE id = ? AND profile_id = ? AND data IS NOT NULL",
                       address.substr(folder.size()), call.Sender()) > 0;
    if (!isOwn) RefuseInChat("an attachment must be an upload of the sender's");
}

ChatMessageAttachement CheckedAttachment(Call& call, const BCPostedRichData& rich) {
    if (!rich.Attachments || rich.Attachments->size() != 1) RefuseInChat("a message has one attachment");
    ChatMessageAttachement attachment = rich.Attachments->front();
    const std::string_view kind = attachment.Type.View();
    if (kind != "image" && kind != "gif" && kind != "video") RefuseInChat("this is no kind of attachment");
    // Without an asset address the empty text fails the check, so the asset is required, whereas
    // the thumbnail may be absent.
    DemandOwnUpload(call, attachment.AssetUrl.Or(""));
    if (!attachment.ThumbUrl.IsEmpty()) DemandOwnUpload(call, *attachment.ThumbUrl);
    for (auto* side : {&attachment.OriginalWidth, &attachment.OriginalHeight}) {
        // A size out of range is forgotten and the message still goes out, without that side.
        if (*side && (**side < 1 || **side > largestSide)) side->reset();
    }
    // Takes all extra properties away from the attachment, so that none but those put back below
    // are passed on.
    const ChatProperties sent =
        std::exchange(attachment.AdditionalProperties, ChatProperties()).value_or(ChatProperties());
    if (const RawJson* turn = sent.Find(ChatMessageAdditionalProperties::VideoOrientation)) {
        // Read as a number and written anew, so no other text gets through. 450 becomes 90; the
        // remainder keeps its sign, so -90 stays -90.
        const int degrees = JsonConvertExtensions::DeserializeObject<int>(turn->text) % 360;
        (*attachment.AdditionalProperties)[ChatMessageAdditionalProperties::VideoOrientation] = {
            std::to_string(degrees)};
    }
    return attachment;
}

// Copies three known keys and drops the rest, as well as empty values. A new property of the
// game's has to be listed here before other members can see it.
ChatProperties CheckedProperties(const BCPostedRichData& rich) {
    namespace Key = ChatMessageAdditionalProperties;
    ChatProperties properties;
    if (!rich.AdditionalProperties) return properties;
    for (const char* key : {Key::UserCountry, Key::ProductID, Key::TeamEventUid}) {
        const std::string value = TextOfProperty(*rich.AdditionalProperties, key);
        if (!value.empty()) properties[key] = TextProperty(PlayersText(value, longestProperty));
    }
    return properties;
}

void PostChatMessage(Call& call, const BCPostMessageInput& input) {
    Channel channel = ChannelOfSender(call, input.channelId);
    // Cut before both the search and the storing, so that a long id still matches itself when the
    // call is repeated.
    const std::string requestId = input.requestId.substr(0, longestRequestId);
    const bool isRepeat =
        !requestId.empty() &&
        call.db.First("SELECT 1 FROM chat_messages WHERE team_id = ? AND request_id = ?", channel.TeamId(), requestId);
    // A repeat ends as a success without a second message, so a client may send again when the
    // answer was lost. An empty id does not count as a repeat, since many messages may have none.
    if (isRepeat) return;
    // A name that is no message type becomes Unknown, which ends in the refusal under default.
    const MessageType type = base::Parse<MessageType>(input.content.rich.MessageType).value_or(MessageType::Unknown);
    const ChatProperties properties = CheckedProperties(input.content.rich);
    std::string text = PlayersText(input.content.text, longestMessage);
    std::vector<ChatMessageAttachement> attachments;
    switch (type) {
    case MessageType::Regular:
    case MessageType::IceBreakerAnswer:
        if (base::Trimmed(text).empty()) RefuseInChat("this says nothing");
        break;
    // These two may come without words, since the type itself says what is wanted.
    case MessageType::AskForLives:
    case MessageType::NudgeTeamEvent:
        break;
    case MessageType::Attachment:
        attachments = {CheckedAttachment(call, input.content.rich)};
        break;
    case MessageType::IAPShared:
        // Comes before Post, so that no gift appears in the chat unless the purchase could be
        // shared.
        if (!SharePurchase(call, TextOfProperty(properties, ChatMessageAdditionalProperties::ProductID))) {
            RefuseInChat("there is no such purchase left to share");
        }
        // Whatever text the client sent is replaced by the sender's name.
        text = channel.NameOf(call.Sender());
        break;
    default:
        RefuseInChat("only the server writes such messages");
    }
    const BCMessageData message = channel.Post(call.Sender(), type, text, properties, attachments);
    // Post knows nothing of request ids, so the id is added to the row it has just made. Without
    // it the search above would not recognise a repeat.
    call.db.Run("UPDATE chat_messages SET request_id = ? WHERE id = ?", requestId, message.msgId);
    // Just makes plans: reactions, help and answers of the mates follow when a later CatchUp finds
    // them due.
    Mates(call, channel.TeamId()).OnMessage(message);
}

void DeleteChatMessage(Call& call, const BCDeleteMessageInput& input) {
    Channel channel = ChannelOfSender(call, input.channelId);
    const auto message = channel.Find(input.msgId);
    // Already gone is what the caller wanted, so a repeated call succeeds.
    if (!message) return;
    if (AuthorOf(*message) != call.Sender()) RefuseInChat("only its author deletes a message");
    channel.Delete(*message);
}

// --- Answering

void AddReactionToMessage(Call& call, const BCReactionInput& input) {
    Channel channel = ChannelOfSender(call);
    const BCMessageData message = MessageNamedBy(channel, input.message);
    const auto& reactions = message.content.rich.reactions;
    // The character is taken as unsigned because isalnum must not be given a negative value, which
    // bytes of non-ASCII letters could be.
    const bool isPlain = std::ranges::all_of(input.reactionId, [](unsigned char c) { return isalnum(c) || c == '_'; });
    if (!isPlain || input.reactionId.empty() || input.reactionId.size() > longestReaction)
        RefuseInChat("this is no reaction");
    // Limits the kinds, not the givers. With twelve kinds there, a thirteenth is refused, but
    // anybody can still join one of the twelve.
    if (reactions.size() >= mostKindsOfReaction && !reactions.contains(input.reactionId))
        RefuseOvertaken("too many reactions");
    // What the sender wants follows from what they see. So they can ask again when the answer was lost.
    const auto seen = JsonConvertExtensions::DeserializeObject<NamedChatMessage>(input.message.text).Reactions;
    const auto* givers = seen.Find(input.reactionId);
    // If the copy shows the sender among the givers, the tap withdraws the reaction, otherwise it
    // adds it. With "smile" given by A in the copy, a tap by A takes it back and one by B joins
    // in.
    channel.React(message, call.Sender(), input.reactionId, !givers || !IsAmong(call.Sender(), *givers));
}

void SendHelp(Call& call, const BCSendHelpData& input) {
    // Asked before ChannelOfSender, which would refuse as well, but without the reason NotInTeam.
    if (Teams::IdOf(call, call.Sender()).empty())
        throw BackendError(403, BCSendHelpError::NotInTeam, "the helper has no team");
    Channel channel = ChannelOfSender(call);
    const auto request = channel.Find(input.MessageId);
    // Must precede the check for a full request, or whoever gave the last help would hear on a
    // repeat that others were faster. Returning here also keeps the helper from a second reward.
    if (request && IsAmong(call.Sender(), request->content.rich.helps)) return;  // the call has arrived twice
    if (!request && Teams::IdOf(call, input.UserId) != channel.TeamId()) {
        throw BackendError(404, BCSendHelpError::MemberDoesntExists, "whoever has asked has left");
    }
    // A request that has gone was filled long ago.
    if (!request || std::ssize(request->content.rich.helps) >= MostHelpsOfRequest)
        throw BackendError(400, BCSendHelpError::TooLate, "others were faster");
    // The type is checked first, so that a help of another type changes nothing in the request.
    if (input.HelpType != HelpTypeLife || !channel.Help(*request, call.Sender()))
        throw BackendError(400, BCSendHelpError::BadRequest, "this help cannot be given");
    // The helper's reward, left only after the help has been entered. It is for the sender of this
    // call, not for the one who asked.
    Entities::Leave(call, call.Sender(), BCGiftEntityData{HelpTypeHelped, 1});
    Mates(call, channel.TeamId()).OnHelped(AuthorOf(*request), call.Sender());
}

void ClaimIapSharedGift(Call& call, const BCChatMessageInput& input) {
    Channel channel = ChannelOfSender(call);
    BCMessageData gift = MessageNamedBy(channel, input.message);
    // Refers into the local copy, so a claim counts only once Update has stored that copy.
    auto& claims = gift.content.rich.iapClaims;
    // In whole seconds, as the game compares them.
    const int64_t joined =
        call.db.Number("SELECT joined_at / 1000 FROM team_members WHERE profile_id = ?", call.Sender());
    // Both times are cut to seconds: a gift of 10,200 ms and a joining at 10,900 ms both give 10,
    // so the gift can be claimed. One from second 9 is older than the membership and cannot.
    if (TypeOf(gift) != MessageType::IAPShared || AuthorOf(gift) == call.Sender() || gift.date / 1000 < joined) {
        RefuseInChat("this is no gift for the sender");
    }
    // Stands before the entry and the gift, so that a repeated claim succeeds without giving the
    // product again.
    if (IsAmong(call.Sender(), claims)) return;  // the call has arrived twice
    claims.push_back(call.Sender());
    channel.Update(gift);
    const std::string product =
        TextOfProperty(gift.content.rich.AdditionalProperties, ChatMessageAdditionalProperties::ProductID);
    // The product's id is appended to the type, so the entity itself says what was claimed.
    Entities::Leave(call, call.Sender(), BCGiftEntityData{std::string(HelpTypeClaimed) + product, 1});
}

// With a copy, since its author may delete it.
void ReportMessage(Call& call, const BCChatMessageInput& input) {
    const BCMessageData message = MessageNamedBy(ChannelOfSender(call), input.message);
    // A second report of the same message by the same player is ignored, and the first copy stays.
    call.db.Run("INSERT OR IGNORE INTO chat_reports (reporter, message_id, message) VALUES (?, ?, ?)", call.Sender(),
                message.msgId, JsonConvertExtensions::SerializeObject(message));
    // Keeps the newest thousand: sorted from the newest, the first thousand are skipped and the
    // rest deleted. SQLite takes OFFSET only after a LIMIT, and -1 stands for no limit.
    call.db.Run("DELETE FROM chat_reports WHERE rowid IN (SELECT rowid FROM chat_reports ORDER BY rowid DESC "
                "LIMIT -1 OFFSET ?)",
                reportsKept);
}

// One line for a report, the oldest first: the reporter's id, two blanks and the message as JSON.
std::string ListReports(Call& call, const Words&) {
    std::string list;
    for (const Row& row : call.db.Rows("SELECT reporter, message FROM chat_reports ORDER BY rowid")) {
        list += fmt::format("{}  {}\n", row.Text(0), row.Text(1));
    }
    return list;
}

}  // namespace

SERVER_CALL(Backend::ChannelConnect, ChannelConnect);
SERVER_CALL(Backend::ChannelDisconnect, ChannelDisconnect);
SERVER_CALL(Backend::RegisterListenersForGroup, RegisterListenersForGroup);
SERVER_CALL(Backend::UpdateActivity, UpdateActivity);
SERVER_CALL(Backend::PostChatMessage, PostChatMessage);
SERVER_CALL(Backend::DeleteChatMessage, DeleteChatMessage);
SERVER_CALL(Backend::SendReaction, AddReactionToMessage);
SERVER_CALL(Backend::SendHelp, SendHelp);
SERVER_CALL(Backend::ClaimIap, ClaimIapSharedGift);
SERVER_CALL(Backend::FlagMessage, ReportMessage);
// The hooks cover what no chat call brings: time passing for the mates, and listeners whose
// connection comes or goes.
SERVER_HOOK(Polling, LetMatesAct);
SERVER_HOOK(CameOnline, TellTeamOfListener<true>);
SERVER_HOOK(WentOffline, TellTeamOfListener<false>);
OPERATOR_COMMAND("reports", "", "lists the chat messages that players have reported", ListReports);

}  // namespace Zelk::server
