/*
 * Checks how the game suits itself to the device: the frame rate, the grade of the hardware, and
 * the way in which links to its own pages are opened. Most tests launch the whole game and then
 * replace just the tables or services in question. The last one searches the content for addresses
 * of the game and compares them with the pages that the platform settings list.
 */
#include "app/device/ExternalLinksOpener.h"
#include "app/device/PerformanceManager.h"
#include "base/File.h"
#include "config/Config.h"
#include "config/tables/Device.h"
#include "config/tables/Social.h"
#include "core/device/PlatformUtil.h"
#include "player/Player.h"
#include "services/platform/PlatformSettings.h"
#include "support/game/Playing.h"
#include "ui/screens/FrameRateAdjuster.h"

namespace Zelk {

namespace {

using DeviceTest = Playing;

TEST(FrameRateAdjuster, CapsByTheDisplay) {
    // The refresh rate is divided by the sync count and kept between 30 and 60: 120/1 is cut to
    // 60, 60/2 gives 30, and 24/1 is raised to 30. A sync count of 0 gives 0, without a division.
    for (auto [refreshRate, syncCount, target] :
         {std::tuple(60, 1, 60), {120, 1, 60}, {60, 2, 30}, {24, 1, 30}, {60, 0, 0}})
        EXPECT_EQ(FrameRateAdjuster::TargetFor(60, refreshRate, syncCount), target);
}

TEST_F(DeviceTest, HasTheFirstGradeThatItFulfils) {
    Launch();
    ASSERT_TRUE(Arrive());
    auto manager = launcher->Game().GameContext().Resolve<PerformanceManager>();
    EXPECT_EQ(manager->Grade({.systemMemory = 5500, .processorCount = 6}), DeviceLevel::High);
    // More memory doesn't make up for a missing core: 9000 with five is Mid, where 5500 with six
    // is High. Each demand of a grade has to be met.
    EXPECT_EQ(manager->Grade({.systemMemory = 9000, .processorCount = 5}), DeviceLevel::Mid);
    EXPECT_EQ(manager->Grade({.graphicsMemory = 899, .systemMemory = 9000}), DeviceLevel::Low);

    auto demanding = std::make_shared<DeviceGradingConfig>();
    demanding->SystemMemorySize = 1000;
    auto& config = dynamic_cast<Config&>(*Service<IConfig>());
    // All three grades now ask for 1000, so 999 fulfils none, and the search has to end in Low
    // instead of running out of rows.
    config.SetRows<DeviceGradingConfig>({{"1", demanding}, {"2", demanding}, {"3", demanding}});
    EXPECT_EQ(manager->Grade({.systemMemory = 999}), DeviceLevel::Low) << "there is no grade below that";
}

TEST_F(DeviceTest, OpensTheAppWhereThereIsOne) {
    // Writes down the addresses instead of opening them, so that their order can be compared too.
    struct Browser : base::Service, IUrlOpener {
        void OpenWebAddress(const std::string& url) override { opened.push_back(url); }
        std::vector<std::string> opened;
    };
    Launch();
    ASSERT_TRUE(Arrive());
    auto row = std::make_shared<SocialConfig>();
    row->GameFacebookUrl = "https://page";
    row->GameFacebookAppUri = "https://app.page";
    row->GameInstagramUrl = "https://pictures";
    row->GameDiscordGroupUrl = "file:///etc/passwd";  // a table may show a page, and nothing else
    row->SupportUrl = "https://help/{2}/{3}/{4}";
    auto config = std::make_shared<Config>();
    config->SetRows<SocialConfig>({{"default", row}});
    auto browser = std::make_shared<Browser>();
    auto links = std::make_shared<ExternalLinksOpener>();
    RigwellContext context;
    context.AddServiceToRegister<IConfig>(config);
    context.AddServiceToRegister<IUrlOpener>(browser);
    context.AddServiceToRegister<IExternalLinksOpener>(links);
    // The game's context is the parent: the three services above are taken from here, all others,
    // such as the player's, from the running game.
    context.RegisterContext(&launcher->Game().GameContext());
    context.Resolve<IPlayerKeeper>()->LocalPlayer()->PlayerDO().TotalIAPUSD = 99;

    const auto desktop = PlatformUtil::Facts();
    for (const auto& facts : {desktop, PlatformFacts{.isPhone = true, .installedPackages = {"com.facebook.katana"}}}) {
        PlatformUtil::SetFacts(facts);
        links->Open(OwnPage::Facebook);
        links->Open(OwnPage::Instagram);
        links->Open(OwnPage::Discord);
    }
    // Opened while the facts of the phone still hold, so the address is filled in with Android.
    links->Open(OwnPage::Support);
    // The facts are shared by the whole process, so they have to be put back for the tests that
    // follow.
    PlatformUtil::SetFacts(desktop);
    EXPECT_THAT(browser->opened, testing::ElementsAre("https://page", "https://app.page", "https://pictures",
                                                      "https://help/Android/True/False"));
}

TEST_F(DeviceTest, NothingLeadsToAPageThatThereIsNot) {
    StartFrom(5);
    const auto pages = PlatformSettings::Read().pages;
    // The folders are relative, so the test has to run from the directory that holds `content`.
    for (const char* folder : {"content/tables", "content/views"}) {
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            const std::string text = entry.is_regular_file() ? *base::ReadFile(entry.path()) : "";
            // Moving on by one character is enough to keep the same address from being found
            // again.
            for (size_t at = 0; (at = text.find("https://", at)) != text.npos; at++) {
                // An address ends at the next quotation mark. Without one the length is huge, and
                // substr simply goes to the end of the file.
                const std::string url = text.substr(at, text.find('"', at) - at);
                if (!url.starts_with("https://mossgate.") && !url.starts_with("https://www.mossgate.")) continue;
                // The next version brings the place where it can be had.
                const bool isPage = pages.contains(url.substr(0, url.find('?'))) || url.find("/download") != url.npos;
                // The part from the question mark on is cut off before the page is looked up, as
                // the settings list pages without it. Pictures are let through by their ending,
                // since they are no pages.
                EXPECT_TRUE(isPage || url.ends_with(".png")) << entry.path() << " " << url;
            }
        }
    }
    // With the real tables, help is a window of the game itself, so its title has to appear on the
    // screen.
    Service<IExternalLinksOpener>()->Open(OwnPage::Support);
    Play("until Card/Header/Title; expect Card/Header/Title Help and support");
}

}  // namespace

}  // namespace Zelk
