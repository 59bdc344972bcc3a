/*
 * Follows links from registration to use: operators' gifts, gifts between friends and plain short
 * links. RegisterDeeplink stores a long link under a short address, ResolveLink opens it,
 * IsLinkValid tells whether it is good for the player who asks, and ConsumeDeeplink uses it up. A
 * friend's gift also needs a verified purchase, so Buy has to come before SendGift.
 */
#include "protocol/backend/Links.h"
#include "protocol/backend/Receipts.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "support/server/Serving.h"

namespace Zelk::server {

class ServedLinks : public Serving {
protected:
    SocialLinkStatus Check(const BCAuthData& player, std::string uid) {
        return Ask(player, Backend::IsLinkValid, uid).LinkStatus;
    }
    // The order number also goes into the token, so each new number counts as a purchase of its
    // own.
    void Buy(const BCAuthData& player, const std::string& order) {
        const std::string product = "mossgate.coins_1";
        Ask(player, Backend::VerifyPurchase, "googlePlay",
            BCReceiptData{product, order, PlayMoneyToken(order, product)});
    }
    // The name is part of both the short address and the long link, so the same uid with another
    // name registers a second address for one gift.
    SocialLinkStatus SendGift(const BCAuthData& player, const std::string& uid,
                              const std::string& product = "pack_day_trip", const std::string& name = "Ada") {
        return Ask(player, Backend::RegisterDeeplink, "https://s.example/" + uid + name,
                   "https://a.example?feature=buddygift&uid=" + uid + "&iap_uid=" + product + "&from_name=" + name)
            .LinkStatus;
    }
    const BCAuthData ada = SignIn("ada"), ben = SignIn("ben"), cleo = SignIn("cleo");
};

TEST_F(ServedLinks, AnOperatorsGiftIsGoodOnceForEachPlayerUntilItExpires) {
    Operate({"giftlink", "may", "regular:5", "2"});
    EXPECT_EQ(Ask(ada, Backend::IsLinkValid, std::string("may")).Deeplink,
              "vantormossgate://gift?uid=may&reward=regular%3A5");
    // Consuming twice does no harm, and the use is counted for each player, so the link is still
    // good for Ben.
    for (int repeat = 0; repeat < 2; repeat++) Ask(ada, Backend::ConsumeDeeplink, std::string("may"));
    EXPECT_EQ(Check(ada, "may"), SocialLinkStatus::AlreadyUsed);
    EXPECT_EQ(Check(ben, "may"), SocialLinkStatus::Success);
    EXPECT_EQ(Check(ben, "newyear2026"), SocialLinkStatus::Expired);
    EXPECT_EQ(Check(ben, "june"), SocialLinkStatus::NotFound);
}

TEST_F(ServedLinks, AFriendsGiftBelongsToTheFirstOtherPlayerWhoOpensIt) {
    Buy(ada, "1");
    SendGift(ada, "g1");
    EXPECT_EQ(Ask(ben, Backend::ResolveLink, std::string("https://s.example/g1Ada")).Deeplink,
              "https://a.example?feature=buddygift&uid=g1&iap_uid=pack_day_trip&from_name=Ada");
    EXPECT_EQ(Check(ada, "g1"), SocialLinkStatus::WrongUser);
    // Ben has opened the gift before her, so Cleo's attempt to consume it fails and takes nothing
    // from him.
    EXPECT_EQ(Ask(cleo, Backend::ConsumeDeeplink, std::string("g1")).LinkStatus, SocialLinkStatus::NotFound);
    EXPECT_EQ(Check(ben, "g1"), SocialLinkStatus::Success);
    EXPECT_EQ(Check(cleo, "g1"), SocialLinkStatus::MaxReached) << "so that the game can tell her who has it";
    EXPECT_EQ(Check(ben, "g1"), SocialLinkStatus::Success) << "until he has consumed it";
    Ask(ben, Backend::ConsumeDeeplink, std::string("g1"));
    EXPECT_EQ(Check(ben, "g1"), SocialLinkStatus::AlreadyUsed);
}

TEST_F(ServedLinks, AShortLinkBelongsToWhoeverHasRegisteredIt) {
    const std::string shortLink = "https://s.example/a";
    const auto share = [&](const BCAuthData& player, const std::string& address, const std::string& uid) {
        return Ask(player, Backend::RegisterDeeplink, address, "https://a.example?uid=" + uid).LinkStatus;
    };
    EXPECT_EQ(share(ben, "https://s.example/b", "b"), SocialLinkStatus::Success);
    EXPECT_EQ(share(ada, shortLink, "a"), SocialLinkStatus::Success);
    // Neither a uid that Ben has registered himself nor a fresh one lets him take over an address
    // that is Ada's.
    for (const char* uid : {"b", "c"}) EXPECT_EQ(share(ben, shortLink, uid), SocialLinkStatus::AlreadyUsed);
    EXPECT_EQ(Ask(cleo, Backend::ResolveLink, shortLink).Deeplink, "https://a.example?uid=a");
}

TEST_F(ServedLinks, AGiftComesWithThePictureThatTheServerKnows) {
    const BCAuthData dora = SignIn("dora", 0, R"({"avatar": "avatar_toad"})");
    Ask(dora, Backend::RegisterDeeplink, std::string("https://s.example/d"),
        std::string("https://a.example?uid=d&from_avatar=https%3A%2F%2Fspy.example%2F1.png&from_name=Dora"));
    // The picture named in the link is replaced by the avatar of Dora's profile, and the other
    // parameters stay as they were.
    EXPECT_EQ(Ask(ben, Backend::IsLinkValid, std::string("d")).Deeplink,
              "https://a.example?uid=d&from_avatar=avatar_toad&from_name=Dora");
}

TEST_F(ServedLinks, APurchaseIsGoodForOneGift) {
    using enum SocialLinkStatus;
    EXPECT_EQ(SendGift(ada, "g1"), MaxReached) << "she has bought nothing";
    Buy(ada, "1");
    // A refused card does not spend the purchase, since the next gift succeeds on the same order.
    EXPECT_EQ(SendGift(ada, "g1", "coins_6"), MaxReached) << "no wheel has that card";
    EXPECT_EQ(SendGift(ada, "g1"), Success);
    EXPECT_EQ(SendGift(ada, "g1"), Success) << "the first reply may have been lost";
    EXPECT_EQ(SendGift(ada, "g1", "pack_day_trip", "Adele"), Success) << "she has changed her name since";
    EXPECT_THAT(Ask(ben, Backend::ResolveLink, std::string("https://s.example/g1Adele")).Deeplink,
                testing::EndsWith("Adele"));
    // A gift, once registered, is tied to its sender and its card, so neither can be changed under
    // the same uid.
    EXPECT_EQ(SendGift(ada, "g1", "pack_weekend"), AlreadyUsed);
    EXPECT_EQ(SendGift(ben, "g1"), AlreadyUsed);
    EXPECT_EQ(SendGift(ada, "g2"), MaxReached);
    EXPECT_EQ(Check(ben, "g2"), NotFound);

    // There are 28 purchases, but fewer than 15 gifts go out, so a daily limit applies besides the
    // purchases. At least 14 orders stay unspent, and one of them pays for the gift on the next
    // day.
    int sent = 0;
    for (int order = 2; order < 30; order++) {
        Buy(ada, std::to_string(order));
        sent += SendGift(ada, "day1-" + std::to_string(order)) == Success;
    }
    EXPECT_LT(sent, 15) << "in one day";
    now += std::chrono::hours(25);
    EXPECT_EQ(SendGift(ada, "day2"), Success);
}

}  // namespace Zelk::server
