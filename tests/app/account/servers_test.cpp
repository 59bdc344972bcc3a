// One player at several servers: what each of them decides stays with it, and what is his goes with him.
#include "app/account/AccountFixture.h"
#include "events/race/RaceEventManager.h"
#include "player/Ownership.h"
#include "player/PeriodLedger.h"
#include "player/wallet/IWalletManager.h"
#include "services/platform/StandIns.h"

#include <filesystem>

namespace Zelk {

namespace {

// The server in hand is the folder device/server; the others rest in `folder` under "server " and
// their name. The helpers that move or copy these folders close the game first and leave it
// closed, so a test has to call Start or ComeHome before it plays on. What the device itself has
// saved stays where it is, and that is how a player reaches another server with his own things.
class Servers : public AccountTest {
protected:
    // Closes the game; the next start is at that server. One that there was not is new.
    void UseServer(const std::string& name) {
        // The game is let go before the folder moves, so that nothing still runs on what is being
        // renamed.
        launcher.reset();
        std::filesystem::rename(device / "server", folder / _server);
        // The old folder has to be put away under the old name before the name changes. From
        // "home" to "friend's", device/server becomes "server home", and "server friend's" takes
        // its place if there has been one; otherwise the place stays empty.
        _server = "server " + name;
        if (std::filesystem::exists(folder / _server)) std::filesystem::rename(folder / _server, device / "server");
    }
    // There is one fixed place for the copy, and nothing tells the copying to overwrite. A second
    // call with the same `folder` would throw at the first file that is already there.
    void KeepCopy() {
        launcher.reset();
        std::filesystem::copy(device / "server", folder / "copy", std::filesystem::copy_options::recursive);
    }
    void GoBackToCopy() {
        // The folder is emptied before the copy comes in, as copying onto files that exist would
        // throw, and whatever is newer than the copy would stay. The copy itself is left for
        // another time.
        launcher.reset();
        std::filesystem::remove_all(device / "server");
        std::filesystem::copy(folder / "copy", device / "server", std::filesystem::copy_options::recursive);
    }
    // The wait gives the game time to hear from the server; what is read right after Start may
    // still be the state from before.
    void ComeHome() {
        Start();
        Play("wait 3");
    }

    // Looked up anew at each call, since every start brings another game. Don't hold the reference
    // across a restart. The race has to exist, as the result is dereferenced unchecked.
    RaceEvent& Race() { return *FindRace(launcher->Game().WidestContext(), "foodcarnival"); }
    int64_t VipCoins() { return Service<IWalletManager>()->Balance().GetCurrencyDelta("vip"); }
    // What the server in hand has decided.
    std::string Places() {
        // A score of -1 stands for a race that has not been joined, which a plain 0 could not be
        // told from. One string holds all three, so that a failure shows at once which of them has
        // gone along with the player.
        const auto* team = Account().Profile().CurrentTeam();
        return fmt::format("race {}, team {}, {} VIP coins", Race().Joined() ? Race().CurrentScore() : -1,
                           team ? team->Name.Or("") : "-", VipCoins());
    }

private:
    // The name under which the folder in hand will be put away. It begins as home, so that
    // UseServer("home") finds the first server again.
    std::string _server = "server home";
};

TEST_F(Servers, WhatEachDecidesIsFoundThereAgain) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    StartFrom(61);
    Play("race foodcarnival join; team join Mossy Boots; wait 2; race foodcarnival 2; server vip last 60; wait 1; "
         "account relogin; wait 1");
    ASSERT_TRUE(Arrive());
    const std::string home = "race 2, team Mossy Boots, 60 VIP coins";
    ASSERT_EQ(Places(), home);
    // Coins are the player's own, unlike what Places tells: 1234 has to turn up at the friend's,
    // while race, team and VIP coins must not.
    SetCoins(1234);

    UseServer("friend's");
    ComeHome();
    EXPECT_EQ(Places(), "race -1, team -, 0 VIP coins");
    // To have no team here is no loss, so he must not be told that he has lost one.
    EXPECT_EQ(Account().LostTeam(), "");
    EXPECT_EQ(std::pair(Progress(), Coins()), std::pair(60, int64_t(1234)));
    Play("race foodcarnival join; wait 2; race foodcarnival 1; wait 1");
    ASSERT_TRUE(Restarts("account signin"));
    Wait(2);
    EXPECT_EQ(Places(), "race 1, team -, 0 VIP coins");
    SetCoins(2345);

    UseServer("home");
    ComeHome();
    EXPECT_EQ(Places(), home) << "he has signed in elsewhere";
    EXPECT_EQ(Coins(), 2345);
    // One row means that his return has found the old entry in the race and has not made a second
    // one beside it.
    AtServer([&](server::Call& call) {
        EXPECT_EQ(call.db.Number("SELECT count(*) FROM races WHERE profile_id = ?",
                                 Service<BrainCloudManager>()->ProfileId()),
                  1);
    });

    UseServer("friend's");
    ComeHome();
    EXPECT_EQ(Places(), "race 1, team -, 0 VIP coins");
}

// Signed out at one server, and back there after an evening at the other, which is two levels behind.
TEST_F(Servers, WhoHasWonNothingSinceReadsOfNoLoss) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    Pass(5);
    ASSERT_TRUE(Restarts("account signin"));
    UseServer("friend's");
    ComeHome();
    Pass(7);
    ASSERT_TRUE(Restarts("account signout"));
    UseServer("home");
    ComeHome();
    // Home has last seen five levels and knows nothing of the seven, so signing in here brings 5.
    // Back at the friend's it is 7 again, and since nothing was won in between, there is nothing
    // to tell him of.
    ASSERT_TRUE(Restarts("account signin"));
    EXPECT_EQ(Progress(), 5);
    UseServer("friend's");
    ComeHome();
    EXPECT_EQ(Progress(), 7);
    EXPECT_FALSE(Service<AccountManager>()->HasLostDeeds());
}

// The game has begun without a server, so the player is in the middle of something when another one answers.
TEST_F(Servers, AGameThatIsPlayedTurnsToAnotherServerBehindACurtain) {
    StartFrom(61);
    Play("race foodcarnival join; wait 2; race foodcarnival 2; wait 1");
    UseServer("friend's");
    // Offline before the start, so that the game opens from the save alone, with the race of the
    // old server still in it.
    Network::IsOnline = false;
    Start();
    GoToLevel(5);
    Play("online; wait 2");
    // The line is good again, yet the score of 2 stays and nobody is signed in while the player is
    // busy. The change of screens is the moment at which the state may be exchanged; only after it
    // is the race gone.
    EXPECT_EQ(Race().CurrentScore(), 2);
    EXPECT_FALSE(Service<BrainCloudManager>()->IsAuthenticated());
    ChangeScreens();
    Wait(2);
    EXPECT_TRUE(Service<BrainCloudManager>()->IsAuthenticated());
    EXPECT_FALSE(Race().Joined());
}

TEST_F(Servers, AGiftIsPaidOnceWhateverBecomesOfTheFile) {
    const auto give = [&] { Play("server gift everybody regular 1000"); };
    const auto collect = [&] {
        // Gifts are heard of on signing in, and the change of screens lets them be paid before the
        // coins are counted.
        Play("account relogin; wait 1");
        ASSERT_TRUE(Arrive());
        ChangeScreens();
        Wait(1);
    };
    // He begins with 1000 coins, and each gift adds 1000, so every expected sum below tells how
    // many gifts have been paid so far.
    StartFrom(30);
    give();
    KeepCopy();  // it has not been told of yet
    Start();
    collect();
    EXPECT_EQ(Coins(), 2000);
    give();
    collect();
    EXPECT_EQ(Coins(), 3000);

    GoBackToCopy();
    // The copy knows the first gift and not the second. This one is entered straight into its
    // database, because the game is closed. From 3000 the sum has to become 4000: the first gift,
    // which the copy still believes untold, is not paid again, and the new one is not taken for
    // the second.
    server::Server({device / "server/Prod.db", "build/data"})
        .Operate({"gift", "everybody", "regular", "1000"}, base::Clock::Now());
    Start();
    collect();
    EXPECT_EQ(Coins(), 4000) << "given before he is back";
    give();
    collect();
    EXPECT_EQ(Coins(), 5000);

    // A new server has no gifts to give, so 5000 stays. Its own first gift must then count,
    // although others have been paid before it elsewhere.
    UseServer("new");
    Start();
    collect();
    EXPECT_EQ(Coins(), 5000);
    give();
    collect();
    EXPECT_EQ(Coins(), 6000);
}

TEST_F(Servers, AServerThatWentBackToACopyTakesNothingASecondTime) {
    StartFrom(61);
    Play("vizo loaded; wait 2");
    KeepCopy();
    Start();
    SetCoins(1000);
    Play("server vip last 60; days 3; restart; wait 5");
    const int64_t coins = Coins();
    // Without this the last comparison would prove nothing: something must have been taken for it
    // not to be taken twice.
    EXPECT_LT(coins, 1000) << "mascots have come";
    EXPECT_EQ(VipCoins(), 60);
    GoBackToCopy();
    Start();
    Play("wait 5; restart; wait 5");
    // The copy is from before the three days, and they are lived through again. The player's coins
    // stay as they were after the first time, while the VIP coins are the server's and go back to
    // 0 with it.
    EXPECT_EQ(std::pair(Coins(), VipCoins()), std::pair(coins, int64_t(0)));
}

TEST_F(Servers, TheNameThatWasChosenLastIsKnownEverywhere) {
    // Looks at both ends, the profile in the game and the list of players at the server, since
    // either could keep an older name.
    const auto expectName = [&](const std::string& name) {
        ComeHome();
        EXPECT_EQ(Account().Profile().Name(), name);
        EXPECT_THAT(LocalTransport::Operate("players"), testing::HasSubstr(name));
    };
    Start();
    Account().ChangeNameAndAvatar("", "Ann");
    Wait(1);
    KeepCopy();
    Start();
    Account().ChangeNameAndAvatar("", "Bea");
    Wait(1);
    // The copy says Ann and the device says Bea. The later choice has to win, not the word of the
    // server.
    GoBackToCopy();
    expectName("Bea");
    UseServer("friend's");
    expectName("Bea");
    Account().ChangeNameAndAvatar("", "Cleo");
    Wait(1);
    UseServer("home");
    expectName("Cleo");
    UseServer("friend's");
    expectName("Cleo");
}

TEST(Ownership, AServerWithoutAnIdKeepsItsStateAlsoOnceItTellsOne) {
    for (const bool isInHand : {true, false}) {
        PBGame::PBPlayer player;
        // Turns the player to the server and gives his count there. A server that he has not been
        // to begins at 0, as the map makes the entry on being asked.
        const auto giftsAt = [&](const char* server) -> int& {
            TurnToServer(player, server);
            return player.AdminGifts["bomb"];
        };
        giftsAt("home") = 7;
        EXPECT_EQ(giftsAt(namelessServer), 0);
        giftsAt(namelessServer) = 3;
        EXPECT_EQ(giftsAt("home"), 7);
        // Decides who is in hand when "friend's" first appears: the nameless server itself, or
        // home. Both times the 3 has to pass to the new name, since home is known already and
        // can't be the one that was nameless.
        if (isInHand) giftsAt(namelessServer);
        EXPECT_EQ(giftsAt("friend's"), 3);
        EXPECT_EQ(giftsAt("home"), 7);
        EXPECT_EQ(giftsAt("friend's"), 3);
    }
}

TEST(Ownership, ARaceIsWonAtItsServerAndATeamsChestPaysInOnePlace) {
    using PBGame::MilestoneState;
    PBGame::PBPlayer player;
    TurnToServer(player, "home");
    // A fresh entry for the period that began at 1000. The pointer returned shares the state with
    // the map, so what is written through it is written to the player.
    const auto join = [&] {
        auto& race = player.RaceEventStates["carnival"] = std::make_shared<PBGame::PBRaceEventState>();
        race->CurrentStartTimestamp = 1000;
        return race;
    };
    join()->Score = 7;
    auto& trip = player.TeamEventStates["roadtrip"] = std::make_shared<PBGame::PBTeamCoopEventState>();
    trip->CurrentStartTimestamp = 1000;
    trip->CurrentOwnScore = 7;
    trip->MilestoneStates = {MilestoneState::Collected, MilestoneState::ToBeReached};

    TurnToServer(player, "friend's");
    EXPECT_TRUE(player.RaceEventStates.empty());
    const auto other = player.TeamEventStates.at("roadtrip");
    // Of the team's event the milestones go along, and his own points stay: 0 here, but the first
    // chest is already Collected, so it can't be opened at both servers.
    EXPECT_EQ(std::pair(other->CurrentOwnScore, other->MilestoneStates[0]), std::pair(0, MilestoneState::Collected));
    other->MilestoneStates[1] = MilestoneState::Collected;
    join()->Finalized = true;
    // Marks the period that home is still racing in. Paid here must not mean paid there, or home's
    // 7 points would win nothing.
    PeriodLedger(player).MarkPaid("carnival", 1000);
    player.TeamEventStates["regatta"] = std::make_shared<PBGame::PBTeamCoopEventState>(*other);

    TurnToServer(player, "home");
    EXPECT_EQ(player.RaceEventStates.at("carnival")->Score, 7);
    EXPECT_FALSE(PeriodLedger(player).IsPaid("carnival", 1000)) << "there it goes on";
    EXPECT_EQ(player.TeamEventStates.at("roadtrip")->CurrentOwnScore, 7);
    EXPECT_EQ(player.TeamEventStates.at("roadtrip")->MilestoneStates[1], MilestoneState::Collected);
    // The other way round for a team event: marked at home, its reward counts as collected at the
    // friend's too.
    PeriodLedger(player).MarkPaid("regatta", 1000);

    TurnToServer(player, "friend's");
    EXPECT_TRUE(PeriodLedger(player).IsPaid("carnival", 1000));
    EXPECT_TRUE(player.TeamEventStates.at("regatta")->ContributionRewardCollected);
}

}  // namespace

}  // namespace Zelk
