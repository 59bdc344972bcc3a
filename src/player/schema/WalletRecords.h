#pragma once

#include "base/Describe.h"

namespace Zelk::PBGame {

// Running totals of one currency: the player holds Earned + Bought - Spent.
struct PBWalletCurrency {
    DESCRIBED;
    int64_t Bought = 0;
    int64_t Earned = 0;
    int64_t Spent = 0;
};

// The same of a resource, where Exchanged stands for bought.
struct PBWalletResource {
    DESCRIBED;
    int64_t Exchanged = 0;
    int64_t Earned = 0;
    int64_t Spent = 0;
};

struct PBWallet {
    DESCRIBED;
    base::OrderedMap<std::string, PBWalletCurrency> WalletCurrency;
    base::OrderedMap<std::string, PBWalletResource> WalletResource;
};

}  // namespace Zelk::PBGame
