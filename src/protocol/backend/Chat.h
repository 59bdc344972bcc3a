#pragma once

#include "base/Text.h"
#include "protocol/backend/Endpoint.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

// It travels as its name. Those from CreatedTeam to AdminToggled, TeamInfoEdited and the last three are the server's.
// clang-format off
ENUM(MessageType, Unknown, Regular, AskForLives, Attachment, IceBreakerAnswer, CreatedTeam, JoinedTeam, LeftTeam,
     KickFromTeam, AdminToggled, IAPShared, TeamInfoEdited, NudgeTeamEvent, KickInactiveFromTeam, AdminTransfer,
     NudgeTeamVsTeamEvent);
// clang-format on

inline constexpr int MostMessagesOfChat = 500;
inline constexpr int MostHelpsOfRequest = 5;
// Seconds between two requests for lives, and between two calls to a team event, where the tables name none.
inline constexpr int UsualAskForLivesCooldown = 6 * 3600, UsualNudgeCooldown = 7 * 86400;
// The types of gifts. The last two are the receipts of a help and of a claim, which wait until their coins are saved.
inline constexpr const char* HelpTypeLife = "HelpTypeLife";
inline constexpr const char* HelpTypeHelped = "HelpTypeHelped";
inline constexpr std::string_view HelpTypeClaimed = "HelpTypeClaimed:";  // followed by the product's uid

using ChatProperties = base::OrderedMap<std::string, RawJson>;

// The keys of a message's or an attachment's properties.
namespace ChatMessageAdditionalProperties {

inline constexpr const char* UserCountry = "country";
inline constexpr const char* VideoOrientation = "orientation";  // in degrees
inline constexpr const char* ImageOrientation = "orientation";
inline constexpr const char* ProductID = "product_id";
inline constexpr const char* AdminName = "admin_name";
inline constexpr const char* IsAdmin = "is_admin";
inline constexpr const char* TeamNewName = "new_name";
inline constexpr const char* TeamNewDescription = "new_desc";
inline constexpr const char* TeamEventUid = "team_event_uid";
inline constexpr const char* TeamVsTeamRecipientUid = "receiver_uid";

}  // namespace ChatMessageAdditionalProperties

RawJson TextProperty(const std::string& text);
// A number or a truth value reads as it is written; what is absent or null, as an empty text.
std::string TextOfProperty(const ChatProperties& properties, const std::string& key);

struct ChatMessageAttachement {
    DESCRIBED;
    base::Text AssetUrl, ThumbUrl;
    base::Text Type;  // "image", "video" or "gif"
    std::optional<ChatProperties> AdditionalProperties = {};
    std::optional<int> OriginalHeight = {}, OriginalWidth = {};
};

struct BCMessageContentRichData {
    DESCRIBED;
    std::string MessageType;
    base::OrderedMap<std::string, std::vector<std::string>>
        reactions;  // by reaction, the profile ids of those who gave it
    std::vector<std::string> helps, iapClaims;
    ChatProperties AdditionalProperties;
    std::vector<ChatMessageAttachement> Attachments;
};

struct BCMessageContentData {
    DESCRIBED;
    std::string text;
    BCMessageContentRichData rich;
};

struct BCMessageData {
    DESCRIBED;
    int64_t date = 0;  // Unix milliseconds
    std::string msgId, chId;
    base::OrderedMap<std::string, std::string> from;  // "id", "name" and "pic"
    BCMessageContentData content;
};

struct BCChannelResponse {
    DESCRIBED;
    std::vector<BCMessageData> messages;
};

struct BCPresenceData {
    DESCRIBED;
    std::optional<base::OrderedMap<std::string, RawJson>> from, user;
    std::optional<bool> online;
    base::OrderedMap<std::string, RawJson> activity;

    const auto& User() const { return from ? from : user; }
};

struct BCPresenceResponse {
    DESCRIBED;
    std::vector<BCPresenceData> presence;
};

struct BCRTTChatResponse {
    DESCRIBED;
    std::string service;
    std::string operation;  // "INCOMING", "UPDATE" or "DELETE"
    BCMessageData data;
};

struct BCRTTPresenceResponse {
    DESCRIBED;
    std::string service, operation;
    BCPresenceData data;
};

struct BCChatMessageInput {
    DESCRIBED;
    RawJson message;  // of which the server trusts only the id
};

struct BCReactionInput {
    DESCRIBED;
    RawJson message;  // as the sender sees it: with that reaction of theirs, it is taken back
    std::string reactionId;
};

struct BCChannelInput {
    DESCRIBED;
    std::string channelId;
    int maxReturn = MostMessagesOfChat;
};

// What a player may say of a message of their own. Helps, claims and reactions are the server's to add.
struct BCPostedRichData {
    DESCRIBED;
    std::string MessageType;
    std::optional<std::vector<ChatMessageAttachement>> Attachments = {};
    std::optional<ChatProperties> AdditionalProperties = {};
};

struct BCPostedContent {
    DESCRIBED;
    std::string text;
    BCPostedRichData rich;
};

struct BCPostMessageInput {
    DESCRIBED;
    std::string channelId;
    BCPostedContent content;
    std::string requestId;  // the sender's own, by which a request that arrives twice is known
    bool recordInHistory = true;
};

struct BCDeleteMessageInput {
    DESCRIBED;
    std::string channelId, msgId;
    int version = -1;  // whichever it has
};

struct BCGroupPresenceInput {
    DESCRIBED;
    std::string groupId;
    bool bidirectional = true;
};

struct BCActivityInput {
    DESCRIBED;
    bool typing = false;
};

namespace Backend {

inline constexpr Endpoint<BCChannelInput, BCChannelResponse> ChannelConnect{"ChannelConnect", EndpointInfo::Operation,
                                                                            EndpointInfo::Checked};
inline constexpr Endpoint<BCChannelInput> ChannelDisconnect{"ChannelDisconnect", EndpointInfo::Operation,
                                                            EndpointInfo::Checked};
inline constexpr Endpoint<BCPostMessageInput> PostChatMessage{"PostChatMessage", EndpointInfo::Operation,
                                                              EndpointInfo::Checked};
inline constexpr Endpoint<BCDeleteMessageInput> DeleteChatMessage{"DeleteChatMessage", EndpointInfo::Operation,
                                                                  EndpointInfo::Checked};
inline constexpr Endpoint<BCGroupPresenceInput, BCPresenceResponse> RegisterListenersForGroup{
    "RegisterListenersForGroup", EndpointInfo::Operation, EndpointInfo::Checked};
inline constexpr Endpoint<BCActivityInput> UpdateActivity{"UpdateActivity", EndpointInfo::Operation,
                                                          EndpointInfo::Checked};
inline constexpr Endpoint<BCReactionInput> SendReaction{"AddReactionToMessage", EndpointInfo::Script,
                                                        EndpointInfo::Checked};
inline constexpr Endpoint<BCChatMessageInput> ClaimIap{"ClaimIapSharedGift", EndpointInfo::Script,
                                                       EndpointInfo::Checked};
inline constexpr Endpoint<BCChatMessageInput> FlagMessage{"ReportMessage", EndpointInfo::Script, EndpointInfo::Checked};

}  // namespace Backend

}  // namespace Zelk
