/*
 * Describes the request records for VIP coins and debug currencies; the spelling and case used
 * here become their JSON keys.
 */
#include "protocol/backend/Vip.h"

namespace Zelk {

DESCRIBE(BCClaimVIpWondersData, FIELD(wonderUids));
DESCRIBE(BCClaimVIpLocationData, FIELD(locationUid));
DESCRIBE(BCExchangeItemData, FIELD(itemUid));
DESCRIBE(BCClaimVipProductData, FIELD(message), FIELD(orderId));
DESCRIBE(BCDebugCurrencyInfo, FIELD(Uid), FIELD(Amount), FIELD(Reset));
DESCRIBE(BCDebugSetCurrencyData, FIELD(currencies));

}  // namespace Zelk
