/*
 * Drives the settings window through scripted taps and then checks what the services hold, not
 * just what the screen shows. Each test begins with the window open in a game from level 5.
 * Several tests end the game on purpose, so they look services up again afterwards instead of
 * keeping them. Changes made behind the window's back, such as a revoked permission or a new
 * config row, are looked for after closing and reopening it.
 */
#include "config/Config.h"
#include "config/tables/Social.h"
#include "core/device/PlatformUtil.h"
#include "core/device/ResetPlayer.h"
#include "engine/scene/Template.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "player/IAccountManager.h"
#include "services/device/AndroidPermissionsController.h"
#include "support/game/Playing.h"
#include "ui/audio/UserSettings.h"

namespace Zelk {

class Settings : public Playing {
protected:
    void SetUp() override {
        StartFrom(5);
        // An amount unlike the 1000 coins of a new player, so that the tests can tell a kept
        // account from a replaced one.
        SetCoins(4321);
        Play("push Menu; until SettingsModal");
    }
    // The old game has to be seen ending first. Waiting for the arrival alone could be satisfied
    // by the game that is still running.
    void AwaitRestart() {
        ASSERT_TRUE(WaitUntil([this] { return !launcher->Game().HasStarted(); }, 20));
        ASSERT_TRUE(Arrive());
    }
    const Profile& Me() { return Service<IAccountManager>()->Profile(); }
};

TEST_F(Settings, SwitchesAndLanguageOutliveTheRestart) {
    EXPECT_FALSE(IsShown("Switches/Vibration")) << "a desktop has no motor";
    EXPECT_FALSE(IsShown("Flags/French")) << "the game does not speak it";
    EXPECT_EQ(TextOf("Flags/German/Name"), "Deutsch");
    // Music is tapped once and must come back off; hints are tapped twice and must come back on,
    // which shows that each tap counts.
    Play("push Switches/Music; push Switches/Hints; push Switches/Hints");
    // Both buttons are looked up before either is clicked, so no frame passes between the two
    // clicks. The first one, German, has to win, and the second must not change the language or
    // disturb the restart.
    std::vector<engine::Button*> flags;
    for (const char* flag : {"Flags/German", "Flags/Japanese"}) {
        scene.Visit([&](engine::SceneObject& object) {
            if (object.Path().ends_with(flag)) flags.push_back(object.GetComponent<engine::Button>());
        });
    }
    for (auto* flag : flags) flag->Click();  // with two fingers
    AwaitRestart();
    EXPECT_FALSE(Service<UserSettings>()->MusicOn());
    EXPECT_TRUE(Service<UserSettings>()->HintsOn());
    Play("push Menu; until SettingsModal; expect Panel/Ribbon/Title Einstellungen; expect Current Deutsch");
}

TEST_F(Settings, NameAndPictureAreSavedOnceTheyAreFit) {
    const auto rename = [this](const std::string& name) {
        Play("push Content/Edit; type " + name + "; push Content/Done; wait 1");
    };
    Play("push Me/Edit; push Avatars/avatar_pepper; push Content/Edit; type Zo; push Content/Edit; type ra");
    EXPECT_EQ(TextOf("Name/Window/Text"), "Zora") << "the first tap lets go of the old name, the second goes on";
    Play("key Enter");
    // Two letters are too few, and twelve emoji are too many because each takes two UTF-16 units,
    // 12 * 2 = 24. Both leave the window open with an error.
    rename("ab");
    EXPECT_TRUE(IsShown("Content/Error") && IsModalOpen(ModalsType::ChangeName));
    rename("😀😀😀😀😀😀😀😀😀😀😀😀");
    EXPECT_TRUE(IsShown("Content/Error")) << "24 units";
    // A fitting name that cannot be sent also keeps the window open. Once the connection is back,
    // Done alone is enough, without typing again, and the angle brackets are kept as plain text.
    Play("offline; wait 12");
    rename("<b>Zoë</b>");
    EXPECT_TRUE(IsModalOpen(ModalsType::ChangeName));
    Play("online; wait 12; push Content/Done; until Me/Name; expect Me/Name <b>Zoë</b>");
    EXPECT_EQ(Me().DisplayName(), "<b>Zoë</b>");
    EXPECT_EQ(Me().Avatar(), "avatar_pepper");
}

TEST_F(Settings, ANameThatIsStillBeingTypedIsKeptWhicheverWayItsWindowCloses) {
    const std::pair<const char*, const char*> ways[] = {{"Marlene", "push Panel/Close"},
                                                        {"Matilda", "back"},
                                                        {"Hilda", "screen EarthScreen; wait 4; screen EpisodeScreen"},
                                                        {"Olga", "restart; wait 8"}};
    for (const auto& [name, way] : ways) {
        Play(std::string("push Me/Edit; wait 1; push Content/Edit; type ") + name + "; " + way + "; wait 4");
        EXPECT_EQ(Me().DisplayName(), name) << way;
        // Some ways out leave the settings closed as well, and the next round begins with a button
        // inside them.
        if (!IsModalOpen(ModalsType::SettingsModal)) Play("push Menu; until SettingsModal; wait 1");
    }
}

TEST_F(Settings, TheRemindersFollowTheDeviceAndLeadToItsSettingsAfterARefusal) {
    // A switch that is on is drawn without grey. The start value of 1 makes a switch that is not
    // found count as off.
    const auto isOn = [this] {
        float grey = 1;
        scene.Visit([&](engine::SceneObject& object) {
            if (object.Path().ends_with("Switches/Notifications"))
                grey = object.GetComponent<engine::CanvasGroup>()->grey;
        });
        return grey == 0;
    };
    EXPECT_TRUE(isOn());
    Service<AndroidPermissionsController>()->Revoke(Permission::PostNotifications);
    Play("back; wait 1; push Menu; until SettingsModal; wait 1");
    EXPECT_FALSE(isOn());
    // Tapping the switch without the permission leads through two further choices, after which
    // switch and permission must agree again.
    Play("push Switches/Notifications; push Permissions/Choice0; wait 1; push Card/Decline; wait 1");
    EXPECT_TRUE(isOn());
    EXPECT_TRUE(Service<AndroidPermissionsController>()->HasPermission(Permission::PostNotifications));
    Play("push Switches/Notifications; wait 0.5");
    EXPECT_FALSE(isOn());
}

TEST_F(Settings, APageIsOfferedOnceTheTableNamesIt) {
    EXPECT_FALSE(IsShown("Pages/Community"));
    const auto pages = std::make_shared<SocialConfig>();
    pages->GameFacebookUrl = "https://page";
    // Replaces the rows of the social table while the game runs. Only the address that is set
    // brings up its button; the other page stays hidden.
    dynamic_cast<Config&>(*Service<IConfig>()).SetRows<SocialConfig>({{"default", pages}});
    Play("back; wait 1; push Menu; until SettingsModal; wait 1");
    EXPECT_TRUE(IsShown("Pages/Page"));
    EXPECT_FALSE(IsShown("Pages/Community"));
}

TEST_F(Settings, ADeletedAccountEndsInANewPlayerAndAFailedDeletionChangesNothing) {
    Play("push Links/Delete; wait 1; back; gone DeleteAccount; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::SettingsModal));
    // The deletion is confirmed twice and then refused by the server. The coins must be untouched,
    // and ShouldNotRestart must not be left set, or the later restart could be held back.
    Play("answer Deletion Fail; push Links/Delete; push Answers/Yes; push Answers/Yes; push Content/Ok");
    EXPECT_FALSE(Service<ResetPlayer>()->ShouldNotRestart);
    EXPECT_EQ(Coins(), 4321);

    Play("answer Deletion Accept; push Links/Delete; push Answers/Yes; push Answers/Yes");
    // Back is pressed on the final message to show that it cannot be dismissed: the restart button
    // must still be there to push.
    Play("until Done/Restart; back; push Done/Restart");
    AwaitRestart();
    EXPECT_EQ(Coins(), 1000);
}

TEST_F(Settings, APictureFollowsTheDevicesLanguageWhereOneIsDrawn) {
    const PlatformFacts before = PlatformUtil::Facts();
    const std::pair<SystemLanguage, const char*> cases[] = {{SystemLanguage::German, "settings_greeting_DE"},
                                                            {SystemLanguage::French, "settings_greeting"}};
    // German has a picture of its own, so the name ends in _DE; French has none and falls back to
    // the plain one.
    for (const auto& [language, picture] : cases) {
        PlatformFacts facts = before;
        facts.language = language;
        PlatformUtil::SetFacts(facts);
        engine::SceneObject& view =
            engine::Asset<engine::Template>("settings/Community")->Instantiate(&Screens().Owner());
        Step(2);
        EXPECT_EQ(view.Find("Greeting")->GetComponent<engine::Image>()->sprite.Name(), picture);
        view.Destroy();
    }
    // The facts are set through a static call and not through the fixture, so the French of the
    // last case is taken out again here.
    PlatformUtil::SetFacts(before);
}

TEST_F(Settings, WhatNeedsAServerSaysSoWhenThereIsNone) {
    Play("offline; wait 12");
    // Each round waits until the notice is gone; otherwise the next one could take the old notice
    // for its own.
    for (const std::string button : {"Me/Account", "Me/Edit", "Services/Help", "Links/Reset", "Links/Delete"}) {
        Play("push " + button + "; until NoConnectionModal; push Content/Ok; gone NoConnectionModal");
    }
    Play("online; wait 12; push Links/Reset; push Content/Ok");
    AwaitRestart();
    EXPECT_EQ(Coins(), 1000);
}

}  // namespace Zelk
