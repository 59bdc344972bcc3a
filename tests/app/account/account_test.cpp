// A player's progress and profile between devices, the server and a bad line.
#include "app/account/AccountFixture.h"
#include "app/account/LoginManager.h"
#include "backend/connectivity/TimeManager.h"
#include "backend/forms/RPCFactory.h"
#include "base/Hash.h"
#include "config/SceneRules.h"
#include "config/tables/Map.h"
#include "core/device/DefaultAvatars.h"
#include "core/time/TimeText.h"
#include "events/race/RaceEventManager.h"
#include "events/sidemap/SideMapGameEvent.h"
#include "services/identity/VantorRave.h"
#include "store/purchases/IapPurchaseProcessor.h"
#include "support/HeardEvents.h"
#include "support/server/ServerProgram.h"

namespace Zelk {

namespace {

using testing::ElementsAre;
using testing::HasSubstr;

TEST_F(AccountTest, ANewPlayerBeginsInTheFirstLevelAndKeepsTheWinAndTheName) {
    support::HeardEvents heard;
    StartNew();
    ASSERT_EQ(Screens().ShownScreen(), ScreenType::LevelScreen);
    EXPECT_EQ(Account().Profile().Country(), "PT");
    const std::string name = Account().Profile().Name(), avatar = Account().Profile().Avatar();
    EXPECT_TRUE(!name.empty() && IsDefaultAvatar(avatar));
    EXPECT_EQ(heard.Lines("login").size(), 1u);
    Play("board; done; play 1");
    ASSERT_TRUE(WaitUntil([&] { return Progress() == 1; }));
    Wait(0.5);
    // The win must have reached the server as well, under the same name.
    EXPECT_THAT(LocalTransport::Operate("players"), HasSubstr("1 trophies  " + name));

    // Without a network the restarted game has only the device to take the name, the avatar and
    // the star from.
    Network::IsOnline = false;
    ASSERT_TRUE(Restarts("restart"));
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::EpisodeScreen);
    EXPECT_EQ(Account().Profile().Name() + Account().Profile().Avatar(), name + avatar);
    EXPECT_EQ(Service<IPlayerManager>()->StarCount(), 1);
}

TEST_F(AccountTest, ALostSaveComesBackBeforeTheFirstScreenIsChosen) {
    support::ExpectError("Couldn't load local save");
    Start();
    SetCoins(4321);
    Pass(3);
    launcher.reset();
    // The paths are collected first, because a directory iterator need not cope with files that
    // vanish while it runs. The server's folder stays, and the save has to come back from there.
    for (const auto& file : std::vector<std::filesystem::path>(std::filesystem::directory_iterator(device), {})) {
        if (file.filename().string().starts_with("Game")) std::filesystem::remove(file);
    }
    StartNew();
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::EpisodeScreen);
    EXPECT_EQ(Progress(), 3);
    EXPECT_EQ(Coins(), 4321);
    EXPECT_EQ(Account().Profile().Trophies(), 3);
}

// Whatever it is waiting for: its coroutines keep it, and would hear of the next game's connections and saves.
TEST_F(AccountTest, TheAccountEndsWithItsGame) {
    Start();
    // The restart comes after a short wait, half a second into a sign-in that nobody has answered,
    // and right after one that is to be accepted.
    for (const std::string waitsFor :
         {"wait 0.1", "account signin; wait 0.5", "answer SignIn Accept; account signin"}) {
        // A weak pointer does not keep the old manager alive, so it expires only if no coroutine
        // or listener still owns one.
        const std::weak_ptr<base::Service> former = Service<AccountManager>()->shared_from_this();
        ASSERT_TRUE(Restarts(waitsFor + "; restart"));
        EXPECT_TRUE(former.expired()) << waitsFor;
    }
}

TEST_F(AccountTest, WhatWasWonOfflineFollowsWithOneLogin) {
    Network::IsOnline = false;
    Start();
    int logins = 0;
    Account().Authenticated.Add([&] { logins++; });
    Pass(2);
    // The connection comes up twice. By the second time everything has been sent, so the count
    // must stay at one.
    for (int i = 0; i < 2; i++) Play("online; wait 1; offline; wait 1");
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(ProgressAtServer(), 2);
    EXPECT_FALSE(Account().Profile().IsDirty());
}

TEST_F(AccountTest, AServerThatIsBehindGetsThePlayerWithoutAnotherSave) {
    Network::IsOnline = false;
    Start();
    Pass(2);
    launcher.reset();
    Network::IsOnline = true;
    // No Pass follows this start, so the start itself has to notice that the server is two levels
    // behind.
    Start();
    Wait(0.5);
    EXPECT_EQ(ProgressAtServer(), 2) << "won offline in an earlier run";

    // Signing in leads to an account that has no save yet, and again no Pass helps to fill it.
    ASSERT_TRUE(Restarts("answer SignIn Accept; account signin"));
    Wait(0.5);
    EXPECT_EQ(ProgressAtServer(), 2) << "the account is new";
}

TEST_F(AccountTest, ABadLineNeverRollsThePlayerBack) {
    support::AllowError("");
    Start();
    // Requests and replies are lost, repeated, cut and delayed in one run. However they arrive, an
    // older save of the same player must not be chosen over the device's own after any of the
    // twelve levels.
    Network::Faulty = {.dropsRequest = 0.1f, .dropsReply = 0.1f, .repeats = 0.3f, .cuts = 0.2f, .delays = 0.7f};
    for (int level = 1; level <= 12; level++) {
        Pass(level);
        Wait(0.7);
        ASSERT_FALSE(Account().RemoteProgressSelected());
    }
    Network::Reset();
    Wait(11);
    // Progress is 12 already, so this wins nothing and only forces one more save over the restored
    // line.
    Pass(12);
    EXPECT_EQ(ProgressAtServer(), 12);
}

TEST_F(AccountTest, ADeviceThatHasLostThePlayersNameAsksForIt) {
    Start();
    Account().ChangeNameAndAvatar("", "Ann");
    Wait(0.5);
    launcher.reset();
    // The half second before gave the new name time to reach the server. With this file gone, the
    // device has to ask for it there.
    std::filesystem::remove(device / "Cache.db");
    Start();
    Wait(0.5);
    EXPECT_EQ(Account().Profile().Name(), "Ann");
}

TEST_F(AccountTest, TwoDevicesShareAnAccount) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    Pass(3);
    ASSERT_TRUE(Restarts("account signin"));
    Account().ChangeNameAndAvatar("", "Ann");
    Pass(4);

    UseDevice("second");
    Start();
    // A new device begins as a guest with nothing won; only the sign-in brings the four levels and
    // the name.
    EXPECT_EQ(Progress(), 0);
    ASSERT_TRUE(Restarts("account signin"));
    EXPECT_EQ(Progress(), 4);
    EXPECT_EQ(Account().Profile().Name(), "Ann");

    UseDevice("first");
    Start();
    SetCoins(777);
    Pass(6);

    // The second hears of that in the middle of a level.
    UseDevice("second");
    // Offline, the game starts with the second device's own four levels and lets the player into a
    // level before the further save is known.
    Network::IsOnline = false;
    Start();
    GoToLevel(5);
    Play("online; wait 1");
    // The further save is chosen but has to wait: progress stays at 4 within the level, even
    // through a forced save, and becomes 6 with the change of screens.
    EXPECT_TRUE(Account().RemoteProgressSelected());
    EXPECT_EQ(Progress(), 4);
    Service<IPlayerManager>()->ForceSave();
    ChangeScreens();
    EXPECT_EQ(Progress(), 6);
    EXPECT_EQ(Coins(), 777);
    EXPECT_EQ(Account().Profile().Trophies(), 6);
    // A value newer than the 777 in the save just taken over, so the restart shows which of the
    // two lasts.
    SetCoins(778);
    ASSERT_TRUE(Restarts("restart"));
    EXPECT_EQ(Coins(), 778) << "the wallet stands over the new player";
}

// Whichever save survives: what was paid belongs to the account, and is paid into each save once.
TEST_F(AccountTest, NoChangeOfSavesCostsAPurchase) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    StandIns::Preset(StandIn::Payment, Outcome::Accept);
    const auto buy300Coins = [&] {
        const auto sale = Service<IapPurchaseProcessor>()->Purchase(
            "coins_1", {.PurchaseSource = "test", .ShowGenericRewardScreen = false, .SkipClaim = true});
        ASSERT_TRUE(WaitUntil([&] { return sale.IsDone(); }, 10));
        Wait(0.5);
    };
    Start();
    Pass(3);
    ASSERT_TRUE(Restarts("account signin"));

    UseDevice("second");
    Start();
    ASSERT_TRUE(Restarts("account signin"));
    // The account's save with its three levels has replaced the guest's, and nobody has bought
    // anything so far.
    ASSERT_EQ(std::pair(Progress(), Coins()), std::pair(3, int64_t(1000)));
    buy300Coins();

    UseDevice("first");
    Start();
    // One level more makes this device's save the further one, although it knows nothing of the
    // purchase.
    Pass(4);
    Play("until Content/Name; expect Content/Name Pocket money; restart");
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(Coins(), 1300) << "bought on the second";

    UseDevice("second");
    Start();
    Wait(1);
    EXPECT_EQ(std::pair(Progress(), Coins()), std::pair(4, int64_t(1300))) << "and paid there already";

    UseDevice("of a guest who is further");
    Start();
    Pass(6);
    // A guest with 1000 coins buys twice and has 1600. His save is further than the account's and
    // survives the sign-in, so the 300 bought on the second device are added: 1900.
    buy300Coins();
    buy300Coins();
    ASSERT_TRUE(Restarts("account signin; until Content/Ok; push Content/Ok"));
    Wait(1);
    EXPECT_EQ(std::pair(Progress(), Coins()), std::pair(6, int64_t(1900)));

    UseDevice("of a guest who is behind");
    Start();
    // This guest has won nothing, so the account's save with 1900 coins replaces his own. His 300
    // must follow him into it: 2200.
    buy300Coins();
    ASSERT_TRUE(Restarts("account signin"));
    Wait(1);
    EXPECT_EQ(std::pair(Progress(), Coins()), std::pair(6, int64_t(2200)));
    // After a reset the player begins anew with 1000 coins, and the earlier purchases are not paid
    // in again.
    ASSERT_TRUE(Restarts("account reset"));
    Wait(1);
    EXPECT_EQ(Coins(), 1000);
}

TEST_F(AccountTest, SigningOutKeepsTheAccountAndAResetDoesNot) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    ASSERT_TRUE(Restarts("account signin"));
    Play("offline; wait 0.1");
    Pass(2);
    // The game refuses while the levels cannot be sent. The platform stays logged in, and the
    // message has to be tapped away.
    EXPECT_FALSE(Restarts("account signout")) << "the two levels would be lost";
    EXPECT_TRUE(Account().IsAnyPlatformLoggedIn());
    ASSERT_TRUE(Tap("Content/Ok"));

    // The session has expired before the sign-out, which must send the two levels all the same.
    // The sign-in that follows finds them.
    ASSERT_TRUE(Restarts("online; wait 0.3; server expire last; account signout"));
    EXPECT_EQ(std::pair(Progress(), Account().IsAnyPlatformLoggedIn()), std::pair(0, false));
    ASSERT_TRUE(Restarts("account signin"));
    EXPECT_EQ(Progress(), 2);

    // After the sign-out the account gave back 2 levels; after a reset it gives back none, so the
    // reset has emptied the account as well as the device.
    ASSERT_TRUE(Restarts("account reset"));
    EXPECT_EQ(Progress(), 0);
    ASSERT_TRUE(Restarts("account signin"));
    EXPECT_EQ(Progress(), 0);

    Pass(1);
    // A deletion is asked for past the account manager. Once the game has restarted, the level won
    // before it must be gone too.
    Service<VantorRave>()->requestAccountDeletion();
    ASSERT_TRUE(Restarts("wait 1; restart"));
    EXPECT_EQ(Progress(), 0);
}

TEST_F(AccountTest, ACopiedSessionOpensNothingAfterTheSignOut) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    ASSERT_TRUE(Restarts("account signin"));
    const auto hasSession = [&](const std::string& id) {
        int64_t sessions = 0;
        AtServer([&](server::Call& call) {
            // The table is searched by the hash of the session's id, not by the id itself.
            sessions = call.db.Number("SELECT count(*) FROM sessions WHERE hash = ?", base::Hash(id));
        });
        return sessions > 0;
    };
    const std::string first = Service<BrainCloudManager>()->SessionId();
    EXPECT_TRUE(hasSession(first));
    // Only the session ends here; the account's own sign-out is not run. The restart therefore
    // finds the platform still logged in and has to open a second session.
    const auto ending = Service<BrainCloudManager>()->SignOut();
    ASSERT_TRUE(WaitUntil([&] { return ending.IsDone(); }));
    EXPECT_FALSE(hasSession(first));

    ASSERT_TRUE(Restarts("restart")) << "in the middle of a sign-out";
    EXPECT_TRUE(Account().IsAnyPlatformLoggedIn());
    const std::string second = Service<BrainCloudManager>()->SessionId();
    EXPECT_TRUE(hasSession(second));
    ASSERT_TRUE(Restarts("account signout"));
    EXPECT_FALSE(hasSession(second));
}

TEST_F(AccountTest, TheLoadingViewEndsHoweverAChangeOfAccountsFails) {
    support::ExpectError("Login FAILED arg=The account could not be signed in");
    Start();
    Pass(1);
    std::vector<bool> shown;
    Account().ProfileProcessingStateChanged.Add([&](bool isProcessing) { shown.push_back(isProcessing); });
    Play("answer SignIn Decline; account signin; wait 0.3; answer SignIn Fail; account signin; wait 0.3");
    // The last two attempts, a sign-in that is accepted and a reset, run over a broken line.
    Network::Faulty.cuts = 1;
    support::AllowError("");
    Play("answer SignIn Accept; account signin; wait 1; account reset; wait 8");
    // One true and one false for each of the four attempts: declined, failed, cut off while
    // signing in and cut off while resetting. A missing false would leave the loading view
    // standing.
    EXPECT_THAT(shown, ElementsAre(true, false, true, false, true, false, true, false));
    // A single start shows that no failed attempt restarted the game, and the level is still won.
    EXPECT_EQ(std::pair(Starts(), Progress()), std::pair(1, 1));
}

TEST_F(AccountTest, AnUnreadableSaveFromTheServerIsDropped) {
    support::ExpectError("The server's save cannot be read");
    Start();
    Pass(1);
    // Level 9 makes the row look further than the device's 1, so the game chooses it before it
    // finds that the data is no save.
    AtServer([](server::Call& call) { call.db.Run("UPDATE saves SET max_level = 9, data = 'AAAA'"); });
    Account().SendLoginCommand(false);
    ASSERT_TRUE(WaitUntil([&] { return Account().RemoteProgressSelected(); }, 3));
    ChangeScreens();
    // After the broken save is dropped, play goes on from level 1, and the server accepts level 2
    // in place of the 9 it claimed.
    Pass(2);
    EXPECT_EQ(std::pair(Starts(), Progress()), std::pair(1, 2));
    EXPECT_EQ(ProgressAtServer(), 2);
}

TEST_F(AccountTest, ASaveThatWaitsIsDroppedOnceTheDeviceHasOvertakenIt) {
    Start();
    Pass(1);
    // The space makes the stored data differ from what the device has sent, as if another device
    // had saved at level 3.
    AtServer([](server::Call& call) { call.db.Run("UPDATE saves SET max_level = 3, data = data || ' '"); });
    Pass(2);
    ASSERT_TRUE(Account().RemoteProgressSelected());
    // The waiting save has level 3 and the device now has 4, so the change of screens must not
    // take it over.
    Pass(4);
    ChangeScreens();
    EXPECT_EQ(std::pair(Progress(), ProgressAtServer()), std::pair(4, int64_t(4)));
}

// The game starts on a Friday, during the food carnival and the election.
TEST_F(AccountTest, RacesAndSideMapsGoOnInASaveThatReplacesTheirs) {
    StartFrom(61);
    const auto race = [&] { return FindRace(launcher->Game().WidestContext(), "foodcarnival"); };
    const auto election = [&] { return FindSideMap(launcher->Game().WidestContext(), "mayor_paris"); };
    Play("race foodcarnival join; wait 1; race foodcarnival 1; event mayor_paris 3; wait 1");
    Service<IPlayerManager>()->ForceSave();
    Wait(1);
    // The row claims one level more than the device has, while its data still holds the scores 1
    // and 3.
    AtServer([](auto& call) { call.db.Run("UPDATE saves SET max_level = max_level + 1, data = data || ' '"); });
    Play("race foodcarnival 1; event mayor_paris 4; wait 1");
    Service<IPlayerManager>()->ForceSave();
    ASSERT_TRUE(WaitUntil([&] { return Account().RemoteProgressSelected(); }, 5));
    ChangeScreens();
    // Takes back the level that was added above, so the row no longer claims a lead.
    AtServer([](server::Call& call) { call.db.Run("UPDATE saves SET max_level = max_level - 1"); });
    // The device had scored further by now, but the save that replaced its own was made at 1 and
    // 3.
    EXPECT_EQ(std::pair(race()->CurrentScore(), election()->CurrentScore()), std::pair(1, 3));

    // New points are added to the scores of that save: 1 and 1 make 2, 3 and 5 make 8.
    Play("race foodcarnival 1; event mayor_paris 5; wait 1; restart");
    ASSERT_TRUE(Arrive());
    EXPECT_EQ(std::pair(race()->CurrentScore(), election()->CurrentScore()), std::pair(2, 8));
}

TEST_F(AccountTest, KnowsWhichSceneWaitsToBeOpened) {
    StartFrom(2);
    Player& player = *Account().LocalPlayer();
    const IConfig& config = *Service<IConfig>();
    EXPECT_FALSE(LoginManager::TryGetNextScene(player, config));
    // The airport's tasks are marked as done in the player's data directly. Only when all of them
    // are listed does the coast wait to be opened.
    for (const auto& task : SceneRules::TasksOf("airport", config.Get<SceneTaskConfig>())) {
        player.PlayerDO().EpisodeScenesProgress["airport"].CompletedTasks.push_back(task->Uid);
    }
    EXPECT_EQ(LoginManager::TryGetNextScene(player, config), "coast");
    EXPECT_EQ(LoginManager::FirstScreen(player, config, {}), ScreenType::EpisodeScreen);
}

TEST_F(AccountTest, TheOperatorForcesASyncAndEndsTheSession) {
    support::ExpectError("HandleSessionEndedError");
    Start();
    int logins = 0;
    Account().Authenticated.Add([&] { logins++; });
    Play(
        R"(server publish DefaultNamesConfig {"other": {}}; server gift last regular 5; server sync last; pause; resume; wait 1)");
    // The counter was attached after the start. The three server commands and the resume together
    // cause just one login.
    EXPECT_EQ(logins, 1);
    EXPECT_EQ(Account().LastAdminGifts().at("regular"), 5);

    // An expired session needs no word to the player: the change of screens logs in a second time,
    // and the level arrives.
    Play("server expire last");
    Pass(1);
    ChangeScreens();
    EXPECT_EQ(std::pair(logins, ProgressAtServer()), std::pair(2, int64_t(1)));

    // A session that the operator ends is different. The next request fails, the clock stands
    // still behind a message, and the tap on Ok starts the game again.
    Play("server end-session last");
    const auto answer = Service<RPCService>()->Send(RPCFactory::GetFriends());
    Wait(1);
    EXPECT_FALSE(answer.Get().Success);
    EXPECT_EQ(base::Clock::Scale(), 0);
    EXPECT_EQ(TextOf("Ribbon/Title"), "Welcome back!");
    ASSERT_TRUE(Tap("Content/Ok"));
    ASSERT_TRUE(WaitUntil([&] { return Starts() == 2; }, 2) && Arrive());
    EXPECT_EQ(base::Clock::Scale(), 1);
}

TEST_F(AccountTest, AnUpdateIsOfferedOrHoldsTheStart) {
    const auto publish = [&](const std::string& versions) {
        Play(
            R"(server publish GameUpdateConfig {"iOS": {"LastVersion": "99.0", "MinRequiredVersion": "99.0"}, "old android": {)" +
            versions +
            R"(}, "Android": {"LastVersion": "v9.1-beta", "SimpleUpdateMessage": "UPDATE_SIMPLE_MESSAGE", "ForceUpdateMessage": "UPDATE_FORCED_MESSAGE"}})");
        Play("restart; wait 3");
        // Whether the update is offered or demanded, its message comes before the game has
        // started.
        EXPECT_FALSE(launcher->Game().HasStarted());
    };
    Start();
    publish(R"("LastVersion": "1.0", "MinRequiredVersion": "1.0")");
    EXPECT_THAT(TextOf("Content/Message"), HasSubstr("newer version"));
    // An offer can be closed, and then the game starts as usual.
    ASSERT_TRUE(Tap("Panel/Close"));
    ASSERT_TRUE(Arrive());

    support::ExpectError("no config was selected for update");
    publish(R"("LastVersion": "9.0", "MinRequiredVersion": "8.0")");
    // A demand cannot be passed: neither Ok nor the back key lets the game start within three
    // seconds.
    ASSERT_TRUE(Tap("Content/Ok"));
    Play("back");
    EXPECT_FALSE(Arrive(3));
    EXPECT_THAT(TextOf("Content/Message"), HasSubstr("too old"));

    // The minimum alone holds the start, even without a last version or texts of its own.
    Play(R"(server publish GameUpdateConfig {"Android": {"MinRequiredVersion": "9.0"}}; restart; wait 3)");
    EXPECT_THAT(TextOf("Content/Message"), HasSubstr("too old"));
}

TEST_F(AccountTest, ASlowAnswerIsAConnectionAndTheBackgroundAsksForNone) {
    Start();
    std::vector<bool> changes;
    Connectivity::Changed.Add(Service<AccountManager>().Get(),
                              [&](bool isReachable) { changes.push_back(isReachable); });
    // Answers that take three seconds are late but do arrive, so the connection must still count
    // as reachable.
    Network::Latency = 3;
    Wait(20);
    EXPECT_TRUE(Connectivity::Reachable);
    Network::Latency = 0;
    // While the game is paused, eight seconds without a network go unnoticed. The resume then
    // brings the one false, and the returning network the one true.
    Play("wait 4; pause; offline; wait 8");
    EXPECT_TRUE(Connectivity::Reachable);
    Play("resume; wait 4; online; wait 4");
    EXPECT_THAT(changes, ElementsAre(false, true));

    EXPECT_EQ(Service<TimeManager>()->DaysSinceInstall(), 0);
    // The simulated clock began at midnight, so a minute past midnight two dates later makes two
    // days.
    Play("date 2026-05-03T00:01; wait 1");
    EXPECT_EQ(Service<TimeManager>()->DaysSinceInstall(), 2);
}

TEST_F(AccountTest, TellsOfJoiningChangingAndBeingRemovedFromATeam) {
    Start();
    support::HeardEvents heard;
    int changes = 0;
    Account().TeamChanged.Add([&] { changes++; });
    const auto team = [&](const char* uid, int64_t joinedAt, bool hasPlayer = true) {
        const std::string member = hasPlayer ? Service<BrainCloudManager>()->ProfileId() : "other";
        return RPC::TeamData{.TeamUid = uid, .Name = uid, .Members = {{.Uid = member}}, .JoinedAt = joinedAt};
    };
    const int64_t joinedAt = ServerSeconds();
    Account().SetTeamData(team("a", joinedAt), false);
    Wait(2);
    // The same team with a join time of zero: the time known from before must be kept, and this is
    // no change of team.
    Account().SetTeamData(team("a", 0), false);
    EXPECT_EQ(Account().Profile().CurrentTeam()->JoinedAt, joinedAt);
    Account().SetTeamData(team("b", 0), true);
    // The player is missing among the members here, and the next call brings no team at all. Both
    // together count as one removal, so the changes are a, b and none.
    Account().SetTeamData(team("b", 0, false), false);
    Account().SetTeamData(std::nullopt, false);
    EXPECT_FALSE(Account().IsInTeam());
    EXPECT_EQ(changes, 3);
    // Joining a was passed with false and is not reported; only b, passed with true, names the
    // team before it.
    EXPECT_THAT(heard.Values("team_join", "previous_team_uid"), ElementsAre("a"));

    Play("days 1");
    // He joins while the date is a day ahead. Once it is set back, that time would lie in the
    // future and has to be brought down to the server's.
    Account().SetTeamData(team("c", ServerSeconds()), false);
    Play("days -1; wait 0.1");
    EXPECT_LE(Account().Profile().CurrentTeam()->JoinedAt, ServerSeconds()) << "or he would see no gifts for a day";
    EXPECT_THAT(heard.Values("team_exit", "team_uid"), ElementsAre("b"));
}

TEST_F(AccountTest, AStuckChangeOfScreensReportsItsLastException) {
    support::ExpectError("stuck");
    Start();
    support::HeardEvents heard;
    const auto hang = []() -> base::Async<> {
        // The guard catches each exception, so the coroutine goes on to the second one and then
        // keeps the change of screens waiting.
        for (const char* text : {"stuck once", "stuck twice"}) base::Guard([&] { throw base::Unavailable(text); });
        co_await base::RealSeconds(4);
    };
    // Thrown before the change of screens begins, so it must not be taken for the reason of the
    // delay.
    base::Guard([] { throw base::Unavailable("not stuck"); });
    Step(2);
    Screens().AddPreparation(hang);
    ChangeScreens();
    EXPECT_THAT(heard.Values("error_msg", "condition"), ElementsAre(HasSubstr("stuck twice")));
}

// The same over HTTP, with the program mossgate-server.
class AccountAtTheProgram : public AccountTest {
protected:
    AccountAtTheProgram() { Transport::ServerAddress = program->Address(); }
    ~AccountAtTheProgram() override {
        // The game ends while the address still stands, so it never runs without the server it
        // began with.
        launcher.reset();
        Transport::ServerAddress.clear();
    }

    // The furthest save in the program's file, as soon as it is that far.
    bool ServerReaches(int level) {
        // Reads the program's file directly, past the game and HTTP. In SQLite total() gives 0 for
        // an empty table, where sum() would give null.
        server::Database database(file);
        return WaitUntil([&] { return database.Number("SELECT total(max_level >= ?) FROM saves", level) > 0; }, 20);
    }
    void LoseServer() {
        program->Kill();
        // Later steps rely on the game knowing that the server is gone, so this waits for its
        // probe.
        ASSERT_TRUE(WaitUntil([] { return !Connectivity::Reachable; }, 5));
    }
    // With the same port the running game finds the new program at the address it has. The port is
    // copied before emplace destroys the program it is read from. The file is read at this moment,
    // so a test may name another one first.
    void BringServerBack() { program.emplace(file, std::string(program->Port())); }

    std::filesystem::path file = folder / "shared.db";
    // Declared after the file, since members are built in this order, and ready before the
    // constructor's body asks for the address.
    std::optional<support::ServerProgram> program{file};
};

TEST_F(AccountAtTheProgram, ProgressOutlivesTheDeviceAndTheFurtherSaveWins) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    Pass(3);
    ASSERT_TRUE(Restarts("account signin"));
    SetCoins(4321);
    Pass(4);
    ASSERT_TRUE(ServerReaches(4));

    UseDevice("second");
    Start();
    Pass(1);
    // The guest has won one level and the account four, so the player is asked, and with Ok the
    // account's save replaces the guest's.
    ASSERT_TRUE(Restarts("account signin; until Content/Ok; push Content/Ok"));
    EXPECT_EQ(std::pair(Progress(), Coins()), std::pair(4, int64_t(4321)));
    Pass(6);
    ASSERT_TRUE(ServerReaches(6));

    // The first goes on without a network, but not as far.
    UseDevice("first");
    Network::IsOnline = false;
    Start();
    Pass(5);
    Play("online");
    ASSERT_TRUE(WaitUntil([&] { return Account().RemoteProgressSelected(); }, 20));
    // Progress is 5 already, so this only forces a save. It must not push out the further save
    // that waits.
    Pass(5);
    ChangeScreens();
    EXPECT_EQ(Progress(), 6);
    EXPECT_TRUE(ServerReaches(6));

    // He reads of it at home, even if the game has ended before. A scene's introduction comes first.
    launcher.reset();
    unasked->popups = true;
    Start();
    Wait(8);
    ChangeScreens();
    Play("until Content/Ok; expect Panel/Ribbon/Title Welcome back!; push Content/Ok");
    // Once the message has been confirmed, there is nothing left to tell the player.
    EXPECT_FALSE(Service<AccountManager>()->HasLostDeeds());
}

TEST_F(AccountAtTheProgram, ProgressOutlivesTheServerAndEvenItsFile) {
    support::AllowError("BC Manager failed");  // until the probe has noticed
    Start();
    Pass(1);
    ASSERT_TRUE(ServerReaches(1));
    LoseServer();
    // The level and the name change while no server runs. Both have to arrive by themselves once
    // it is back.
    Pass(2);
    Account().ChangeNameAndAvatar("", "Ann");
    BringServerBack();
    EXPECT_TRUE(ServerReaches(2));
    EXPECT_TRUE(WaitUntil([&] { return !Account().Profile().IsDirty(); }, 20));

    LoseServer();
    // The program returns with an empty database that knows neither the session nor the player.
    // The game notices that its session has expired, logs in at the change of screens and sends
    // its save and name again.
    file = folder / "empty.db";
    Pass(3);
    BringServerBack();
    ASSERT_TRUE(WaitUntil([&] { return Service<BrainCloudManager>()->SessionExpired(); }, 20));
    ChangeScreens();
    EXPECT_TRUE(ServerReaches(3));
    EXPECT_EQ(std::pair(Progress(), Account().Profile().Name()), std::pair(3, std::string("Ann")));
}

TEST_F(AccountAtTheProgram, SettingTheDateForwardRefillsNoLives) {
    Start();
    // The device's date jumps by more than seventy years, which would refill every life if that
    // date counted.
    Play("lives 1; date 2099-01-01T12:00; wait 1.5");
    EXPECT_EQ(Lives(), 1);
    Service<IPlayerManager>()->ForceSave();
    launcher.reset();
    base::Clock::SetServerTime(base::Clock::Now());  // all that a new process knows
    // The server's time comes late in this run, so the start has to leave the lives alone even
    // before it is known.
    Network::Latency = 0.4;
    Start();
    EXPECT_EQ(Lives(), 1);
}

}  // namespace

}  // namespace Zelk
