/*
 * Describes the push message and its list, so that both can be serialized.
 */
#include "protocol/notifications/DuePushMessages.h"

namespace Zelk {

DESCRIBE(DuePushMessage, FIELD(id), FIELD(title), FIELD(body), FIELD(hasTextIds), FIELD(action), FIELD(actionParams));
DESCRIBE(DuePushMessages, FIELD(messages));

}  // namespace Zelk
