#pragma once

#include "base/OrderedMap.h"
#include "protocol/backend/Chat.h"

namespace Zelk {

ENUM(ChatMessageAttachmentType, None, Image, Video, Gif);

struct ChatUser {
    DESCRIBED;
    std::string Id;  // the profile id
    std::string Name, Pic;
};

// All of its texts are other people's: show them literally.
struct ChatMessage {
    DESCRIBED;
    std::string Id, ChannelId;             // both empty for one that exists only on this device
    int64_t CreatedAt = 0, UpdatedAt = 0;  // Unix seconds; the server tells only the first
    std::string Text;
    ChatUser Sender;
    base::OrderedMap<std::string, std::string> I18n;  // translations, of which the server has none
    std::vector<std::string> Helps;                   // profile ids, as in the next two
    base::OrderedMap<std::string, std::vector<std::string>> Reactions;
    std::vector<std::string> IapClaims;
    std::string Type;
    ChatProperties AdditionalProperties;
    std::vector<ChatMessageAttachement> Attachments;

    static ChatMessage LoadFromResponse(const BCMessageData& data);
    MessageType GetMessageType() const { return base::Parse<MessageType>(Type).value_or(MessageType::Unknown); }
    ChatMessageAttachmentType GetAttachmentType() const;  // of the first
    // By a key of ChatMessageAdditionalProperties; empty if it is absent.
    std::string Property(const std::string& key) const { return TextOfProperty(AdditionalProperties, key); }
};

struct ChatMessageRequest {
    MessageType Type = MessageType::Regular;
    std::string Text = {};
    std::optional<std::vector<ChatMessageAttachement>> Attachments = {};
    ChatProperties AdditionalProperties = {};

    BCPostedContent ToContent() const;
};

struct ChatPresence {
    ChatUser User;
    std::optional<bool> IsOnline = {}, IsTyping = {};

    // Nothing for one without a user's id, or whose "typing" is no truth value.
    static std::optional<ChatPresence> FromBcPresenceData(const BCPresenceData& data);
};

}  // namespace Zelk
