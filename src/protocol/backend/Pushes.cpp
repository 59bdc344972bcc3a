/*
 * Ties the members of the polling messages to keys of the same spelling.
 */
#include "protocol/backend/Pushes.h"

namespace Zelk {

DESCRIBE(BCPush, FIELD(id), FIELD(service), FIELD(operation), FIELD(data));
DESCRIBE(BCPollInput, FIELD(received));

}  // namespace Zelk
