/*
 * Follows a shared link from the share sheet through the clipboard to a restarted game that opens
 * it, and checks what sharing answers when the player declines, the sheet fails or the network is
 * off. Shares that need a tap are started first and awaited after it, since they cannot finish
 * earlier.
 */
#include "backend/transport/ITransport.h"
#include "core/device/MultiDevice.h"
#include "engine/app/Clipboard.h"
#include "services/platform/PlatformFixture.h"
#include "services/sharing/FirebaseManager.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "support/HeardEvents.h"

namespace Zelk {
namespace {

using Sharing = OnTheDevice;

TEST_F(Sharing, ASharedGiftIsAShortLinkThatArrivesOnce) {
    StartFrom(5);
    StandIns::Preset(StandIn::Payment, Outcome::Accept);
    const auto sale = Service<IapPurchaseProcessor>()->Purchase(  // a gift belongs to one
        "coins_1", {.PurchaseSource = "test", .ShowGenericRewardScreen = false, .SkipClaim = true});
    ASSERT_TRUE(Await(sale));
    // Put into the link unescaped, this name would add a second iap_uid and cut off the rest at
    // the hash.
    const BuddyGiftLink gift{
        .sentTime = "12", .giftIapUid = "pack_day_trip", .title = "For you", .name = "Sly&iap_uid=huge#"};
    {
        Network::Unanswered = "RegisterLink";
        // Clears the shared setting at the end of the block, so the second share gets its answer.
        // That one must succeed although the server already knows the gift.
        const base::Hold answeredAgain([] { Network::Unanswered.clear(); });
        support::ExpectError("code=90001");
        EXPECT_FALSE(Await(Service<FirebaseManager>()->ShareBuddyGiftLink(gift))) << "the server has kept it";
    }
    const auto shared = Service<FirebaseManager>()->ShareBuddyGiftLink(gift);
    ASSERT_TRUE(Tap("Answers/Accept"));
    EXPECT_EQ(Await(shared), true);

    const std::string shortLink = engine::Clipboard::Text();
    const DynamicLink* link = Service<DeviceSharing>()->Resolve(shortLink);
    ASSERT_TRUE(link);
    EXPECT_EQ(QueryOfLink(link->longLink)["iap_uid"], "pack_day_trip") << "a name cannot choose the gift";
    EXPECT_EQ(QueryOfLink(link->longLink)["sent_time"], "12");
    EXPECT_THAT(link->longLink, testing::Not(testing::HasSubstr(Service<MultiDevice>()->GetUserId())));

    Restart();
    const support::HeardEvents events;
    // Opened twice, but the gift may be received only once.
    Play("link " + shortLink + "; link " + shortLink);
    EXPECT_THAT(events.Values("deep_link_received", "feature"), testing::ElementsAre("buddygift"));
}

TEST_F(Sharing, OffersOnlyWhatTheBackendKnows) {
    StartFrom(5);
    const auto share = [this] { return Service<FirebaseManager>()->SharePOILink("tower", "", "", ""); };
    for (const Outcome outcome : {Outcome::Decline, Outcome::Fail}) {
        StandIns::Preset(StandIn::Share, outcome);
        // False means that nothing was shared; an empty result, as offline below, means that no
        // link could be made.
        EXPECT_EQ(Await(share()), false);
    }

    // A share that reached the sheet would now wait for a tap, so Await ends only if sharing stops
    // before that.
    StandIns::Preset(StandIn::Share, Outcome::Ask);
    Play("offline");
    support::ExpectError("GetShortLinkAsync encountered an error");
    EXPECT_EQ(Await(share()), std::nullopt);
    EXPECT_FALSE(Await(Service<FirebaseManager>()->GetInviteLink("12")));

    StandIns::Preset(StandIn::Share, Outcome::Accept);
    EXPECT_EQ(Await(Service<DeviceSharing>()->Share({.png = "pixels"})), ShareResult::Shared);
    // The clipboard holds the path of the written picture, and pixels is six bytes long.
    EXPECT_EQ(std::filesystem::file_size(engine::Clipboard::Text()), 6u);
}

}  // namespace
}  // namespace Zelk
