/*
 * Works the team window as a player would, with scripts of steps that Play carries out, and then
 * checks Social(), Chat() and the open modals for what the steps did. Script words such as server,
 * online and unanswered, and the static Network fields, change what the game meets on the other
 * side. SetTeamData changes the account's team directly, without a step in the window, to play a
 * removal or a device that is behind.
 */
#include "hud/popups/AutoPopupManager.h"
#include "player/IAccountManager.h"
#include "social/teams/TeamFixture.h"
#include "ui/modals/IModalsBuilder.h"

namespace Zelk {
namespace {

using TeamWindow = TeamFixture;

TEST_F(TeamWindow, APlayerSearchesIsRefusedByAFullTeamJoinsAnotherAndLeaves) {
    StartFrom(19);
    Play("push Team; push SearchTab; push Query; type no such team; push Find; until List/None; push Clear;"
         "push Query; type first class; push Find; push Search/List/Window/Rows/Team1; expect Count/Value 50/50; push "
         "Buttons/Join;"
         "wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::GenericModal));
    EXPECT_FALSE(Social().CurrentTeam());

    Play("back; gone Ok; push TeamInfo/Back; push JoinTab; push Suggestions/List/Window/Rows/Team1; push Buttons/Join; "
         "until Chat/Header");
    ASSERT_TRUE(Social().CurrentTeam());
    EXPECT_EQ(TextOf("Header/Name"), *Social().CurrentTeam()->Name);
    // TeamMates leaves the player out and Members does not, hence the one.
    EXPECT_EQ(Social().TeamMates().size() + 1, Social().CurrentTeam()->Members.size());

    Play("push Chat/Header; push Member1/Body; wait 0.5");
    EXPECT_FALSE(IsShown("Members/Bubble") || IsShown("Buttons/Edit")) << "a plain member leads nobody";
    Play("push Buttons/Leave; push Accept; until JoinTab");
    EXPECT_FALSE(Social().CurrentTeam());
}

TEST_F(TeamWindow, FoundingNeedsFiveLettersAndCoinsAndNeverLeavesADebt) {
    StartFrom(19);
    // One coin short: founding costs 100, as the end of the test shows.
    SetCoins(99);
    const auto visit = Social().ShowSocialModal();
    // Owls has four letters and is refused. The second type adds to the field, which makes the
    // seven characters of Owls<b>.
    Play("push CreateTab; push Fields/Name; type Owls; push Found; expect Rule Between 5 and 30;"
         "push Fields/Name; type <b>; push Found; wait 1");
    EXPECT_TRUE(IsModalOpen(ModalsType::Store));
    EXPECT_FALSE(IsModalOpen(ModalsType::Social));
    Service<IModalsBuilder>()->CreateModalView(ModalsType::Store).Hide();
    EXPECT_FALSE(visit.IsDone()) << "the window that has led here would come back first";

    SetCoins(100);  // what was typed is still there
    // Keeps the request under way long enough for the coins to drop from 100 to 40 before the
    // answer. The price of 100 then takes the balance to 0 and not to -60.
    Network::Latency = 0.5;
    Play("push Fields/Choose; push logo_7; push Found");
    SetCoins(40);
    Play("until Chat/Header");
    EXPECT_EQ(Coins(), 0);
    EXPECT_EQ(Social().CurrentTeam()->Icon.View(), "logo_7");
    EXPECT_EQ(Social().CurrentTeam()->Name.View(), "Owls<b>");
}

TEST_F(TeamWindow, AnOwnerEditsPromotesAndKicks) {
    StartInOwnTeam();
    support::ExpectError("code=90001");
    // The first Save goes unanswered and Ok closes the message. The bare unanswered ends that, and
    // the second Save must bring the motto without its being typed again.
    Play("server mate last Join; push Team; push Chat/Header; wait 0.5; expect Count/Value 2/50;"
         "push Buttons/Edit; push Editing/Fields/Motto; type Be kind; unanswered UpdateGroupData; push Save;"
         "push Ok; unanswered; push Save; wait 1; expect TeamInfo/Motto Be kind");
    const RPC::TeamMemberData mate = Social().TeamMates().at(0);
    // Rows are found by name each time, since their numbers may shift. Eight are tried; if none
    // fits, the text returned makes the next push fail with the name in it.
    const auto row = [&] {  // others join meanwhile
        for (int i = 1; i < 9; i++) {
            const std::string body = fmt::format("Member{}/Body", i);
            if (TextOf(body + "/Name") == *mate.Name) return body;
        }
        return std::string("no row of " + *mate.Name);
    };
    Play("push " + row() + "; push Promote; push Accept; wait 1");
    const auto mates = Social().TeamMates();
    EXPECT_TRUE(std::ranges::any_of(mates, [&](const auto& one) { return one.Uid == mate.Uid && one.IsAdmin; }));

    const RPC::TeamData before = *Social().CurrentTeam();
    Play("push " + row() + "; until Demote; push Kick; push Accept; wait 1");
    EXPECT_TRUE(Social().IsTeamMate(*mate.Uid)) << "there is a second question";
    Play("push Accept; wait 1");
    EXPECT_FALSE(Social().IsTeamMate(*mate.Uid));
    EXPECT_EQ(AwaitMessage(MessageType::KickFromTeam).Text, *mate.Name);

    // With the team from before the kick put back, the promotion is asked for someone who is gone.
    // It is refused, and the game must then hold the team without the mate again.
    Service<IAccountManager>()->SetTeamData(before, false);  // another device, which has not heard of it
    EXPECT_FALSE(Finish(Social().AdminPlayer(*before.TeamUid, TeamMemberInfo(mate))));
    EXPECT_FALSE(Social().IsTeamMate(*mate.Uid)) << "a refusal brings the team as it is";
}

TEST_F(TeamWindow, APlayerWithoutLivesAsksTheTeamAndHasThemWithinAMinute) {
    StartFrom(19);
    Play("team join Mossy Boots; lives 0; push Lives/Body; push AskForLivesBanner/Go; push Buttons/Ask; wait 2; "
         "expect Buttons/Ask/Text 03:59");
    EXPECT_TRUE(WaitUntil([&] { return Lives() == 5; }, 60));
    EXPECT_EQ(Record().Stats->TotalHelpsReceivedCount, 5);
    EXPECT_EQ(Finish(Social().AskForLives()).errorKey, "TEAMS_ASK_FOR_LIVES_COOLDOWN_ERROR");
    EXPECT_THAT(AwaitMessage(MessageType::AskForLives).Text,
                testing::Not(testing::HasSubstr(Service<IAccountManager>()->Profile().Uid())));
}

TEST_F(TeamWindow, OfflineItSaysSoAndTheChatComesBackByItself) {
    StartInOwnTeam();
    Network::IsOnline = false;
    ASSERT_TRUE(WaitUntil([] { return !Connectivity::Reachable; }));
    EXPECT_FALSE(Chat().IsChatConnected());
    Play("push Team; until Offline/Title");
    Network::IsOnline = true;
    Play("until Chat/Header 60");
    AwaitChat();
}

TEST_F(TeamWindow, AfterAStartWithoutANetworkItWaitsForTheSignIn) {
    Network::IsOnline = false;
    StartFrom(19);
    Play("push Team; until Offline/Title; online; until Suggestions/List/Window/Rows/Team1 60");
    EXPECT_FALSE(IsModalOpen(ModalsType::GenericModal));
}

TEST_F(TeamWindow, AMessageThatNobodyAnswersIsToldAndCanBeSentAgain) {
    StartInOwnTeam();
    support::ExpectError("code=90001");
    Play("push Team");
    // The second has arrived all the same.
    for (float Network::Faults::* fault : {&Network::Faults::dropsRequest, &Network::Faults::dropsReply}) {
        // Each round loses a different half of the exchange: first the request, then the reply.
        // The fault starts once the text is typed and ends before the second try.
        Play("push Buttons/Write; push Writing/Input; type Hello");
        Network::Faulty.*fault = 1;
        Play("push Writing/Send; until Ok");
        Network::Faulty = {};
        // Typed while the message box is open, this must not reach the input, or the text sent
        // again would no longer be Hello.
        Play("type , typed behind the message; back; gone Ok");
        ASSERT_TRUE(WaitUntil([&] { return Connectivity::Reachable && Chat().IsChatConnected(); }));
        Play("push Writing/Send; wait 2");
    }
    const auto isHello = [](const auto& entry) { return entry.second.Text == "Hello"; };
    // Two rounds give two messages: sending the second again, though it had arrived, must not add
    // a third.
    EXPECT_EQ(std::ranges::count_if(Chat().Messages(), isHello), 2);
}

TEST_F(TeamWindow, BackLeavesOnePageAfterTheOtherAndATeamThatIsLostIsNamed) {
    StartInOwnTeam();
    Play("push Team; push Chat/Header; push Buttons/Edit; wait 0.5; back; wait 0.5; expect TeamInfo/Name Night Owls; "
         "back; wait 0.5");
    EXPECT_TRUE(IsModalOpen(ModalsType::Social));
    Service<IAccountManager>()->SetTeamData(std::nullopt, false);
    Play("back; gone SocialModal; push Team; until Ok; back; gone Ok");
    EXPECT_TRUE(IsShown("JoinTab"));
}

TEST_F(TeamWindow, TheRanksLeadBackToItUnlessAnotherTabIsChosen) {
    StartInOwnTeam();
    Play("push Team; push Header/Ranks; until LeaderboardModal; wait 0.5; back; until Header/Ranks");
    // Choosing another tab gives up the way back, so a single back must leave no modal open.
    Play("push Header/Ranks; until LeaderboardModal; wait 0.5; push Bar/Journal; until ZereruvorevModal; back; wait 2");
    EXPECT_FALSE(Service<IModalsManager>()->IsShowingAModal(true));
}

TEST_F(TeamWindow, WhoeverIsRemovedLearnsItAtHomeAndOnlyOnce) {
    StartInOwnTeam();
    Service<IAccountManager>()->SetTeamData(std::nullopt, false);
    Play("popups on");
    const auto news = Service<AutoPopupManager>()->ShowForCurrentScreen();
    // Popups are off again before the window opens, so a box seen there would be the window
    // telling the news a second time.
    Play("until Ok; expect Message Night Owls; back; gone Ok; popups off; push Team; until JoinTab; wait 1");
    EXPECT_FALSE(IsModalOpen(ModalsType::GenericModal));
}

}  // namespace
}  // namespace Zelk
