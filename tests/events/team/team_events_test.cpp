/*
 * Plays the two team events, a road trip with chests for the whole team and a regatta between
 * teams, through scripted steps against a local server. The tests join a team, raise scores, move
 * the clock or cut the connection, and then look at windows, chest states and coins. Points live
 * both in the game and on the server, so checks after going online wait until the two agree. The
 * last part gives both kinds of reward to the PaidOnce suite.
 */
#include "backend/braincloud/BrainCloudManager.h"
#include "backend/chat/BrainCloudChatManager.h"
#include "backend/transport/LocalTransport.h"
#include "core/time/TimeText.h"
#include "events/team/TeamCoopEvent.h"
#include "events/team/TeamEventFlows.h"
#include "events/team/leaderboard/TeamVsTeamNudgeManager.h"
#include "hud/badges/Notifiers.h"
#include "hud/social/ISocialManager.h"
#include "level/LevelFixture.h"
#include "player/IAccountManager.h"
#include "server/Call.h"
#include "support/game/PaidOnce.h"
#include "ui/modals/IModalsManager.h"

namespace Zelk {

// These pieces are joined into longer scripts, so each has to end with a separator.
static const std::string onMonday = "date 2026-05-04T09:00; from 40; ", onFriday = "date 2026-05-08T09:00; from 40; ";
// Waiting until the window is gone lets two of these stand in a row: otherwise the second could
// push the button of the first reward again.
static const std::string collects = "until Reward/Collect; wait 2; push Reward/Collect; gone Reward/Collect; ";
static const std::string joinsTeam = "wait 1; team join Mossy Boots; wait 3; ";

static TeamEvent& TeamEventIn(IContext& game, const char* uid) {
    return *game.Resolve<TeamEventManager>()->FindGameEventByUid(uid);
}

// Each starts an hour into its event, when the mates have hardly scored.
class TeamEvents : public LevelFixture {
protected:
    using Chest = PBGame::MilestoneState;
    TeamCoopEvent& Trip() { return *Service<TeamEventManager>()->FindGameEventByUid<TeamCoopEvent>("roadtrip"); }
    TeamEvent& Regatta() { return *Service<TeamEventManager>()->FindGameEventByUid("regatta"); }
    // The game has to be started before the first step can be played.
    void Begin(const std::string& steps) {
        Start();
        Play(steps);
    }
    // The command adds points, so only the difference is sent. The mates score too, which is why
    // the current total is read and not assumed.
    void BringTeamTo(int score) {
        Play(fmt::format("teamevent roadtrip {}; wait 1", score - Trip().CurrentTeamTotalScore()));
    }
};

// The same button follows the player's state: it offers to find a team first, then to play. Pushed
// while offline, it must leave the introduction open, so that the player can try again.
TEST_F(TeamEvents, LeadsAPlayerWithoutATeamToOneAndOnToTheRoad) {
    Begin(onMonday + "push roadtrip_hud/Body; until Content/Go; expect Content/Go/Text Find a team; offline; wait 1; "
                     "push Content/Go; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::TeamCoopEventIntroModal));
    Play("online; wait 3; push Content/Go; wait 1; " + joinsTeam);
    Service<ISocialManager>()->HideSocialModal();
    Play("until Content/Go; expect Content/Go/Text Play; push Content/Go; until Panel/Go");
    EXPECT_EQ(TextOf("Team/Name"), "Mossy Boots");

    Play("push Road/Chest3; until Rewards/Bubble; expect Rewards/Bubble/Text more to open");
    Play(
        "push Panel/Info; until Content/Go; expect Content/Go/Text Continue; push Panel/Close; push Team/Logo; wait 1");
    Service<ISocialManager>()->HideSocialModal();
    Play("push Panel/Go; wait 2");
    EXPECT_TRUE(IsModalOpen(ModalsType::LevelStart));
}

TEST_F(TeamEvents, TheIntroComesUnaskedOnceAndTheRoadWheneverAChestIsReached) {
    Begin(onMonday + "wait 1");
    const auto flows = Service<TeamEventFlows>();
    // The window may open by itself once. After it has been closed, both the badge and the wish to
    // show itself must be gone.
    ASSERT_TRUE(flows->TryAutoShowEvent());
    Play("until Content/Go; push Panel/Close; wait 1");
    EXPECT_EQ(Trip().Notifier().GetStatus(), 0);
    EXPECT_FALSE(flows->ShouldAutoShow());

    // 300 points reach a chest, but the news has to wait until the game is online again.
    Play(joinsTeam + "teamevent roadtrip 300; wait 1; offline; wait 1");
    EXPECT_FALSE(flows->ShouldAutoShow());
    Play("online; wait 3");
    ASSERT_TRUE(flows->TryAutoShowEvent());
    Play("until Panel/Claim; push Panel/Close; wait 1");
    EXPECT_FALSE(flows->ShouldAutoShow());
    // Closing the window without claiming stops it from returning unasked, yet the chest must stay
    // ready.
    EXPECT_TRUE(Trip().HasMilestoneRewardsToCollect(0));
}

TEST_F(TeamEvents, PointsWonOfflineReachTheBoardAfterARestart) {
    Begin(onMonday + joinsTeam + "offline; level 40; board; moves 4; done; play 1; until Go/Next");
    // The score counts in the game at once, before the server knows of it; the submitted part
    // stays at 0 until the connection is back.
    const int won = Trip().CurrentOwnScore();
    EXPECT_EQ(won, Trip().GetScoreValue("level40"));
    Play("restart; wait 2");
    EXPECT_EQ(Trip().GetOwnEntry()->Score, won);
    EXPECT_EQ(Trip().CurrentSubmittedOwnScore(), 0);
    Play("online");
    // The points are sent in the background, so the test has to wait for the server's number to
    // catch up.
    EXPECT_TRUE(WaitUntil([&] { return Trip().CurrentSubmittedOwnScore() == won; }, 15));
}

TEST_F(TeamEvents, ChestsAndPlaceArePaidInTurnAndTheEpisodeDoesNotReturn) {
    Begin(onMonday + joinsTeam);
    BringTeamTo(280);
    Play("push roadtrip_hud/Body; push Team/Nudge; until Team/Name; push Panel/Close; wait 1");
    EXPECT_FALSE(Service<ISocialManager>()->CanNudgeTeamCoop());

    BringTeamTo(1200);
    const int64_t before = Coins();
    // The team has 1200 points, but the road ends at 1000 and the bar must stop there.
    Play("push roadtrip_hud/Body; wait 2; expect Progress/Text 1 000/1 000");
    // The event's config is reloaded while its window is open, and the steps that follow need the
    // window to go on working.
    Service<IConfig>()->OnConfigUpdated(ConfigUpdate{{typeid(TeamCoopGameEventConfig)}});
    Play("push Road/Chest2; " + collects + "until Panel/Claim");
    // Only the chest that was pushed is paid, so the others are still there to be claimed.
    EXPECT_EQ(Coins() - before, 100);
    Play("push Panel/Claim; " + collects + collects + "until Over/Text");
    // 550 in all: the 100 from before and 450 from the two rewards collected since, the chests
    // left over and the player's place.
    EXPECT_EQ(Coins() - before, 50 + 100 + 200 + 200);
    Play("push Panel/Close; wait 2");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true)) << "who closes it does not want to play";
    Play("restart; wait 2");
    EXPECT_FALSE(Trip().IsLaunched());
}

TEST_F(TeamEvents, AnEpisodeThatEndsOfflineWaitsForItsFinalBoard) {
    Begin(onMonday + joinsTeam + "teamevent roadtrip 250; wait 1; offline; wait 1; days 12; wait 2");
    // Offline there is no final board to fetch, so the event must not offer rewards from the old
    // numbers, although its time is over.
    Trip().FetchLeaderboardData(false);
    EXPECT_FALSE(Trip().Finalized());
    EXPECT_FALSE(Trip().HasAnyRewardsToCollect());
    Play("online");
    EXPECT_TRUE(WaitUntil([&] { return Trip().HasContributionRewardToCollect(); }, 15));
    // The player gave only 250 points; the mates went on scoring until the end, and the final
    // board counts their points too.
    EXPECT_THAT(Trip().GetReadyToCollectMilestones(), testing::ElementsAre(0, 1, 2));
}

TEST_F(TeamEvents, AnOpenWindowFollowsTheClockOverTheEndAndBack) {
    Begin("date 2026-05-11T07:50; from 40; " + joinsTeam + "teamevent regatta 2000; wait 1; push regatta_hud/Body");
    // 0.01 days are 14.4 minutes, so the clock goes from 07:50 to past 08:04, over the end at
    // eight, then back before it and over it again. The window has to change each time without
    // being reopened.
    Play("until Panel/Go; days 0.01; until Panel/Claim; days -0.01; until Panel/Go; wait 1");
    EXPECT_FALSE(IsShown("Panel/Claim") || IsShown("Ended/Place"));
    Play("days 0.01; until Panel/Claim; push Panel/Claim; until Reward/Collect");
}

TEST_F(TeamEvents, ChestsThatTheMatesReachedByAWrongClockCanStillBeWon) {
    // With the clock three days ahead the mates' points reach the chests. After it is set back,
    // the player's own 650 points must still make the first two chests ready to collect.
    Begin(onMonday + joinsTeam + "days 3; wait 3; offline; days -3; wait 1; teamevent roadtrip 650; online; wait 5");
    EXPECT_THAT(Trip().GetReadyToCollectMilestones(), testing::ElementsAre(0, 1));
}

TEST_F(TeamEvents, LeavingTheTeamLosesReadyChestsAndKeepsOpenedOnes) {
    Begin(onMonday + joinsTeam);
    BringTeamTo(700);
    const int won = Trip().CurrentOwnScore();
    // One chest is opened before leaving, so the test can tell opened from merely ready ones
    // afterwards.
    Trip().MarkMilestoneCollected(0);
    Play("push roadtrip_hud/Body; wait 1");
    // No team data means that the player has left; the open window has to close by itself.
    Service<IAccountManager>()->SetTeamData(std::nullopt, false);
    Wait(1);
    EXPECT_FALSE(IsModalOpen(ModalsType::TeamCoopEventMainModal));
    EXPECT_THAT(Trip().CurrentMilestoneStates(),
                testing::ElementsAre(Chest::Collected, Chest::ToBeReached, Chest::ToBeReached));
    EXPECT_FALSE(Trip().Joined() || Trip().LeaderboardData() || Trip().CurrentOwnScore());
    Play("team join Mossy Boots; wait 3");
    // The score was cleared in the game but kept with the old team, so joining it again brings the
    // same number back.
    EXPECT_EQ(Trip().CurrentOwnScore(), won) << "it stayed there, and further wins add to it";
}

TEST_F(TeamEvents, ACallInTheChatOpensTheBoardOrSaysWhyItCannot) {
    Begin("date 2026-05-11T07:59; from 40; " + joinsTeam + "push Team; until Write; offline; wait 1");
    const auto chat = Service<BrainCloudChatManager>();
    // The call is written by hand and names the player as its recipient, so no mate has to send
    // one at the right moment.
    ChatMessage call{.Id = "call", .CreatedAt = ServerSeconds(), .Sender = {"ann", "Ann"}};
    call.Type = base::ToText(MessageType::NudgeTeamVsTeamEvent);
    call.AdditionalProperties[ChatMessageAdditionalProperties::TeamVsTeamRecipientUid] =
        TextProperty(Service<BrainCloudManager>()->ProfileId());
    chat->ChatMessageAdded(call);
    Play("push Nudge/Play; wait 0.3");
    // Offline the board cannot be opened, so the chat must stay where it is.
    EXPECT_TRUE(IsModalOpen(ModalsType::Social));

    Play("online; wait 3");
    chat->ChatMessageAdded(call);
    // The test starts at 07:59, so the long wait carries it past the end at eight. The button must
    // then vanish instead of opening a board.
    Play("push Nudge/Play; until Tabs/MyTeam; push Panel/Close; push Team; until Nudge/Play; wait 60; push Nudge/Play; "
         "gone Nudge/Play");
    EXPECT_TRUE(IsModalOpen(ModalsType::Social)) << "the regatta is over, and the player had no points in it";
}

TEST_F(TeamEvents, ThreeMatesCanBeNudgedAndABattleWithoutPointsEndsWithoutAPrize) {
    Begin(onFriday + joinsTeam +
          "push regatta_hud/Body; wait 0.3; back; wait 1; push regatta_hud/Body; wait 1; push Tabs/MyTeam; wait 1");
    const auto nudges = Service<TeamVsTeamNudgeManager>();
    // A copy, so that the nudges in the loop cannot change the list being walked.
    const auto members = Regatta().LeaderboardData()->TeamLeaderboardEntries;
    EXPECT_FALSE(nudges->CanBeNudged("regatta", members.front().PlayerId));
    int nudged = 0;
    for (const auto& member : members) {
        // Each member is asked about right before being nudged, so the sum counts the nudges that
        // were allowed. After the third the answer must be no for everyone left.
        nudged += nudges->CanBeNudged("regatta", member.PlayerId);
        nudges->Nudge("regatta", member.PlayerId);
    }
    EXPECT_EQ(nudged, 3);
    Play("wait 1; push Body/Nudge; until Words/Bubble");

    Play("days 3; until Ended/NoPrize; expect Claim/Text Keep playing; wait 4; push Tabs/MyTeam; wait 1");
    EXPECT_TRUE(IsShown("Body/Avatar") && !IsShown("Body/Nudge"));
    Play("push Panel/Claim; wait 1");
    EXPECT_FALSE(Regatta().IsLaunched());
}

TEST_F(TeamEvents, ABattleThatBringsNoPrizeStillTellsThePlace) {
    // Ten points are too few for a prize, yet the event stays launched until the player has seen
    // the place and closed the window.
    Begin(onFriday + joinsTeam + "teamevent regatta 10; wait 1; days 4; wait 3");
    ASSERT_FALSE(Regatta().HasAnyRewardsToCollect());
    Play("push regatta_hud/Body; until Panel/Claim; expect Panel/Claim/Text Keep playing; push Panel/Close; wait 2");
    EXPECT_FALSE(Regatta().IsLaunched());
}

TEST_F(TeamEvents, AWinnerWhoWasAwayForLongHasLostTheTeamButNotThePrizes) {
    Begin(onFriday + joinsTeam + "teamevent regatta 2000; wait 1");
    // The server does that when a mate asks it something meanwhile.
    static_cast<LocalTransport&>(*Service<ITransport>()).Server().Do(base::Clock::Now(), [](server::Call& call) {
        // The deletion goes past the game, which learns of it only later. It touches members with
        // an account and leaves the other mates in the team.
        call.db.Run("DELETE FROM team_members WHERE profile_id IN (SELECT profile_id FROM accounts)");
    });
    Play("days 60; restart; popups off; wait 5");
    EXPECT_FALSE(Service<IAccountManager>()->IsInTeam());
    // The team is gone by now, so both prizes must rest on what was kept of the battle, not on
    // membership.
    ASSERT_TRUE(Regatta().HasTeamVsTeamRewardToCollect() && Regatta().HasContributionRewardToCollect());
    const int64_t before = Coins();
    Play("push regatta_hud/Body; push Panel/Claim; " + collects + collects + "wait 2");
    EXPECT_EQ(Coins() - before, 400);
    EXPECT_FALSE(Regatta().Joined());
}

// Both flows stop with a reward ready: the first collects chests while the event still runs, the
// second goes past the regatta's end and stops as soon as the first reward is on screen.
INSTANTIATE_TEST_SUITE_P(
    Team, PaidOnce,
    testing::Values(
        RewardFlow{.name = "Chests",
                   .setUp = onMonday + joinsTeam + "teamevent roadtrip 650; wait 1",
                   .steps = "wait 1; push roadtrip_hud/Body; push Panel/Claim; " + collects + "wait 2",
                   .isCollected =
                       [](IContext& game) { return !TeamEventIn(game, "roadtrip").HasMilestoneRewardsToCollect(); }},
        RewardFlow{
            .name = "TeamPrizeAndPlace",
            .setUp = onFriday + joinsTeam + "teamevent regatta 2000; wait 1; days 3; wait 3",
            .steps = "push regatta_hud/Body; push Panel/Claim; until Reward/Collect",
            .isCollected = [](IContext& game) { return !TeamEventIn(game, "regatta").HasAnyRewardsToCollect(); }}),
    PaidOnce::NameOf);

}  // namespace Zelk
