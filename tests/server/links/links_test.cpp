#include "protocol/backend/Links.h"
#include "support/server/Serving.h"

namespace Zelk::server {

class ServedLinks : public Serving {
protected:
    SocialLinkStatus Check(const BCAuthData& player, std::string uid) {
        return Ask(player, Backend::IsLinkValid, uid).LinkStatus;
    }
    const BCAuthData ada = SignIn("ada"), ben = SignIn("ben"), cleo = SignIn("cleo");
};

TEST_F(ServedLinks, AnOperatorsGiftIsGoodOnceForEachPlayerUntilItExpires) {
    Operate({"giftlink", "may", "regular:5", "2"});
    EXPECT_EQ(Ask(ada, Backend::IsLinkValid, std::string("may")).Deeplink,
              "vantormossgate://gift?uid=may&reward=regular%3A5");
    for (int repeat = 0; repeat < 2; repeat++) Ask(ada, Backend::ConsumeDeeplink, std::string("may"));
    EXPECT_EQ(Check(ada, "may"), SocialLinkStatus::AlreadyUsed);
    EXPECT_EQ(Check(ben, "may"), SocialLinkStatus::Success);
    EXPECT_EQ(Check(ben, "newyear2026"), SocialLinkStatus::Expired);
    EXPECT_EQ(Check(ben, "june"), SocialLinkStatus::NotFound);
}

TEST_F(ServedLinks, AFriendsGiftBelongsToTheFirstOtherPlayerWhoOpensIt) {
    const std::string link = "https://a.example?feature=buddygift&uid=g1&iap_uid=pack", address = "https://s.example/1";
    Ask(ada, Backend::RegisterDeeplink, address, link);
    EXPECT_EQ(Ask(ben, Backend::ResolveLink, address).Deeplink, link);
    EXPECT_EQ(Check(ada, "g1"), SocialLinkStatus::WrongUser);
    EXPECT_EQ(Ask(cleo, Backend::ConsumeDeeplink, std::string("g1")).LinkStatus, SocialLinkStatus::NotFound);
    EXPECT_EQ(Check(ben, "g1"), SocialLinkStatus::Success);
    EXPECT_EQ(Check(cleo, "g1"), SocialLinkStatus::AlreadyUsed);
    EXPECT_EQ(Check(ben, "g1"), SocialLinkStatus::Success) << "until he has consumed it";
    Ask(ben, Backend::ConsumeDeeplink, std::string("g1"));
    EXPECT_EQ(Check(ben, "g1"), SocialLinkStatus::AlreadyUsed);
}

}  // namespace Zelk::server
