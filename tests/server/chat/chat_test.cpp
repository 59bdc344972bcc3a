/*
 * Plays out the life of a team's chat as its members see it: posting, reacting, helping, claiming
 * and leaving. Requests go to the server through the fixture, and results are read back from the
 * history, the gifts or the refusal code. Time passes as the tests move now, and what made-up
 * mates did meanwhile is looked for in the next reading. Tests that need a made-up team set team
 * before anybody joins, because the fixture's calls go by it.
 */
#include "server/chat/Channel.h"
#include "support/server/ServingTeams.h"

#include <set>

namespace Zelk::server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using TeamChat = ServingTeams;

TEST_F(TeamChat, AStrangerNeitherReadsNorWrites) {
    const BCMessageData secret = Post(anna, "AskForLives");
    // One is in no team and the other in a team of her own, so membership elsewhere opens nothing
    // here.
    const BCAuthData loner = Player("Loner"), rival = Player("Rival");
    Ask(rival, Backend::CreateGroup, "Early Birds", true);
    for (const BCAuthData& stranger : {loner, rival}) {
        // RefusalOf gives an optional code, so this holds for any refusal, even one with code 0.
        EXPECT_TRUE(RefusalOf(stranger, Backend::ChannelConnect, ChannelOf(team)));
        EXPECT_TRUE(RefusalOf(stranger, Backend::RegisterListenersForGroup, team));
        EXPECT_TRUE(RefusalOf(stranger, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{"Hi", {"Regular"}}));
        EXPECT_TRUE(RefusalOf(stranger, Backend::SendReaction, CopyOf(secret), "like"));
        EXPECT_TRUE(RefusalOf(stranger, Backend::FlagMessage, CopyOf(secret)));
        EXPECT_TRUE(RefusalOf(stranger, Backend::SendHelp, anna.profileId, HelpTypeLife, 1, secret.msgId, secret.chId));
    }
    EXPECT_EQ(GiftsOf(anna), 0u);
}

TEST_F(TeamChat, PushesEndWithTheWordOfTheKickAndNameNoUserId) {
    const BCAuthData bert = Member("Bert");
    Ask(bert, Backend::EnableRTT);
    History(bert);
    // One post on each side of the removal: bert must still get the first, and the second must not
    // reach him though he polls only afterwards.
    Post(anna, "Regular", "Before");
    Ask(anna, Backend::RemoveGroupMember, team, bert.profileId);
    Post(anna, "Regular", "After");
    const std::string pushes = JsonConvertExtensions::SerializeObject(Ask(bert, Backend::PollPushes));
    EXPECT_THAT(pushes, testing::AllOf(HasSubstr("Before"), HasSubstr("KickFromTeam")));
    EXPECT_THAT(pushes + JsonConvertExtensions::SerializeObject(Ask(bert, Backend::ReadGroup, team)),
                testing::Not(testing::AnyOf(HasSubstr("After"), HasSubstr("user-of"))));
}

TEST_F(TeamChat, WhatOnlyTheServerMayWriteIsRefused) {
    // The last one differs from the allowed Regular only in its capital, so case matters.
    for (const char* type : {"CreatedTeam", "JoinedTeam", "LeftTeam", "KickFromTeam", "AdminToggled", "TeamInfoEdited",
                             "KickInactiveFromTeam", "AdminTransfer", "NudgeTeamVsTeamEvent", "IAPShared", "regular"}) {
        EXPECT_TRUE(RefusalOf(anna, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{"", {type}})) << type;
    }
    for (const char* address :
         {"file:///etc/passwd", "https://elsewhere.example/a.png", "https://pictures.mossgate.example/uploads/0", ""}) {
        const BCPostedContent content{"", {"Attachment", {{{address, address, "image"}}}}};
        EXPECT_TRUE(RefusalOf(anna, Backend::PostChatMessage, ChannelOf(team), content)) << address;
    }
    // The size is in bytes: 10,002 go in and 502 remain.
    EXPECT_EQ(Post(anna, "Regular", "\x1b\xff" + std::string(10'000, 'x')).content.text.size(), 502u);
    EXPECT_EQ(Post(anna, "Regular", "up\nand\naway").content.text, "up and away");
    EXPECT_TRUE(RefusalOf(anna, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{" \n", {"Regular"}}));
}

TEST_F(TeamChat, OnlyTheAuthorDeletesAndAReactionThatTheSenderSeesIsTakenBack) {
    const BCAuthData bert = Member("Bert");
    const BCMessageData hello = Post(bert, "Regular", "Hello");
    // Anna's second like comes with the old copy, which shows none of hers, so it leaves her like
    // standing instead of taking it back.
    for (const auto& player : {anna, bert, anna}) Ask(player, Backend::SendReaction, CopyOf(hello), "like");
    const BCMessageData liked = AsItIs(hello, anna);
    EXPECT_THAT(liked.content.rich.reactions.at("like"), ElementsAre(anna.profileId, bert.profileId));
    // This copy shows her like, so the first sending removes it. The second, from the same copy,
    // must not put it back.
    for (int time = 0; time < 2; time++) Ask(anna, Backend::SendReaction, CopyOf(liked), "like");
    EXPECT_THAT(AsItIs(hello, anna).content.rich.reactions.at("like"), ElementsAre(bert.profileId));
    EXPECT_TRUE(RefusalOf(anna, Backend::SendReaction, CopyOf(hello), "<size=900>"));

    // Flagged before bert deletes it, so that the report can be shown to keep the words after the
    // message is gone.
    Ask(anna, Backend::FlagMessage, CopyOf(hello));
    EXPECT_TRUE(RefusalOf(anna, Backend::DeleteChatMessage, hello.chId, hello.msgId));
    Ask(bert, Backend::DeleteChatMessage, hello.chId, hello.msgId);
    EXPECT_EQ(AsItIs(hello, anna).msgId, "");
    EXPECT_THAT(Operate({"reports"}), HasSubstr("Hello"));
}

TEST_F(TeamChat, AMessageThatArrivesTwiceIsWrittenOnce) {
    const auto before = History(anna).size();
    for (const char* requestId : {"first", "first", "second", "", ""}) {
        Ask(anna, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{"Hi", {"Regular"}}, requestId);
    }
    // Five posts with the same words leave four messages: the second arrival of "first" is
    // dropped, while equal words alone don't make a duplicate.
    EXPECT_EQ(History(anna).size(), before + 4);
}

TEST_F(TeamChat, ARequestGetsOneLifeFromEachOfFiveOthers) {
    const BCMessageData words = Post(anna, "Regular"), request = Post(anna, "AskForLives");
    const auto help = [&](const BCAuthData& helper, const BCMessageData& message) {
        // 99 lives are offered, yet the gift below holds 1: the server sets the amount, not the
        // helper.
        return RefusalOf(helper, Backend::SendHelp, anna.profileId, HelpTypeLife, 99, message.msgId, message.chId);
    };
    EXPECT_EQ(help(anna, request), 0);
    for (const char* name : {"A", "B", "C", "D", "E"}) {
        const BCAuthData helper = Member(name);
        EXPECT_EQ(help(helper, words), 0);
        // A repeated arrival is accepted but pays nothing more, which is why five helpers leave 5
        // gifts and not 10.
        for (int arrival = 0; arrival < 2; arrival++) EXPECT_FALSE(help(helper, request));
    }
    const BCAuthData late = Member("F");
    EXPECT_EQ(help(late, request), int(BCSendHelpError::TooLate));
    const auto gifts = Ask(anna, Backend::GetEntities, BCEntityTypes::Gift);
    ASSERT_EQ(gifts.size(), 5u);
    EXPECT_EQ(JsonConvertExtensions::DeserializeObject<BCGiftEntityData>(gifts[0].Data.text).Amount, 1);

    EXPECT_EQ(help(Player("Loner"), request), int(BCSendHelpError::NotInTeam));
    Ask(anna, Backend::LeaveGroup, team);
    // The same helper was told TooLate before. Once anna has left, her absence decides the answer,
    // and her request is gone from the chat.
    EXPECT_EQ(help(late, request), int(BCSendHelpError::MemberDoesntExists));
    EXPECT_EQ(AsItIs(request, late).msgId, "");
}

TEST_F(TeamChat, APurchaseIsSharedOnceAndClaimedOnceByEachWhoWasThere) {
    const BCAuthData bert = Member("Bert");
    const BCMessageData gift = ShareAPurchase(anna), words = Post(anna, "Regular");
    // Carries the properties of the purchase already shared, so it is the same purchase again,
    // whoever posts it.
    const BCPostedContent sharing{"", {"IAPShared", {}, gift.content.rich.AdditionalProperties}};
    for (const BCAuthData& player : {anna, bert})
        EXPECT_TRUE(RefusalOf(player, Backend::PostChatMessage, ChannelOf(team), sharing));
    EXPECT_TRUE(RefusalOf(anna, Backend::ClaimIap, CopyOf(gift)));
    // The type says a purchase but the id is that of plain words, so the server must go by the
    // message it has stored.
    EXPECT_TRUE(RefusalOf(bert, Backend::ClaimIap, RawJson{R"({"Type":"IAPShared","Id":")" + words.msgId + "\"}"}));
    for (int arrival = 0; arrival < 2; arrival++) EXPECT_FALSE(RefusalOf(bert, Backend::ClaimIap, CopyOf(gift)));
    EXPECT_EQ(GiftsOf(bert), 1u);
    // Puts Cleo's joining after the gift. Only those who were members when it was shared may claim
    // it.
    now += std::chrono::seconds(2);
    EXPECT_TRUE(RefusalOf(Member("Cleo"), Backend::ClaimIap, CopyOf(gift)));
}

TEST_F(TeamChat, MadeUpPlayersJoinANewTeamAndFillARequestWithinAMinute) {
    now += std::chrono::minutes(5);
    // Anna and five mates, just enough for the five lives of one request.
    EXPECT_EQ(Ask(anna, Backend::ReadGroup, team).groupMembers->size(), 6u);
    Post(anna, "AskForLives");
    now += std::chrono::minutes(1);
    History(anna);
    EXPECT_EQ(GiftsOf(anna), 5u);
    EXPECT_FALSE(Ask(anna, Backend::RegisterListenersForGroup, team).presence.empty());
}

TEST_F(TeamChat, MadeUpMatesWriteWhatAllRealMembersRead) {
    BCAuthInput credentials = CredentialsOf("yuki", 20);
    credentials.languageCode = "JA";
    const BCAuthData yuki = Ask({}, Backend::Authenticate, credentials);
    team = "made-up-team-01";
    Ask(yuki, Backend::JoinGroup, team);
    Post(yuki, "Regular", "みなさん、こんにちは！");
    const auto japaneseLines = [&](const BCAuthData& reader) {
        std::pair<int, int> lines;  // and the others
        now += std::chrono::minutes(1);
        for (const BCMessageData& message : History(reader)) {
            if (TypeOf(message) != MessageType::Regular) continue;
            // In UTF-8 this byte begins the characters from U+3000 to U+3FFF, kana and Japanese
            // punctuation among them; は, for one, is E3 81 AF. A line of kanji alone would count
            // among the others.
            const bool isJapanese = message.content.text.find("\xE3") != std::string::npos;
            ++(isJapanese ? lines.first : lines.second);
        }
        return lines;
    };
    const auto [before, others] = japaneseLines(yuki);
    // Yuki's own line is one of these, so at least three come from her mates.
    EXPECT_GT(before, 3);
    EXPECT_EQ(others, 0);
    // Bert joins before the lambda moves the clock, so the mates have a minute to write with him
    // there. Older Japanese lines still count, hence only the others are checked.
    EXPECT_GT(japaneseLines(Member("Bert")).second, 0) << "now they have English in common";
}

TEST_F(TeamChat, MadeUpTalkGoesBeforeWhatPeopleHaveWrittenAskedForOrGiven) {
    team = "made-up-team-01";
    const BCAuthData bert = Member("Bert");
    // Cleo has to be a member before the gift is shared, or her claim further down would be
    // refused.
    Member("Cleo");
    const BCMessageData words = Post(bert, "Regular", "Own words"), request = Post(bert, "AskForLives"),
                        gift = ShareAPurchase(bert);
    // AsItIs returns a message without an id once the original is gone.
    const auto isKept = [&](const BCMessageData& message) { return !AsItIs(message, Player("Cleo")).msgId.empty(); };
    // Both read every day, so neither is taken for a member who has stayed away, and the mates'
    // talk keeps coming in between.
    const auto pass = [&](int days) {
        for (int day = 0; day < days; day++) {
            now += std::chrono::days(1);
            for (const char* name : {"Bert", "Cleo"}) History(Player(name));
        }
    };
    pass(13);
    for (const BCMessageData& message : {words, request, gift}) EXPECT_TRUE(isKept(message));
    // Day 23 by now: plain words have gone, but the unclaimed gift still stands. After Cleo's
    // claim one more day is enough to remove it.
    pass(10);
    EXPECT_FALSE(isKept(words));
    EXPECT_TRUE(isKept(gift)) << "nobody has claimed it";
    EXPECT_FALSE(RefusalOf(Player("Cleo"), Backend::ClaimIap, CopyOf(gift)));
    pass(1);
    EXPECT_FALSE(isKept(gift));
}

TEST_F(TeamChat, GiftsOfMadeUpMatesWaitForTwoWeeks) {
    team = "made-up-team-01";
    Member("Bert");
    for (int day = 0; day < 40; day++, now += std::chrono::days(1)) History(Player("Bert"));
    int gifts = 0;
    for (const BCMessageData& message : History(Player("Bert"))) {
        if (TypeOf(message) != MessageType::IAPShared) continue;
        // Both sides are in milliseconds. The bound leaves two days over the two weeks.
        EXPECT_LT(now.time_since_epoch().count() - message.date,
                  std::chrono::milliseconds(std::chrono::days(16)).count());
        gifts++;
    }
    // Without gifts in the history the loop above would have checked nothing.
    EXPECT_GT(gifts, 3);
}

TEST_F(TeamChat, WhoFloodsTheChatMakesRoomForTheOthers) {
    const BCAuthData bert = Member("Bert");
    const BCMessageData words = Post(anna, "Regular", "Own words");
    for (int i = 0; i < 2 * MostMessagesOfChat; i++)
        Ask(bert, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{"Me!", {"Regular"}});
    EXPECT_EQ(History(anna).size(), size_t(MostMessagesOfChat));
    // Her words are older than every one of bert's posts, so dropping simply the oldest would have
    // lost them; his own lines make the room.
    EXPECT_EQ(AsItIs(words, anna).content.text, "Own words");
}

TEST_F(TeamChat, MadeUpMatesCallForLivesAsRarelyAsPlayersMay) {
    team = "made-up-team-24";  // of six
    const BCAuthData bert = Member("Bert");
    std::map<std::string, int64_t> askedAt;
    std::set<std::string> seen;
    for (int minute = 0; minute < 3 * 24 * 60; minute += 20, now += std::chrono::minutes(20)) {
        // Prompts a mate on each of the 216 rounds, far more often than a request is allowed, so
        // the limit has to hold against it.
        Operate({"mate", "last", "AskForLives"});
        for (const BCMessageData& message : History(bert)) {
            // The history is read again each round; a request seen before would be measured
            // against itself and give a gap of 0.
            if (TypeOf(message) != MessageType::AskForLives || !seen.insert(message.msgId).second) continue;
            // exchange stores the new date and returns the one before. An author's first request
            // is measured from 0 and passes; later ones must be 14,400,000 ms apart, which is four
            // hours.
            EXPECT_GE(message.date - std::exchange(askedAt[AuthorOf(message)], message.date), 4 * 3600 * 1000);
        }
    }
    EXPECT_GT(seen.size(), 60u);
}

TEST_F(TeamChat, AClockThatRanAheadLeavesTheTeamAsItWas) {
    team = "made-up-team-01";
    const BCAuthData bert = Member("Bert"), cleo = Member("Cleo");
    Post(cleo, "Regular", "Own words");
    const auto idsIn = [](const std::vector<BCMessageData>& history) {
        std::vector<std::string> ids;
        for (const BCMessageData& message : history) ids.push_back(message.msgId);
        return ids;
    };
    std::vector<std::string> ids = idsIn(History(bert));
    now += std::chrono::days(365);
    // Written while the clock is wrong, but by a real member, so it has to survive the way back.
    ids.push_back(Post(bert, "Regular", "Is it May again?").msgId);
    EXPECT_EQ(RoleOf(cleo), "none") << "she has been away for a year";
    const BCAuthData dora = Member("Dora");
    now -= std::chrono::days(365);
    const auto history = History(bert);
    // Its id can't be known beforehand, so it is taken from the history itself. The comparison
    // then shows that nothing else was added, lost or moved.
    ids.push_back(history.back().msgId);  // the word of Dora's coming
    EXPECT_EQ(idsIn(history), ids);
    // Dora came while the clock was a year ahead, so the date of that word has been brought back
    // to the present.
    EXPECT_EQ(history.back().date, now.time_since_epoch().count());
    EXPECT_EQ(RoleOf(cleo), "MEMBER");
    // A claim needs a member who was there before the gift. Had her joining kept its date in the
    // future, this one would be refused.
    EXPECT_FALSE(RefusalOf(dora, Backend::ClaimIap, CopyOf(ShareAPurchase(bert))));
}

TEST_F(TeamChat, TurningTheClockToAndFroPaysNothing) {
    team = "made-up-team-03";
    Member("Bert");
    now += std::chrono::minutes(10);
    const auto rewardsAfterNextDay = [&] {
        now += std::chrono::days(1);
        const BCAuthData bert = Player("Bert");
        for (const BCMessageData& message : History(bert)) {
            // Tries every message for both rewards. Most kinds fit neither, so refusals are
            // ignored and only the gifts are counted.
            RefusalOf(bert, Backend::ClaimIap, CopyOf(message));
            RefusalOf(bert, Backend::SendHelp, AuthorOf(message), HelpTypeLife, 1, message.msgId, ChannelOf(team));
        }
        now -= std::chrono::days(1);
        return GiftsOf(Player("Bert"));
    };
    const size_t rewards = rewardsAfterNextDay();
    // Something must have been paid the first time, or the equal counts of the ten further turns
    // would mean nothing.
    EXPECT_GT(rewards, 0u);
    for (int turn = 0; turn < 10; turn++) EXPECT_EQ(rewardsAfterNextDay(), rewards);
}

TEST_F(TeamChat, MadeUpMatesGoOnOnceAClockThatRanAheadIsRight) {
    for (const int days : {365, -365}) {
        now += std::chrono::days(days);
        // Read at both stops, so that the server meets the wrong clock and then the right one.
        History(anna);
    }
    const auto right = now;
    for (int hour = 0; hour < 24; hour++) {
        now += std::chrono::hours(1);
        History(anna);
    }
    const auto isNew = [&](const BCMessageData& message) {
        // The upper bound leaves out anything still dated in the year ahead, which would otherwise
        // pass for fresh talk.
        return message.date > right.time_since_epoch().count() && message.date <= now.time_since_epoch().count();
    };
    EXPECT_GT(std::ranges::count_if(History(anna), isNew), 5);
}

TEST_F(TeamChat, MadeUpMatesLiveInOrderAndRepeatNoLineWithinADay) {
    team = "made-up-team-01";
    const BCAuthData bert = Member("Bert");
    EXPECT_GT(History(bert).size(), 15u) << "the chat has a past";

    const auto isTalk = [&](const BCMessageData& message) {
        // Shared purchases are left out because they may stay longer than talk and would upset the
        // limit of 50.
        return AuthorOf(message) != bert.profileId && TypeOf(message) != MessageType::IAPShared;
    };
    std::map<std::string, int64_t> saidAt;
    std::set<std::string> seen, types;
    for (int visit = 0; visit < 48; visit++, now += std::chrono::hours(1)) {
        Post(bert, "Regular", visit % 2 ? "Hello!" : "Any tips?");
        const auto history = History(bert);
        EXPECT_LE(std::ranges::count_if(history, isTalk), 50);
        EXPECT_TRUE(std::ranges::is_sorted(history, {}, &BCMessageData::date));
        for (const BCMessageData& message : history) {
            // The id is noted first, so each message is looked at once. Bert is skipped because he
            // repeats his two lines every other hour.
            if (!seen.insert(message.msgId).second || AuthorOf(message) == bert.profileId) continue;
            types.insert(message.content.rich.MessageType);
            if (TypeOf(message) != MessageType::Regular) continue;
            // Kept by text and not by author, so two mates may not say the same line within 24
            // hours either. A line heard for the first time is measured from 0 and passes.
            EXPECT_GE(message.date - std::exchange(saidAt[message.content.text], message.date), 86'400'000)
                << message.content.text;
        }
    }
    EXPECT_THAT(types, testing::IsSupersetOf({"Regular", "AskForLives", "IAPShared", "Attachment"}));
}

}  // namespace
}  // namespace Zelk::server
