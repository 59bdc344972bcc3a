#pragma once

#include <string>

namespace Zelk {

// The player has bought something for money, and has got it. It is sent once for each order, also for one that arrives
// after a restart, and never for a failed or repeated one. What a listener changes in the player's record is saved
// together with the goods.
struct IapPurchasedEvent {
    double TotalUsdPrice = 0;
    std::string ProductUid = {};  // of IAPStoreMarketItemConfig
    std::string OrderId = {};
};

}  // namespace Zelk
