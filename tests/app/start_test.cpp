// The start, the background and the restart of the whole game.
#include "app/StartupChain.h"
#include "app/account/AppRestartOnRPCErrorDaemon.h"
#include "app/account/RPCErrorListener.h"
#include "backend/account/AccountManager.h"
#include "backend/transport/LocalTransport.h"
#include "core/commands/CustomActionCommand.h"
#include "core/commands/IAsyncCommandManager.h"
#include "core/device/ResetPlayer.h"
#include "core/log/BDebug.h"
#include "core/messages/MessageDispatcher.h"
#include "core/messages/SaveMessages.h"
#include "engine/app/Application.h"
#include "engine/audio/Audio.h"
#include "engine/ui/Button.h"
#include "level/LevelHand.h"
#include "player/IAccountManager.h"
#include "player/LocalGameSave.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "support/ExpectedErrors.h"
#include "support/HeardEvents.h"
#include "support/game/Playing.h"
#include "ui/audio/UserSettings.h"
#include "ui/themes/IThemeManager.h"

namespace Zelk {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class StartTest : public Playing {
protected:
    // Asks the game that runs now, so it needs a launch first. Call it again after a restart
    // instead of keeping the reference, as the new game may have other services.
    template <class T>
    T& Get() {
        return *launcher->Game().GameContext().Resolve<T>();
    }
    void Start() {
        Launch();
        ASSERT_TRUE(Arrive());
    }
    // The clock jumps while the game is paused, so on its return the game finds the whole absence
    // at once. The ten frames let it react.
    void StayAway(int seconds) {
        engine::Application::Paused(true);
        base::Clock::Simulate(base::Clock::Now() + std::chrono::seconds(seconds));
        engine::Application::Paused(false);
        Step(10);
    }
    // Queues a command without an action and gives it up to 60 frames. While the game is paused
    // the answer is false, and the probe is still in the queue.
    bool RunsBackgroundCommands() {
        auto command = std::make_shared<CustomActionCommand>("Probe", nullptr);
        Get<IAsyncCommandManager>().PushCmd(command);
        // A look into the inbox may be ahead of it.
        for (int frames = 0; frames < 60 && !command->IsFinished(); frames++) Step(1);
        return command->IsFinished();
    }
};

TEST_F(StartTest, TheChainTellsItsProgressAndItsTimesEntryByEntry) {
    // The debug flags add two entries, which stand at 15 and 17 counted from zero.
    EXPECT_EQ(StartupChain({}).size(), 23u);
    const auto debug = StartupChain({.ZelkLog = true, .ZelkDebug = true});
    ASSERT_EQ(debug.size(), 25u);
    EXPECT_EQ(debug[15].name + " " + debug[17].name, "LoadDebugConsoleCommand LoadDebugManagersCommand");

    std::string times;
    const int listener = base::ListenToLog([&](const base::LogLine& line) {
        if (line.text.starts_with("First picture")) times = line.text;
    });
    Launch(BuildFlags{});
    auto& runner = Get<ProgressCommandsManager>();
    std::vector<float> progress;
    // These begin the wrong way round: if neither moment is heard of, 1 < 0 fails below instead of
    // passing unnoticed.
    float atLogin = 0, atThemes = 1;
    runner.OnProgressEvent.Add([&](float now) { progress.push_back(now); });
    // The theme manager is listened to only once BootstrapCommand is done. Of several unlocked
    // themes the minimum keeps the earliest, while a later CustomActionCommand overwrites atLogin,
    // so the last one counts: 22 of 23 entries done.
    runner.OnCommandDone.Add([&](const CommandBase& entry) {
        if (entry.GetTrackingName() == "CustomActionCommand") atLogin = runner.GetProgress();
        if (entry.GetTrackingName() == "BootstrapCommand")
            Get<IThemeManager>().OnThemeUnlocked.Add([&] { atThemes = std::min(atThemes, runner.GetProgress()); });
    });
    EXPECT_TRUE(Arrive());
    base::StopListening(listener);
    EXPECT_FLOAT_EQ(atLogin, 22 / 23.0f);
    EXPECT_LT(atThemes, atLogin) << "the themes do not wait for the player";
    EXPECT_TRUE(std::ranges::is_sorted(progress));
    EXPECT_EQ(progress.back(), 1);
    EXPECT_EQ(std::ranges::count(times, '\n'), 23) << times;
    EXPECT_EQ(Get<IAccountManager>().LocalPlayer()->PlayerDO().Stats->SessionsNumber, 1);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(StartTest, AnalyticsHearsOfEachChangeOfScreensAsASequence) {
    // The temporary is gone at the end of this statement, before the game opens the same file.
    Preferences(folder / "preferences.json").SetInt("PT/UsersModThreshold", 100);
    std::vector<std::string> lines;
    const int listener = base::ListenToLog([&](const base::LogLine& line) { lines.emplace_back(line.text); });
    Launch();
    BDebug::Initialize(LogCat::Analytics);
    EXPECT_TRUE(Arrive());
    Step(200);
    Screens().ShowScreen(ScreenType::EarthScreen);
    EXPECT_TRUE(Arrive());
    BDebug::Initialize();
    base::StopListening(listener);
    // Each pattern may match any line, so this checks what is told but not in which order.
    for (const char* wanted :
         {"loading command:ShowScreen,context:CmdShowLoadingScreen,.*screen:LoadingScreen",
          "loading command:ShowScreen,.*screen:EpisodeScreen,prevScreen:LoadingScreen,.*seqId:2,step:0",
          "loading command:LoadingScreens_End,.*seqId:2", "fps_metric .*seqId:2,.*average_fps:(59|60),"})
        EXPECT_THAT(lines, testing::Contains(testing::ContainsRegex(wanted)));
    EXPECT_EQ(Get<Preferences>().GetInt("PT/UsersModThreshold"), 10) << "the table's, for the next start";
}

// In simulated time the publisher's number for the player ends in 50.
TEST_F(StartTest, OnlyItsShareOfPlayersTellsOfLoading) {
    // The number must be below the threshold: 50 < 51 tells, 50 < 50 does not, and with Enabled at
    // 0 even a threshold of 100 does not help.
    for (const auto& [threshold, isEnabled, tells] : {std::tuple(51, 1, true), {50, 1, false}, {100, 0, false}}) {
        // The game of the last turn has to end before its preferences are written from here.
        launcher.reset();
        {
            Preferences preferences(folder / "preferences.json");
            preferences.SetInt("PT/UsersModThreshold", threshold);
            preferences.SetInt("PT/Enabled", isEnabled);
        }
        // It listens before the launch, since the loading events come with the first frames.
        support::HeardEvents heard;
        Launch();
        Step(5);
        EXPECT_EQ(!heard.Lines("loading").empty(), tells) << threshold;
    }
}

// The last run has ended while it waited for its tables, and now the server takes a minute for everything.
TEST_F(StartTest, ASilentServerKeepsNobodyFromPlaying) {
    Preferences(folder / "preferences.json").SetInt("WaitForRPCCallFlag", 1);
    Network::Latency = 60;
    Launch();
    ASSERT_TRUE(Arrive(5));
    // He has arrived without a login, so the start did not wait for the server. Once the latency
    // is gone the login follows by itself, and the flag of the last run is cleared.
    EXPECT_FALSE(Get<BrainCloudManager>().IsAuthenticated());
    Network::Latency = 0;
    EXPECT_TRUE(WaitUntil([&] { return Get<BrainCloudManager>().IsAuthenticated(); }, 15));
    EXPECT_EQ(Get<Preferences>().GetInt("WaitForRPCCallFlag"), 0);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(StartTest, NewerTablesThatAreOnTheirWayDoNotHoldUpTheNextStart) {
    Start();
    Network::Latency = 2;
    Get<AccountManager>().Synchronize();
    Step(10);
    // The flag would make the next start take this run for one that ended while it waited. The
    // request is still on its way here, ten frames after it was sent.
    EXPECT_EQ(Get<Preferences>().GetInt("WaitForRPCCallFlag"), 0);
    Network::Latency = 0;
    // Three seconds at 60 frames each, so that the answer with its latency of two can come in
    // before the test ends.
    Step(3 * 60);
}

TEST_F(StartTest, OnlyAnArmedWatchdogRestartsAfterAConnectionError) {
    Network::IsOnline = false;
    Start();
    // Twelve seconds offline without the daemon bring no restart, which is what the second half is
    // compared with.
    Step(12 * 60);
    EXPECT_EQ(Get<Preferences>().GetInt("user/sessionCount"), 1);

    AppRestartOnRPCErrorDaemon daemon(launcher->Game().GameContext());
    RPCErrorListener listener(launcher->Game().GameContext());
    Get<RpcComm>().OnConnectionErrorDetails("refused");
    // The look after 8 seconds falls into this wait and finds no network. The game is online from
    // second 10: 50 more frames make 10.8 seconds, too early for the next look, and another 20
    // make 11.2, just past it.
    Step(10 * 60);
    EXPECT_EQ(TextOf("Ribbon/Title"), "Network problem");
    Network::IsOnline = true;
    Step(50);
    EXPECT_EQ(Get<Preferences>().GetInt("user/sessionCount"), 1) << "it looks after 8 seconds, then after 11";
    Step(20);
    EXPECT_EQ(Get<Preferences>().GetInt("user/sessionCount"), 2);
}

TEST_F(StartTest, TheServerHearsOfAWalletBelowZero) {
    support::ExpectError("Transaction tag is empty");
    Start();
    // One transaction causes both: without a tag it logs the expected error, and it spends more
    // than the wallet holds, which becomes an issue on the server.
    LevelHand::Services().Resolve<IWalletManager>()->MakeTransaction(Transaction().Spend("regular", 100000));
    Step(20);
    EXPECT_THAT(LocalTransport::Operate("issues"), HasSubstr("For wallet"));
}

TEST_F(StartTest, OnlyALongAbsenceLogsInAgainAndEveryReturnResumes) {
    Start();
    support::HeardEvents heard;
    int logins = 0, resumes = 0;
    Get<IAccountManager>().Authenticated.Add([&] { logins++; });
    Get<IAccountManager>().TriviaUpdated.Add([&](const TriviaFromServer&) { resumes++; });
    StayAway(599);  // the table allows ten minutes
    Step(20);
    EXPECT_EQ(std::pair(logins, resumes), std::pair(0, 1));
    EXPECT_TRUE(RunsBackgroundCommands());
    StayAway(600);
    // The second absence reaches the 600 seconds of the table and logs in. It adds no further
    // trivia update and no second resume event, so both of those come from the short absence
    // alone.
    EXPECT_EQ(std::pair(logins, resumes), std::pair(1, 1));
    EXPECT_EQ(heard.Lines("resume").size(), 1u);
    EXPECT_TRUE(RunsBackgroundCommands());
    engine::Application::Paused(true);
    EXPECT_FALSE(RunsBackgroundCommands());
    engine::Application::Paused(false);

    // A copy, to compare with after the id has changed. Exactly 60 seconds keep the session and 61
    // end it; the two absences do not add up.
    const std::string session = Get<BrainCloudManager>().SessionId();
    StayAway(60);
    EXPECT_EQ(Get<BrainCloudManager>().SessionId(), session);
    StayAway(61);
    EXPECT_NE(Get<BrainCloudManager>().SessionId(), session);
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(StartTest, ARestartAfterAResetBringsANewPlayer) {
    support::ExpectError("Restart Trying to restart game while game is restarting");
    Start();
    // The payment marks the player: after the first restart he must still be a payer, after the
    // reset he must not.
    Get<IAccountManager>().LocalPlayer()->PlayerDO().TotalIAPUSD = 5;
    Get<AccountManager>().LoginPlatformAndRestart();
    Step(20);
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Get<Preferences>().GetInt("user/sessionCount"), 2);
    EXPECT_TRUE(Get<IAccountManager>().LocalPlayer()->IsPayer());
    Network::IsOnline = false;  // or the server would bring the player back
    Get<ResetPlayer>().ResetLocalPlayer();
    launcher->Game().Restart();
    // The second call comes while the first is under way. It starts nothing of its own and only
    // logs the expected error.
    launcher->Game().Restart();
    Step();
    ASSERT_TRUE(Arrive());
    EXPECT_FALSE(Get<IAccountManager>().LocalPlayer()->IsPayer() || Get<ResetPlayer>().IsPlayerResetInThisSession);
    EXPECT_THAT(errors, ElementsAre(HasSubstr("while game is restarting")));
}

TEST_F(StartTest, ADeveloperChoosesTheServersFirst) {
    Launch(BuildFlags{.ZelkDebug = true});
    Step(5);
    // No game exists before the choice, so Get and Arrive have nothing to work on until the button
    // is clicked.
    ASSERT_FALSE(launcher->HasGame());
    scene.Find("EnvSelection/Choice/Staging")->GetComponent<engine::Button>()->Click();
    Step();
    ASSERT_TRUE(Arrive());
    EXPECT_TRUE(exists(folder / "server/Staging.db") && !exists(folder / "server/Prod.db"));
    EXPECT_THAT(errors, IsEmpty());
}

TEST_F(StartTest, MusicAndVoiceAreHeardByThePlayersSwitches) {
    Start();
    for (auto [music, voice] : {std::pair(true, false), {false, true}, {false, false}}) {
        // Effects are off in each turn, so that whatever is heard is music or voice.
        Get<UserSettings>().SetSFXOn(false);
        Get<UserSettings>().SetMusicOn(music);
        Get<UserSettings>().SetVOOn(voice);
        launcher->Game().Restart();
        Step();
        ASSERT_TRUE(Arrive());
        Step(music ? 60 : 1);  // the one fades in, the other is soon over
        std::vector<float> samples(2 * 24'000);
        // Each frame holds two samples, hence 48,000 values for 24,000 frames.
        engine::Audio::Mix(samples.data(), samples.size() / 2);
        const float loudest = std::ranges::max(samples);
        // The condition groups as (music || voice) ? ... : ..., so the silent turn must stay below
        // 0.001. A peak between 0.001 and 0.02 fails either way.
        EXPECT_TRUE(music || voice ? loudest > 0.02f : loudest < 0.001f) << music << voice << " " << loudest;
    }
}

TEST_F(StartTest, SomeMessagesSaveThePlayer) {
    Start();
    // Raises the sum by one before the message, so that only a save written after it can match.
    // Finish comes before Load because saving may still be going on.
    auto saves = [&](auto message, int frames) {
        auto& record = Get<IAccountManager>().LocalPlayer()->PlayerDO();
        record.TotalIAPUSD++;
        Get<MessageDispatcher>().TriggerEvent(message);
        Step(frames);
        Get<LocalGameSave>().Finish();
        return Get<LocalGameSave>().Load(Get<MultiDevice>().GetUserId())->TotalIAPUSD == record.TotalIAPUSD;
    };
    Step(30);
    // This message does not save at once but within ten frames, whereas the tutorial's is stored
    // before any frame has passed.
    EXPECT_FALSE(saves(UnlockedNewSetOfLevels{}, 0));
    EXPECT_TRUE(saves(UnlockedNewSetOfLevels{}, 10));
    EXPECT_TRUE(saves(TutorialForceSaveEvent{}, 0));
}

}  // namespace

}  // namespace Zelk
