/*
 * Checks that team life stays right when taps repeat, answers get lost or the connection ends at a
 * bad moment. The tests act through SocialManager, ChatActions or the chat itself while Network
 * drops or withholds answers, then compare coins, the current team and the messages. What the
 * server has carried out must count once: neither lost, nor paid twice, nor reported as a failure
 * when it can be found out. PaidOnce gets two further flows at the end.
 */
#include "backend/avatars/BrainCloudAvatarsManager.h"
#include "backend/braincloud/BrainCloudManager.h"
#include "config/IConfig.h"
#include "hud/badges/GameNotificationManager.h"
#include "hud/social/FakeUsersManager.h"
#include "player/IAccountManager.h"
#include "social/teams/SocialErrors.h"
#include "social/teams/TeamFixture.h"
#include "social/teams/TeamRewards.h"
#include "support/game/PaidOnce.h"

namespace Zelk {
namespace {

using TeamLife = TeamFixture;

TEST_F(TeamLife, TheTabCountsWhatOthersWriteUntilTheWindowOpens) {
    StartInOwnTeam();
    INotifierStatus& badge = Service<GameNotificationManager>()->Node("Chat");
    Play("wait 1; team say Anybody here?; wait 1");
    EXPECT_EQ(badge.GetStatus(), 0);
    // The player's own line has not counted; the mate's arrival and his line do, which makes 2.
    Play("server mate last Join; server mate last Say Me!; wait 1");
    EXPECT_EQ(badge.GetStatus(), 2);
    // A line that arrives while the window is open counts as read. Connecting again must not count
    // the old messages anew.
    Play("push Team; wait 1; server mate last Say And me; wait 1; back");
    EXPECT_EQ(badge.GetStatus(), 0);
    Chat().UpdateChatConnection();
    Wait(0.3);
    EXPECT_EQ(badge.GetStatus(), 0);
}

TEST_F(TeamLife, HelpingAndClaimingPayOnceHoweverOftenTheyAreTapped) {
    StartInOwnTeam();
    Play("server mate last Join; server mate last AskForLives; server mate last SharePurchase");
    const ChatMessage request = AwaitMessage(MessageType::AskForLives), gift = AwaitMessage(MessageType::IAPShared);
    const int64_t before = Coins();
    // Within a round the second tap comes while the first is still under way; the second round
    // comes after it has settled. Both use the messages as first received, so the old copies must
    // not earn anything either. Helping pays 5 once, and the gift pays its own amount once.
    for (int round = 0; round < 2; round++) {
        for (int tap = 0; tap < 2; tap++) {
            Actions().Help(request);
            Actions().ClaimIap(gift);
        }
        Wait(1);
    }
    const auto shared = SharedRewardOf(*Service<IConfig>(), gift.Property("product_id"));
    EXPECT_EQ(Coins(), before + 5 + *shared.Find("regular"));
    EXPECT_EQ(Record().HelpCount, 1);
    EXPECT_TRUE(Chat().AlreadySentHelp(*Chat().Messages().Find(request.Id)));
    EXPECT_TRUE(Chat().AlreadyClaimedIap(*Chat().Messages().Find(gift.Id)));
}

TEST_F(TeamLife, AHelpAndAClaimWhoseAnswersWereLostArePaidAtTheNextConnection) {
    StartInOwnTeam();
    Play("server mate last Join; server mate last AskForLives; server mate last SharePurchase");
    const ChatMessage request = AwaitMessage(MessageType::AskForLives), gift = AwaitMessage(MessageType::IAPShared);
    const int64_t before = Coins();
    // These calls go around the part that pays, so the server knows of help and gift while the
    // coins stay as they were, just as if the answers had been lost.
    Finish(Service<BrainCloudManager>()->SendHelp({request.Sender.Id, HelpTypeLife, 1, request.Id, request.ChannelId}));
    ASSERT_TRUE(Finish(Chat().ClaimIap(gift)));
    EXPECT_EQ(Coins(), before);
    const auto shared = SharedRewardOf(*Service<IConfig>(), gift.Property("product_id"));
    // The first connection makes up for the missing pay; the second must find nothing left to pay.
    for (int connection = 0; connection < 2; connection++) {
        Chat().UpdateChatConnection();
        Wait(1);
        EXPECT_EQ(Coins(), before + 5 + *shared.Find("regular"));
    }
}

TEST_F(TeamLife, WhoComesTooLateWithAHelpIsToldThatOthersWereFaster) {
    StartFrom(19);
    Play("team join Mossy Boots; wait 1; server mate last AskForLives");
    const ChatMessage request = AwaitMessage(MessageType::AskForLives);
    // Enough helps from others to fill the request before the player's own is sent.
    for (int i = 0; i < 40; i++) Play("server mate last Help; wait 0.1");
    EXPECT_EQ(Finish(Social().SendHelp(request)).errorKey, SocialErrors::HELP_TOO_LATE);
}

TEST_F(TeamLife, ARequestFromAnotherDeviceStartsTheWaitHereToo) {
    StartInOwnTeam();
    ASSERT_TRUE(Finish(Social().AskForLives()));
    // Forgets the request locally, as on a device that did not send it. Connecting to the chat has
    // to bring the wait back.
    Record().LastAskHelpTimestamp = 0;
    Chat().UpdateChatConnection();
    EXPECT_TRUE(WaitUntil([&] { return !Social().CanAskForLives(); }, 2));
}

TEST_F(TeamLife, AFetchThatReturnsAfterLeavingIsDropped) {
    StartFrom(19);
    Play("team join Mossy Boots");
    AwaitChat();
    const auto fetch = Social().FetchTeamData();
    // The team is taken away while the fetch is still under way. Its late answer must not put the
    // player back into it.
    Service<IAccountManager>()->SetTeamData(std::nullopt, false);
    Finish(fetch);
    EXPECT_FALSE(Social().CurrentTeam());
}

TEST_F(TeamLife, AnAnswerThatIsLostShutsNobodyOut) {
    StartFrom(19);
    support::ExpectError("code=90001");
    // Starts a call, drops one reply and heals the network after a second, handing back the call
    // still unfinished. The caller can then let it finish or make matters worse first. The three
    // uses return different types, hence auto.
    const auto loseAnswer = [&](auto call) {
        Network::Faulty.dropsReply = 1;
        auto calling = call();
        Wait(1);
        Network::Faulty = {};
        return calling;
    };
    EXPECT_TRUE(Finish(loseAnswer([&] { return Social().CreateTeam({"Night Owls"}); })));
    ASSERT_TRUE(Social().CurrentTeam());
    // Copied before leaving, as there is no current team to read it from afterwards.
    const std::string uid = *Social().CurrentTeam()->TeamUid;
    std::string news;  // that the player is no longer in a team
    Social().CurrentTeamFetched.Add(&Social(), [&] { news += Service<IAccountManager>()->LostTeam(); });
    EXPECT_TRUE(Finish(loseAnswer([&] { return Social().LeaveTeam(uid); })));
    EXPECT_FALSE(Social().CurrentTeam());
    EXPECT_EQ(news, "");

    // The server stays away, too.
    const std::string other = Finish(Social().SearchTeams("Mossy Boots")).teams.at(0).Id;
    auto joining = loseAnswer([&] { return Social().JoinTeam(other); });
    Network::IsOnline = false;
    // Joining has reached the server but the player cannot learn of it, so it is reported as
    // failed for now. Once online, the team has to appear without a second attempt.
    EXPECT_EQ(Finish(joining).errorKey, SocialErrors::SERVER_AWAY_ERROR);
    EXPECT_FALSE(Social().CurrentTeam());
    Network::IsOnline = true;
    EXPECT_TRUE(WaitUntil([&] { return Social().CurrentTeam(); }, 10));
}

// With and without the end of the game in the tunnel.
TEST_F(TeamLife, WhoLeavesAsATunnelBeginsIsNotToldThatHeWasRemoved) {
    support::AllowError("code=90001");  // of a save that was on its way
    for (const bool endsGame : {false, true}) {
        StartInOwnTeam();
        Network::Faulty.dropsReply = 1;
        auto leaving = Social().LeaveTeam(*Social().CurrentTeam()->TeamUid);
        Wait(1);
        Network::IsOnline = false;
        EXPECT_EQ(Finish(leaving).errorKey, SocialErrors::SERVER_AWAY_ERROR);
        // Nobody knows yet whether the leaving has worked, so the team is still shown. When the
        // server confirms it later, even after a restart, it must count as the player's own wish
        // and leave LostTeam empty.
        ASSERT_TRUE(Social().CurrentTeam());
        if (endsGame) Play("restart; wait 5");
        Network::Reset();
        EXPECT_TRUE(WaitUntil([&] { return !Social().CurrentTeam(); }, 20));
        EXPECT_EQ(Service<IAccountManager>()->LostTeam(), "");
    }
}

// Nobody awaits this: it runs beside the deed and lets answers through again after half a second,
// so that a repeated call can succeed.
base::Async<> AnswerAgainSoon() {
    co_await base::RealSeconds(0.5);
    Network::Unanswered.clear();
}

TEST_F(TeamLife, ADeedWhoseAnswerIsLostOnceHasSucceeded) {
    StartInOwnTeam();
    Play("server mate last Join; server mate last AskForLives; server mate last SharePurchase");
    const ChatMessage request = AwaitMessage(MessageType::AskForLives), gift = AwaitMessage(MessageType::IAPShared);
    // The player needs a message of his own to delete, and the fetch below fills the list of mates
    // from which one is removed.
    Finish(Chat().SendMessage({MessageType::IceBreakerAnswer, "Tea"}));
    const ChatMessage own = AwaitMessage(MessageType::IceBreakerAnswer);
    Finish(Social().FetchTeamData());
    const TeamMemberInfo mate(Social().TeamMates().at(0));
    // Each entry pairs the server call that goes unanswered with the deed that makes it. Removing
    // the mate comes last, after the deeds that use his request and gift.
    const std::pair<const char*, std::function<bool()>> deeds[] = {
        {"PostChatMessage", [&] { return Finish(Chat().SendMessage({.Text = "Hello"})); }},
        {"AddReactionToMessage", [&] { return Finish(Chat().SendReaction(request, "love")); }},
        {"ReportMessage", [&] { return Finish(Chat().FlagMessage(request)); }},
        {"DeleteChatMessage", [&] { return Finish(Chat().DeleteMessage(own)); }},
        {"SendHelp", [&] { return bool(Finish(Social().SendHelp(request))); }},
        {"ClaimIapSharedGift", [&] { return bool(Finish(Social().ClaimIap(gift))); }},
        {"UpdateGroupData", [&] { return bool(Finish(Social().EditTeam({"Day Owls"}))); }},
        {"RemoveGroupMember",
         [&] { return bool(Finish(Social().KickPlayer(*Social().CurrentTeam()->TeamUid, mate))); }},
    };
    for (const auto& [call, deed] : deeds) {
        Network::Unanswered = call;
        AnswerAgainSoon();
        EXPECT_TRUE(deed()) << call;
    }
}

TEST_F(TeamLife, WhatTheChatShowsHasSucceededWithoutAnyAnswer) {
    StartInOwnTeam();
    Play("server mate last Join; server mate last AskForLives");
    const ChatMessage request = AwaitMessage(MessageType::AskForLives);
    const int64_t before = Coins();
    support::ExpectError("code=90001");
    // Here the answer never comes, unlike above. The deeds can only succeed because their effect
    // shows up in the chat, and the help still has to pay its 5 coins.
    Network::Unanswered = "PostChatMessage";
    EXPECT_TRUE(Finish(Chat().SendMessage({.Text = "Hello"})));
    Network::Unanswered = "SendHelp";
    EXPECT_TRUE(Finish(Social().SendHelp(request)));
    Wait(1);
    EXPECT_EQ(Coins(), before + 5);
    Network::Unanswered = "AddReactionToMessage";
    EXPECT_TRUE(Finish(Chat().SendReaction(request, "love")));
}

TEST_F(TeamLife, ATeamThatIsFoundedUnnoticedIsPaidWhenItTurnsUp) {
    StartFrom(19);
    support::ExpectError("code=90001");
    const int64_t before = Coins();
    Network::Unanswered = "Group";
    // The founding is reported as failed and costs nothing at first. When the team turns up after
    // reconnecting, the 100 coins are due, and another reconnection must not charge them again.
    EXPECT_EQ(Finish(Social().CreateTeam({"Night Owls"})).errorKey, SocialErrors::SERVER_AWAY_ERROR);
    EXPECT_EQ(Coins(), before);
    Network::Unanswered.clear();
    Play("offline; wait 1; online");
    EXPECT_TRUE(WaitUntil([&] { return Social().CurrentTeam(); }, 10));
    Play("offline; wait 1; online; wait 2");
    EXPECT_EQ(Coins(), before - 100);
}

TEST_F(TeamLife, CrowdsAndListsAreFilledUp) {
    StartFrom(19);
    EXPECT_EQ(Finish(Service<BrainCloudAvatarsManager>()->GetNumberOfAvatars(3)).size(), 3u);
    // A large crowd must be delivered in full, every entry with a usable avatar name. An empty uid
    // must not pass for an invented user.
    EXPECT_THAT(Finish(Service<BrainCloudAvatarsManager>()->GetNumberOfAvatars(100)),
                testing::AllOf(testing::SizeIs(100), testing::Each(testing::StartsWith("avatar_"))));
    const auto fakeUsers = Service<FakeUsersManager>();
    const UserPublicProfile first = fakeUsers->GetFakeUsersPublicProfiles(1).at(0);
    EXPECT_EQ(first.Name(), "Captain Polly");
    EXPECT_TRUE(fakeUsers->IsFakeUser(first.Uid()));
    EXPECT_FALSE(fakeUsers->IsFakeUser(""));
}

bool HasGotLivesFromTheTeam(IContext& context) {
    // Exactly 1 and not at least 1, so that lives credited twice do not pass.
    return context.Resolve<IPlayerManager>()->Player()->PlayerDO().Stats->TotalHelpsReceivedCount == 1;
}

}  // namespace

// Both flows pay across the line between player and server: one receives lives from a mate, the
// other spends on a team. Founding also names the server's database and its write-ahead log as
// files to watch, because the deed is recorded there as well as in the player's save.
INSTANTIATE_TEST_SUITE_P(
    Teams, PaidOnce,
    testing::Values(RewardFlow{.name = "LifeFromAMate",
                               .setUp = "from 19; team found Night Owls; wait 1; server mate last Join; team "
                                        "ask; wait 1",
                               .steps = "server mate last Help; wait 3",
                               .isCollected = HasGotLivesFromTheTeam},
                    RewardFlow{
                        .name = "Founding",
                        .setUp = "from 19; wait 1",
                        .steps = "team found Night Owls; wait 2",
                        .isCollected = [](IContext& context) { return context.Resolve<IAccountManager>()->IsInTeam(); },
                        .alsoWatched = {"server/Prod.db", "server/Prod.db-wal"}}),
    PaidOnce::NameOf);

}  // namespace Zelk
