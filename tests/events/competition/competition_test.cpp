/*
 * Drives a simulated game through two competitions, mostly by scripts of steps handed to Play, and
 * checks score, leaderboard, rewards and league along the way. Begin stores the uid and starts the
 * game, Join leads through qualification to the open leaderboard, and Event looks the competition
 * up by that uid, so Begin has to come first. In the night a score is a run that counts for the
 * standings once it is submitted; in the fair it gets there without that step. Many tests move the
 * clock, cut the connection or restart at an awkward moment. The suite at the end hands three
 * rewards to PaidOnce.
 */
#include "backend/transport/LocalTransport.h"
#include "events/competition/CompetitionGameEvent.h"
#include "events/competition/CompetitionGameEventFlow.h"
#include "events/competition/modals/CompetitionModals.h"
#include "events/core/GameEventManager.h"
#include "hud/popups/AutoPopupManager.h"
#include "level/LevelFixture.h"
#include "meta/passport/PassportManager.h"
#include "player/IAccountManager.h"
#include "player/IPlayerManager.h"
#include "player/Inventory.h"
#include "player/Player.h"
#include "player/wallet/IWalletManager.h"
#include "server/Call.h"
#include "support/game/PaidOnce.h"
#include "support/server/Requests.h"

namespace Zelk {

// The game starts on a Friday night, eight hours before the fair ends and the star night begins.
class Competitions : public LevelFixture {
protected:
    // These uids select the competition. Several scripts and lambdas below spell out cookingfair
    // themselves, so a change of the uid has to be made there too.
    static constexpr const char *fair = "cookingfair", *night = "ruveduoscars";

    // Looked up anew on each call, so that a test can go on using it after a step that restarts
    // the game.
    CompetitionGameEvent& Event() { return *FindCompetition(launcher->Game().WidestContext(), uid); }
    GameEventStateProxy Leagues() { return GameEventStateProxy(Service<IPlayerManager>()->Player()->PlayerDO()); }
    // Polls for up to 8 seconds for the button that belongs to the finished leaderboard, because
    // the standings need not be there when the window opens. The callers assert the result, since
    // pushing a button that is not there yet would spoil the rest of the script.
    bool RowsStand(const std::string& button) {
        return WaitUntil([&] { return IsShown(button); }, 8);
    }

    // The uid comes first because Event depends on it. The night needs half a day more: it begins
    // eight hours after the start, so twelve hours on it has been running for four. The league is
    // written once the game runs, as it goes into the player's data.
    void Begin(const std::string& which, League league = League::Silver) {
        uid = which;
        StartFrom(26);
        if (uid == night) Play("days 0.5; wait 3");
        ASSERT_TRUE(Event().IsActive());
        Leagues().SetCurrentLeague(uid, league);
    }
    // Qualifies with that score, and leaves the leaderboard open.
    void Join(int score) {
        // The fair asks for two results, as its bar reads 0/2, and the first one here is worth
        // nothing. So the total is exactly the score that was asked for: Join(40) leaves a
        // CurrentScore of 40.
        Event().AddScore(0, false);
        Event().AddScore(score, false);
        Play("wait 1; push competition/Body; wait 1; push Reward/Collect");
        // The button under the rows differs between the two competitions, so the uid decides which
        // one to wait for.
        ASSERT_TRUE(RowsStand(uid == fair ? "Content/Go" : "Content/Play"));
    }
    void Close() { Play("push Panel/Close; wait 1"); }
    // Cards, the victory and the passport come between a prize and the league change.
    void GoOnToLeagueChange() {
        // Sends a back for whatever window is open, one per round, until the league change stands
        // there. Thirty rounds are the limit; if it has not come by then, the loop just ends and
        // the caller's next expectation fails.
        for (int window = 0; window < 30 && !IsModalOpen(ModalsType::CompetitionPromotionDemotion); window++) {
            if (Service<IModalsManager>()->IsShowingAModal()) Play("back");
            Wait(1);
        }
        Wait(1.5);
    }
    // The submission is asked about first, so it takes two pushes. Nothing is checked here,
    // because some tests submit without a connection or without an answer.
    void Submit() { Play("push Content/Submit; wait 0.6; push Content/Accept; wait 2"); }

    std::string uid;
};

TEST_F(Competitions, AnnouncesItselfCountsPowerUpsAndLeadsToTheLeaderboard) {
    // The league stays at the default, Silver. This test qualifies nobody in advance, so the bar
    // must start at 0/2.
    Begin(fair);
    Play("wait 1; push competition/Body; wait 1");
    EXPECT_EQ(TextOf("Qualification/Number"), "0/2");
    Play("push Content/Info; wait 1; push Panel/Close; wait 1; push Content/Rewards; wait 1; push Panel/Close; wait 1");
    Play("push Content/Info; wait 3; push Go; until StartLevelModal; back; wait 1; push competition/Body");
    // Without a connection, Go must leave the competition window open. With the connection back,
    // the same button leads to the start of a level.
    Play("offline; wait 1; push Content/Go; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::CompetitionEventGeneric));
    Play("online; wait 3; push Content/Go; wait 2");
    EXPECT_TRUE(IsModalOpen(ModalsType::LevelStart));

    // Four moves into the level, the board must have collected five event power-ups.
    Play("level 26; board; moves 4; done");
    EXPECT_EQ(LevelService<GridController>()->Tiles().Resources.EventPowerUps.size(), 5u);
    Play("play 1; until Go/Next");
    EXPECT_GT(Event().CurrentScore(), 0);
    // One win is enough to raise the multiplier for the next one to 2.
    EXPECT_EQ(Event().Streak().Multiplier(false), 2);
    EXPECT_TRUE(IsShown("UprightLadder"));
    // In the fair nobody pushes Submit: right after the win the leaderboard already holds the same
    // score as the player.
    EXPECT_EQ(Event().EventLeaderboard().GetSubmittedScore(), Event().CurrentScore());
}

// The prize flies on after its window has closed, and the leaderboard comes next.
TEST_F(Competitions, NoWindowFollowsAPlayerWhoLeavesWithHisPrize) {
    Begin(fair);
    Event().AddScore(0, false);
    Event().AddScore(5, false);
    // There is no wait between Collect and the level, so the player is gone while the reward is
    // still under way. The gift must count as collected, and no window may open over the board.
    Play("wait 1; push competition/Body; wait 1; push Reward/Collect; level 26; board; wait 3");
    EXPECT_TRUE(Event().IsQualificationRewardCollected());
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(Competitions, ClosingTheGameCostsTheRunOnlyAfterTheFirstMove) {
    Begin(night);
    Join(40);
    Close();
    // The level is open but no move has been made, so a restart costs nothing and the 40 points
    // stay.
    Play("level 26; board; restart; wait 2");
    EXPECT_EQ(Event().CurrentScore(), 40);

    // The first move puts the run at stake. CurrentScore drops to 0, while the 40 points are held
    // aside as ScoreThatWouldBeLost.
    Play("level 26; board; waste 1; wait 1");
    EXPECT_EQ(Event().CurrentScore(), 0);
    // New event tables arrive in the middle of the level. The 40 points held aside must survive
    // that, or a win could not bring them back.
    Service<IConfig>()->OnConfigUpdated(ConfigUpdate{{typeid(GameEventConfig)}});
    EXPECT_EQ(Event().ScoreThatWouldBeLost(), 40);
    // Closing the game now counts as a loss: the 40 points do not return, and the player has to
    // qualify again.
    Play("restart; wait 3");
    EXPECT_EQ(Event().CurrentScore(), 0);
    EXPECT_TRUE(Event().IsReadyToQualify());
}

TEST_F(Competitions, ASubmittedRunKeepsItsPlaceAndAFailedSubmissionStaysOwed) {
    Begin(night);
    Join(900);
    // 900 points would lead the group, but until they are submitted the own place stays below the
    // tenth. Submitting moves him to place 1 and empties the run.
    EXPECT_GT(Event().EventLeaderboard().GetOwnPlace(), 10);
    Submit();
    EXPECT_EQ(Event().CurrentScore(), 0);
    EXPECT_EQ(Event().EventLeaderboard().GetOwnPlace(), 1);
    EXPECT_TRUE(IsShown("Content/NoSubmit"));
    Close();

    // A new, better run makes Submit available again after NoSubmit was shown.
    Event().AddScore(950, false);
    Play("push competition/Body");
    ASSERT_TRUE(RowsStand("Content/Submit"));
    Play("offline; wait 1");
    // A submission that fails must not empty the run: the 950 points are still there beside the
    // message about the connection.
    Submit();
    EXPECT_TRUE(IsModalOpen(ModalsType::NoConnectionModal));
    EXPECT_EQ(Event().CurrentScore(), 950);
    // Nobody pushes Submit a second time. The accepted submission is remembered and goes out by
    // itself once the connection is back.
    Play("online; wait 8");
    EXPECT_EQ(Event().EventLeaderboard().GetSubmittedScore(), 950);
}

// The answer finds the player in a level, where the rest of his run is parked.
TEST_F(Competitions, ARunThatIsOnItsWayIsOutOfDangerAndCountsOnce) {
    Begin(night);
    Join(80);
    support::AllowError("");
    // Set before Submit, so that the 80 points remain unconfirmed until this is cleared below.
    Network::Unanswered = "SubmitCompEventScore";
    Submit();
    Play("wait 15; back; wait 1");
    Close();
    // A new run of 5 begins while the 80 are still unconfirmed. The move in the level puts only
    // these 5 at stake; 85 would mean that the submitted points could be lost as well.
    Event().AddScore(5, false);
    Play("level 26; board; waste 1; wait 1");
    EXPECT_EQ(Event().ScoreThatWouldBeLost(), 5);
    Network::Unanswered.clear();
    // With answers allowed again, a fetch settles the open submission. The 80 must then stand on
    // the leaderboard, and the 5 at stake in the level must stay untouched.
    Event().TryFetchDataSilently(true);
    ASSERT_TRUE(WaitUntil([&] { return Event().EventLeaderboard().GetSubmittedScore() == 80; }, 10));
    EXPECT_EQ(Event().ScoreThatWouldBeLost(), 5);
    // Leaving the level loses the 5. The 80 must not come back into the run either, or they could
    // be submitted twice.
    Play("back; push Content/Leave; push Content/Quit; wait 3");
    EXPECT_EQ(Event().CurrentScore(), 0);
}

TEST_F(Competitions, ARunWhoseAnswerIsLostWithTheGameCountsOnce) {
    Begin(night);
    Join(80);
    support::AllowError("");
    Network::Unanswered = "SubmitCompEventScore";
    Submit();
    // Cleared before the game starts again, so that the new session can learn what became of the
    // submission. The 80 points must then be on the leaderboard and no longer in the run.
    Network::Unanswered.clear();
    Start();
    ASSERT_TRUE(WaitUntil([&] { return Event().EventLeaderboard().GetSubmittedScore() == 80; }, 10));
    EXPECT_EQ(Event().CurrentScore(), 0);
}

TEST_F(Competitions, ARunThatIsNotSubmittedIsBroughtToMindBeforeTheTimeIsUp) {
    Begin(night);
    Join(900);
    Close();
    // A run that waits is in danger only towards the end. After 2.75 days the night is still on,
    // but so near its end that the icon says Submit and the end notification names the 900 points.
    EXPECT_FALSE(Event().IsRunInDanger());
    Play("days 2.75; wait 4; expect competition/Body/Time/Text Submit");
    EXPECT_THAT(Event().GetEndNotificationMessage(), testing::HasSubstr("900"));
    Play("push competition/Body");
    ASSERT_TRUE(RowsStand("Content/Submit"));
    Submit();
    // Once submitted, the run has nothing more to lose, so the warning must go.
    EXPECT_FALSE(Event().IsRunInDanger());
}

// The game is closed right after the last win, and opened when the fair is over.
TEST_F(Competitions, WhoHasQualifiedGetsTheGiftAlsoAfterTheEnd) {
    Begin(fair);
    // Two results qualify him, and no window has told him so.
    Event().AddScore(5, false);
    Event().AddScore(5, false);
    const int64_t coins = Coins();
    // 0.4 days are 9.6 hours, more than the eight that the fair had left. After the gift is
    // collected the clock goes back before the end and forward again, which must not pay a second
    // time: 100 coins in all.
    Play("days 0.4; until Reward/Collect; push Reward/Collect; wait 5; days -0.4; wait 5; days 0.4; wait 5");
    EXPECT_EQ(Coins(), coins + 100);
}

TEST_F(Competitions, WhoHasNotHeardThatHeHasARunToSubmitLosesNoLeagueByThat) {
    Begin(night);
    // He has qualified, but he has opened neither the competition nor its leaderboard, so he
    // cannot know that a run has to be submitted.
    Event().AddScore(100, false);
    Play("wait 1");
    ASSERT_TRUE(Event().IsQualified());
    // The remaining seconds divided by 86400 give the days to the end. He still collects the gift
    // for qualifying, but no result may be waiting, because a result could cost him his league.
    Play("days " + std::to_string(Event().GetTimeLeft() / 86400) + "; push Reward/Collect; wait 3");
    EXPECT_FALSE(Event().WaitingToShowResult());
}

TEST_F(Competitions, ARunThatThePlayerIsJustAskedAboutWhenTheTimeIsUpCounts) {
    Begin(night);
    Join(900);
    // The clock reaches the end while the question is open. The answer comes after that and still
    // has to count, with first place for the 900 points.
    Play("push Content/Submit; until Content/Accept; days " + std::to_string(Event().GetTimeLeft() / 86400));
    Play("wait 5; push Content/Accept; wait 3");
    EXPECT_TRUE(Event().IsEnded());
    EXPECT_EQ(Event().EventLeaderboard().GetOwnSubmittedPlace(), 1);
}

TEST_F(Competitions, AServerThatHasLostTheScoreGetsItAgainButNotTheRun) {
    Begin(night);
    Join(900);
    Submit();
    Close();
    // A second run of 30 is under way, so the test can tell the submitted score from the current
    // one.
    Event().AddScore(30, false);
    // The statement has no condition, so it sets the score of each row in the table to 0, the
    // player's included. The next fetch has to notice this and restore the 900 points, not the 30
    // of the new run.
    static_cast<LocalTransport&>(*Service<ITransport>()).Server().Do(base::Clock::Now(), [](server::Call& call) {
        call.db.Run("UPDATE competition_members SET score = 0");
    });
    Event().TryFetchDataSilently(true);
    Wait(3);
    EXPECT_EQ(Event().EventLeaderboard().GetSubmittedScore(), 900);
    EXPECT_EQ(Event().EventLeaderboard().GetOwnPlace(), 1);
    EXPECT_EQ(Event().CurrentScore(), 30);
}

TEST_F(Competitions, AnOpenLeaderboardOutlivesNewTables) {
    Begin(night);
    Join(900);
    // The tables change while the leaderboard is open. Submit is pushed in that same window,
    // without opening it again, and must still reach the running competition.
    Service<IConfig>()->OnConfigUpdated(ConfigUpdate{{typeid(GameEventConfig)}});
    Submit();
    EXPECT_EQ(Event().EventLeaderboard().GetSubmittedScore(), 900);
    EXPECT_TRUE(IsShown("Content/NoSubmit"));
}

TEST_F(Competitions, AnOpenLeaderboardShowsWhatOthersHaveDone) {
    Begin(fair);
    Join(900);
    EXPECT_EQ(TextOf("Score/Number"), "900");
    // The second player needs no game of his own: his requests go straight to the server, first to
    // log in and then, with that session, to submit.
    auto& server = static_cast<LocalTransport&>(*Service<ITransport>()).Server();
    const auto now = base::Clock::ServerNow();
    const auto ben = server::ResultOf(
        Backend::Authenticate,
        server.Handle(server::RequestFor("", Backend::Authenticate, server::CredentialsOf("ben")), now).body);
    // Silver is also the league that Begin gave the player. His 900 points led before, so 5000 in
    // the same group must push him to place 2.
    server.Handle(server::RequestFor(ben.sessionId, Backend::SubmitCompEventScore, fair, "Silver", 5000), now);
    // Nothing is touched for 64 seconds, so the open window has to fetch the new standings by
    // itself.
    Wait(64);
    EXPECT_EQ(Event().EventLeaderboard().GetOwnPlace(), 2);
    EXPECT_EQ(TextOf("Score/Number"), "5 000");
}

TEST_F(Competitions, AnOpenLeaderboardTurnsToTheResultWhenTheTimeIsUp) {
    Begin(fair);
    Join(4000);
    // 0.34 days are a little over eight hours, just past the end of the fair. Claim must appear in
    // the window that is already open.
    Play("days 0.34; wait 60; push Content/Claim; until Reward/Collect");
}

TEST_F(Competitions, RivalsHavePlayedOnWhenThePlayerComesBack) {
    Begin(fair);
    Join(40);
    Close();
    // Reads the cached opponents anew on each call, so the two sums compare the standings before
    // and after the absence.
    const auto sumOfScores = [&] {
        int sum = 0;
        for (const PlayerEventLeaderboardItem& player : PlayersIn(*Event().CachedOpponents())) sum += player.Score;
        return sum;
    };
    const int before = sumOfScores();
    // Six hours on, the fair still has two to go, so the rivals must have gained points in the
    // meantime.
    Play("days 0.25; wait 4");
    EXPECT_GT(sumOfScores(), before);
}

TEST_F(Competitions, NothingIsClaimedOnStandingsFromBeforeTheEnd) {
    Begin(fair);
    Join(5000);
    Close();
    // Taken after Join, so the 100 coins for qualifying are not part of the difference and 800 is
    // the prize for the place alone.
    const int64_t before = Coins();
    Play("offline; wait 1");
    // Twelve hours on, the fair is over, but without a connection the game knows only the
    // standings from before the end.
    base::Clock::Simulate(base::Clock::Now() + std::chrono::hours(12));
    base::Clock::SetServerTime(base::Clock::Now());
    Wait(3);
    ASSERT_TRUE(Event().IsEnded());
    // Claiming on old standings must give nothing, and asking for the leaderboard must not finish
    // the competition either. It stays ended and can still be claimed later.
    EXPECT_TRUE(Event().ClaimReward().empty());
    CompetitionGameEventFlow::Of(launcher->Game().WidestContext(), uid)->ShowLeaderboardModal(uid, ShowMode::Delayed);
    Wait(2);
    EXPECT_TRUE(Event().IsEnded());

    // After the restart with a connection the final standings can be fetched, and the same claim
    // now pays. First place in Silver also counts as a won league and leads up to Golden.
    Play("online; restart; wait 3; push competition_before/Body; push Content/Claim; wait 1; push Reward/Collect");
    EXPECT_EQ(Service<PassportManager>()->Info().GetGameEventCompletedCount(uid), 1);
    EXPECT_EQ(Coins() - before, 800);
    EXPECT_EQ(Service<IPlayerManager>()->Player()->PlayerDO().Stats->LeaguesWon, 1);
    EXPECT_EQ(Leagues().GetCurrentLeague(uid), League::Golden);
    GoOnToLeagueChange();
    EXPECT_EQ(TextOf("Content/League/Name"), "Golden League");
    Play("push Content/Continue; wait 2");
    EXPECT_FALSE(Event().IsLaunched());

    // The clock goes back to a time when this fair was still running. It has been settled, so it
    // must not start again.
    Play("days -0.5; restart; wait 3");
    EXPECT_FALSE(Event().IsLaunched());
    // Four days after the start the next fair is on, and in it he has to qualify from the
    // beginning.
    Play("days 4; restart; wait 3");
    EXPECT_TRUE(Event().IsActive());
    EXPECT_FALSE(Event().IsQualified());
}

TEST_F(Competitions, TheLastOfGoldIsConsoledAndDemotedAfterAMonthAway) {
    Begin(fair, League::Golden);
    Join(1);
    Close();
    // Taken after qualifying, so the 60 coins are the consolation alone.
    const int64_t before = Coins();
    // The result must have waited for the whole month. It is claimed like any other, but it does
    // not count as a completed event in the passport.
    Play("days 31; wait 4; push competition_before/Body; push Content/Claim; wait 1; push Reward/Collect");
    GoOnToLeagueChange();
    EXPECT_TRUE(IsShown("Content/Down"));
    EXPECT_EQ(Coins() - before, 60);
    EXPECT_EQ(Service<PassportManager>()->Info().GetGameEventCompletedCount(uid), 0);
    EXPECT_EQ(Leagues().GetCurrentLeague(uid), League::Silver);
    // The fall changes the current league, while the best league ever reached stays Golden.
    EXPECT_EQ(Leagues().GetBestLeague(uid), League::Golden);
}

TEST_F(Competitions, AResultWithoutAPrizeIsToldAtTheFirstReturn) {
    Begin(fair);
    Join(1);
    Close();
    // No step touches the icon: with popups on, the result has to open by itself after the
    // restart.
    Play("popups on; days 1; restart; push Content/Claim; wait 1; push Reward/Collect; wait 2");
    GoOnToLeagueChange();
    // One day and three more make four, when the next fair is running. The old result must not
    // hold it up.
    Play("popups off; days 3; restart; wait 8");
    EXPECT_TRUE(Event().IsActive());
    EXPECT_FALSE(Event().IsQualified());
}

// He goes on to the next level before a window can open. In former releases only a window took him in.
TEST_F(Competitions, WhoeverQualifiesTakesPartAlthoughNoWindowHasToldHim) {
    // The rounds build on each other: the first leads from Silver to Golden, the second from there
    // to Fire, so their order matters.
    const struct {
        bool isSavedByFormerRelease;
        int prize;
        League league;
    } fairs[] = {{false, 800, League::Golden}, {true, 1500, League::Fire}};
    Begin(fair);
    for (const auto& one : fairs) {
        const int64_t coins = Coins();
        Play("event cookingfair 5000; event cookingfair 5000; wait 2");
        // The announcement is still due, so the player has qualified without having seen it.
        EXPECT_TRUE(Event().ShouldQualificationAnnouncementBeAutoShown());
        auto& saved = *Service<IPlayerManager>()->Player()->PlayerDO().GameEventStates[fair]->CompetitiveState;
        // Checks and sets in one go. The old value must be true in both rounds; the second round
        // then stores false, as a former release would have left it, and the result must still be
        // paid.
        EXPECT_TRUE(std::exchange(saved.QualifiedToJoin, !one.isSavedByFormerRelease));
        Play("days 0.5; push Reward/Collect; wait 4; push competition_before/Body; push Content/Claim; wait 1");
        Play("push Reward/Collect; wait 2");
        // The coins are counted before qualifying, so the sum holds both the gift of 100 and the
        // prize.
        EXPECT_EQ(Coins() - coins, 100 + one.prize);
        EXPECT_EQ(Leagues().GetCurrentLeague(uid), one.league);
        GoOnToLeagueChange();
        // With the half day above this makes a full week, so the next round meets the next fair at
        // the same hour.
        Play("days 6.5; restart; wait 3");
    }
}

TEST_F(Competitions, OneWhoComesBackToTheNextFairSeesItsIconWithoutLeavingHome) {
    Begin(fair);
    // The script goes nowhere after the restart, so the icon has to appear on the home screen that
    // he started on.
    Play("date 2026-05-05; restart; wait 8");
    EXPECT_TRUE(Event().IsActive());
    EXPECT_TRUE(IsShown("competition/Body"));
}

TEST_F(Competitions, OneWhoNeverQualifiedIsReleasedWithoutAWord) {
    Begin(fair);
    // He has looked at the window, but has not won anything.
    Play("wait 1; push competition/Body; wait 1");
    Close();
    // Half a day on the fair is over. With no result to tell, it must be released without a claim.
    Play("days 0.5; wait 4");
    EXPECT_FALSE(Event().IsLaunched());
}

TEST_F(Competitions, AFireChampionLeavesAnAddressAndStartsAgainInSilver) {
    Begin(night, League::Fire);
    Join(90000);
    Submit();
    Close();
    Play("days 3; wait 4; push competition_before/Body; push Content/Claim; wait 1; push Reward/Collect");
    GoOnToLeagueChange();
    // There is no league above Fire, so the winner gets the title and begins again in Silver.
    EXPECT_EQ(TextOf("Content/Title"), "Champion!");
    EXPECT_EQ(Leagues().GetCurrentLeague(uid), League::Silver);

    // The first text is no address and must only bring the warning. The next one is typed after it
    // in the same field, so both together make a valid address, which is then stored.
    Play("push Content/Continue; until Ask/Email; wait 1; tap Ask/Email; type nonsense; push Ask/Send");
    EXPECT_TRUE(IsShown("Ask/Warning"));
    Play("type @example.org; push Ask/Send");
    EXPECT_TRUE(IsShown("Form/Thanks"));
    EXPECT_EQ(Service<IAccountManager>()->Profile().Data().ProvidedEmail, "nonsense@example.org");
}

TEST_F(Competitions, TheThirdOfFireReadsOfHisOwnPlaceAndPrize) {
    Begin(night, League::Fire);
    // He already owns a hat, and that must not be taken for a prize of this night.
    Things().AddItem("hat", 1);  // from an earlier night
    Join(16);
    Close();
    // So late in the night the rivals have little time left to change the order that is read next.
    Play("days 2.8; wait 4; push competition/Body");
    ASSERT_TRUE(RowsStand("Content/Submit"));
    std::vector<int> scores;
    for (const PlayerEventLeaderboardItem& player : PlayersIn(*Event().CachedOpponents()))
        scores.push_back(player.Score);
    std::ranges::sort(scores, std::greater());
    Close();
    // Lifts the total to one point above the third-best rival. If that one has 500, the run of 16
    // gets 485 more and stands at 501. It needs at least three rivals with scores.
    Event().AddScore(scores[2] + 1 - 16, false);
    Play("push competition/Body");
    ASSERT_TRUE(RowsStand("Content/Submit"));
    Submit();
    Close();
    Play("days 0.15; wait 4; push competition_before/Body; push Content/Claim; wait 1; push Reward/Collect");
    const auto text = [&](const char* id) { return Service<ILocalizationManager>()->getLocalizedText(id); };
    GoOnToLeagueChange();
    // The third place gets the message meant for the others, together with its own prize of 40.
    EXPECT_EQ(TextOf("Speech/Message"), text("GE_RESTARTED_MODAL_MESSAGE_OTHERS"));
    Play("push Content/Continue; wait 2; expect Price/Prize/Number 40");
}

TEST_F(Competitions, AHatIsExchangedOnce) {
    Begin(fair);
    const auto wallet = Service<IWalletManager>();
    const int64_t before = wallet->Balance().GetBalance().EarnedDictionary.Amount("vip");
    Play("reward hat=1; wait 1; push Reward/Collect; wait 4; push contact_data/Body; wait 1; push Offer/Exchange");
    // Checked without a wait: the button must be gone at once, so that a second push cannot
    // exchange the same hat again.
    EXPECT_FALSE(IsShown("Offer/Exchange"));
    Wait(3);
    EXPECT_FALSE(Things().HasItem("hat"));
    EXPECT_EQ(wallet->Balance().GetBalance().EarnedDictionary.Amount("vip") - before, 60);
}

TEST_F(Competitions, AFullBarOffersCollectAndTheStartWindowShowsTheGroup) {
    Begin(fair);
    IContext& game = launcher->Game().WidestContext();
    // Whatever the reason for opening the window, it must offer the way into a level.
    for (const auto mode : {CompetitionEventOpeningMode::Intro, CompetitionEventOpeningMode::Promotion,
                            CompetitionEventOpeningMode::Demotion}) {
        ShowCompetitionEventGeneric(game, uid, mode, {});
        Wait(2);
        EXPECT_TRUE(IsShown("Content/Go"));
        Close();
    }
    // Two results fill the bar, so the qualification window offers Collect in place of Go.
    Event().AddScore(3, false);
    Event().AddScore(3, false);
    const int64_t before = Coins();
    CompetitionGameEventFlow::Of(game, uid)->ShowQualificationModal(uid, ShowMode::Delayed);
    Play("push Content/Collect; wait 1; push Reward/Collect");
    EXPECT_EQ(Coins() - before, 100);

    ASSERT_TRUE(RowsStand("Content/Go"));
    // After the gift the path goes from the leaderboard to the start window of a level, whose list
    // of players must open the group's leaderboard.
    Play("push Content/Go; until StartPanel/Players; wait 1; push StartPanel/Players; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::EventLeaderboard));
}

// Ends with a separator so that more steps can be appended. The next string does not, so whoever
// adds to it starts with a semicolon.
static const std::string readyToQualify = "from 26; wait 1; event cookingfair 2000; event cookingfair 2000; wait 1; ";
static const std::string qualifying = "wait 1; push competition/Body; wait 1; push Reward/Collect; wait 2";

// Each flow has steps to get ready, steps that collect, and a test of whether the reward has been
// taken. For a place, that is when the competition no longer counts as ended; for the hat, when it
// has left the inventory. The hat also has the server's database watched, together with its
// write-ahead log, where SQLite puts new commits first.
INSTANTIATE_TEST_SUITE_P(
    Competition, PaidOnce,
    testing::Values(
        RewardFlow{
            .name = "Qualification",
            .setUp = readyToQualify + "pause; resume; wait 1",
            .steps = qualifying,
            .isCollected =
                [](IContext& game) { return FindCompetition(game, "cookingfair")->IsQualificationRewardCollected(); }},
        RewardFlow{
            .name = "Place",
            .setUp = readyToQualify + qualifying + "; until Content/Go; push Panel/Close; wait 2; days 0.5; wait 3",
            .steps = "wait 2; push competition_before/Body; push Content/Claim; wait 1; push Reward/Collect; wait 2",
            .isCollected = [](IContext& game) { return !FindCompetition(game, "cookingfair")->IsEnded(); }},
        RewardFlow{.name = "Hat",
                   .setUp = "from 26; reward hat=1; wait 1; push Reward/Collect; wait 4",
                   .steps = "push contact_data/Body; wait 1; push Offer/Exchange; wait 3",
                   .isCollected =
                       [](IContext& game) { return !game.Resolve<IPlayerManager>()->PlayerInventory().HasItem("hat"); },
                   .alsoWatched = {"server/Prod.db", "server/Prod.db-wal"}}),
    PaidOnce::NameOf);

}  // namespace Zelk
