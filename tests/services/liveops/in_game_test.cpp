/*
 * Runs the whole game and checks its live-ops side: config overrides read from a dashboard file,
 * in-app messages held back by a gate, image popups, and variables of a fixed kind. Each test
 * changes an input first, by a file, a tracked event or a direct call, lets the game run for a
 * moment, and then looks at the config, the scene or the recorded events. Timing is part of what
 * is tested, for several checks expect a change that is already known to be still waiting.
 */
#include "base/File.h"
#include "config/IConfig.h"
#include "config/tables/Boosters.h"
#include "hud/liveops/InterstitialController.h"
#include "services/liveops/LeanplumManager.h"
#include "support/SinkRecords.h"
#include "support/game/Playing.h"

namespace Zelk {

namespace {

class LiveOpsInGame : public Playing {
protected:
    void ShowPicture(const std::string& address, std::vector<InterstitialButton> buttons = {}) {
        Service<IInterstitialPopups>()->Display(
            {.UniqueID = "test", .ImagePath = address, .buttons = std::move(buttons)});
        // Leaves the popup time to appear, or to be refused, before the caller looks at the scene.
        Wait(0.5);
    }
    bool HasPopup() { return scene.FindComponent<InterstitialController>(); }
    std::string ShovelPicture() { return Service<IConfig>()->Get<BoosterConfig>("shovel")->Thumbnail; }
};

TEST_F(LiveOpsInGame, AnOverrideShowsAfterTheNextChangeOfScreensAndHoldsOffline) {
    StartFrom(2);
    // Below Config_Overrides come table, row and field, so this replaces the Thumbnail of the
    // shovel row alone.
    base::WriteFile(
        folder / "liveops/dashboard.json",
        R"({"variables": {"Config_Overrides": {"BoosterConfig": {"shovel": {"Thumbnail": "icon_gift"}}}}})");
    Analytics::SetUserProperty("player_segment", "fans");
    Wait(0.2);
    // The old picture must still be in force here, since an override waits for the next change of
    // screens.
    EXPECT_EQ(ShovelPicture(), "booster_shovel");
    Screens().ShowScreen(ScreenType::EarthScreen);
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(ShovelPicture(), "icon_gift");

    // With the file gone and the network off, the restarted game can have the override only from
    // what it kept itself.
    std::filesystem::remove(folder / "liveops/dashboard.json");
    Play("offline; restart; wait 0.1");
    ASSERT_TRUE(Arrive(30));
    EXPECT_EQ(ShovelPicture(), "icon_gift");
}

TEST_F(LiveOpsInGame, AShippedMessageWaitsForTheGateAlsoAfterARestart) {
    StartFrom(2);
    Play("restart; wait 0.1");
    ASSERT_TRUE(Arrive());
    Play("track lost_level_streak 2; wait 0.3");
    EXPECT_TRUE(Service<LeanplumManager>()->HasInAppMessages());
    EXPECT_FALSE(HasPopup());
    // The result is held without waiting for it, because the tap on the popup's area is what
    // brings it to an end.
    const auto showing = Service<LeanplumManager>()->ShowInAppMessages();
    ASSERT_TRUE(Tap("Areas/Area"));
    Wait(0.2);
    EXPECT_TRUE(showing.IsDone());
    EXPECT_FALSE(HasPopup());
    EXPECT_THAT(support::TextsAt(support::SinkRecords(folder, "liveops", "messageAction"), "/action"),
                testing::ElementsAre("giftingItems"));

    Play("track positive_rate; wait 0.3");
    EXPECT_FALSE(HasPopup()) << "the gate has closed again";
    Play("liveops; until Areas/Area; back; wait 0.2");
    EXPECT_FALSE(HasPopup());
}

TEST_F(LiveOpsInGame, EveryPopupCanBeLeftAndClosesOnlyItself) {
    support::ExpectError("Image not found: /etc/passwd");
    support::ExpectError("Image not found: file:///etc/passwd");
    support::ExpectError("Action failed to execute for Interstitial with id=<test>");
    StartFrom(2);
    for (const char* address : {"/etc/passwd", "file:///etc/passwd"}) ShowPicture(address);
    EXPECT_FALSE(HasPopup());

    ShowPicture("https://pictures.mossgate.example/liveops/shop.png");
    // Lies over the shop popup and has a button that throws. The tap must still close this one,
    // and HasPopup then finds the one beneath.
    ShowPicture("https://pictures.mossgate.example/liveops/helping_hand.png",
                {{0, 0, 1, 1, [] { throw base::NotFound("no such action"); }}});
    ASSERT_TRUE(Tap("Areas/Area"));
    Wait(0.2);
    EXPECT_TRUE(HasPopup());
    ASSERT_TRUE(Tap("Shown/Panel/Close")) << "one without touch areas has its close button, asked for or not";
    Wait(0.2);
    EXPECT_FALSE(HasPopup());
}

TEST_F(LiveOpsInGame, AVariableKeepsItsKind) {
    support::ExpectError("\"lives\" was already defined with a different kind");
    support::ExpectError("Default value for \"flag\" not recognized or supported");
    StartFrom(2);
    const auto liveOps = Service<LeanplumManager>();
    // The first definition settles kind and value: a later default of 7 still reads 5, while text
    // or an asset bundle under the same name gets null.
    EXPECT_EQ(*liveOps->GetOrDefineVariable("lives", 5), 5);
    EXPECT_EQ(*liveOps->GetOrDefineVariable("lives", 7), 5);
    EXPECT_EQ(liveOps->GetOrDefineVariable("lives", "five"), nullptr);
    EXPECT_EQ(liveOps->GetOrDefineVariable("flag", true), nullptr);
    EXPECT_EQ(liveOps->GetOrDefineAssetBundle("lives", "art/ui"), nullptr);

    int changes = 0;
    liveOps->OnGroupChanged.Add([&](const std::string&, const GroupData&) { changes++; });
    for (const char* mood : {"grey", "sunny"}) liveOps->UpdateGroup("Weather", {{{"mood", mood}}, {}});
    EXPECT_EQ(changes, 2);
    EXPECT_EQ(liveOps->TryGetCustomVarGroup("Weather")->values.at("mood"), "sunny");
}

}  // namespace

}  // namespace Zelk
