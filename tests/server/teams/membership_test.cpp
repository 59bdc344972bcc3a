/*
 * Follows players through joining, leading, leaving and losing a team, and checks which teams are
 * suggested or found. The tests start with Anna as the owner of `team`, send requests through Ask
 * or RefusalOf, and read the outcome from RoleOf and from the messages in History. Many rules
 * depend on absence, so tests move `now` and then sign in again the players who should count as
 * present. Removals and handovers show up in the requests that follow.
 */
#include "support/server/ServingTeams.h"

namespace Zelk::server {
namespace {

using Membership = ServingTeams;

TEST_F(Membership, APlayerHasOneTeamWhichComesWithTheSignIn) {
    const BCAuthData bert = Member("Bert");
    EXPECT_EQ(Player("Bert").TeamData.at(0).groupId, team);
    EXPECT_EQ(Player("Bert").TeamData.at(0).groupType, "Public");
    EXPECT_EQ(Ask(bert, Backend::GetMyGroups).at(0).groupId, team);
    EXPECT_TRUE(Ask(Player("Carl"), Backend::GetMyGroups).empty());
    EXPECT_TRUE(RefusalOf(bert, Backend::JoinGroup, "made-up-team-00"));
    EXPECT_TRUE(RefusalOf(bert, Backend::CreateGroup, "Early Birds", true));
    // Requests that arrive twice.
    EXPECT_EQ(Ask(bert, Backend::JoinGroup, team).groupMembers->size(), 2u);
    // Founding the team again gives back the existing one, and the two messages in the history
    // show that the repeats were not announced.
    EXPECT_EQ(Ask(anna, Backend::CreateGroup, "Night Owls", true).groupId, team);
    EXPECT_EQ(History(anna).size(), 2u);
}

TEST_F(Membership, JoiningFailsWithTheReason) {
    const BCAuthData bert = Member("Bert");
    Ask(anna, Backend::RemoveGroupMember, team, bert.profileId);
    const std::string full = Ask(bert, Backend::SearchGroupsByName, "first CLASS").at(0).groupId;
    // Having been removed by the owner bars Bert from this team with 40456; a full team gives
    // 40457 and an unknown id 40345.
    EXPECT_EQ(RefusalOf(bert, Backend::JoinGroup, team), 40456);
    EXPECT_EQ(RefusalOf(bert, Backend::JoinGroup, full), 40457);
    EXPECT_EQ(RefusalOf(bert, Backend::JoinGroup, "gone"), 40345);
    for (const BCTeamData& suggested : Ask(bert, Backend::BrowseGroups, 3.0f)) {
        EXPECT_THAT(suggested.groupId, testing::Not(testing::AnyOf(team, full)));
    }
}

TEST_F(Membership, ATeamOfRealPlayersIsSuggestedFirstAndASearchIsLiteralAndFindsOpenTeams) {
    const BCAuthData bert = Player("Bert");
    // 3e38 is near the top of the float range and fits no 64-bit integer, yet the team must still
    // come first.
    EXPECT_EQ(Ask(bert, Backend::BrowseGroups, 3e38f).at(0).groupId, team);
    EXPECT_EQ(Ask(bert, Backend::SearchGroupsByName, "GIPFELSTÜRMER").size(), 1u);
    Ask(anna, Backend::EditGroup, team, "Şehir Kuşları");
    // The search ignores case and the marks on letters, and a part of the name is enough: "sehir
    // kus" finds "Şehir Kuşları".
    for (const char* typed : {"şehir", "ŞEHİR", "sehir kus"})
        EXPECT_EQ(Ask(bert, Backend::SearchGroupsByName, typed).size(), 1u) << typed;
    Ask(Player("Carl"), Backend::CreateGroup, "Closed Shop", false);
    // The closed team stays hidden even from its exact name. The other queries hold SQL wildcards
    // and quotes, which must be taken as plain text and so match nothing.
    for (const char* query : {"Closed Shop", "%", "_____", "' OR 1=1 --"})
        EXPECT_TRUE(Ask(bert, Backend::SearchGroupsByName, query).empty());
}

TEST_F(Membership, RankDecidesWhoMayPromoteKickAndEdit) {
    const BCAuthData admin = Member("Admin"), secondAdmin = Member("Second"), plain = Member("Plain"),
                     secondPlain = Member("Other"), stranger = Player("Stranger");
    for (const auto& one : {admin, secondAdmin})
        Ask(anna, Backend::UpdateGroupMember, team, one.profileId, BCGroupRole::ADMIN);

    // The pairs are actor and member: equals, an outsider, somebody of higher rank, oneself, and
    // an owner acting on somebody outside the team. Each pair must fail both for a removal and for
    // a change of role.
    const std::pair<BCAuthData, BCAuthData> refused[] = {{plain, secondPlain}, {stranger, plain}, {admin, secondAdmin},
                                                         {admin, anna},        {admin, admin},    {anna, anna},
                                                         {anna, stranger}};
    for (const auto& [actor, member] : refused) {
        SCOPED_TRACE(*actor.playerName + " on " + *member.playerName);
        EXPECT_TRUE(RefusalOf(actor, Backend::RemoveGroupMember, team, member.profileId));
        EXPECT_TRUE(RefusalOf(actor, Backend::UpdateGroupMember, team, member.profileId, BCGroupRole::MEMBER));
    }
    EXPECT_TRUE(RefusalOf(admin, Backend::UpdateGroupMember, team, plain.profileId, BCGroupRole::OWNER));
    for (const auto& one : {plain, stranger}) EXPECT_TRUE(RefusalOf(one, Backend::EditGroup, team, "Taken Over"));

    for (int time = 0; time < 2; time++)  // the admin has not seen the first answer
        EXPECT_FALSE(
            Ask(admin, Backend::RemoveGroupMember, team, plain.profileId).groupMembers->contains(plain.profileId));
    Ask(anna, Backend::UpdateGroupMember, team, secondAdmin.profileId, BCGroupRole::MEMBER);
    EXPECT_EQ(RoleOf(plain), "none");
    EXPECT_EQ(RoleOf(secondAdmin), "MEMBER");
    EXPECT_EQ(Ask(admin, Backend::EditGroup, team, " Late Owls ").name, "Late Owls");

    const auto history = History(anna);
    const auto &kick = history[history.size() - 3], &demotion = history[history.size() - 2], &edit = history.back();
    EXPECT_EQ(kick.content.rich.MessageType + " " + kick.content.text, "KickFromTeam Plain");
    EXPECT_EQ(TextOfProperty(kick.content.rich.AdditionalProperties, "admin_name"), "Admin");
    EXPECT_EQ(TextOfProperty(demotion.content.rich.AdditionalProperties, "is_admin"), "false");
    EXPECT_EQ(TextOfProperty(edit.content.rich.AdditionalProperties, "new_name"), "Late Owls");
    // Only the name was changed, so the message leaves out the description.
    EXPECT_FALSE(edit.content.rich.AdditionalProperties.contains("new_desc"));
}

TEST_F(Membership, ALeavingOwnerHandsOverAndTheLastOneEndsTheTeam) {
    const BCAuthData bert = Member("Bert"), cleo = Member("Cleo");
    Ask(anna, Backend::UpdateGroupMember, team, cleo.profileId, BCGroupRole::ADMIN);
    // Bert joined before Cleo, but she is an admin and comes first. When her account is deleted,
    // the team goes to Bert, a plain member.
    Ask(anna, Backend::LeaveGroup, team);
    EXPECT_EQ(RoleOf(cleo), "OWNER");
    EXPECT_EQ(History(bert).back().content.rich.MessageType, "AdminTransfer");
    Ask(cleo, Backend::DeleteAccount);
    EXPECT_EQ(RoleOf(bert), "OWNER");
    Ask(bert, Backend::LeaveGroup, team);
    EXPECT_EQ(RefusalOf(bert, Backend::ReadGroup, team), 40345);
}

TEST_F(Membership, AGuestWhoSignsInKeepsPlaceAndMessages) {
    const BCMessageData hello = Post(anna, "Regular", "Hello");
    // The profile names the uid behind Player("Anna"), so the account takes over her ownership and
    // may delete the message she sent as a guest.
    const BCAuthData signedIn = SignIn("anna-online", 20, R"({"uid":"user-of-Anna"})");
    EXPECT_EQ(RoleOf(signedIn), "OWNER");
    EXPECT_EQ(RoleOf(anna), "none");
    EXPECT_FALSE(RefusalOf(signedIn, Backend::DeleteChatMessage, ChannelOf(team), hello.msgId));
}

TEST_F(Membership, AGuestWhoGoesBackToAnAccountLeavesNoGhostBehind) {
    const BCAuthData guest = Member("Guest");
    SignIn("bert");
    // The second sign-in brings no guest profile, so the roles read afterwards must have outlasted
    // the one that did.
    const auto signInAndRestart = [&](const char* guestsProfile) {
        SignIn("bert", 20, guestsProfile);
        return SignIn("bert", 20);
    };
    const BCAuthData bert = signInAndRestart(R"({"uid":"user-of-Guest"})");
    EXPECT_EQ(RoleOf(guest) + RoleOf(bert), "noneMEMBER");
    const BCAuthData next = Member("Next");
    // Bert already has a place in this team, so the place of Next is dropped, not doubled.
    signInAndRestart(R"({"uid":"user-of-Next"})");
    EXPECT_EQ(RoleOf(next) + RoleOf(bert), "noneMEMBER");

    Ask(anna, Backend::RemoveGroupMember, team, bert.profileId);
    const BCAuthData last = Member("Last");
    signInAndRestart(R"({"uid":"user-of-Last"})");
    EXPECT_EQ(RoleOf(last) + RoleOf(bert), "nonenone");  // the place of a guest is no way back in
}

TEST_F(Membership, NamesAndMottosAreBounded) {
    const BCAuthData bert = Player("Bert");
    // Without its spaces the first name has only four characters, and padding does not make it
    // long enough. The long name is refused, not cut.
    for (const std::string& name : {std::string("  Owls  "), std::string(10'000, 'x')}) {
        EXPECT_TRUE(RefusalOf(bert, Backend::CreateGroup, name, true));
    }
    // The name ends in bytes that are not valid UTF-8 and is still accepted, while the motto of
    // 10,000 characters is cut to 200.
    const BCTeamData made =
        Ask(bert, Backend::CreateGroup, "Broken \xff\xc3", true, BCGroupSummaryData{std::string(10'000, 'x')});
    EXPECT_EQ(made.summaryData.Description.size(), 200u);
}

TEST_F(Membership, APlayerWhoStaysAwayForAMonthIsRemovedAndMayComeBack) {
    const BCAuthData bert = Member("Bert");
    now += std::chrono::days(31);
    anna = Player("Anna");
    EXPECT_EQ(History(anna).back().content.rich.MessageType, "KickInactiveFromTeam");
    EXPECT_TRUE(Player("Bert").TeamData.empty());
    // Removal for absence does not bar him from joining again, unlike a removal by the owner.
    const BCAuthData back = Member("Bert");
    EXPECT_EQ(RoleOf(back), "MEMBER");

    now += std::chrono::days(730);  // a clock that jumps ahead while the game is open
    EXPECT_EQ(RoleOf(back), "MEMBER");
}

TEST_F(Membership, AnOwnerWhoStaysAwayKeepsTheTeamOnlyUntilSomebodyElseLeadsIt) {
    const BCAuthData bert = Member("Bert"), cleo = Member("Cleo");
    now += std::chrono::minutes(5);
    const auto group = Ask(anna, Backend::ReadGroup, team).groupMembers.value();
    for (const auto& [id, member] : group) {
        // All made-up mates become admins, so the test would notice if one of them were chosen as
        // the next owner.
        if (id.starts_with("made-up")) Ask(anna, Backend::UpdateGroupMember, team, id, BCGroupRole::ADMIN);
    }
    now += std::chrono::days(31);
    EXPECT_EQ(RoleOf(Player("Stranger")), "none");
    EXPECT_EQ(RoleOf(anna), "OWNER") << "nobody else plays";
    const BCAuthData dora = Member("Dora");
    // Dora is the only player present besides the made-up admins, so the team passes to her and
    // Anna loses her place.
    now += std::chrono::hours(1);
    EXPECT_EQ(RoleOf(dora), "OWNER") << "and no made-up admin";
    EXPECT_EQ(RoleOf(anna), "none");
}

TEST_F(Membership, AnOwnerWhoHasLeftForAnotherTeamByAWrongClockIsSucceeded) {
    const BCAuthData bert = Member("Bert");
    now += std::chrono::days(31);
    // Only the sign-in matters here: it makes Bert present while Anna is away, so the team goes to
    // him.
    Player("Bert");
    EXPECT_EQ(RoleOf(bert), "OWNER");
    Ask(Player("Anna"), Backend::CreateGroup, "Early Birds", true);
    // Turning the clock back must not undo the handover, although by this time Anna has hardly
    // been away.
    now -= std::chrono::days(31);
    EXPECT_EQ(RoleOf(bert), "OWNER");
    EXPECT_EQ(RoleOf(anna), "none");
}

TEST_F(Membership, EveryFounderGetsMatesAndSoDoesOneWhoComesBack) {
    const auto found = [&](const std::string& who) {
        std::vector<std::string> founders;
        for (int i = 0; i < 20; i++) {
            const std::string& name = founders.emplace_back(fmt::format("{} {}", who, i));
            Ask(Player(name), Backend::CreateGroup, "Team of " + name, true);
        }
        return founders;
    };
    // Player(name) signs each founder in, so measuring also ends their absence. One is subtracted
    // for the founder, and 99 is only a start above the expected 14.
    const auto fewestMates = [&](const std::vector<std::string>& founders) {
        size_t fewest = 99;
        for (const std::string& name : founders)
            fewest = std::min(fewest, Player(name).TeamData.at(0).groupMembers->size() - 1);
        return fewest;
    };
    const auto first = found("First");
    now += std::chrono::days(4);
    EXPECT_EQ(fewestMates(first), 14u);

    // Other teams need those whose founders are away.
    now += std::chrono::days(31);
    const auto second = found("Second");
    now += std::chrono::days(4);
    EXPECT_EQ(fewestMates(second), 14u);
    now += std::chrono::hours(1);
    // While the first founders were away, mates went to other teams, so at least one of their
    // teams is short. This call has signed them in, and four days later the teams are full again.
    EXPECT_LT(fewestMates(first), 14u);
    now += std::chrono::days(4);
    EXPECT_EQ(fewestMates(first), 14u);
}

TEST_F(Membership, ATeamWhosePlayersAreAllAwayIsNotSuggested) {
    for (int i = 0; i < 13; i++) Ask(Player(fmt::format("Founder {}", i)), Backend::CreateGroup, "Left alone", true);
    now += std::chrono::days(31);
    // Anna alone signs in again, so hers is a team with a player present, and the 13 others are
    // not.
    anna = Player("Anna");
    const auto suggestions = Ask(Player("Bert"), Backend::BrowseGroups, 3.0f);
    EXPECT_EQ(suggestions.at(0).groupId, team);
    for (const BCTeamData& suggested : suggestions) EXPECT_NE(suggested.name, "Left alone");
}

TEST_F(Membership, GoingFromTeamToTeamBringsOneWelcomeADay) {
    const BCAuthData bert = Player("Bert");
    const auto giftsWhileJoining = [&](int teams) {
        int gifts = 0;
        for (int i = 0; i < teams; i++) {
            team = fmt::format("made-up-team-{:02}", i);
            Ask(bert, Backend::JoinGroup, team);
            // The time is taken before the five minutes pass, so only messages dated after joining
            // count, not older ones in the team's history.
            const int64_t joined = now.time_since_epoch().count();
            now += std::chrono::minutes(5);
            for (const BCMessageData& message : History(bert))
                gifts += message.date > joined && message.content.rich.MessageType == "IAPShared";
            // A player who is in a team cannot join the next one.
            Ask(bert, Backend::LeaveGroup, team);
        }
        return gifts;
    };
    EXPECT_EQ(giftsWhileJoining(1), 1);
    EXPECT_LE(giftsWhileJoining(9), 2) << "those that there are anyway";
    now += std::chrono::days(1);
    // The index starts at 0 again, so this is the same team as the first time, a day later.
    EXPECT_EQ(giftsWhileJoining(1), 1);
}

}  // namespace
}  // namespace Zelk::server
