/*
 * Plays promotion windows through the running game and checks which web pages they open and when
 * their coins are paid. Two tests fill the IUrlOpener service with a recorder before a window is
 * shown, so addresses gather in its list in the order they were opened. The third overrides the
 * promotion config as live ops and waits for the window to come unasked.
 */
#include "config/Config.h"
#include "config/tables/Social.h"
#include "core/device/IUrlOpener.h"
#include "hud/HudFixture.h"
#include "store/promotions/PromotionManager.h"

namespace Zelk {
namespace {

struct PromotionBrowser : base::Service, IUrlOpener {
    void OpenWebAddress(const std::string& url) override { opened.push_back(url); }
    std::vector<std::string> opened;
};

class PromotionLinks : public HudFixture {
protected:
    void SetUp() override { ASSERT_NO_FATAL_FAILURE(StartFrom(10)); }
    void Show(const std::string& uid) { Service<PromotionManager>()->ShowPromotionModal(uid, true); }
};

TEST_F(PromotionLinks, ButtonsOpenTheirPagesAndAnAnnouncementPaysFirst) {
    const auto browser = FillWith<IUrlOpener, PromotionBrowser>();
    const auto pages = std::make_shared<SocialConfig>();
    pages->GameCommunityPageUrl = "https://community";
    dynamic_cast<Config&>(*Service<IConfig>()).SetRows<SocialConfig>({{"default", pages}});
    const int64_t coins = Coins();
    Show("community_news");
    Play("push Community/Go; until Reward/Collect; wait 1");
    // The coins are in before Reward/Collect is pushed, while the list of opened pages is still
    // empty.
    EXPECT_EQ(Coins(), coins + 100);
    EXPECT_THAT(browser->opened, testing::IsEmpty());
    Play("push Reward/Collect; wait 4");

    Show("soft_update");
    Play("push Update/Go; gone Update");
    Show("booster_tips");
    Play("push BoosterTips/Go");
    EXPECT_TRUE(Opens(ModalsType::Store));
    // The match is exact, so the booster window, which leads to the store, must have added no
    // address.
    EXPECT_THAT(browser->opened,
                testing::ElementsAre("https://community", "https://mossgate.example/download/android"));
}

TEST_F(PromotionLinks, APlainFormPaysForAnyTextAndAWordUnderItOpensItsPage) {
    const auto browser = FillWith<IUrlOpener, PromotionBrowser>();
    const int64_t coins = Coins();
    Show("next_stop");
    // Go is pushed first with nothing typed and gives a hint; after that a plain word is enough
    // for the reward. The tap goes to a fixed point, so a new layout of the window can move the
    // link from under it.
    Play("until NextStop/Go; wait 0.6; tap 790,1259; push NextStop/Go; until Hint/Body/Text");
    EXPECT_THAT(browser->opened, testing::ElementsAre("https://mossgate.example/privacy"));
    Play("push NextStop/Field; type Naples; key Enter; wait 0.5; push NextStop/Go; until Reward/Collect");
    EXPECT_EQ(Coins(), coins + 100);
}

TEST_F(PromotionLinks, OneThatNamesAModalFollowsIt) {
    auto& config = dynamic_cast<Config&>(*Service<IConfig>());
    config.SetOverrides(ConfigOverrides::Source::LiveOps, {{"FBUnifiedPromotionConfig", R"json({"after_store": {
        "CategoryParams": {"Category": "test"}, "ActiveScreens": ["store"], "ModalPrefab": "promotions/RateUs",
        "AutoshowCondition": "promotion:PromotionShowedCountTotal('after_store') == 0"}})json"}});
    config.TriggerOnConfigUpdated();
    Wait(1);
    unasked->popups = true;
    // The override names the RateUs prefab, so its button is what appears for after_store once the
    // store has been visited and closed.
    Play("push Coins/Body; wait 1; back; until RateUs/Happy");
}

}  // namespace
}  // namespace Zelk
