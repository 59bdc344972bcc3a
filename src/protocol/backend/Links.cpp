/*
 * Ties the members of the link messages to their keys; BCDeepLinkData keeps its member names.
 */
#include "protocol/backend/Links.h"

namespace Zelk {

DESCRIBE(BCConsumeLinkData, FIELD(Uid).Named("uid"));
DESCRIBE(BCRegisterLinkData, FIELD(Url).Named("url"), FIELD(DeepLink).Named("deeplink"));
DESCRIBE(BCDeepLinkData, FIELD(LinkStatus), FIELD(Deeplink));

}  // namespace Zelk
