/*
 * Tests to whom a store order is paid. Verify sends a receipt and boils the reply down to a flag
 * and a code, and each test replays the same order for other players, products or accounts. The
 * sequence of the calls matters, as the first good one binds the order to its buyer.
 */
#include "protocol/backend/Receipts.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "support/server/Serving.h"

namespace Zelk::server {
namespace {

class Receipts : public Serving {
protected:
    using Verdict = std::pair<bool, int>;  // whether it may be paid, and the code
    Verdict Verify(const BCAuthData& player, const std::string& order, const std::string& product,
                   std::string token = {}) {
        // Only an empty token is replaced by a matching one, so a forged one reaches the server as
        // it stands.
        if (token.empty()) token = PlayMoneyToken(order, product);
        const BCIapData reply =
            Ask(player, Backend::VerifyPurchase, "googlePlay", BCReceiptData{product, order, token});
        const TransactionDetail& detail = reply.transactionSummary->transactionDetails->at(0);
        return {detail.Processed, detail.TransactionResultCode};
    }
};

TEST_F(Receipts, AnOrderIsGoodForItsBuyerAndItsProductAlone) {
    const BCAuthData anna = SignIn("anna"), bert = SignIn("bert");
    EXPECT_EQ(Verify(anna, "1", "mossgate.coins_1", "forged"), Verdict(false, 102));
    EXPECT_EQ(Verify(anna, "1", "other.game.coins"), Verdict(false, 103));
    EXPECT_EQ(Verify(anna, "1", "mossgate.coins_1"), Verdict(true, 0));
    // The buyer may ask again and is still told yes; code 100 instead of 0 says that the order was
    // known.
    EXPECT_EQ(Verify(anna, "1", "mossgate.coins_1"), Verdict(true, 100));
    EXPECT_EQ(Verify(anna, "1", "mossgate.coins_6"), Verdict(false, 100));
    EXPECT_EQ(Verify(bert, "1", "mossgate.coins_1"), Verdict(false, 100));
    Ask(anna, Backend::DeleteAccount);
    // Coins stay with the deleted account: their order isn't free for anybody else.
    EXPECT_EQ(Verify(bert, "1", "mossgate.coins_1"), Verdict(false, 100));
}

// The device's store would not sell it again.
TEST_F(Receipts, WhatLastsGoesWithItsReceiptToWhoeverHasStartedAnew) {
    const BCAuthData anna = SignIn("anna"), again = SignIn("anna's next guest"), last = SignIn("her last one");
    // The product's name serves as the order's number too, which keeps the two orders apart.
    for (const char* product : {"mossgate.lifelifter", "mossgate.coins_1"}) {
        const bool lasts = product == std::string("mossgate.lifelifter");
        EXPECT_EQ(Verify(anna, product, product), Verdict(true, 0));
        EXPECT_EQ(Verify(again, product, product), Verdict(false, 100));
        Ask(anna, Backend::ResetProgression);
        EXPECT_EQ(Verify(again, product, product), Verdict(lasts, 100));
        // By now the lasting product belongs to the second guest, so the third is refused in both
        // rounds.
        EXPECT_EQ(Verify(last, product, product), Verdict(false, 100));
    }
    EXPECT_EQ(Ask(again, Backend::ListOrders).size(), 1u) << "his other devices get it too";
    Ask(again, Backend::DeleteAccount);
    EXPECT_EQ(Verify(last, "mossgate.lifelifter", "mossgate.lifelifter"), Verdict(true, 100));
}

}  // namespace
}  // namespace Zelk::server
