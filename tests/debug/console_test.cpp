/*
 * Drives the developer tools from the outside: console lines, the debug screen, a list sandbox,
 * local entries, a tool that loads tables, and a pretended bundle download. The cases on the
 * DebugViews fixture play in the real game and wait for a screen before they look at it, except
 * the first two, which only hand lines to the console. An error that a step is going to log is
 * announced with support::ExpectError before that step. The download case runs without the game,
 * on a context of its own, and moves the frames by hand.
 */
#include "assets/bundles/AssetBundleManager.h"
#include "base/Frame.h"
#include "config/CurrentBundleVersion.h"
#include "config/tables/Boosters.h"
#include "core/context/IncrementalContext.h"
#include "debug/console/InputConsole.h"
#include "debug/data/ConfigLoaderTool.h"
#include "debug/data/LocalConfig.h"
#include "debug/device/EditorLocationBundleLoadingSimulator.h"
#include "engine/app/Clipboard.h"
#include "engine/scene/Template.h"
#include "engine/ui/Keyboard.h"
#include "match3/rules/replay/ReplayLevelSystem.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "support/game/Playing.h"
#include "ui/widgets/lists/LoopScroll.h"

namespace Zelk {

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty;

class DebugViews : public Playing {
protected:
    // Puts a view straight under the modals, so it can be tried without the screens that normally
    // lead to it.
    engine::SceneObject& Show(const char* view) {
        return engine::Asset<engine::Template>(view)->Instantiate(scene.Find("Interface/Modals"));
    }
};

TEST_F(DebugViews, TheConsoleSwitchesObjectsAndSaysWhatIsWrong) {
    auto& top = engine::SceneObject::Create("Top");
    engine::SceneObject::Create("Lamp", &top);
    auto& second = engine::SceneObject::Create("Lamp", &top);
    // The rows run in order on the same two lamps, so an answer depends on the rows before it.
    // Both lamps exist when "actgo Lamp" says that none was found: neither has been switched off
    // yet. Object names are matched with their case, as "lamp" shows, while the command word is
    // not, as "DEACTGO" shows.
    const std::pair<std::string, std::string> talk[] = {
        {"actgo", "actgo got null or empty argument"},
        {"actgo a b c", "actgo got wrong argument a b c, more than 2 words"},
        {"actgo Lamp some", "actgo got wrong argument Lamp some, mode some is not supported"},
        {"actgo Lamp", "Failure! No Lamp found in hierarchy"},
        {"deactgo lamp", "Failure! No lamp found in hierarchy"},
        {"DEACTGO Lamp first", "Success! Lamp turned off. Path /Top/Lamp"},
        {"deactgo Lamp", "Success! All Lamp set inactive"},
        {"actgo Lamp first", "Success! Lamp set active. Path /Top/Lamp"}};
    // Two spaces are added to the input, yet the first line of the answer is the input without
    // them, so the line is trimmed before it is echoed.
    for (const auto& [input, answer] : talk) EXPECT_THAT(ExecuteConsoleLine(input + "  "), ElementsAre(input, answer));
    // The last row switched on a single lamp, the one created earlier, so this one must still be
    // off.
    EXPECT_FALSE(second.Active());

    // An unknown command logs an error and gives no lines, not even its own echo. Blank input
    // gives no lines either.
    support::ExpectError("Unknown command: crawler");
    EXPECT_THAT(ExecuteConsoleLine("crawler"), IsEmpty());
    EXPECT_THAT(ExecuteConsoleLine("   "), IsEmpty());
}

TEST_F(DebugViews, TheConsoleReadsAReplayBack) {
    ReplayLevelSystem replay;
    // One swap from [2,1] to [2,0]. It has index 0 here, but the listing counts turns from 1.
    replay.Records.push_back({PlayerAction::Swap, {}, {{2, 1}, {2, 0}}});
    engine::Clipboard::SetText(replay.GetReplayDataAsString());
    EXPECT_THAT(ExecuteConsoleLine("replay"), ElementsAre("replay", HasSubstr("1. Swap [2,1] [2,0]")));
    // The clipboard still holds the good replay, so this fails only because a text given as the
    // argument is used in its place.
    EXPECT_THAT(ExecuteConsoleLine("replay AAAA"), ElementsAre("replay AAAA", HasSubstr("no replay text")));
}

TEST_F(DebugViews, ABuildWithTheLogHasAConsoleToTypeIn) {
    Launch(BuildFlags{.ZelkLog = true});
    ASSERT_TRUE(Arrive());
    Service<MessageDispatcher>()->TriggerEvent(OpenConsoleClicked{});
    // The console has to be there before the keys are typed.
    Step();
    engine::Keyboard::Type("?");
    ASSERT_TRUE(Tap("Box/Enter"));
    // The question mark appears as it was typed and then again as --help, the command it stands
    // for.
    EXPECT_THAT(TextOf("History/Lines"), HasSubstr("> ?\n> --help\n"));
    EXPECT_THAT(TextOf("History/Lines"), HasSubstr("deactgo [first|all] : deactivate gameobject"));
    for (const char* line : {"actgo", "deactgo"}) {  // one after the other, without a tap between them
        engine::Keyboard::Type(line);
        // Enter has to leave the field ready for typing, or the second command would get lost.
        engine::Keyboard::Press(engine::Key::Enter);
        Step(2);
    }
    EXPECT_THAT(TextOf("History/Lines"), HasSubstr("> deactgo got null or empty argument"));
    ASSERT_TRUE(Tap("Box/Close"));
    EXPECT_FALSE(IsShown("History/Lines"));
}

TEST_F(DebugViews, TheDebugScreenCopiesTheIdAndLeadsBack) {
    Launch(BuildFlags{.ZelkDebug = true});
    // The choice of a server comes before the game loads, so Arrive can succeed only after this
    // tap.
    ASSERT_TRUE(Tap("Prod"));
    ASSERT_TRUE(Arrive());
    Screens().ShowScreen(ScreenType::DebugScreen);
    ASSERT_TRUE(WaitUntil([&] { return IsShown("UserIdVersion"); }, 5) && Arrive());
    ASSERT_TRUE(Tap("UserIdVersion"));
    EXPECT_EQ(engine::Clipboard::Text(), Service<IAccountManager>()->UserId());
    EXPECT_THAT(TextOf("Version"), HasSubstr("v" + CurrentBundleVersion::GetVersion() + "("));
    ASSERT_TRUE(Tap("Safe/Close"));
    EXPECT_TRUE(WaitUntil([&] { return Screens().ShownScreen() == ScreenType::EpisodeScreen; }, 5));
}

TEST_F(DebugViews, APlayersBuildRefusesTheDebugScreen) {
    StartFrom(2);
    support::ExpectError("this build has no debug screen");
    Screens().ShowScreen(ScreenType::DebugScreen);
    // Gives a screen that opened in spite of the refusal the time to show up. Without the wait the
    // checks below could pass too early.
    Wait(3);
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::EpisodeScreen);
    EXPECT_FALSE(IsShown("UserIdVersion"));
}

TEST_F(DebugViews, TheSandboxRemovesRowsAndRefills) {
    StartFrom(2);
    // A reference to the live rows: it shows the removal and the refill without being fetched
    // again.
    const auto& rows = Show("debug/ListSandbox").GetComponentInChildren<LoopScroll>()->contentModel;
    Step(2);
    ASSERT_TRUE(Tap("Actions/Remove"));
    EXPECT_EQ(std::any_cast<std::string>(rows.at(0).model), "p1_i1");
    // The size is read with no Step in between, so the shortcut must refill the list at once.
    engine::Keyboard::Shortcut('r');
    EXPECT_EQ(rows.size(), 34u);
}

TEST_F(DebugViews, LocalEntriesFollowTheLocation) {
    StartFrom(2);
    // Rules out that the two are equal merely because both are empty.
    EXPECT_NE(Service<LocalConfig>()->LoadedLocationUid(), "");
    EXPECT_EQ(Service<LocalConfig>()->LoadedLocationUid(), Service<IPlayerManager>()->CurrentLocationUid());
}

TEST_F(DebugViews, AToolGetsTheServersTablesAndTheGameKeepsItsOwn) {
    StartFrom(2);
    // Published when the game has already started, so the running game has its own tables by now
    // and only the tool asks for the new one.
    Play(R"(server publish BoosterConfig {"saw":{"Name":"Saw"}})");
    const auto shipped = engine::Folders::Data() / "Configs";
    const auto loading = ConfigLoaderTool::Load(launcher->Game().WidestContext(), {shipped, folder / "tool"});
    ASSERT_TRUE(WaitUntil([&] { return loading.IsDone(); }, 5));
    EXPECT_TRUE(loading.Get()->Get<BoosterConfig>("saw"));
    EXPECT_FALSE(Service<IConfig>()->Get<BoosterConfig>("saw"));
    EXPECT_EQ(ConfigLoaderTool::PrunePath(shipped), "Assets/Configs");
}

TEST(PretendedDownloads, ArriveOnceAfterTenSeconds) {
    const auto messages = std::make_shared<MessageDispatcher>();
    const auto context = std::make_shared<IncrementalContext>();
    context->AddServiceToRegister<MessageDispatcher>(messages);
    context->RegisterContext();
    EditorLocationBundleLoadingSimulator simulator(*context);
    std::vector<std::string> arrived;
    messages->AddListener<BundleBgLoadedEvent>(
        &simulator, [&](const BundleBgLoadedEvent& bundle) { arrived.push_back(bundle.BundleName); });
    // Ten frames of 0.1 seconds make a second, so wait(9) is 90 frames and takes no real time.
    const auto wait = [](int seconds) {
        for (int frame = 0; frame < seconds * 10; frame++) base::Frame::Step(0.1);
    };

    // The same name twice in one request must still arrive once.
    simulator.DownloadBundleInBackground({"rome", "rome"});
    // The checks stand at 9 and 11 seconds, a second to either side of the ten, so rounding in the
    // sum of the 0.1 steps can't decide them.
    wait(9);
    EXPECT_FALSE(simulator.IsBundleLoaded("rome"));
    wait(2);
    EXPECT_TRUE(simulator.IsBundleLoaded("rome"));
    // A bundle that is already loaded is asked for again. Eleven seconds would be enough for a
    // second arrival, and the list must still hold one name.
    simulator.DownloadBundleInBackground({"rome"});
    wait(11);
    EXPECT_THAT(arrived, ElementsAre("rome"));
    // The frame clock is shared and has moved by 22 seconds, so it is put back for the tests that
    // follow.
    base::Frame::Reset();
}

}  // namespace Zelk
