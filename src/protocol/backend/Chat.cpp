#include "protocol/backend/Chat.h"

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

}  // namespace Zelk
