/*
 * Buys a product in a store that takes play money and checks the notices it sends: a paid order is
 * reported again after each start until it is finished, and an unpaid or unsaved one fails once.
 * The fixture opens the store in a context of its own and notes the name and last argument of each
 * notice. Begin starts a purchase, which a tap or a preset outcome decides, and Answers then runs
 * the frames that deliver the notice.
 */
#include "base/Json.h"
#include "core/context/RigwellContext.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "services/platform/PlatformFixture.h"
#include "services/store/VantorPurchase.h"
#include "ui/input/IInputManager.h"

#include <nlohmann/json.hpp>

namespace Zelk {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr const char* paid = vantorCommon::NOTIFICATION_PURCHASE_SUCCEEDED_WITH_RECEIPT;
constexpr const char* failed = vantorCommon::NOTIFICATION_PURCHASE_FAILED;

class PlayMoney : public OnTheDevice {
protected:
    void SetUp() override {
        StartFrom(5);
        // Must come before OpenStore, which asks for this product's information at once.
        Override(
            "IAPStoreMarketItemConfig",
            R"({"sack": {"GoogleId": "test.sack", "Name": "A <b>sack", "Description": "Coins", "PriceUsd": 4.99}})");
        OpenStore();
    }

    // A store and a notification centre of its own, as after a start; the game's shop hears nothing of it.
    void OpenStore() {
        // Replaces the previous context, so a second call acts as a new start: the new store knows
        // only what was kept outside the old one.
        context.emplace();
        context->AddServiceToRegister<NotificationCenter>(std::make_shared<NotificationCenter>());
        context->AddServiceToRegister<VantorPurchase>(std::make_shared<VantorPurchase>());
        context->RegisterContext(&launcher->Game().WidestContext());
        for (const std::string name : {paid, failed}) {
            // Copies name, because the loop variable is gone by the time a notice arrives.
            const auto note = [this, name](const std::string& argument) {
                heard.push_back(name);
                lastArgument[name] = argument;
            };
            context->Resolve<NotificationCenter>()->AddObserver(note, name);
        }
        store = context->Resolve<VantorPurchase>();
        store->setupService();
        store->acquireProductInformationForProducts({"test.sack", "unknown"});
    }

    void Begin() {
        // A failed ASSERT leaves Begin alone; the test that called it goes on.
        ASSERT_TRUE(store->beginPurchase("test.sack"));
        store->completePurchase("test.sack");
    }

    // Declared before store, so that the reference to the store is let go before the context is
    // destroyed.
    std::optional<RigwellContext> context;
    base::Ref<VantorPurchase> store;
};

TEST_F(PlayMoney, AnOrderComesAgainAtEachStartUntilItIsFinished) {
    // 4.99 dollars in millionths, handed over as text: 4.99 * 1000000 = 4990000.
    EXPECT_EQ(base::ParseJson(*store->productInformation("test.sack"))["priceMicros"], "4990000");
    EXPECT_FALSE(store->productInformation("unknown"));

    const base::Hold fingersOff = Service<IInputManager>()->Block();
    Begin();
    EXPECT_FALSE(store->canStartPurchase("test.sack"));
    EXPECT_EQ(TextOf("Item/Price"), "$4.99");

    ASSERT_TRUE(Tap("Card/Accept"));
    ASSERT_THAT(Answers(), ElementsAre(paid)) << "the sheet takes taps though the game does not";
    EXPECT_FALSE(engine::Touches::IsUiEnabled());

    const std::string first = lastArgument[paid];
    const base::Json message = base::ParseJson(first);
    // The receipt is JSON text inside the JSON message, hence the second parse.
    EXPECT_EQ(base::ParseJson(message["mReceipt"].get<std::string>())["purchaseToken"],
              PlayMoneyToken(message["mOrderId"], "test.sack"));

    OpenStore();
    EXPECT_THAT(Answers(), ElementsAre(paid));
    // The repeated notice must equal the first to the letter, and the product stays locked until
    // finishPurchase.
    EXPECT_EQ(lastArgument[paid], first);
    EXPECT_FALSE(store->canStartPurchase("test.sack"));
    store->finishPurchase("test.sack");
    OpenStore();
    EXPECT_THAT(Answers(), IsEmpty());

    StandIns::Preset(StandIn::Payment, Outcome::Accept);
    Begin();
    EXPECT_THAT(Answers(), ElementsAre(paid));
    EXPECT_NE(lastArgument[paid], first);
}

TEST_F(PlayMoney, WhatIsNotBoughtFailsOnceAndLeavesNoOrder) {
    for (const char* button : {"Others/Decline", "Others/Fail"}) {
        // The second round also proves that a declined purchase leaves the product free to be
        // bought again.
        Begin();
        ASSERT_TRUE(Tap(button));
        EXPECT_THAT(Answers(), ElementsAre(failed)) << button;
        Wait(0.3);
    }

    StandIns::Preset(StandIn::Payment, Outcome::Accept);
    // Makes store.json a directory with something in it, so no file can be written in its place.
    std::filesystem::create_directories(folder / "platform/store.json/in the way");
    support::ExpectError("store.json is not saved");
    Begin();
    EXPECT_THAT(Answers(), ElementsAre(failed)) << "an order that cannot be kept is none";
    EXPECT_TRUE(store->canStartPurchase("test.sack"));
}

}  // namespace
}  // namespace Zelk
