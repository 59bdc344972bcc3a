// Two devices with the same player: nothing is lost between them while only one is played on.
#include "app/account/AccountFixture.h"
#include "base/Hash.h"
#include "base/Json.h"
#include "base/Record.h"
#include "config/ProtobufSerializer.h"
#include "core/formats/Base64.h"
#include "level/UnfinishedAttempt.h"
#include "player/SaveMemory.h"
#include "server/entities/Entities.h"
#include "services/platform/StandIns.h"

#include <nlohmann/json.hpp>

namespace Zelk {

namespace {

// Pieces of script for Play(), to be joined with a semicolon because none of them ends in one. The
// play piece pushes the very button that startWindow waits for, and win goes on from an open
// board, so they work in the order startWindow, play, win.
const std::string startWindow = "push Level/Play; until StartLevelModal/Panel/Content/Play",
                  play = "push StartLevelModal/Panel/Content/Play; board",
                  win = "moves 2; done; play 1; push Go/Next; wait 8",
                  takeGift = "reward regular=50000; push Reward/Collect; wait 2";

// The other device is mostly not run at all: its doings are written into the server's database as
// a newer save, and the game under test has to find them there. Where both really have to run,
// UseDevice() switches between them.
class Devices : public AccountTest {
protected:
    // More of it would make this device compete with another one.
    Belongings Owned() {
        // Saving first also means that no save of this device is still pending afterwards, so a
        // Version() read later moves only for new reasons.
        Service<IPlayerManager>()->ForceSave();
        Wait(1);  // until the server has it
        return BelongingsOf(Account().LocalPlayer()->PlayerDO());
    }
    // Of the server's save. Other devices take a newer one.
    int64_t Version() {
        // Reads the highest version of all rows, whoever they belong to, so it suits a test with a
        // single profile.
        return server::Database(device / "server/Prod.db").Number("SELECT max(version) FROM save_versions");
    }
    // From a team mate.
    void SendHeart() {
        // The profile is looked up while the capture is made, on the game's side, and not inside
        // the call on the server.
        AtServer([id = Service<BrainCloudManager>()->ProfileId()](server::Call& call) {
            server::Entities::Leave(call, id, BCGiftEntityData{"HelpTypeLife", 1});
        });
    }
    // The text as it is stored: base64 around compressed protobuf. It takes the first row without
    // asking for a profile, and there must be one already.
    std::string SaveAtServer() {
        std::string data;
        AtServer([&](server::Call& call) { data = call.db.First("SELECT data FROM saves")->Text(0); });
        return data;
    }
    // Another device goes on from the save that the server has.
    void GetCoinsElsewhere(int coins) {
        // The layers come off as base64, compression, protobuf and go on again in reverse. Coins
        // are added to what the server's save has, so deeds that have not been saved yet are
        // missing from the richer save.
        PBGame::PBPlayer richer;
        base::Decode(ProtobufSerializer::Decompress(*FromBase64(SaveAtServer())), richer);
        richer.Wallet->WalletCurrency["regular"].Earned += coins;
        StoreAsNewest(ToBase64(ProtobufSerializer::Compress(base::Encode(richer))));
    }
    // Replaces the data and enters its hash one version above the highest: after version 7 it
    // becomes 8. The hash is taken of the base64 text exactly as stored. A save must exist before,
    // since the new row takes its profile from the row with the highest version.
    void StoreAsNewest(const std::string& gameData) {
        AtServer([&](server::Call& call) {
            call.db.Run("UPDATE saves SET data = ?", gameData);
            call.db.Run("INSERT OR REPLACE INTO save_versions (profile_id, hash, version) SELECT profile_id, ?, "
                        "max(version) + 1 "
                        "FROM save_versions",
                        base::Hash(gameData));
        });
    }
};

// Neither waiting nor restarting may store a new version, because another device would then take
// it for progress.
TEST_F(Devices, TimeAloneIsNoDeed) {
    StartFrom(61);
    // In SQLite, raise(IGNORE) drops the row without an error, so nothing that others would leave
    // for the player can change what he owns.
    server::Database(device / "server/Prod.db")
        .Run("CREATE TRIGGER no_thieves BEFORE INSERT ON entities BEGIN SELECT raise(IGNORE); END");
    Play("popups on; tutorial on; wait 10; lives 2; wait 1");
    Belongings before = Owned();
    // The steps add up in one and the same game, and each is compared with the state after the one
    // before it.
    for (const std::string later : {"wait 61", "restart", "days 0.05", "days 0.1; restart", "days 1", "days 1; restart",
                                    "days 3; restart", "days 30; restart"}) {
        // Read after the forced save of the previous round, which therefore does not count.
        const int64_t version = Version();
        Play(later);
        ASSERT_TRUE(Arrive());
        Wait(5);
        EXPECT_EQ(Version(), version) << later;
        // This comes after the check of the version, so closing windows may well save something.
        // What the player owns must still be the same.
        Play("back; wait 1; back; wait 1; back; wait 1; back; wait 20");
        const Belongings after = Owned();
        // Asked in both directions, as a loss would go unnoticed in one of them.
        EXPECT_FALSE(HasMore(before, after) || HasMore(after, before)) << later;
        before = after;
    }
}

TEST_F(Devices, OneThatWasOnlyLeftBehindTakesTheNewerSave) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    Pass(5);
    ASSERT_TRUE(Restarts("account signin"));
    // Without this the second device might sign in before the server has the five levels.
    Service<IPlayerManager>()->ForceSave();
    Wait(1);
    UseDevice("second");
    Start();
    ASSERT_TRUE(Restarts("account signin"));
    // Only coins and name change here, and the progress stays at 5. A comparison of levels alone
    // could not tell the first device that this save is newer.
    SetCoins(1500);
    Account().ChangeNameAndAvatar("", "Ann");
    Wait(1);

    UseDevice("first");
    Start();
    EXPECT_EQ(Coins(), 1500) << "at the same level";
    EXPECT_EQ(Account().Profile().Name(), "Ann");
    Pass(6);

    UseDevice("second");
    Start();
    // The first device has won level 6 on top of the 1500 coins it took over, so both must arrive
    // together.
    EXPECT_EQ(std::pair(Progress(), Coins()), std::pair(6, int64_t(1500)));
    EXPECT_FALSE(Service<AccountManager>()->HasLostDeeds());

    // Both have gone on: the later one counts.
    SetCoins(1600);
    Wait(1);
    UseDevice("first");
    // Being offline at the start, it cannot hear of the 1600 coins and sets its 1700 on an older
    // save. That makes a real conflict once it is online.
    Network::IsOnline = false;
    Start();
    SetCoins(1700);
    Play("online; wait 3");
    ChangeScreens();
    EXPECT_EQ(Coins(), 1700);
    UseDevice("second");
    Start();
    EXPECT_EQ(Coins(), 1700);
}

TEST_F(Devices, AnOpenGameTakesTheNewerSaveAsSoonAsThePlayerIsBack) {
    Start();
    Play("popups off; from 40; wait 3; vizo loaded; team join Mossy Boots; wait 2; pause; resume; wait 1");
    for (const std::string way :
         {"pause; wait 1; resume; wait 5", "days 0.02; wait 5", "wait 62; tap 540,1000; wait 5"}) {
        // Read anew in each round, since coins and lives from the rounds before stay.
        const int64_t coins = Coins(), lives = Lives();
        GetCoinsElsewhere(500);
        SendHeart();  // what comes of itself must not count as his doing here
        // The robbery takes 100 of the coins at the server, so 500 won elsewhere leave a gain of
        // 400.
        Play("server rob last 100; " + way);
        // Checked before the long wait below: the newer save must be there as soon as he is back,
        // not just some time later.
        EXPECT_GT(Coins(), coins) << way;
        Play("pause; wait 1; resume; wait 62");
        EXPECT_EQ(Coins(), coins + 400) << way;
        EXPECT_EQ(Lives(), lives + 1) << way;
    }
}

TEST_F(Devices, AWindowOrABoardThatWasLeftOpenGivesWayToWhatWasDoneElsewhere) {
    StartFrom(20);
    // Each round ends at Level/Play, where the next one can begin.
    for (const auto& [left, touch] : {std::pair<std::string, std::string>{"push Coins/Body; wait 2", "tap 540,1900"},
                                      {startWindow + ";" + play, "play 1"}}) {
        Play(left);
        const int64_t coins = Coins();
        GetCoinsElsewhere(500);
        // With some latency the touch is made before the server can have answered, so the newer
        // save arrives when the window or board has already reacted. Ending at Level/Play shows
        // that it was left.
        Play("wait 20; latency 0.2; " + touch + "; wait 5; latency 0; until Level/Play");
        EXPECT_EQ(Coins(), coins + 500) << left;
    }
}

TEST_F(Devices, WhatIsSpentIsNewsForTheOthersOnly) {
    Start();
    Pass(5);
    // The win must have reached the server first, or its save would count as a second version
    // below.
    Wait(1);
    const int64_t before = Version();
    SetCoins(10);
    Wait(1);
    // Exactly one more: a single deed makes a single save, and the next line makes sure that this
    // device does not take it for somebody else's.
    EXPECT_EQ(Version(), before + 1);
    EXPECT_FALSE(Account().RemoteProgressSelected());
}

// Two devices in turn, each closed in between. Nothing of what is done here is owned, and the other one wins a level
// before this one is back.
TEST_F(Devices, WhateverIsDoneOnOneGoesOnOnTheOther) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    struct Evening {
        std::string device, other, steps;
        // Reads one value that the steps must change and that both devices must then agree on.
        std::function<int64_t()> trace;
        int hearts = 0;  // from a team mate
    };
    // Looked up at each call, because every change of device brings a new player and a reference
    // kept from before would dangle.
    const auto record = [this]() -> auto& { return Account().LocalPlayer()->PlayerDO(); };
    const Evening evenings[] = {
        {"first", "second", "push Coins/Body; push tipjars; push small/Choose; until Filling/Timer; wait 1; back",
         [&] { return record().PBTipJarData ? int64_t(record().PBTipJarData->LastSelectedTipJarTimestamp) : 0; }},
        {"second", "first", startWindow + ";" + play + "; waste 1; push Bottom/Menu; push Content/Leave; wait 5",
         [&] { return Lives(); }},
        {"first", "second",
         "link vantormossgate://modal?action=notify_daily_trivia; push Answers/2; wait 2; push Verdict/Go",
         [&] { return std::ssize(record().UsedDailyTriviaUids); }},
        {"second", "first", "wait 65", [&] { return Lives(); }, 3},
        {"first", "second", "push Team; wait 30; push Bar/Home", [&] { return record().LastSeenMessageTimestamp; }},
    };
    StartFrom(40);
    Play("team join Mossy Boots; wait 2");
    ASSERT_TRUE(Restarts("account signin"));
    UseDevice("second");
    Start();
    ASSERT_TRUE(Restarts("account signin"));
    for (const Evening& evening : evenings) {
        UseDevice(evening.device);
        Start();
        const int64_t before = evening.trace();
        // Left only after the first reading, so that the lives they bring show up as a change.
        for (int i = 0; i < evening.hearts; i++) SendHeart();
        Play(evening.steps + "; wait 1");
        const int64_t after = evening.trace();
        // If the steps had no effect, the comparisons below would hold without proving anything.
        EXPECT_NE(after, before);
        // The other device comes first and wins a level. The first one then returns to a save with
        // more progress than its own, in which its deed must still be found.
        for (const std::string& name : {evening.other, evening.device}) {
            // Sent before the switch, as the next device sees only what has reached the server.
            launcher->SendLastSave(app);
            UseDevice(name);
            Start();
            EXPECT_EQ(evening.trace(), after) << name;
            if (name == evening.other) Play(startWindow + ";" + play + ";" + win);
        }
    }
}

// A tunnel may hold back a request until long after the game has given it up.
TEST_F(Devices, ASaveThatArrivesLateTakesNothingBack) {
    support::AllowError("BC Manager failed");
    Start();
    Pass(5);
    for (const std::string way : {"wait 62; tap 540,1000; wait 5", "restart; wait 5"}) {
        // From here on the game does not hear what became of its saves, until the list is cleared
        // below.
        Play("popups off; unanswered SaveGame");
        SetCoins(1100);
        Wait(1);
        std::string late;
        AtServer([&](server::Call& call) { late = call.db.First("SELECT data FROM saves")->Text(0); });
        Network::Unanswered.clear();
        SetCoins(1600);
        Wait(1);
        // The old save now has the highest version of all, although the 1600 coins came after it.
        // Going by the version alone would bring back the poorer player.
        StoreAsNewest(late);
        Play(way);
        EXPECT_EQ(Coins(), 1600) << way;
    }
}

TEST_F(Devices, AnAnswerThatASaveHasOvertakenTakesNothingBack) {
    StartFrom(21);
    // Called only for its forced save, which gets everything earlier out of the way before the
    // network becomes slow.
    Owned();
    // The requests leave at about 0, 1 and 2.5 seconds. With a latency of 2 the answer to
    // Synchronize() is due at 3, when the second save is already on its way, and the check follows
    // at 3.5.
    Network::Latency = 2;
    SetCoins(600);
    Service<IPlayerManager>()->ForceSave();
    Wait(1);
    Service<AccountManager>()->Synchronize();  // it does not know yet that this save will arrive before it
    Wait(1.5);
    SetCoins(700);
    Service<IPlayerManager>()->ForceSave();
    Wait(1);
    EXPECT_FALSE(Service<AccountManager>()->RemoteProgressSelected()) << "his own save of a moment ago";
}

// The server has the first of two deeds, and the game ends before it hears of that.
TEST_F(Devices, AGameThatEndsBeforeTheAnswerGoesOnWithAllThatWasDone) {
    StartFrom(20);
    Network::Faulty.dropsReply = 1;
    Play("push Coins/Body; push tipjars; push small/Choose; until Filling/Timer; wait 1; back");
    SetCoins(10);
    Wait(1);
    // The game ends here without the SendLastSave() that the change of devices above relies on.
    launcher.reset();
    // Takes the fault away, so that the next start gets its answers.
    Network::Reset();
    Start();
    Wait(3);
    EXPECT_EQ(Coins(), 10);
    // The save at the server is the device's own, though it never heard that it had arrived. It
    // must not pass for one from elsewhere.
    EXPECT_FALSE(Account().RemoteProgressSelected());
}

TEST_F(Devices, WhoIsInTheMiddleOfSomethingKeepsWhatHeDoes) {
    Start();
    Pass(5);
    // The open menu is what he is in the middle of. It keeps the newer save from being taken at
    // once.
    Play("push Menu; wait 1");
    GetCoinsElsewhere(500);
    Play("pause; wait 1; resume; wait 1");
    // Makes sure that the newer save was noticed and merely put off. Otherwise the end of the test
    // would show nothing.
    ASSERT_TRUE(Account().RemoteProgressSelected());
    // This deed decides it: after the menu is closed his own 1234 coins stand and the 500 from
    // elsewhere are dropped.
    SetCoins(1234);
    Play("back; wait 5");
    EXPECT_FALSE(Account().RemoteProgressSelected());
    EXPECT_EQ(Coins(), 1234);
}

TEST_F(Devices, ANameChosenElsewhereOutlivesAWinHere) {
    Start();
    Pass(5);
    // Changed in the table of accounts only, so the game here still has the old name when it
    // reports its win.
    AtServer([](server::Call& call) { call.db.Run("UPDATE accounts SET name = 'Ann'"); });
    Pass(6);
    Wait(1);
    AtServer([&](server::Call& call) {
        const auto account = call.db.First("SELECT name, trophies FROM accounts WHERE profile_id = ?",
                                           Service<BrainCloudManager>()->ProfileId());
        // The 6 trophies prove that the report of the win did arrive, and the name that it
        // overwrote nothing else.
        EXPECT_EQ(std::pair(account->Text(0), account->Int(1)), std::pair(std::string("Ann"), 6));
    });
}

TEST_F(Devices, ASignInThatFailsLeavesAllAsItWas) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    Pass(9);
    ASSERT_TRUE(Restarts("account signin"));
    ASSERT_TRUE(Restarts("account signout"));
    // Signed out, he is a guest with 2 levels beside an account with 9, so any mixture of the two
    // would show in the numbers.
    Pass(2);
    const std::string guest = Account().UserId(), name = Account().Profile().Name();
    Network::Unanswered = "AuthenticateAdvanced";
    Play("account signin; until Content/Ok 40");
    EXPECT_FALSE(Account().IsAnyPlatformLoggedIn());
    EXPECT_EQ(std::pair(Account().UserId(), Account().Profile().Name()), std::pair(guest, name));

    Network::Unanswered.clear();
    Play("back; wait 12");
    Pass(3);
    Wait(1);
    ChangeScreens();
    // The third level must be at the server too, which shows that the guest can still save after
    // the failure.
    EXPECT_EQ(std::pair(Progress(), ProgressAtServer()), std::pair(3, int64_t(3)));
}

TEST_F(Devices, AGuestWhoseSignInIsNotAnsweredKeepsHisTeam) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    StartFrom(40);
    Play("team join Mossy Boots; wait 2");
    ASSERT_TRUE(Account().IsInTeam());
    const std::string guest = Account().UserId(), name = Account().Profile().Name();
    // Another request than in the test above is held back, picked by a piece of its text.
    Network::Unanswered = "\"extraJson\":{";
    Play("account signin; until Content/Ok 40; push Content/Ok; wait 1");
    EXPECT_EQ(Account().UserId(), guest);

    // And when the game ends before the answer comes.
    support::AllowError("UserId Miss-match");
    Play("latency 1; account signin");
    // The user has changed by now but the sign-in is not complete, which is the moment at which
    // the game is to end.
    ASSERT_TRUE(WaitUntil([&] { return Account().UserId() != guest; }, 5));
    // Shorter than the latency of 1, so the game ends before an answer to anything sent after the
    // change.
    Wait(0.8);
    launcher.reset();
    Network::Reset();
    Start();
    Wait(2);
    EXPECT_EQ(std::tuple(Account().UserId(), Account().Profile().Name(), Account().IsInTeam()),
              std::tuple(guest, name, true));

    // With the network in order again, the same sign-in goes through and the team comes along into
    // the account.
    ASSERT_TRUE(Restarts("account signin"));
    Wait(1);
    EXPECT_TRUE(Account().IsInTeam());
}

TEST_F(Devices, NoJourneyEndsAtASignInUnlessThePlayerWantsIt) {
    StandIns::Preset(StandIn::SignIn, Outcome::Accept);
    Start();
    Pass(5);
    ASSERT_TRUE(Restarts("account signin")) << "the account is new, so nothing is lost";
    // The account stands at 5 levels and 1000 coins when the first guest comes. The order matters,
    // since a guest who wins changes the account for the next round.
    for (const int levels : {3, 5, 7}) {
        ASSERT_TRUE(Restarts("account signout"));
        Pass(levels);
        SetCoins(1000 + levels);
        const std::string guest = Account().UserId();
        // Going back at the question means no: the guest stays who he was, with his own levels and
        // coins.
        Play("account signin; until Content/Ok; wait 0.5; back; wait 1");
        EXPECT_EQ(std::tuple(Account().UserId(), Progress(), Coins()), std::tuple(guest, levels, 1000 + levels));
        EXPECT_FALSE(Account().IsAnyPlatformLoggedIn());

        ASSERT_TRUE(Restarts("account signin; until Content/Ok; push Content/Ok"));
        // The guest with 3 levels gets the account's 5 and 1000 coins. The one with 5 draws level
        // and keeps his 1005, and the one with 7 keeps 1007.
        EXPECT_EQ(std::pair(Progress(), Coins()),
                  levels < 5 ? std::pair(5, int64_t(1000)) : std::pair(levels, int64_t(1000 + levels)));
    }
}

// Two devices of one player, both open. The other one's save is all that this one gets to see of it.
struct Pair {
    // The name becomes part of the test's name, and here is the script played before the other
    // device goes on.
    std::string name, here;
    // Win and WinFromBefore change a save in the same way. They differ in which save they start
    // from, the current one or the one from before the script.
    enum Elsewhere {
        Gift,
        Win,
        WinFromBefore,
        InALevel
    } elsewhere;  // "from before" has not heard of what was done here
    // Played after the game has resumed, when the newer save is already at the server.
    std::string hereAgain;
    int levels;       // won on both together, that still count
    bool isGiftKept;  // wherever it was taken
    bool readsOfLoss = false;
};

class Pairs : public Devices, public testing::WithParamInterface<Pair> {
protected:
    // The same amount as in takeGift, so one comparison finds the gift on whichever device it was
    // taken. It relies on the player having some coins of his own, but far fewer than this.
    static constexpr int64_t gift = 50000;
    static constexpr int otherDevice = 2;

    // Makes the given save look like the work of the second device, handed over to it and saved
    // there once more, and then adds one deed.
    void GoOnElsewhere(const std::string& save) {
        PBGame::PBPlayer player;
        base::Decode(ProtobufSerializer::Decompress(*FromBase64(save)), player);
        HandOver(player, otherDevice);
        SavesOfDevice(player, otherDevice)++;
        if (GetParam().elsewhere == Pair::Gift) {
            player.Wallet->WalletCurrency["regular"].Earned += gift;
        } else if (GetParam().elsewhere == Pair::InALevel) {
            UnfinishedAttempt::Note(player, "level20", {.life = true});
        } else {
            // Wins the first level that has no stage yet. There must be one left.
            std::ranges::find(player.LevelStates, 0, &PBGame::LevelState::Stage)->get()->Stage = 1;
            // StoreAsNewest() replaces the data only, so the level that the server keeps in a
            // column of its own has to be raised here.
            AtServer([](server::Call& call) { call.db.Run("UPDATE saves SET max_level = max_level + 1"); });
        }
        StoreAsNewest(ToBase64(ProtobufSerializer::Compress(base::Encode(player))));
    }
};

TEST_P(Pairs, LoseNothingWithoutAWord) {
    Start();
    Play("popups off; tutorial off; from 20; wait 3");
    const int levels = Progress();
    // Taken before anything is done here, for the device that has not heard of it.
    const std::string before = SaveAtServer();
    Play(GetParam().here + "; wait 2; pause");
    GoOnElsewhere(GetParam().elsewhere == Pair::WinFromBefore ? before : SaveAtServer());
    // A weak pointer does not keep the record alive. It expires when the last owner has let go, so
    // it shows whether anything still holds the player from before the newer save.
    const std::weak_ptr<PBGame::PBPlayer> former = Account().LocalPlayer()->SharedRecord();
    Play("resume; wait 5; " + GetParam().hereAgain + "; wait 2");
    ChangeScreens();
    Wait(1);
    EXPECT_TRUE(former.expired()) << "somebody goes on with the player who was replaced";
    EXPECT_EQ(Progress(), levels + GetParam().levels);
    // Above 50000 coins only with the gift, so this also fails when a gift that should be lost
    // turns up.
    EXPECT_EQ(Coins() > gift, GetParam().isGiftKept);
    EXPECT_EQ(Service<AccountManager>()->HasLostDeeds(), GetParam().readsOfLoss);

    Play("restart");
    ASSERT_TRUE(Arrive());
    // Once the player has read of his loss, or if there was none, no note of it may remain for the
    // next start.
    EXPECT_FALSE(
        Account().LocalPlayer()->PlayerDO().GameEventPersistentState->ValuesTable.contains("untold_level_losses"));
}

// In AfterAWin a win here, a gift elsewhere on top of it and another win here give 2 levels and
// the gift. In AfterAGiftThatTheOtherLacks the other save knows nothing of the gift: its 1 level
// counts, the gift is gone and the player is told.
INSTANTIATE_TEST_SUITE_P(
    All, Pairs,
    testing::Values(Pair{"AfterAWin", startWindow + ";" + play + ";" + win, Pair::Gift,
                         startWindow + ";" + play + ";" + win, 2, true},
                    Pair{"BeforeALevel", startWindow, Pair::Gift, play + ";" + win, 1, true},
                    Pair{"BeforeALevelThatIsWonElsewhere", startWindow, Pair::Win, play + ";" + win, 2, false},
                    Pair{"InALevelThatIsLeft", startWindow + ";" + play + "; play 1", Pair::Gift, "", 0, true},
                    Pair{"BesideALevelElsewhere", "wait 1", Pair::InALevel, "", 0, false},
                    Pair{"AfterAGiftThatTheOtherLacks", takeGift, Pair::WinFromBefore, "", 1, false, true}),
    [](const auto& info) { return info.param.name; });

// A device lies in a window from which a level can begin, while the player goes on on another one.
struct Beginning {
    std::string name;
    int level;
    std::string toWindow;
    // Empty when toWindow alone leads to the window. Otherwise toWindow must end on a board, which
    // the test then loses.
    std::optional<ModalsType> retry;  // the window is the one after a loss
    std::string begin;
};

class Beginnings : public Devices, public testing::WithParamInterface<Beginning> {};

TEST_P(Beginnings, AskForTheNewestSaveFirst) {
    StartFrom(GetParam().level);
    Play(GetParam().toWindow);
    if (GetParam().retry) {
        // The cast is not checked, so a board must be on screen at this point.
        static_cast<LevelController*>(Screens().ShownController())->ForceLose();
        ASSERT_TRUE(DeclineUntil(*GetParam().retry));
    }
    Wait(2);
    const int64_t coins = Coins();
    // The first 500 coins may be taken at the tap below. The second 500 come after it, so only a
    // fresh question at the beginning of the level can bring the gain to 1000.
    GetCoinsElsewhere(500);
    Play("wait 20; tap 540,1900; wait 20");  // he only has a look at this one
    GetCoinsElsewhere(500);
    // The slow answer comes later than a level would otherwise begin, so the beginning has to wait
    // for it.
    Play("latency 2; " + GetParam().begin + "; board");
    EXPECT_EQ(Coins(), coins + 1000);
}

// A round ends at the same button as startWindow, so play can follow either of them.
const std::string trail = "days 3.5; wait 3; push side_map/Body; wait 2; push Go; wait 4",
                  round = "push Flow/Round; until StartLevelModal/Panel/Content/Play";

// The begin scripts tell where the player is after his look at the device. From the start window
// he has to open it again from home, while after a loss he can push the button right away.
INSTANTIATE_TEST_SUITE_P(All, Beginnings,
                         testing::Values(Beginning{"FromHome", 20, "wait 1", {}, startWindow + ";" + play},
                                         Beginning{"FromTheStartWindow", 20, startWindow, {}, startWindow + ";" + play},
                                         Beginning{"AfterALoss", 20, startWindow + ";" + play, ModalsType::LevelStart,
                                                   play},
                                         Beginning{"AfterAWin",
                                                   20,
                                                   startWindow + ";" + play + "; moves 2; done; play 1; until Go/Next",
                                                   {},
                                                   "push Go/Next; wait 8;" + startWindow + ";" + play},
                                         Beginning{"OnASideMap", 47, trail + ";" + round, {}, play},
                                         Beginning{"AfterALossOnASideMap", 47, trail + ";" + round + ";" + play,
                                                   ModalsType::RoundStart, play}),
                         [](const auto& info) { return info.param.name; });

TEST_F(Devices, ASlowAnswerIsWaitedForOnceBeforeALevel) {
    StartFrom(20);
    Play(startWindow + ";" + play);
    static_cast<LevelController*>(Screens().ShownController())->ForceLose();
    ASSERT_TRUE(DeclineUntil(ModalsType::LevelStart));
    const int64_t coins = Coins();
    GetCoinsElsewhere(500);
    // One wait for the answer and the loading have to fit into 5.5 seconds. A second wait of 2
    // would take up most of the time meant for loading.
    constexpr double latency = 2, loading = 3.5;
    Play("wait 20; latency 2");
    const double begun = base::Clock::RealTime();
    Play(play);
    EXPECT_LT(base::Clock::RealTime() - begun, latency + loading);
    EXPECT_EQ(Coins(), coins + 500);
}

TEST_F(Devices, ATapInAWindowThatWasLeftOpenCostsNothingThatWasWonElsewhere) {
    StartFrom(21);
    Play("push Bar/Cards; until Content/Start");
    const int64_t coins = Coins();
    GetCoinsElsewhere(500);
    Play("wait 20; latency 0.2; push Content/Start; wait 10");
    EXPECT_EQ(Coins(), coins + 500);
    // The tap must not count as a deed that was lost when the newer save replaced this one.
    EXPECT_FALSE(Service<AccountManager>()->HasLostDeeds());
}

// What a server keeps until the player has taken it.
struct Keepsake {
    std::string name, setUp, take;
    // Gives a number above zero for as long as the server still holds the thing.
    server::Sql isKept;
};

class Keepsakes : public Devices, public testing::WithParamInterface<Keepsake> {
protected:
    bool IsKept() { return server::Database(device / "server/Prod.db").Number(GetParam().isKept) > 0; }
};

TEST_P(Keepsakes, AreForgottenOnlyWhenASaveWithThemHasArrived) {
    support::AllowError("BC Manager failed");
    Start();
    Play(GetParam().setUp);
    // A heart is sent in every case, though only the one named Heart looks for it afterwards.
    SendHeart();
    Play("unanswered SaveGame; " + GetParam().take);
    // The player has taken it, but the game has no word that a save with it arrived. If the server
    // forgot it now, a game that ended here could lose it for good.
    EXPECT_TRUE(IsKept());

    Network::Unanswered.clear();
    Play("restart");
    ASSERT_TRUE(Arrive());
    // Leaves time after the restart for a save that is answered, and for the server to be told
    // after that.
    Wait(65);
    EXPECT_FALSE(IsKept());
}

// The query for the gift is turned round: the server notes links that were used, so an empty table
// gives 1 and means that the gift can still be had. The other two count what is waiting.
INSTANTIATE_TEST_SUITE_P(
    All, Keepsakes,
    testing::Values(
        Keepsake{"Gift", "from 5; wait 1",
                 "link vantormossgate://gift?uid=welcome; until ClaimGiftModal; push Content/Go; wait 1; push "
                 "Reward/Collect; wait 3",
                 "SELECT count(*) = 0 FROM used_links"},
        Keepsake{"Heart", "from 40; wait 2; team join Mossy Boots; wait 2", "wait 62",
                 "SELECT count(*) FROM entities WHERE type = 'Gift'"},
        Keepsake{"Prize",
                 "from 32; wait 2; race foodcarnival join; wait 1; race foodcarnival 3; wait 1; pause; resume; wait 1",
                 "push foodcarnival_hud/Body; push Loaded/Claim; wait 1; push Reward/Collect; wait 3",
                 "SELECT count(*) FROM races"}),
    [](const auto& info) { return info.param.name; });

}  // namespace

}  // namespace Zelk
