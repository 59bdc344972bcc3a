#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

struct BCMessageContentRichData {
    DESCRIBED;
    std::string MessageType;
    base::OrderedMap<std::string, std::vector<std::string>>
        reactions;  // by reaction, the profile ids of those who gave it
    std::vector<std::string> helps, iapClaims;
    base::OrderedMap<std::string, RawJson> AdditionalProperties;
    std::vector<RawJson> Attachments;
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
    RawJson message;
    std::string reactionId;
};

namespace Backend {

inline constexpr Endpoint<BCReactionInput> SendReaction{"AddReactionToMessage", EndpointInfo::Script,
                                                        EndpointInfo::Checked};
inline constexpr Endpoint<BCChatMessageInput> ClaimIap{"ClaimIapSharedGift", EndpointInfo::Script,
                                                       EndpointInfo::Checked};
inline constexpr Endpoint<BCChatMessageInput> FlagMessage{"ReportMessage", EndpointInfo::Script, EndpointInfo::Checked};

}  // namespace Backend

}  // namespace Zelk
