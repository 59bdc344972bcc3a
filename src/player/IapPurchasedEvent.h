#pragma once

namespace Zelk {

// The player has bought something for money, and has got it.
struct IapPurchasedEvent {
    double TotalUsdPrice = 0;
};

}  // namespace Zelk
