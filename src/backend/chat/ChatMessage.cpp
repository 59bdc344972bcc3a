/*
 * Translates between the backend's chat data and the game's own types. Messages and presences are
 * read from what the server sends, and a request is turned into the content to post. Only a
 * presence can be refused; a message is taken as it comes, with empty texts for what its sender
 * lacks.
 */
#include "backend/chat/ChatMessage.h"

namespace Zelk {

DESCRIBE(ChatUser, FIELD(Id), FIELD(Name), FIELD(Pic));
DESCRIBE(ChatMessage, FIELD(Id), FIELD(ChannelId), FIELD(CreatedAt), FIELD(UpdatedAt), FIELD(Text), FIELD(Sender),
         FIELD(I18n), FIELD(Helps), FIELD(Reactions), FIELD(IapClaims), FIELD(Type), FIELD(AdditionalProperties),
         FIELD(Attachments));

ChatMessage ChatMessage::LoadFromResponse(const BCMessageData& data) {
    const auto ofSender = [&](const char* key) {
        const std::string* value = data.from.Find(key);
        return value ? *value : std::string();
    };
    const BCMessageContentRichData& rich = data.content.rich;
    // The server's date is in milliseconds, and the division drops the rest: 5999 becomes 5.
    // UpdatedAt stays 0 and I18n empty, as nothing here fills them.
    return {.Id = data.msgId,
            .ChannelId = data.chId,
            .CreatedAt = data.date / 1000,
            .Text = data.content.text,
            .Sender = {ofSender("id"), ofSender("name"), ofSender("pic")},
            .Helps = rich.helps,
            .Reactions = rich.reactions,
            .IapClaims = rich.iapClaims,
            .Type = rich.MessageType,
            .AdditionalProperties = rich.AdditionalProperties,
            .Attachments = rich.Attachments};
}

ChatMessageAttachmentType ChatMessage::GetAttachmentType() const {
    // Only the first attachment decides, and a type that is not among these three counts as None,
    // just as no attachment does.
    const std::string_view type = Attachments.empty() ? "" : Attachments.front().Type.View();
    if (type == "image") return ChatMessageAttachmentType::Image;
    if (type == "video") return ChatMessageAttachmentType::Video;
    return type == "gif" ? ChatMessageAttachmentType::Gif : ChatMessageAttachmentType::None;
}

BCPostedContent ChatMessageRequest::ToContent() const {
    BCPostedContent content{Text, {base::ToText(Type), Attachments}};
    // Without properties the field keeps its default instead of being assigned an empty set.
    if (!AdditionalProperties.empty()) content.rich.AdditionalProperties = AdditionalProperties;
    return content;
}

std::optional<ChatPresence> ChatPresence::FromBcPresenceData(const BCPresenceData& data) {
    const auto& user = data.User();
    if (!user || TextOfProperty(*user, "id").empty()) return std::nullopt;
    ChatPresence presence{{TextOfProperty(*user, "id"), TextOfProperty(*user, "name"), TextOfProperty(*user, "pic")},
                          data.online};
    // An absent "typing" leaves IsTyping unset, which differs from false: nothing was said about
    // it.
    if (const RawJson* typing = data.activity.Find("typing")) {
        if (typing->text != "true" && typing->text != "false") return std::nullopt;
        presence.IsTyping = typing->text == "true";
    }
    return presence;
}

}  // namespace Zelk
