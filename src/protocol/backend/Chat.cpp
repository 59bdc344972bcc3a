/*
 * Describes the chat and presence messages field by field, and converts between plain text and the
 * raw JSON values that ChatProperties holds. TextProperty makes such a value and TextOfProperty
 * reads one back, so a text passed through both comes out unchanged.
 */
#include "protocol/backend/Chat.h"

#include "protocol/json/JsonConvertExtensions.h"

namespace Zelk {

DESCRIBE(BCMessageContentRichData, FIELD(MessageType), FIELD(reactions), FIELD(helps), FIELD(iapClaims),
         FIELD(AdditionalProperties), FIELD(Attachments));
DESCRIBE(BCMessageContentData, FIELD(text), FIELD(rich));
DESCRIBE(BCMessageData, FIELD(date), FIELD(msgId), FIELD(chId), FIELD(from), FIELD(content));
DESCRIBE(BCChannelResponse, FIELD(messages));
DESCRIBE(BCPresenceData, FIELD(from), FIELD(user), FIELD(online), FIELD(activity));
DESCRIBE(BCPresenceResponse, FIELD(presence));
DESCRIBE(BCRTTChatResponse, FIELD(service), FIELD(operation), FIELD(data));
DESCRIBE(BCRTTPresenceResponse, FIELD(service), FIELD(operation), FIELD(data));
DESCRIBE(BCChatMessageInput, FIELD(message));
DESCRIBE(BCReactionInput, FIELD(message), FIELD(reactionId));
DESCRIBE(ChatMessageAttachement, FIELD(AssetUrl), FIELD(ThumbUrl), FIELD(Type), FIELD(AdditionalProperties),
         FIELD(OriginalHeight), FIELD(OriginalWidth));
DESCRIBE(BCChannelInput, FIELD(channelId), FIELD(maxReturn));
// Has no reactions, helps or iapClaims, unlike BCMessageContentRichData.
DESCRIBE(BCPostedRichData, FIELD(MessageType), FIELD(Attachments), FIELD(AdditionalProperties));
DESCRIBE(BCPostedContent, FIELD(text), FIELD(rich));
DESCRIBE(BCPostMessageInput, FIELD(channelId), FIELD(content), FIELD(requestId), FIELD(recordInHistory));
DESCRIBE(BCDeleteMessageInput, FIELD(channelId), FIELD(msgId), FIELD(version));
DESCRIBE(BCGroupPresenceInput, FIELD(groupId), FIELD(bidirectional));
DESCRIBE(BCActivityInput, FIELD(typing));

RawJson TextProperty(const std::string& text) { return {JsonConvertExtensions::SerializeObject(text)}; }

std::string TextOfProperty(const ChatProperties& properties, const std::string& key) {
    const RawJson* value = properties.Find(key);
    // A missing key and a JSON null both give empty text. The word null as a text is stored with
    // its quotes and so is not caught here.
    if (!value || value->text == "null") return {};
    // A leading quote marks a JSON string, which is unquoted and unescaped. Other values come back
    // as they are written: the number 42 gives the text 42.
    return value->text.starts_with('"') ? JsonConvertExtensions::DeserializeObject<std::string>(value->text)
                                        : value->text;
}

}  // namespace Zelk
