/*
 * Gives the wallet's totals their stored numbers.
 */
#include "player/schema/WalletRecords.h"

namespace Zelk::PBGame {

DESCRIBE(PBWalletCurrency, FIELD(1, Bought), FIELD(2, Earned), FIELD(3, Spent));

// Exchanged has the number that Bought has in a currency.
DESCRIBE(PBWalletResource, FIELD(1, Exchanged), FIELD(2, Earned), FIELD(3, Spent));

DESCRIBE(PBWallet, FIELD(1, WalletCurrency).Pairs(), FIELD(2, WalletResource).Pairs());

}  // namespace Zelk::PBGame
