#include "config/tables/Store.h"
#include "protocol/backend/Receipts.h"
#include "protocol/store/PlayMoneyReceipt.h"
#include "server/chat/Channel.h"
#include "server/tables/GameTables.h"
#include "support/server/ServingTeams.h"

#include <set>

namespace Zelk::server {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using TeamChat = ServingTeams;

TEST_F(TeamChat, AStrangerNeitherReadsNorWrites) {
    const BCMessageData secret = Post(anna, "AskForLives");
    const BCAuthData loner = Player("Loner"), rival = Player("Rival");
    Ask(rival, Backend::CreateGroup, "Early Birds", true);
    for (const BCAuthData& stranger : {loner, rival}) {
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
    Post(anna, "Regular", "Before");
    Ask(anna, Backend::RemoveGroupMember, team, bert.profileId);
    Post(anna, "Regular", "After");
    const std::string pushes = JsonConvertExtensions::SerializeObject(Ask(bert, Backend::PollPushes));
    EXPECT_THAT(pushes, testing::AllOf(HasSubstr("Before"), HasSubstr("KickFromTeam")));
    EXPECT_THAT(pushes + JsonConvertExtensions::SerializeObject(Ask(bert, Backend::ReadGroup, team)),
                testing::Not(testing::AnyOf(HasSubstr("After"), HasSubstr("user-of"))));
}

TEST_F(TeamChat, WhatOnlyTheServerMayWriteIsRefused) {
    for (const char* type : {"CreatedTeam", "JoinedTeam", "LeftTeam", "KickFromTeam", "AdminToggled", "TeamInfoEdited",
                             "KickInactiveFromTeam", "AdminTransfer", "NudgeTeamVsTeamEvent", "IAPShared", "regular"}) {
        EXPECT_TRUE(RefusalOf(anna, Backend::PostChatMessage, ChannelOf(team), BCPostedContent{"", {type}})) << type;
    }
    for (const char* address :
         {"file:///etc/passwd", "https://elsewhere.example/a.png", "https://pictures.mossgate.example/uploads/0", ""}) {
        const BCPostedContent content{"", {"Attachment", {{{address, address, "image"}}}}};
        EXPECT_TRUE(RefusalOf(anna, Backend::PostChatMessage, ChannelOf(team), content)) << address;
    }
    EXPECT_EQ(Post(anna, "Regular", "\x1b\xff" + std::string(10'000, 'x')).content.text.size(), 502u);
}

TEST_F(TeamChat, OnlyTheAuthorDeletesAndASecondReactionTakesItBack) {
    const BCAuthData bert = Member("Bert");
    const BCMessageData hello = Post(bert, "Regular", "Hello");
    for (const auto& player : {anna, bert, anna}) Ask(player, Backend::SendReaction, CopyOf(hello), "like");
    EXPECT_THAT(AsItIs(hello, anna).content.rich.reactions["like"], ElementsAre(bert.profileId));
    EXPECT_TRUE(RefusalOf(anna, Backend::SendReaction, CopyOf(hello), "<size=900>"));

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
    EXPECT_EQ(History(anna).size(), before + 4);
}

TEST_F(TeamChat, ARequestGetsOneLifeFromEachOfFiveOthers) {
    const BCMessageData words = Post(anna, "Regular"), request = Post(anna, "AskForLives");
    const auto help = [&](const BCAuthData& helper, const BCMessageData& message) {
        return RefusalOf(helper, Backend::SendHelp, anna.profileId, HelpTypeLife, 99, message.msgId, message.chId);
    };
    EXPECT_EQ(help(anna, request), 0);
    for (const char* name : {"A", "B", "C", "D", "E"}) {
        const BCAuthData helper = Member(name);
        EXPECT_EQ(help(helper, words), 0);
        for (int arrival = 0; arrival < 2; arrival++) EXPECT_FALSE(help(helper, request));
    }
    const BCAuthData late = Member("F");
    EXPECT_EQ(help(late, request), 0);
    const auto gifts = Ask(anna, Backend::GetEntities, BCEntityTypes::Gift);
    ASSERT_EQ(gifts.size(), 5u);
    EXPECT_EQ(JsonConvertExtensions::DeserializeObject<BCGiftEntityData>(gifts[0].Data.text).Amount, 1);

    EXPECT_EQ(help(Player("Loner"), request), int(BCSendHelpError::NotInTeam));
    Ask(anna, Backend::LeaveGroup, team);
    EXPECT_EQ(help(late, request), int(BCSendHelpError::MemberDoesntExists));
    EXPECT_EQ(AsItIs(request, late).msgId, "");
}

TEST_F(TeamChat, APurchaseIsSharedOnceAndClaimedOnceByEachWhoWasThere) {
    const BCAuthData bert = Member("Bert");
    IAPStoreMarketItemConfig product;
    Do([&](Call& call) { product = *GameTables::Of(call).Get<IAPStoreMarketItemConfig>().begin()->second; });
    Ask(anna, Backend::VerifyPurchase, "googlePlay",
        BCReceiptData{product.GoogleId, "order", PlayMoneyToken("order", product.GoogleId)});
    const BCPostedContent sharing{"", {"IAPShared", {}, ChatProperties{{"product_id", TextProperty(product.Uid)}}}};
    EXPECT_TRUE(RefusalOf(bert, Backend::PostChatMessage, ChannelOf(team), sharing));
    EXPECT_FALSE(RefusalOf(anna, Backend::PostChatMessage, ChannelOf(team), sharing));
    EXPECT_TRUE(RefusalOf(anna, Backend::PostChatMessage, ChannelOf(team), sharing));

    const BCMessageData gift = History(anna).back(), words = Post(anna, "Regular");
    EXPECT_TRUE(RefusalOf(anna, Backend::ClaimIap, CopyOf(gift)));
    EXPECT_TRUE(RefusalOf(bert, Backend::ClaimIap, RawJson{R"({"Type":"IAPShared","Id":")" + words.msgId + "\"}"}));
    for (int arrival = 0; arrival < 2; arrival++) EXPECT_FALSE(RefusalOf(bert, Backend::ClaimIap, CopyOf(gift)));
    EXPECT_EQ(GiftsOf(bert), 1u);
    now += std::chrono::seconds(2);
    EXPECT_TRUE(RefusalOf(Member("Cleo"), Backend::ClaimIap, CopyOf(gift)));
}

TEST_F(TeamChat, MadeUpPlayersJoinANewTeamAndFillARequestWithinAMinute) {
    now += std::chrono::minutes(5);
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
            const bool isJapanese = message.content.text.find("\xE3") != std::string::npos;
            ++(isJapanese ? lines.first : lines.second);
        }
        return lines;
    };
    const auto [before, others] = japaneseLines(yuki);
    EXPECT_GT(before, 3);
    EXPECT_EQ(others, 0);
    EXPECT_GT(japaneseLines(Member("Bert")).second, 0) << "now they have English in common";
}

TEST_F(TeamChat, MadeUpMatesGoOnOnceAClockThatRanAheadIsRight) {
    for (const int days : {365, -365}) {
        now += std::chrono::days(days);
        History(anna);
    }
    const auto right = now;
    for (int hour = 0; hour < 24; hour++) {
        now += std::chrono::hours(1);
        History(anna);
    }
    const auto isNew = [&](const BCMessageData& message) {
        return message.date > right.time_since_epoch().count() && message.date <= now.time_since_epoch().count();
    };
    EXPECT_GT(std::ranges::count_if(History(anna), isNew), 5);
}

TEST_F(TeamChat, MadeUpMatesLiveInOrderAndRepeatNoLineWithinADay) {
    team = "made-up-team-01";
    const BCAuthData bert = Member("Bert");
    EXPECT_GT(History(bert).size(), 15u) << "the chat has a past";

    std::map<std::string, int64_t> saidAt;
    std::set<std::string> seen, types;
    for (int visit = 0; visit < 48; visit++, now += std::chrono::hours(1)) {
        Post(bert, "Regular", visit % 2 ? "Hello!" : "Any tips?");
        const auto history = History(bert);
        EXPECT_LE(history.size(), 50u);
        EXPECT_TRUE(std::ranges::is_sorted(history, {}, &BCMessageData::date));
        for (const BCMessageData& message : history) {
            if (!seen.insert(message.msgId).second || AuthorOf(message) == bert.profileId) continue;
            types.insert(message.content.rich.MessageType);
            if (TypeOf(message) != MessageType::Regular) continue;
            EXPECT_GE(message.date - std::exchange(saidAt[message.content.text], message.date), 86'400'000)
                << message.content.text;
        }
    }
    EXPECT_THAT(types, testing::IsSupersetOf({"Regular", "AskForLives", "IAPShared", "Attachment"}));
}

}  // namespace
}  // namespace Zelk::server
