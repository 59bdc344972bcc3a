/*
 * Follows a theft from both sides: the points and the offer that lead to it, and the news and the
 * charge that reach the victim. Most tests hand StealingManager or MischiefNews their input
 * directly or play a scripted level, then compare coins, pending news and the saved steal state.
 * TwoThieves instead runs two devices in turn against a real server program. PaidOnce gets a
 * script of the whole theft at the end.
 */
#include <gmock/gmock.h>
#include <thread>

#include "backend/braincloud/BrainCloudManager.h"
#include "backend/transport/Transport.h"
#include "core/device/PlatformUtil.h"
#include "core/text/StringHash.h"
#include "level/LevelFixture.h"
#include "player/profile/Profile.h"
#include "protocol/backend/Leaderboards.h"
#include "social/ranks/boards/LeaderboardManager.h"
#include "social/stealing/MischiefNews.h"
#include "social/stealing/StealingManager.h"
#include "support/game/PaidOnce.h"
#include "support/server/ServerProgram.h"

namespace Zelk {
namespace {

TEST(StealTargets, AThiefComesFirstAndTheLastVictimNever) {
    // "last" stands in both lists and is named as the last victim, so it must vanish from both.
    // "thief" is in both too, but is offered only for revenge, which leaves "stranger" as the one
    // random target.
    BCFetchStealData answer{{{"last"}, {"thief"}}, {}, "last"};
    for (const char* uid : {"thief", "last", "stranger"}) answer.RandomTargets.emplace_back().ProfileId = uid;
    const PreparedStealData data(answer);
    EXPECT_EQ(data.SelectTarget("")->Uid, "thief");
    EXPECT_FALSE(data.SelectTarget("unknown"));
    EXPECT_THAT(data.GetRandomInfos(), testing::ElementsAre(testing::Field(&StealPerson::Uid, "stranger")));
    EXPECT_THAT(data.GetRevengeInfos(), testing::ElementsAre(testing::Field(&StealPerson::Uid, "thief")));
    EXPECT_EQ(std::pair(StringHash("abc"), StringHash("")), std::pair(1099313834, 371857150)) << "saves hold these";
}

class StealingTest : public LevelFixture {
protected:
    StealingManager& Stealing() { return *Service<StealingManager>(); }
    MischiefNews& News() { return *Service<MischiefNews>(); }
    // As somebody who has met Vizo: from others he takes nothing.
    void StartFrom(int level) {
        LevelFixture::StartFrom(level);
        State().StealDialogueShown = true;
        // Saved at once, so that a test which restarts the game finds the flag still set.
        Service<IPlayerManager>()->ForceSave();
    }
    PBGame::PBStealState& State() { return *Service<IPlayerManager>()->Player()->PlayerDO().StealState; }

    // Builds a theft as the server stores it: the id tells one theft from another, and thief and
    // amount travel as JSON text inside the entity.
    static BCEntity TheftOf(const std::string& id, int amount) {
        return {id, "Steal", 1, 0, 0, {JsonConvertExtensions::SerializeObject(BCStealEntityData{"thief", amount})}};
    }
};

TEST_F(StealingTest, PointsFillTheBarAndALevelThatIsLeftTakesThemBack) {
    StartFrom(31);
    Play("level 31; board; wait 2; push Vizo; wait 1");
    EXPECT_EQ(TextOf("Says/Bubble/Text"), "100 more to collect") << "as the bar counts";
    Play("waste 1");
    EXPECT_GT(Stealing().ScoreCollected(), 0);
    // Adding INT_MAX on top of points already collected must stop at the target and not overflow.
    // Leaving the level then takes back the full bar as well.
    Stealing().AddScore(INT_MAX, false);
    EXPECT_EQ(Stealing().ScoreCollected(), Stealing().ScoreTarget());
    Play("until Vizo/Full; wait 4; back; push Content/Leave; push Content/Quit; wait 3");
    EXPECT_EQ(Stealing().ScoreCollected(), 0);
}

TEST_F(StealingTest, ClosingTheGameInALevelTakesItsPointsBackToo) {
    StartFrom(31);
    Play("level 31; board; waste 1; wait 1");
    EXPECT_GT(Stealing().ScoreCollected(), 0);
    // The level is never left here, so the points have to be withdrawn by the next start of the
    // game.
    Play("restart; wait 2");
    EXPECT_EQ(Stealing().ScoreCollected(), 0);
}

TEST_F(StealingTest, EachTheftIsChargedOnceAndOnlyOnAMap) {
    StartFrom(31);
    SetCoins(100);
    // A theft that arrives before the player has met Vizo costs nothing. Number 900 is sent again
    // afterwards and must still not be charged.
    State().StealDialogueShown = false;
    News().FetchRecentSteals({TheftOf("900", 10)});
    Wait(1);
    State().StealDialogueShown = true;
    // Of these only 901 counts: 900 is already dealt with, -500 would add coins, and "[1]" is not
    // a theft record. 901 comes again beside 904 before a frame has passed, so 100 - 30 - 20
    // leaves 50 coins and two pieces of news.
    News().FetchRecentSteals(
        {TheftOf("900", 10), TheftOf("901", 30), TheftOf("902", -500), {"903", "Steal", 1, 0, 0, {"[1]"}}});
    News().FetchRecentSteals({TheftOf("901", 30), TheftOf("904", 20)});
    Wait(1);
    EXPECT_EQ(std::pair(Coins(), News().GetRecentStealsPendingCount()), std::pair(int64_t(50), 2));
    News().FetchRecentSteals({TheftOf("905", 51)});
    Wait(1);
    EXPECT_EQ(std::pair(Coins(), News().GetRecentStealsPendingCount()), std::pair(int64_t(50), 2))
        << "what the wallet cannot cover is not taken, and is no news";

    Play("level 31; board");
    // During a level the purse is left alone. 906 is reported twice but charged once on the map,
    // so 50 - 1 - 2 gives 47.
    News().FetchRecentSteals({TheftOf("906", 1)});
    News().FetchRecentSteals({TheftOf("906", 1), TheftOf("907", 2)});
    Wait(1);
    EXPECT_EQ(Coins(), 50);
    Play("back; push Content/Leave; wait 3");
    EXPECT_EQ(Coins(), 47);
}

TEST_F(StealingTest, HisFirstOfferSaysWhatHeDoes) {
    StartFrom(31);
    for (const bool isKnown : {false, true}) {
        // StartFrom has marked the meeting as done, so the flag is set by hand for each round. His
        // explanation belongs to the first offer only, and the second round expects no text.
        State().StealDialogueShown = isKnown;
        Play(isKnown ? "level 32" : "level 31");
        Play("board; vizo full; done; play 1; until Go/NoThanks; wait 2");
        EXPECT_EQ(TextOf("Says/Text"), isKnown ? "" : "Send me out, and I double your coins!");
        Play("push Go/NoThanks; wait 4");
    }
}

TEST_F(StealingTest, WhatAWinHasEarnedWaitsForTheConnection) {
    StartFrom(31);
    // The first offer stops at the missing connection. The second one, made online, must still
    // know the 50 coins of the win.
    Play("vizo loaded; offline; wait 12; vizo offer; until NoConnectionModal; back; online; wait 12; vizo offer");
    Play("until StealModal");
    EXPECT_EQ(State().LastWonAmount, 50);
}

TEST_F(StealingTest, TheBackKeyClosesAnExplanationBeforeTheOfferAndNothingThatHasJustComeUp) {
    StartFrom(31);
    // Back after 0.15 seconds comes too early to close the offer. The next one closes only the
    // explanation opened by Info, and it takes another to close the offer itself.
    Play("vizo loaded; wait 1; vizo offer; wait 0.15; back; wait 1.85; push Before/Info; wait 1; back; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::Steal));
    Play("back; wait 1");
    EXPECT_FALSE(IsModalOpen(ModalsType::Steal));
}

// In the lounge too, where the game starts for whoever has won all levels.
TEST_F(StealingTest, TheNewsTellWhatWasTakenUntilTheyAreRead) {
    StartFrom(81);
    SetCoins(30);
    // 30 coins cover the theft of 25 but not the one of 31, so 5 remain and one piece of news is
    // left. Pausing and resuming makes the game ask the server.
    Play("push Episode/Lounge; wait 1; push Content/Go; wait 3; server rob last 25; server rob last 31; pause; resume; "
         "until vizo/Body");
    EXPECT_EQ(Screens().ShownScreen(), ScreenType::SideMapScreen);
    EXPECT_EQ(Coins(), 5);
    Play("restart; until vizo/Body");
    ASSERT_EQ(News().GetRecentSteals().size(), 1u);
    EXPECT_EQ(News().GetRecentSteals()[0].amount, 25);
    // With the icons folded away, this one must stay visible beside the More button until its news
    // have been read.
    unasked->foldsIcons = true;
    Play("screen EpisodeScreen; wait 4");
    EXPECT_TRUE(IsShown("More/Body") && IsShown("vizo/Body")) << "nothing else says where the coins are";
    // Opening the news marks them as read, and that has to last: after the restart nothing is
    // pending and the coins are not taken a second time.
    Play("push vizo/Body; wait 1; back; wait 1; restart; wait 3");
    EXPECT_EQ(std::pair(Coins(), News().GetRecentStealsPendingCount()), std::pair(int64_t(5), 0));
}

// Two devices, one after the other, and the program between them.
class TwoThieves : public StealingTest {
protected:
    TwoThieves() {
        PlatformFacts facts = _facts;
        facts.deviceId.clear();  // each folder is a device of its own
        PlatformUtil::SetFacts(facts);
        Transport::ServerAddress = _program.Address();
    }
    ~TwoThieves() override {
        // The game goes first, while the server program and its address still exist. The members
        // are destroyed only after this body, and the launcher belongs to the base class, so it
        // would otherwise outlive the program.
        launcher.reset();
        Transport::ServerAddress.clear();
        PlatformUtil::SetFacts(_facts);
    }

    // Only closes the running game and switches the folder; the caller starts the next game.
    // Coming back to a name finds the save that was left there.
    void UseDevice(const std::string& name) {
        launcher.reset();
        std::filesystem::create_directories(folder / name);
        engine::Folders::SetWritable(folder / name);
    }
    // The program answers in real time, so frames are no measure of it.
    bool Await(const std::function<bool()>& test) {
        // At least 2000 * 5 ms, so about ten seconds, before giving up. The test is asked once
        // more at the end, since the last step may have fulfilled it.
        for (int i = 0; i < 2000 && !test(); i++) {
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        return test();
    }
    template <class T>
    T ResultOf(base::Async<T> work) {
        // EXPECT and not ASSERT, because ASSERT can only be used in functions that return nothing.
        EXPECT_TRUE(Await([&] { return work.IsDone(); }));
        return work.Get();
    }
    bool IsKnownAtServer() {
        return Await([&] { return Service<BrainCloudManager>()->IsAuthenticated() && !Service<Profile>()->IsDirty(); });
    }
    bool Sees(const std::string& profileId) {
        Service<LeaderboardManager>()->ReloadAllData(true);
        const auto& board = Service<LeaderboardManager>()->GetFilteredScoresData(LeaderboardFilter::PlayersWorld);
        return Await([&] { return !board.Loading; }) && board.Find(profileId);
    }

private:
    // Initialised before the constructor body changes the device id, so this holds the facts to be
    // restored. The database lies beside the device folders, and both devices share it.
    const PlatformFacts _facts = PlatformUtil::Facts();
    support::ServerProgram _program{folder / "shared.db"};
};

TEST_F(TwoThieves, SeeEachOtherAndOneRobsTheOther) {
    UseDevice("victim");
    StartFrom(31);
    ASSERT_TRUE(IsKnownAtServer());
    // Copied now, because the victim's game is closed before they are compared. The profile id is
    // what others may see; the user id must not turn up in anything sent to them.
    const std::string victimId = Service<BrainCloudManager>()->ProfileId(), victimsUserId = Service<Profile>()->Uid();
    const int64_t victimsCoins = Coins();

    UseDevice("thief");
    StartFrom(31);
    ASSERT_TRUE(IsKnownAtServer());
    const auto backend = Service<BrainCloudManager>();
    const std::string thiefId = backend->ProfileId(), thiefsUserId = Service<Profile>()->Uid();
    EXPECT_TRUE(Sees(victimId));
    const GetLeaderboardsInput boards{{"PlayersWorld", "PlayersCountry", "PlayersWeekly"}};
    const std::string told =
        JsonConvertExtensions::SerializeObject(ResultOf(backend->Send(Backend::GetLeaderboards, boards))) +
        JsonConvertExtensions::SerializeObject(ResultOf(backend->Send(Backend::FetchStealData)));
    EXPECT_THAT(told, testing::AllOf(testing::HasSubstr(victimId), testing::Not(testing::HasSubstr(victimsUserId))));
    ASSERT_TRUE(ResultOf(Stealing().FetchStealsData())->SelectTarget(victimId));
    // Stands in for a won level. What is really taken is decided in the answer, so the victim's
    // loss is compared with FactualStolenAmount and not with the 50.
    State().LastWonAmount = 50;
    const int taken = ResultOf(Stealing().Steal(victimId, false)).value().FactualStolenAmount;

    UseDevice("victim");
    // Continues the victim's save: the coins must be the earlier ones less the theft, and the
    // thief is now the one candidate for revenge.
    StartNew();
    ASSERT_TRUE(Await([&] { return News().GetRecentStealsPendingCount() == 1; }));
    EXPECT_EQ(Coins(), victimsCoins - taken);
    EXPECT_EQ(News().GetRecentSteals()[0].thief.Uid, thiefId);
    EXPECT_TRUE(Sees(thiefId));
    const auto revenge = ResultOf(Service<BrainCloudManager>()->Send(Backend::FetchStealData));
    EXPECT_EQ(revenge.RevengeCandidates.size(), 1u);
    EXPECT_THAT(JsonConvertExtensions::SerializeObject(revenge), testing::Not(testing::HasSubstr(thiefsUserId)));
}

// The theft counts as done once no points are left to spend on it.
bool HasSentVizo(IContext& context) {
    return !context.Resolve<StealingManager>()->IsStealingActiveAndHasNonZeroScore();
}

}  // namespace

INSTANTIATE_TEST_SUITE_P(
    Stealing, PaidOnce,
    testing::Values(RewardFlow{
        .name = "Theft",
        .setUp = "from 31; vizo loaded; wait 1",
        .steps = "vizo offer; wait 2; push Before/Send; push After/Claim; wait 2; push StealModal/Coins; wait 3",
        .isCollected = HasSentVizo}),
    PaidOnce::NameOf);

}  // namespace Zelk
