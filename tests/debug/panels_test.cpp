/*
 * Plays through the debug panels as a tester would: it opens them on the debug screen, types into
 * their rows, taps their buttons and then asks the game's services, or the screen, what has
 * changed. The fixture launches a developers' build and offers the steps that the cases share.
 * Order matters throughout: a level to start from is set before the launch, the debug screen must
 * have arrived before a panel is shown, and listeners are in place before the action they are to
 * hear.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "base/File.h"
#include "core/device/MultiDevice.h"
#include "debug/panels/DebugPanelController.h"
#include "debug/saves/LocalSavesManager.h"
#include "debug/screen/DebugScreenController.h"
#include "engine/app/Clipboard.h"
#include "engine/ui/Keyboard.h"
#include "engine/ui/TextInput.h"
#include "events/race/RaceEventManager.h"
#include "level/LevelMessages.h"
#include "match3/rules/replay/ReplayLevelSystem.h"
#include "meta/city/wonders/WondersManager.h"
#include "meta/episodes/EpisodicScenesManager.h"
#include "meta/quests/QuestManager.h"
#include "player/ILocationManager.h"
#include "player/IPlayerManager.h"
#include "player/Journey.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "support/HeardEvents.h"
#include "support/game/Playing.h"

namespace Zelk {

using testing::HasSubstr, testing::ElementsAre;

class DebugPanels : public Playing {
protected:
    // The journey is prepared before Launch, so the game already starts at the wanted level. Level
    // 1 needs no preparation.
    void StartForDevelopers(int level = 1) {
        if (level > 1) Journey::GoOnFrom(level);
        Launch(BuildFlags{.ZelkLog = true, .ZelkDebug = true});
        ASSERT_TRUE(Tap("Dev") && Arrive());
    }
    DebugScreenController& OpenScreen() {
        Screens().ShowScreen(ScreenType::DebugScreen);
        // EXPECT_TRUE and not ASSERT_TRUE, as a fatal assertion can only stand in a function that
        // returns void.
        EXPECT_TRUE(WaitUntil([&] { return IsShown("Panels/Debug"); }, 5) && Arrive());
        return *scene.FindComponent<DebugScreenController>();
    }
    void OpenPanel(const std::string& id) { OpenScreen().ShowPanel(id); }
    // Finds the field by the end of its path, so Type("Coins", "250") fills the first one that
    // ends with "Coins/Field". The old text is emptied first, or the new one would be added to it,
    // and leaving the field ends the input before the next step. A missing row fails the test but
    // doesn't stop it.
    void Type(const std::string& row, const std::string& text) {
        for (auto* input : scene.FindComponent<DebugScreenController>()->GetComponentsInChildren<engine::TextInput>()) {
            if (!input->Owner().Path().ends_with(row + "/Field")) continue;
            input->Focus();
            input->SetText("");
            engine::Keyboard::Type(text);
            input->Unfocus();
            return Step();
        }
        ADD_FAILURE() << "no field in " << row;
    }
};

TEST_F(DebugPanels, TheHudLeadsToThePanelsAndBackWalksTheStack) {
    StartForDevelopers();
    const int64_t coins = Coins();
    ASSERT_TRUE(Tap("Area/Toggle") && Tap("Panel/Give"));
    // The coins count as soon as they are given, before the modal with the reward is collected.
    EXPECT_EQ(Coins(), coins + 100);
    ASSERT_TRUE(WaitUntil([&] { return IsModalOpen(ModalsType::CurrenciesRewardModal); }, 5));
    Play("wait 2; push Reward/Collect");
    ASSERT_TRUE(WaitUntil([&] { return !IsModalOpen(ModalsType::CurrenciesRewardModal); }, 10));

    ASSERT_TRUE(Tap("Panel/Debug"));
    ASSERT_TRUE(Tap("quests") && Tap("Objectives"));
    EXPECT_THAT(TextOf("quest objectives/Rows/Paragraph"), HasSubstr("Objective Uid: "));
    EXPECT_FALSE(IsShown("Panels/quests"));
    // The first tap goes back from the objectives to the quests, the second to the menu. Only the
    // third, below, leaves the screen.
    ASSERT_TRUE(Tap("Safe/Close") && Tap("Safe/Close"));
    EXPECT_EQ(TextOf("Safe/Title"), "Debug");
    ASSERT_TRUE(Tap("Safe/Close"));
    EXPECT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; }, 5));
}

TEST_F(DebugPanels, TheIconOfARaceAddsAndSetsItsScore) {
    StartForDevelopers(32);
    Play("race foodcarnival join; wait 2; push foodcarnival_hud/Body/Testers/Debug");
    // Looks the race up anew on every call, so no check relies on an older result.
    const auto race = [&] { return FindRace(launcher->Game().WidestContext(), "foodcarnival"); };
    // The field keeps its 1: added twice it makes 2, and Set then replaces the sum by 1.
    Play("push Tools/Score; type 1; push Tools/Add; wait 1; push Tools/Add; wait 1");
    EXPECT_EQ(race()->CurrentScore(), 2);
    Play("push Tools/Set; wait 1");
    EXPECT_EQ(race()->CurrentScore(), 1);
}

TEST_F(DebugPanels, APlayerFindsNoWayIn) {
    Start();
    Wait(1);
    EXPECT_FALSE(IsShown("HudPanel"));
}

TEST_F(DebugPanels, EachOpens) {
    StartForDevelopers(30);
    DebugScreenController& panels = OpenScreen();
    for (const auto& [id, order, panel] : base::Registry<DebugPanel>::All()) {
        // Panels outside the menu are left out. They may need something chosen first, as the
        // objectives need a quest.
        if (!panel.isInMenu) continue;
        panels.ShowPanel(id);
        Wait(0.2);
        EXPECT_EQ(TextOf("Safe/Title"), id);
        EXPECT_TRUE(IsShown(id + "/Rows"));
        // Back to the menu before the next panel, so that the stack doesn't grow with each turn of
        // the loop.
        panels.OnBackClicked();
        Step(2);
    }
}

TEST_F(DebugPanels, TestersSeeWhatAThemeCanDressUntilTheyHaveSeenIt) {
    StartFrom(12);
    Play("themeplaces on; push Level/Play; until Content/Play; wait 1");
    EXPECT_EQ(TextOf("StartLevelModal/Panel/Close/Mark/Name"), "CloseButton");
    Play("push Content/Play; board; wait 1");
    EXPECT_EQ(TextOf("Top/Mascot/Mark/Name"), "LevelCanvas_Top_Ruvedu");
    EXPECT_FALSE(IsShown("Mascot/Figure"));
    EXPECT_TRUE(IsShown("Scenery/Place/Mark"));
    // The marks go and the figure returns while the level is still being played.
    Play("themeplaces off; wait 0.1");
    EXPECT_TRUE(IsShown("Mascot/Figure"));
    EXPECT_FALSE(IsShown("Mascot/Mark"));
    EXPECT_FALSE(IsShown("Scenery/Place/Mark"));
}

TEST_F(DebugPanels, TheWalletTakesAmountsAndIsWipedTwice) {
    StartForDevelopers();
    OpenPanel("wallet");
    ASSERT_TRUE(Tap("Coins/+1"));
    // A typed amount replaces the one in the wallet: 250, whatever the tap before has added.
    Type("Coins", "250");
    EXPECT_EQ(Coins(), 250);
    // A negative amount is ignored and the last good one stays.
    Type("Coins", "-5");
    EXPECT_EQ(Coins(), 250);
    // The second round wipes a wallet that is empty already, which must work as well.
    for (int time = 0; time < 2; time++) {
        ASSERT_TRUE(Tap("Wipe all"));
        EXPECT_EQ(Coins(), 0);
        EXPECT_EQ(Lives(), 0);
        EXPECT_EQ(Things().GetBoosterAmount("shovel"), 0);
    }
}

TEST_F(DebugPanels, AJumpPassesTheLevelsBefore) {
    StartForDevelopers();
    // Heard from before the jump on. The reference fills up as messages come in, so it can be
    // watched while waiting.
    const auto& started = Hear<LevelStarted>();
    OpenPanel("match-3");
    Type("How many", "3");
    // The number is a goal and not an addition: two taps with 3 leave 3 stars and not 6.
    ASSERT_TRUE(Tap("Complete") && Tap("Complete"));
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), 3);
    EXPECT_EQ(Service<ILocationManager>()->GetLevelStage("level3"), int(Stage::Complete));
    // The case of the name doesn't matter. The stage after the colon counts from 1 and the message
    // counts from 0, so 2 is heard as stage 1.
    Type("Go to level", "LEVEL12:2");
    ASSERT_TRUE(Tap("Play"));
    ASSERT_TRUE(WaitUntil([&] { return !started.empty(); }, 20));
    EXPECT_EQ(started[0].levelUid, "level12");
    EXPECT_EQ(started[0].stage, 1);
    const auto road = Service<ILocationManager>()->MainProgression();
    EXPECT_EQ(road->GetLastUnlockedLevel(), "level12");
    // One star for each of the 11 levels before level12; the 3 passed earlier are not counted
    // twice.
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), 11);
}

TEST_F(DebugPanels, AJumpLeadsToTheCityOfAnEventAndItsWondersAreRestored) {
    StartForDevelopers(56);
    Play("days 0.5; wait 3");
    OpenPanel("wonders");
    ASSERT_TRUE(Tap("amsterdam_windmill/Restore to here"));
    EXPECT_TRUE(Service<WondersManager>()->IsWonderRestored("amsterdam_windmill"));
    OpenPanel("match-3");
    Type("Go to level", "amsterdam9");
    ASSERT_TRUE(Tap("Play"));
    EXPECT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::PopupCityScreen; }, 20));
    // The level before the target has been passed, while the target itself is still untouched.
    EXPECT_GT(Service<ILocationManager>()->GetLevelStage("amsterdam8"), 0);
    EXPECT_EQ(Service<ILocationManager>()->GetLevelStage("amsterdam9"), 0);
}

TEST_F(DebugPanels, ScenesAreBuiltUpToATask) {
    StartForDevelopers();
    OpenPanel("scenes");
    ASSERT_TRUE(Tap("Complete scenes up to this"));
    EXPECT_EQ(Service<EpisodicScenesManager>()->CurrentScene(), "coast");
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), 0);
}

TEST_F(DebugPanels, ASlotBringsAnEarlierStateBackAndTheServerDoesNotUndoIt) {
    StartForDevelopers(5);
    SetCoins(123);
    OpenPanel("saves");
    ASSERT_TRUE(Tap("New slot") && Tap("Save 1"));
    // From here to ForceSave the state moves away from the slot, and the wait lets the server
    // receive the newer one. Loading then has to win over a server that knows 4000 coins.
    SetCoins(4000);
    Service<IPlayerManager>()->Player()->PlayerDO().LevelStates[4]->Stage = 1;
    Service<IPlayerManager>()->ForceSave();
    Wait(2);
    ASSERT_TRUE(Tap("Load 1"));
    // Loading a slot restarts the game, so nothing can be read until it has arrived again.
    ASSERT_TRUE(WaitUntil([&] { return !launcher->Game().IsRestarting(); }, 5) && Arrive());
    // Time for the server's state to come in. Without it the check could pass before anything had
    // a chance to undo the slot.
    Wait(2);
    EXPECT_EQ(Coins(), 123);
    EXPECT_EQ(Service<ILocationManager>()->MainProgression()->GetLastUnlockedLevel(), "level5");
}

TEST_F(DebugPanels, AnOldListOfSlotsIsTakenOverWithinItsFolder) {
    base::WriteFile(folder / "secret", "not a save");
    std::filesystem::create_directories(folder / "slots");
    base::WriteFile(folder / "slots/old.bin", "bytes");
    // A list in the old form, where a slot names its own file. The first name leads out of the
    // folder and the second to a file inside it.
    base::WriteFile(
        folder / "slots/Slots.json",
        R"({"Slots":[{"Name":"A","FileName":"../secret"},{"Name":"B","FileName":"old.bin","Version":"1"}]})");
    LocalSavesManager saves(folder / "slots");
    saves.LoadSlots();
    ASSERT_EQ(saves.Slots().size(), 2u);
    EXPECT_EQ(saves.Slots()[1].Name, "B");
    EXPECT_EQ(base::ReadFile(folder / "slots" / saves.Slots()[1].FileNameDataFile()), "bytes");
    // Slot A stays in the list without data, since its file was not taken from outside, and that
    // file is left where it was.
    EXPECT_FALSE(std::filesystem::exists(folder / "slots" / saves.Slots()[0].FileNameDataFile()));
    EXPECT_TRUE(std::filesystem::exists(folder / "secret"));
    // What was taken over is gone under its old name, and so is the old list, so it can't be taken
    // over a second time.
    EXPECT_FALSE(std::filesystem::exists(folder / "slots/old.bin"));
    EXPECT_FALSE(std::filesystem::exists(folder / "slots/Slots.json"));
    const auto meta = base::ReadFile(folder / "slots" / saves.Slots()[1].FileNameMetaFile());
    EXPECT_THAT(*meta, Not(HasSubstr("\"FileName\"")));
}

TEST_F(DebugPanels, AQuestIsFinishedAndBeginsAnew) {
    StartForDevelopers(45);
    OpenPanel("quests");
    // A copy taken once, which still has to report every later state; it is no snapshot. The
    // second round shows that a quest can be finished again after it was reopened.
    const Quest quest = *Service<QuestManager>()->GetQuest("winning_run");
    for (int time = 0; time < 2; time++) {
        ASSERT_TRUE(Tap("Finish"));
        EXPECT_EQ(quest.GetState(), QuestState::AllObjectivesClaimed);
        ASSERT_TRUE(Tap("Unfinish"));
        EXPECT_EQ(quest.GetState(), QuestState::InProgress);
        EXPECT_TRUE(quest.GetObjectiveInProgress());
    }
}

TEST_F(DebugPanels, AGiftIsBoughtAndShared) {
    StartForDevelopers(5);
    OpenPanel("social");
    Wait(1);  // the inbox comes
    ASSERT_TRUE(Tap("Buy and share a gift") && Tap("Card/Accept"));
    EXPECT_TRUE(Tap("Answers/Accept")) << "the server has refused it";
}

TEST_F(DebugPanels, AnInvitationReachesTheOtherAccountAndCanBeDeleted) {
    StartForDevelopers();
    // Both ids belong to the first account and are read before the change, when the services still
    // answer for it.
    const std::string first = Service<MultiDevice>()->GetUserId();
    const std::string profile = Service<BrainCloudManager>()->ProfileId();
    // A new user id is followed by a restart, so that the game runs under the other account. The
    // panel has to be opened again after that.
    const auto changeTo = [&](const std::string& userId) {
        Service<MultiDevice>()->SetUserId(userId);
        Play("restart; wait 3");
        OpenPanel("social");
        Wait(1);  // the inbox comes, and the panel is told anew
    };
    changeTo(std::string(32, 'b'));
    Type("Other player", profile);
    ASSERT_TRUE(Tap("Befriend"));
    changeTo(first);
    EXPECT_THAT(TextOf("social/Rows/Paragraph"), HasSubstr("Event=AcceptFriendShip\nFrom="));
    ASSERT_TRUE(Tap("Delete"));
    // Fetches the inbox again, so a message that had only vanished from the panel would return.
    Play("push Fetch; wait 1");
    ASSERT_TRUE(WaitUntil([&] { return !IsShown("Delete"); }, 5));
}

TEST_F(DebugPanels, AnEventOfAnalyticsIsSentAsItWasTyped) {
    StartForDevelopers();
    // Must exist before Send is tapped to hear the event.
    support::HeardEvents heard;
    OpenPanel("analytics");
    Type("debug_source", "shop");
    ASSERT_TRUE(Tap("Send"));
    EXPECT_THAT(heard.Values("AdWatchFailed", "debug_source"), ElementsAre("shop"));
}

TEST_F(DebugPanels, APastedReplayListsItsTurns) {
    StartForDevelopers();
    ReplayLevelSystem replay;
    replay.Records.push_back({PlayerAction::Swap, {}, {{2, 1}, {2, 0}}});
    engine::Clipboard::SetText(replay.GetReplayDataAsString());
    OpenPanel("replay");
    ASSERT_TRUE(Tap("Paste"));
    EXPECT_THAT(TextOf("Rows/Paragraph"), HasSubstr("1. Swap [2,1] [2,0]"));
}

}  // namespace Zelk
