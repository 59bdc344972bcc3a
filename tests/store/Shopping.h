/*
 * Gets a test ready for buying: the game is started, coins are set and IapManager has reported
 * Ready before the body runs.
 */
#pragma once

#include "player/IPlayerManager.h"
#include "player/Player.h"
#include "services/platform/PlatformFixture.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "support/HeardEvents.h"

namespace Zelk {

// A player at home with 1000 coins, whom the store has answered.
class Shopping : public OnTheDevice {
protected:
    void SetUp() override {
        // A fatal failure inside StartFrom ends only that call, so it is passed on here before the
        // coins are touched.
        ASSERT_NO_FATAL_FAILURE(StartFrom(10));
        SetCoins(1000);
        ASSERT_TRUE(WaitUntil([&] { return Service<IapManager>()->Ready(); }));
    }

    bool Opens(ModalsType type) {
        return WaitUntil([&] { return IsModalOpen(type); }, 20);
    }
    size_t UnfinishedOrders() { return Service<VantorPurchase>()->getVolatileInventory().size(); }
    PBGame::PBPlayer& Record() { return Service<IPlayerManager>()->Player()->PlayerDO(); }

    support::HeardEvents analytics;
};

}  // namespace Zelk
