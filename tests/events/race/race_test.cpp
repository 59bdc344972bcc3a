/*
 * Plays races through their icon, windows and levels against the game's local server, from the
 * invitation to the prize and the next stage. The tests also disturb that path: tables are
 * replaced under open windows, answers stay out, the player is offline, the game is closed or the
 * clock jumps. Begin has to come first, as it notes which race the other helpers mean. The first
 * test compares plain data without a game, and the end of the file hands two ways of being paid to
 * the PaidOnce suite.
 */
#include "backend/transport/LocalTransport.h"
#include "events/race/RaceEventManager.h"
#include "events/race/modals/RaceCompetitionViewModel.h"
#include "events/race/modals/RaceLeaderboardView.h"
#include "hud/flow/FlowController.h"
#include "hud/popups/AutoPopupManager.h"
#include "hud/popups/ModalPriorityHandlerBase.h"
#include "level/LevelFixture.h"
#include "logic/actions/SimpleActionController.h"
#include "server/Call.h"
#include "server/population/Population.h"
#include "server/sql/Database.h"
#include "services/platform/StandIns.h"
#include "support/game/PaidOnce.h"

namespace Zelk {

// The game starts on a Friday, when the food carnival runs.
class Races : public LevelFixture {
protected:
    RaceEventManager& Manager() { return *Service<RaceEventManager>(); }
    // The race is looked up on each call, because new tables destroy the object and a reference
    // kept across them would dangle. The uid must name an existing race.
    RaceEvent& Race() { return *Manager().FindGameEventByUid(uid); }

    // A date is set before the start, so that the race of that day is the one launched. Without it
    // the game's own Friday holds.
    void Begin(const std::string& which, const std::string& date = "") {
        uid = which;
        if (!date.empty()) Play("date " + date);
        StartFrom(32);
        ASSERT_TRUE(Race().IsLaunched());
    }
    void Join() { Play("race " + uid + " join; wait 1"); }
    void OpenIcon() { Play("wait 1; push " + uid + "_hud/Body"); }
    // The script counts in days: 19 hours are 1140 minutes, and 1140 / 1440 is about 0.79. The
    // rivals' scores come from the server, so they are fetched and waited for before anything is
    // read.
    void Pass(std::chrono::minutes time) {
        Play(fmt::format("days {}; wait 1", double(time.count()) / (24 * 60)));
        Manager().FetchRemoteData();
        Wait(1);
    }
    // A match is made, so that the level is under way and not merely opened.
    void EnterLevel() {
        GoToBoard(Plain);
        MatchTheRedOnes();
    }

    // Set by Begin; Race, Join and OpenIcon read it.
    std::string uid;
};

TEST(RacePlaces, TheEarlierOfEqualScoresIsAheadAndTheListAgrees) {
    // Rival a has 5 points since 100, b has 0 since 10. With 5 points the player is ahead at 50
    // and also at 100, where the times are equal, but behind at 150. A score of 0 comes last even
    // at b's own time, so the tie that favours him at 5 does not do so there.
    const struct {
        int score;
        double time;
        int place;
    } cases[] = {{6, 200, 1}, {5, 50, 1}, {5, 100, 1}, {5, 150, 2}, {1, 10, 2}, {0, 10, 3}};
    const RaceRemoteData race{.OpponentStates = {{"a", 5, 100}, {"b", 0, 10}}};
    for (const auto& own : cases) {
        EXPECT_EQ(race.CalculatePlace(own.score, own.time), own.place);
        const PlayerRowViewData me{.CurrentScore = own.score, .CurrentScoreTimestamp = own.time, .IsOwn = true};
        // The list counts the rows ahead of the player, starting from 1: with 1 point only a is
        // ahead, which gives 2. Window and race sort by separate code, and have to agree.
        int place = 1;
        for (const BCOpponentData& rival : race.OpponentStates) {
            const PlayerRowViewData row{.CurrentScore = rival.score, .CurrentScoreTimestamp = rival.scoreTimestamp};
            place += row.IsAheadOf(me);
        }
        EXPECT_EQ(place, own.place);
    }
}

TEST_F(Races, AWinnerIsPaidAndOfferedTheNextStage) {
    Begin("foodcarnival");
    OpenIcon();
    Play("push Invitation/Start; until Loaded/Go; push Panel/Close; wait 1");
    ASSERT_TRUE(Race().Joined());
    // Without a win he is fifth; the three wins below finish the race.
    EXPECT_EQ(Race().GetOwnPlace(), 5);

    const int64_t coins = Coins();
    Play("race foodcarnival 3");
    OpenIcon();
    // Taking the prize leaves the race, and the same icon's window goes on to the invitation. The
    // next stage is offered but not yet joined.
    Play("push Loaded/Claim; wait 1; push Reward/Collect; until Invitation/Start");
    EXPECT_EQ(Coins(), coins + 100);
    EXPECT_EQ(TextOf("Stall/Name"), "Taco Truck");
    EXPECT_FALSE(Race().Joined());
}

TEST_F(Races, AnIdlePlayerLosesAndStartsTheSameStageAgain) {
    Begin("foodcarnival");
    Join();
    // In 19 hours without a win the rivals decide the race.
    Pass(std::chrono::hours(19));
    OpenIcon();
    Play("push Loaded/Again; until Invitation/Start");
    EXPECT_THAT(TextOf("Invitation/Text"), testing::HasSubstr("fifth"));
    // Only a win moves the stage on, so a loser finds index 0 again.
    EXPECT_EQ(Race().GetCurrentStageIndex(), 0);
    EXPECT_FALSE(Race().Joined());
}

TEST_F(Races, TheRulesLeadBackToTheStandingsOrOnToALevel) {
    Begin("foodcarnival");
    Join();
    OpenIcon();
    // From the rules the invitation opens even for someone who has joined: going back leads to the
    // standings, and Start leads on to a level.
    Play("push Loaded/Info; push Rules/Understood; wait 0.5; back; until Loaded/Go");
    Play("push Loaded/Info; push Rules/Understood; push Invitation/Start; until StartLevelModal; back; wait 2");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(Races, ATeamMateAmongTheRivalsIsMarked) {
    Begin("foodcarnival");
    Join();
    std::string mate, team;
    // The server runs in the same process, so the test can ask its population directly which team
    // a rival belongs to.
    static_cast<LocalTransport&>(*Service<ITransport>()).Server().Do(base::Clock::Now(), [&](server::Call& call) {
        const server::Population population(call);
        for (const BCOpponentData& rival : Race().CachedRemoteData().OpponentStates) {
            const auto player = population.Find(rival.profileId);
            ASSERT_TRUE(player);
            // Rivals without a team cannot serve. Of the others the last one is kept, with uid and
            // team name set together so that they belong to one player.
            if (player->teamId.empty()) continue;
            mate = rival.uid;
            team = population.FindTeam(player->teamId)->name;
        }
    });
    Play("team join " + team + "; wait 2");
    const auto standings = RaceCompetitionViewModel::Create(launcher->Game().WidestContext(), Race());
    for (const PlayerRowViewData& row : standings.PlayersList) EXPECT_EQ(row.IsTeamMate, row.Uid == mate) << row.Name;
}

TEST_F(Races, ARaceThatNobodyHasFinishedIsLeftOnceItsEndWasSeen) {
    Begin("foodcarnival", "2026-05-10T07:50");
    Join();
    // Eleven minutes after 07:50 it is 08:01, just past the end of the race at eight.
    Pass(std::chrono::minutes(11));
    OpenIcon();
    Play("until Loaded/Go; expect Loaded/Text Time ran out before you reached the goal.");
    for (const auto* lane : scene.FindComponent<RaceLeaderboardView>()->GetComponentsInChildren<RacePlayerView>())
        EXPECT_FALSE(lane->Owner().Find("Prize")->Active()) << "which nobody gets";
    // With the time over, this button leaves the race and does not lead to a level.
    Play("push Loaded/Go; wait 1");
    EXPECT_FALSE(Race().Joined());
}

TEST_F(Races, ItsWindowsOutliveARaceThatNewTablesReplace) {
    Begin("foodcarnival");
    // The Ref proves that the old race object is really gone after each change, so the open window
    // cannot go on using it.
    const auto replace = [&] {
        const base::Ref before = &Race();
        Service<IConfig>()->OnConfigUpdated(ConfigUpdate{{typeid(RaceGameEventConfig)}});
        EXPECT_FALSE(before);
    };
    OpenIcon();
    Play("until Invitation/Start; wait 0.5");
    replace();
    // An answer takes 1 and the script waits only 0.5, so the tables change between the request
    // and its answer.
    Network::Latency = 1;
    Play("push Invitation/Start; wait 0.5");
    replace();  // while the server is asked to let the player in
    // The delay is shared by the whole game, so it is lifted as soon as it has served.
    Network::Latency = 0;
    Play("until Loaded/Go; push Panel/Close; wait 1");
    Network::Latency = 1;
    OpenIcon();
    // OpenIcon pushes the icon as its last step, so the request for the standings is still open
    // here.
    replace();  // while it tells of the rivals
    Network::Latency = 0;
    Play("push Loaded/Go; wait 1; back; wait 1; race foodcarnival 3");
    OpenIcon();
    Play("until Loaded/Claim");
    // The last change comes while the prize is on show; Claim must still pay its 100.
    replace();
    const int64_t coins = Coins();
    Play("push Loaded/Claim; wait 1; push Reward/Collect; wait 3");
    EXPECT_EQ(Coins(), coins + 100);
}

TEST_F(Races, WhoIsRefusedAStartReadsSoAndMayTryAgain) {
    Begin("foodcarnival");
    // This is the local server's own database. The trigger makes each insert into races fail, so
    // the server refuses the start while the connection itself works.
    server::Database database(folder / "server/Prod.db");
    database.Run("CREATE TRIGGER nobody_starts BEFORE INSERT ON races BEGIN SELECT raise(ABORT, 'not now'); END");
    support::AllowError("");
    OpenIcon();
    Play("push Invitation/Start; wait 0.5; expect FloatingText/Body/Text Please try again.");
    EXPECT_FALSE(Race().Joined());

    // With the trigger gone, the same button in the same window must succeed.
    database.Run("DROP TRIGGER nobody_starts");
    Play("push Invitation/Start; until Loaded/Go");
    EXPECT_TRUE(Race().Joined());
}

TEST_F(Races, APrizeWhoseRaceCouldNotBeLeftIsNotPaidAgain) {
    Begin("foodcarnival");
    Join();
    const int64_t coins = Coins();
    Play("race foodcarnival 3");
    OpenIcon();
    // Offline, the prize is paid on the device, but the server cannot be told that the race is
    // left. The player therefore stays joined, and only the note of the payment keeps him from
    // claiming twice.
    Play("until Loaded/Claim; wait 1; offline; wait 1; push Loaded/Claim; wait 1; push Reward/Collect; wait 3");
    EXPECT_TRUE(Race().Joined());
    EXPECT_FALSE(Race().ClaimReward());
    support::ExpectError("code=90001");
    // Even after the connection is back, leaving stays without an answer, so the race is still
    // there when the start window opens.
    Network::Unanswered = "LeaveRaceEvent";
    Play("online; wait 12; push Play; until StartLevelModal; wait 1");
    EXPECT_FALSE(IsShown("Won/Claim")) << "nor offered";
    Network::Unanswered.clear();
    // Coming back from a pause gives the request another chance. Then the stage moves on, and the
    // coins must show a single prize.
    Play("back; wait 1; pause; resume");
    ASSERT_TRUE(WaitUntil([&] { return !Race().Joined(); }, 20));
    EXPECT_EQ(Race().GetCurrentStageIndex(), 1);
    EXPECT_EQ(Coins(), coins + 100);
}

TEST_F(Races, AnInvitationThatIsDeclinedDoesNotComeBack) {
    Begin("foodcarnival");
    // The handler is looked up on each call, as a restart lies between its uses.
    const auto inviter = [this] {
        return Service<AutoPopupManager>()->GetModalPriorityHandlerBaseByName("RaceEventModalPriorityHandler");
    };
    ASSERT_TRUE(inviter()->ShouldShow(ScreenType::EpisodeScreen));
    inviter()->Show();
    Play("wait 1; back; wait 1; restart; wait 2");
    EXPECT_TRUE(Race().ShouldShowIcon());
    // The icon stays, but the window must not open by itself: the refusal has outlived the
    // restart.
    EXPECT_FALSE(inviter()->ShouldShow(ScreenType::EpisodeScreen));
}

TEST_F(Races, TheNextRaceMakesWayForALevelThatIsAskedForAndInvitesLater) {
    Begin("foodcarnival");
    Join();
    const auto invites = [this] {
        return Service<AutoPopupManager>()
            ->GetModalPriorityHandlerBaseByName("RaceEventModalPriorityHandler")
            ->ShouldShow(ScreenType::EpisodeScreen);
    };
    // While this is held, the player is on his way to a level, and no invitation may open in
    // between.
    base::Hold level = Service<FlowController>()->AwaitLevel();
    Play("race foodcarnival 3");
    OpenIcon();
    Play("push Loaded/Claim; push Reward/Collect; wait 5");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
    // The invitation was put off and not used up, so it is still due once the hold is released.
    EXPECT_TRUE(invites());
    level.LetGo();

    Join();
    Play("race foodcarnival 30");
    OpenIcon();
    // Without the hold the invitation follows the prize at once. Going back declines it, and then
    // it is no longer due.
    Play("push Loaded/Claim; wait 1; push Reward/Collect; until Invitation/Start; back; wait 1");
    EXPECT_FALSE(invites()) << "he has just declined it";
}

TEST_F(Races, APrizeWaitsForAMonth) {
    Begin("foodcarnival");
    Join();
    // 32 days after a Friday it is a Tuesday, so no new carnival is running when the old prize is
    // fetched.
    Play("race foodcarnival 3; wait 1; days 32; restart");
    ASSERT_TRUE(Arrive());
    OpenIcon();
    const int64_t coins = Coins();  // what the thieves have left
    Play("push Loaded/Claim; wait 1; push Reward/Collect; wait 3");
    EXPECT_EQ(Coins(), coins + 100);
    EXPECT_FALSE(Race().IsLaunched());
}

TEST_F(Races, ThisWeeksRaceFollowsLastWeeksPrize) {
    Begin("foodcarnival");
    Join();
    Play("race foodcarnival 3; wait 1; days 7; wait 2");
    // A week later the old race is still the one shown, with no time left, because its prize was
    // not taken. Taking it makes room for this week's race.
    EXPECT_EQ(Race().GetTimeLeft(), 0);
    OpenIcon();
    Play("push Loaded/Claim; wait 1; push Reward/Collect; until Invitation/Start");
    EXPECT_GT(Race().GetTimeLeft(), 0);
}

TEST_F(Races, ARaceThatWasLeftAfterItsEndIsOfferedAgainIfItsDayComesBack) {
    Begin("foodcarnival", "2026-05-09T12:00");
    Join();
    // From Saturday noon to Sunday noon passes the end at eight in the morning.
    Pass(std::chrono::hours(24));
    OpenIcon();
    Play("push Loaded/Go; wait 2");
    EXPECT_FALSE(Race().ShouldShowIcon());
    // Back on Saturday the race is running again. Having left it must not hide it for good, nor
    // count as having joined.
    Play("days -1; wait 2");
    EXPECT_TRUE(Race().ShouldShowIcon());
    EXPECT_FALSE(Race().Joined());
}

TEST_F(Races, AStreakSurvivesNewTablesButNotAClosedGame) {
    Begin("foodcarnival");
    Join();
    Play("race foodcarnival 2; wait 1");
    EnterLevel();
    // Entering the level moves the 2 wins from the score to what is at stake, so the score reads 0
    // while it is played.
    EXPECT_EQ(Race().CurrentScore(), 0);
    Service<IConfig>()->OnConfigUpdated(ConfigUpdate{{typeid(RaceGameEventConfig)}});
    // The new race object must know of the stake too, or a win after the update would bring the
    // streak back too short.
    EXPECT_EQ(Race().ScoreAtStake(), 2);

    // Closing the game in the middle of a level counts as losing it: the stake is gone, and no
    // score is left to be sent.
    Play("restart");
    ASSERT_TRUE(Arrive());
    Wait(1);
    EXPECT_TRUE(Race().Joined());
    EXPECT_EQ(Race().CurrentScore(), 0);
    EXPECT_EQ(Race().ScoreAtStake(), 0);
    EXPECT_FALSE(Race().ShouldSyncScore());
}

TEST_F(Races, GivingUpBreaksAStreak) {
    Begin("foodcarnival");
    Join();
    Play("race foodcarnival 2; wait 1");
    EnterLevel();
    Play("back; push Content/Leave; push Content/Quit; wait 2");
    EXPECT_EQ(Race().CurrentScore(), 0);
    // The score was 0 inside the level already; that the stake is 0 as well shows that the two
    // wins are lost for good.
    EXPECT_EQ(Race().ScoreAtStake(), 0);
}

TEST_F(Races, AWinOfflineMovesTheKartAndIsSentLater) {
    Begin("worldrace", "2026-05-05");
    Join();
    Play("offline; wait 1");
    // Three red tiles are the goal and there is one turn, so a single match wins the level.
    GoToBoard(Plain, [](ProgressionLevelConfig& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 1; });
    MatchTheRedOnes();
    EXPECT_EQ(Race().CurrentScore(), 1);
    // The win counts on the device at once and is marked as unsent. After the connection is back,
    // the mark must go while the score stays 1.
    EXPECT_TRUE(Race().ShouldSyncScore());
    Play("online");
    EXPECT_TRUE(WaitUntil([&] { return !Race().ShouldSyncScore(); }, 20));
    EXPECT_EQ(Race().CurrentScore(), 1);
}

TEST_F(Races, ARaceWonOfflineIsPaidAlsoIfItsEndHasPassed) {
    Begin("worldrace", "2026-05-07T06:50");
    Join();
    // 0.1 days are 144 minutes, so from 06:50 the clock moves to 09:14, past the end at eight. The
    // eight wins came before it, but the server hears of them only later.
    Play("offline; wait 1; race worldrace 8; wait 1; days 0.1; wait 2");
    EXPECT_EQ(Race().CurrentScore(), 8);
    Play("online");
    // The final standings come from the server, and no prize can be claimed before them.
    ASSERT_TRUE(WaitUntil([&] { return Race().HasFinalStandings(); }, 20));
    EXPECT_TRUE(Race().ClaimReward());
}

TEST_F(Races, TheRushCountsBonusTimeAndEndsByTheClock) {
    Begin("discorush", "2026-05-04");
    OpenIcon();
    Play("push Invitation/Start; wait 2; push Reward/Collect; until Loaded/Go; push Panel/Close; wait 1");
    // The rush has a clock of its own, 1800 seconds from joining, with some room for the steps in
    // between.
    EXPECT_NEAR(Race().GetTimeLeft(), 1800, 30);
    // One match wins with two of the three turns left, so that bonus time follows and its points
    // count too.
    GoToBoard(Plain, [](ProgressionLevelConfig& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 3; });
    MatchTheRedOnes();
    const int score = Race().CurrentScore();
    EXPECT_GE(score, 10);

    // 0.03 days are 2592 seconds, more than the 1800 of the rush.
    Play("days 0.03; wait 1");
    EXPECT_TRUE(Race().IsFinished());
    EXPECT_FALSE(Race().ClaimReward());
    // Points that come after the end must not change the score, nor turn the result into a win.
    Play("race discorush 900; wait 1");
    EXPECT_EQ(Race().CurrentScore(), score);
    EXPECT_TRUE(Race().HasFinalStandings());
    EXPECT_FALSE(Race().IsWon());
}

TEST_F(Races, TheGiftForJoiningARushIsShownAlsoIfALaterAnswerTellsOfIt) {
    Begin("discorush", "2026-05-04");
    OpenIcon();
    support::ExpectError("code=90001");
    // The request goes out but its answer is kept back, so the player sees an error although the
    // server has let him in. The second "unanswered", without a name, lifts this again.
    Play("unanswered JoinRace; push Invitation/Start; until Content/Ok; back; wait 1; unanswered; back; wait 1");
    EXPECT_FALSE(Race().Joined());
    // The fetched state tells of the race he is already in, and joins him without a second
    // request.
    Manager().FetchRemoteData();
    Wait(1);
    ASSERT_TRUE(Race().Joined());
    OpenIcon();
    Play("wait 2; push Reward/Collect; until Loaded/Go; push Panel/Close; wait 1");
    // The gift was shown on the first opening; this time the standings must come directly.
    OpenIcon();
    Play("until Loaded/Go");
}

TEST_F(Races, AFilmDoublesThePointsOfALevel) {
    StandIns::Preset(StandIn::Film, Outcome::Accept);
    Begin("discorush", "2026-05-04");
    Join();
    GoToBoard(Plain, [](ProgressionLevelConfig& row) { row.GoodTileKindGoalsFb = {{"Red", 3}}, row.GoodTurns = 3; });
    MatchTheRedOnes();
    const int score = Race().CurrentScore();
    Play("until Go/Ad; wait 1; push Go/Ad");
    // The film must add the level's points exactly once more.
    EXPECT_TRUE(WaitUntil([&] { return Race().CurrentScore() == 2 * score; }, 20));
}

TEST_F(Races, AnActionOpensTheOneItNames) {
    Begin("foodcarnival");
    // The argument picks the race that the action opens.
    Service<SimpleActionController>()->ExecuteAction("OpenGameEventModal", {{"uid", "foodcarnival"}});
    Play("until Invitation/Start");
}

TEST_F(Races, AWinFliesToTheIconWhichCheersJustBeforeTheGoal) {
    Begin("foodcarnival");
    Join();
    Play("race foodcarnival 1; wait 1");
    // Forgetting the change from the script leaves only the level's win to fly to the icon.
    Manager().ClearLastDeltaScores();
    Play("level 32; board; moves 1; done; play 1; push Go/Next; until Body/Cheer");
    EXPECT_EQ(TextOf("Cheer/Text"), "Just one more win!");
    // The icon counts the wins still to go: 3 - 2 = 1. Only the third win below gives a result to
    // tell.
    EXPECT_EQ(TextOf("foodcarnival_hud/Body/Number/Text"), "1");
    EXPECT_FALSE(Race().HasResultToTell());
    Play("race foodcarnival 1; wait 1");
    EXPECT_TRUE(Race().HasResultToTell());
}

TEST_F(Races, TheStartWindowJoinsAndShowsTheRunners) {
    Begin("foodcarnival");
    Play("wait 1; push Play; push Offer/Join; until StartPanel/Runners");
    EXPECT_TRUE(Race().Joined());
    Play("push StartPanel/Runners; until Loaded/Go");
    // The standings take the place of the start window; they do not open on top of it.
    EXPECT_FALSE(IsModalOpen(ModalsType::LevelStart));
}

// Each flow gives the steps that set up a reward, those that collect it, and a test of the
// player's state that tells whether it was collected.
INSTANTIATE_TEST_SUITE_P(
    Race, PaidOnce,
    testing::Values(
        RewardFlow{
            .name = "Prize",
            .setUp = "from 32; wait 2; race foodcarnival join; wait 1; race foodcarnival 3; wait 1; pause; "
                     "resume; wait 1",
            .steps = "wait 1; push foodcarnival_hud/Body; push Loaded/Claim; wait 1; push Reward/Collect; wait 3",
            .isCollected =
                [](IContext& game) {
                    const RaceEvent* race = FindRace(game, "foodcarnival");
                    // Either sign will do: the note of the payment while the race is still joined,
                    // or index 1 once it was left and the stage has moved on.
                    return race->IsPrizePaid() || race->GetCurrentStageIndex() == 1;
                }},
        RewardFlow{
            .name = "JoiningTheRush",
            .setUp = "date 2026-05-04; from 32; wait 2; pause; resume; wait 1",
            .steps = "wait 1; push discorush_hud/Body; push Invitation/Start; wait 2; push Reward/Collect; wait 2",
            .isCollected = [](IContext& game) { return FindRace(game, "discorush")->Joined(); }}),
    PaidOnce::NameOf);

}  // namespace Zelk
