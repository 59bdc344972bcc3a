#pragma once

#include "protocol/backend/Endpoint.h"
#include "protocol/json/RawJson.h"

namespace Zelk {

// The reasons for which the scripts below fail.
ENUM(ClaimVipLocationResponseCode, NoError, LocationAlreadyClaimed, NoSuchItem, NotEnoughCoins);

struct BCClaimVIpWondersData {
    DESCRIBED;
    std::vector<std::string> wonderUids;
};

struct BCClaimVIpLocationData {
    DESCRIBED;
    std::string locationUid;
};

struct BCExchangeItemData {
    DESCRIBED;
    std::string itemUid;
};

struct BCClaimVipProductData {
    DESCRIBED;
    base::OrderedMap<std::string, RawJson> message;  // which product, and where to send it
    // Made once for each checkout. Sent again after a lost reply, the order succeeds again and costs nothing more.
    std::string orderId;
};

struct BCDebugCurrencyInfo {
    DESCRIBED;
    std::string Uid;
    int64_t Amount = 0;
    bool Reset = false;  // instead of adding to what there is
};

struct BCDebugSetCurrencyData {
    DESCRIBED;
    std::vector<BCDebugCurrencyInfo> currencies;
};

namespace Backend {

inline constexpr Endpoint<BCClaimVIpWondersData> ClaimVipForWonders{"/vip_coins/ClaimCoinsForWonder",
                                                                    EndpointInfo::Script, EndpointInfo::Checked};
inline constexpr Endpoint<BCClaimVIpLocationData> ClaimVipForLocation{"/vip_coins/ClaimCoinsForLocation",
                                                                      EndpointInfo::Script, EndpointInfo::Checked};
inline constexpr Endpoint<BCExchangeItemData> ExchangeItemForVipCoins{"/vip_coins/ExchangeItem", EndpointInfo::Script,
                                                                      EndpointInfo::Checked};
inline constexpr Endpoint<BCClaimVipProductData> ClaimVipProduct{"ClaimVIPProduct", EndpointInfo::Script,
                                                                 EndpointInfo::Checked};
inline constexpr Endpoint<BCDebugSetCurrencyData> DebugSetCurrency{"/debug/SetCurrency", EndpointInfo::Script,
                                                                   EndpointInfo::Unchecked};

}  // namespace Backend

}  // namespace Zelk
